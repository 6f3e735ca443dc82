/*
 * Checks which colours of a scheme may stand beside the lyric, and how strong a disc behind it may
 * be. Both depend on contrast, so the expected values follow from the two schemes defined here.
 */
import { expect, test } from 'vitest'
import { discStrength, sideColours } from '../../host/house/colours-and-light'
import { contrast, mix } from '../../src/core'
import { scheme } from '../../src/styles'

// bg, fg, sub, accent, accent2, ink, dim, ghostA, ghostB
const pale = scheme('#FFFFFF #111111 #555555 #E9E9E9 #E04040 #111111 #EEEEEE #e04040 #FDFDFD')

test('a hue just off the ground serves some backdrops only; none comes twice, and the lyric’s last', () => {
  expect(contrast(pale.accent, pale.bg)).toBeCloseTo(1.22, 1)
  // The accent's 1.22 falls short of the usual limit but passes 1.2 below. `accent2` and `ghostA`
  // are the same red in different case, so it appears once.
  expect(sideColours(pale)).toEqual(['#E04040'])
  expect(sideColours(pale, 1.2)).toEqual(['#E9E9E9', '#E04040'])
  expect(sideColours({ ...pale, accent2: pale.bg, ghostA: pale.bg })).toEqual(['#111111'])
})

const night = scheme('#0E1A38 #F4F1FF #9AA6D4 #F2C66B #7FB4FF #F4F1FF #182652 #F2C66B #7FB4FF')

test.each([night.fg, night.accent])('a disc of %s fades until letters read on it, and no further', (disc) => {
  const strength = discStrength(night, night.bg, disc)
  const weakest = (share: number) =>
    Math.min(...[night.fg, night.accent].map((letters) => contrast(letters, mix(night.bg, disc, share))))
  expect(weakest(strength)).toBeGreaterThanOrEqual(1.98)
  // Guards the other side: 0.08 more must push the weaker of the two letter colours under 2, so a
  // disc that is needlessly faint fails.
  expect(weakest(strength + 0.08)).toBeLessThan(2)
})

test('a disc that takes nothing from the letters stays whole, however weak they are', () => {
  expect(discStrength({ ...pale, accent: '#C0A0A0' }, '#E0E0E0', '#FFFFFF')).toBe(1)
})
