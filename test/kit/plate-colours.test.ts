/*
 * Checks which colour of a scheme is chosen for text on a plate and for the plate itself,
 * including schemes in which the usual choice cannot be seen.
 */
import { expect, test } from 'vitest'
import { plateCol, textOnPlate, textOnPlateTwoTone } from '../../src/kit'
import { scheme } from '../../src/styles/scheme'

// bg, fg, sub, accent, accent2, ink, dim, ghostA, ghostB
const night = scheme('#101010 #F0F0F0 #909090 #E0231C #F4D21F #F0F0F0 #222222 #E0231C #F4D21F')
const grey = scheme('#808080 #808080 #808080 #808080 #808080 #808080 #808080 #808080 #808080')

test('text on a plate is the colour that stands out most, or near-black or white where none reads', () => {
  expect(textOnPlate('#F4D21F', night)).toBe('#101010')
  expect(textOnPlate(night.bg, night)).toBe('#F0F0F0')
  expect(textOnPlate('#808080', grey)).toBe('#111111')
  expect(textOnPlate('#707070', grey)).toBe('#FFFFFF')
  // Lyric and ground colour are now both nearly that of the plate. `textOnPlate` still finds the
  // ink, while the two-tone variant goes on to white.
  const lyricHidden = { ...night, fg: '#101010' }
  expect(textOnPlate('#181818', lyricHidden)).toBe('#F0F0F0') // the ink
  expect(textOnPlateTwoTone('#181818', lyricHidden)).toBe('#FFFFFF')
})

test('a plate takes the first wanted colour that can be told from the ground, else the lyric colour', () => {
  // An undefined wish is skipped, and `#222222` is too close to the ground `#101010`.
  expect(plateCol([undefined, night.dim, night.accent], night)).toBe(night.accent)
  expect(plateCol([night.dim], night)).toBe(night.fg)
})
