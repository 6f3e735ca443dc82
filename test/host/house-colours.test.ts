import { expect, test } from 'vitest'
import { coloursOf, fieryOf } from '../../host/house/colours-and-light'
import { contrast } from '../../src/core'
import { scheme } from '../../src/styles'

// bg, fg, sub, accent, accent2, ink, dim, ghostA, ghostB
const pale = scheme('#FFFFFF #111111 #555555 #E9E9E9 #E04040 #111111 #EEEEEE #e04040 #FDFDFD')

test('a hue just off the ground serves some backdrops only; none comes twice, and the lyric’s last', () => {
  expect(contrast(pale.accent, pale.bg)).toBeCloseTo(1.22, 1)
  expect(coloursOf(pale)).toEqual(['#E04040'])
  expect(coloursOf(pale, 1.2)).toEqual(['#E9E9E9', '#E04040'])
  expect(coloursOf({ ...pale, accent2: pale.bg, ghostA: pale.bg })).toEqual(['#111111'])
})

test('a sun is neither black nor blue, if there is a choice', () => {
  expect(fieryOf(['#111111', '#1F6FD6', '#E85C2A', '#FFFFFF'])).toBe('#E85C2A')
  expect(fieryOf(['#1F6FD6', '#111111'])).toBe('#1F6FD6')
})
