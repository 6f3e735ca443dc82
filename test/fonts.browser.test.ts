/*
 * Draws and measures text with the generic font families, to show that the machine running the
 * tests has the glyphs and the fractional widths that they call for.
 */
import { expect, test } from 'vitest'

const context = new OffscreenCanvas(100, 100).getContext('2d', { willReadFrequently: true })!

function picture(family: string, text: string) {
  context.clearRect(0, 0, 100, 100)
  context.font = `80px ${family}`
  context.fillText(text, 10, 80)
  return context.getImageData(0, 0, 100, 100).data.join()
}

test.for(['夢', '꿈', '梦'])('a gothic and a mincho are installed that have %s', (text) => {
  // A private-use character that ordinary fonts lack draws the placeholder for a missing glyph. A
  // text whose pixels equal that picture has no glyph of its own.
  const missing = '\u{10fffd}'
  expect(picture('sans-serif', text)).not.toBe(picture('sans-serif', missing))
  expect(picture('serif', text)).not.toBe(picture('sans-serif', text))
})

test('widths are not rounded to whole pixels, so that text scales evenly', () => {
  context.font = '10px sans-serif'
  const small = context.measureText('lyric').width
  context.font = '100px sans-serif'
  // Widths rounded to whole pixels could differ by up to 5 px after the multiplication by ten; the
  // tolerance is 0.05 px.
  expect(small * 10).toBeCloseTo(context.measureText('lyric').width, 1)
})
