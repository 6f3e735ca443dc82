/*
 * Checks the widths that `metrics.adv` gives for single characters, and the cache behind them, on
 * a real canvas. Widths are in em, so a full-width character is about 1. Several tests spy on or
 * replace `measureText` on the canvas prototype, to count measurements or to feed in made-up
 * widths. Language and cache are shared by the tests, so both are reset after each one; otherwise
 * a made-up width would be found by the next.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { metrics, setLang } from '../../src/fonts'

afterEach(() => {
  vi.restoreAllMocks()
  setLang('ja')
  metrics.clear()
})

test('widths are those of the installed faces, in em', () => {
  for (const font of ['gothic_black', 'mincho']) {
    expect(metrics.adv(font, '夢')).toBeCloseTo(1, 3)
    expect(metrics.adv(font, 'i')).toBeLessThan(metrics.adv(font, 'W'))
    expect(metrics.adv(font, ' ')).toBeGreaterThanOrEqual(0.38 * metrics.adv(font, 'n'))
  }
  expect(metrics.adv('gothic_black', 'a')).not.toBe(metrics.adv('mincho', 'a'))
})

test('each character is measured once for each font and language', () => {
  const asked: string[] = []
  vi.spyOn(CanvasRenderingContext2D.prototype, 'measureText').mockImplementation(function (this, text) {
    // Splits the font string at a comma, or at a space before a digit or quote, so the spaces
    // inside "Noto Serif JP" survive. The first three parts are weight, size and first family.
    const [weight, size, family] = this.font.split(/ (?=[\d"])|,/)
    asked.push(`${family} ${weight} ${size} ${text}`)
    // The running count serves as the width, so every measurement gives a different value and a
    // mixed-up cache entry would show.
    return { width: asked.length } as TextMetrics
  })
  const line = () => ['夢', 'a', '𠮟'].flatMap((ch) => [metrics.adv('mincho', ch), metrics.adv('dela', ch)])
  const first = line()
  expect(new Set(first).size).toBe(6)
  expect(line()).toEqual(first)
  expect(asked).toHaveLength(6)
  expect(asked[0]).toBe('"Noto Serif JP" 500 100px 夢')

  setLang('ko')
  expect(line()).not.toEqual(first)
  expect(asked).toHaveLength(12)
  expect(asked[6]).toBe('"Noto Serif KR" 500 100px 夢')
})

test('a width in use outlasts thousands of others', () => {
  const measure = vi.spyOn(CanvasRenderingContext2D.prototype, 'measureText')
  for (let i = 0; i < 5000; i++) {
    metrics.adv('mincho', '夢')
    metrics.adv('mincho', String.fromCodePoint(0xac00 + i))
  }
  // One measurement for 夢 and 5000 for the others. A cache that dropped its oldest entry
  // regardless of use would measure 夢 again.
  expect(measure).toHaveBeenCalledTimes(5001)
})

test.for([0, -3, Number.NaN])('a width of %s is no width', (width) => {
  vi.spyOn(CanvasRenderingContext2D.prototype, 'measureText').mockReturnValue({ width } as TextMetrics)
  // Unusable widths give way to fixed ones: 0.3 em for the ordinary space, 1 em for the other two.
  expect([metrics.adv('mono', ' '), metrics.adv('mono', '　'), metrics.adv('mono', 'x')]).toEqual([0.3, 1, 1])
})

test('no surface measures for long, for the browser keeps every text with it', () => {
  const measure = vi.spyOn(CanvasRenderingContext2D.prototype, 'measureText')
  for (let i = 0; i < 1000; i++) metrics.adv('mincho', String.fromCodePoint(0x4e00 + i))
  // The mock records the context of each call, so this shows that the 1000 measurements were
  // spread over at least three contexts.
  expect(new Set(measure.mock.contexts).size).toBeGreaterThan(2)
})
