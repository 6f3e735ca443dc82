/*
 * Checks the colour helpers: reading and writing colour texts, conversion to and from hue,
 * saturation and lightness, brightness and contrast, and the random palette. Most cases are tables
 * of input and exact result. The palette is tested with scripted draws, which fixes both the
 * outcome and the number of draws taken.
 */
import { describe, expect, it } from 'vitest'
import {
  contrast,
  fitContrast,
  GHOST_PAIRS,
  hex,
  hsl,
  lum,
  mix,
  randomPalette,
  rgba,
  toHex,
  toHsl,
} from '../../src/core'

describe('colour', () => {
  it.each([
    ['#abc', [170, 187, 204]],
    ['#12345678', [18, 52, 86]],
    ['A0b1C2', [160, 177, 194]],
    ['#ff', [0, 0, 255]],
    ['#12x456', [0, 0, 18]],
    ['white', [0, 0, 0]],
    ['', [0, 0, 0]],
    [undefined as unknown as string, [0, 0, 0]],
  ])('reads %j as %j', (colour, channels) => {
    // Unreadable input never throws. '#ff' counts as the number 0xff and fills only blue,
    // '#12x456' is read up to the x, and digits after the sixth are ignored.
    expect(hex(colour)).toEqual(channels)
    expect(rgba(colour)).toBe(`rgba(${channels.join()},1)`)
  })

  it.each([
    [rgba('#ff8000', 0.5), 'rgba(255,128,0,0.5)'],
    [rgba('#ff8000', 1 / 3), 'rgba(255,128,0,0.3333)'],
    [rgba('#ff8000', 5e-8), 'rgba(255,128,0,0)'],
    [mix('#000000', '#FFFFFF', 0.5), '#808080'],
    [mix('#FFFFFF', '#FFFFFF', 0), '#ffffff'],
    [mix('#102030', '#000000', 0), '#102030'],
    [mix('#000000', '#FF8000', 1.2), '#ff9a00'],
    [toHex(255.6, -3, 127.5), '#FF0080'],
    [hsl(0, 1, 0.5), '#FF0000'],
    [hsl(-360, 1, 0.5), '#FF0000'],
    [hsl(-120, 1, 0.5), '#0000FF'],
    [hsl(120, 1, 0.25), '#008000'],
    [fitContrast('#ff0000', '#000000'), '#FF0000'],
    [fitContrast('#333333', '#000000'), '#606060'],
    [fitContrast('#777777', '#808080', 21), '#111111'],
    [fitContrast('#777777', '#7F7F7F', 21), '#FFFFFF'],
  ])('writes %s', (text, expected) => {
    // The table fixes details that callers see: alpha has at most four decimals, mix writes lower
    // case and toHex upper case. mix may go past 1 but stays in range: 128 * 1.2 gives 154 (9a),
    // and 306 is held at ff. A contrast of 21 is out of reach on a grey, so those two rows show
    // where fitContrast ends up: dark on #808080, white on #7F7F7F.
    expect(text).toBe(expected)
  })

  it('takes hue, saturation and lightness apart and puts them together again', () => {
    expect(toHsl('#808080')).toEqual([0, 0, 128 / 255])
    expect(toHsl('#00FFFF')).toEqual([180, 1, 0.5])
    for (const colour of GHOST_PAIRS.flat()) expect(hsl(...toHsl(colour))).toBe(colour)
  })

  it('measures brightness and contrast', () => {
    // These neighbouring greys lie on either side of one half, the point where fitContrast changes
    // direction in the table above.
    expect(lum('#7F7F7F')).toBeLessThan(0.5)
    expect(lum('#808080')).toBeGreaterThan(0.5)
    expect(contrast('#000000', '#FFFFFF')).toBeCloseTo(21, 10)
    expect(contrast('#123456', '#123456')).toBe(1)
    expect(contrast('#777777', '#FFFFFF')).toBeCloseTo(4.478, 3)
  })
})

describe('randomPalette', () => {
  // Hands out the given numbers in turn. left shows what was not drawn; drawing too often gives
  // undefined.
  const from = (...draws: number[]) => {
    const left = [...draws]
    return { rnd: () => left.shift() as number, left }
  }

  it.each([
    // mode, pair, swap, accent
    ['#000000', [0, 0, 0, 0], { accent: '#F5A50C', ghostA: '#F5A50C', ghostB: '#16F4D4', mode: 'curated' }],
    [
      '#000000',
      [0.39, 0.1, 0.5, 0.59],
      { accent: '#2AA8FF', ghostA: '#FF2A2A', ghostB: '#2AA8FF', mode: 'curated' },
    ],
    // mode, hue, gap, sign, saturation, lightness, accent, its side
    [
      '#000000',
      [0.4, 0, 0.25, 0.5, 1, 0.8, 0.6, 0.5],
      { accent: '#B03DF5', ghostA: '#FF3333', ghostB: '#33CCFF', mode: 'harmony' },
    ],
  ])('on %s draws %j in order', (bg, draws, expected) => {
    const { rnd, left } = from(...draws)
    expect(randomPalette(bg, rnd)).toEqual(expected)
    // The number of draws is part of the result: four for a curated pair, eight for a harmony. The
    // first draw decides, with 0.39 still curated and 0.4 already harmony.
    expect(left).toEqual([])
  })

  it('relights a curated pair for a light ground and fits the accent to it', () => {
    const { accent, ghostA, ghostB } = randomPalette('#FFFFFF', from(0, 0.35, 0.9, 0).rnd)
    // With no decimals asked for, the hue may differ by less than half a degree, which leaves room
    // for rounding to whole channels.
    expect(toHsl(ghostA)[0]).toBeCloseTo(toHsl('#FFE600')[0], 0)
    expect([toHsl(ghostA)[2], toHsl(ghostB)[2]]).toEqual([expect.closeTo(0.47, 2), expect.closeTo(0.47, 2)])
    expect(contrast(accent, '#FFFFFF')).toBeGreaterThanOrEqual(3)
    // Only the accent is brought up to a contrast of 3; the ghost colours are relit but may stay
    // below it.
    expect(contrast(ghostA, '#FFFFFF')).toBeLessThan(3)
  })
})
