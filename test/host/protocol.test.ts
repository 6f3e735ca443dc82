/*
 * Checks what readMessage makes of raw data from the host: null for what is no message, otherwise
 * a message with its fields put in order. Many rows start from a sound clock or sound settings and
 * change a few fields, so the answer hangs on those fields alone.
 */
import { expect, test } from 'vitest'
import { readMessage } from '../../host/protocol'

const clock = {
  positionMs: 1,
  sampledAtMs: 2,
  offsetMs: -3,
  playbackRate: 1,
  playing: true,
  frameIntervalMs: 16,
  motion: true,
}
/**
 * The flags are all true here, so a flag that is expected as false below cannot have kept its
 * starting value.
 */
const settings = {
  fps: 60,
  quality: 'lite',
  steppedMotion: true,
  pressureReduced: true,
  transparent: true,
}
const project = (lines: unknown) => ({ type: 'ondel:tessik:project', project: { lines } })
const withClock = (fields: object) => ({ type: 'ondel:tessik:clock', clock: { ...clock, ...fields } })
const withSettings = (fields: object) => ({
  type: 'ondel:tessik:render-settings',
  settings: { ...settings, ...fields },
})

// A bad number in these fields costs the whole message and is not replaced. An fps of 0.5 or 241
// is out of range, and 513 lines are one more than the 512 taken below.
test.each([
  null,
  'ondel:tessik:hello',
  {},
  { type: 'ondel:tessik:constructor' },
  { type: 'ondel:tessik:ready' },
  { type: 'ondel:tessik:project' },
  { type: 'ondel:tessik:project', project: null },
  project('a line'),
  project({ length: 1 }),
  project(Array(513)),
  { type: 'ondel:tessik:clock' },
  withClock({ playbackRate: 0 }),
  withClock({ playbackRate: '1' }),
  withClock({ playbackRate: Number.POSITIVE_INFINITY }),
  withClock({ offsetMs: undefined }),
  withClock({ positionMs: Number.NaN }),
  { type: 'ondel:tessik:render-settings' },
  withSettings({ fps: 0.5 }),
  withSettings({ fps: 241 }),
  withSettings({ fps: '60' }),
  withSettings({ fps: undefined }),
])('%j is no message', (data) => {
  expect(readMessage(data)).toBeNull()
})

// Here spoilt fields are mended instead: fps 59.94 is rounded to 60, an unknown quality becomes
// auto, and 1 or 'yes' does not count as a true flag. A clock without motion gets true, one
// without playing gets false, and a frameIntervalMs of NaN becomes 0 while null is kept.
test.each([
  [project(Array(512)), project(Array(512))],
  [withSettings({}), withSettings({})],
  [
    withSettings({
      fps: 59.94,
      quality: 'best',
      steppedMotion: 1,
      pressureReduced: 'yes',
      transparent: null,
    }),
    withSettings({
      fps: 60,
      quality: 'auto',
      steppedMotion: false,
      pressureReduced: false,
      transparent: false,
    }),
  ],
  [withClock({}), withClock({})],
  [withClock({ motion: false }), withClock({ motion: false })],
  [
    withClock({ motion: undefined, playing: undefined, frameIntervalMs: undefined, more: 1 }),
    withClock({ motion: true, playing: false, frameIntervalMs: 0 }),
  ],
  [withClock({ frameIntervalMs: Number.NaN }), withClock({ frameIntervalMs: 0 })],
  [withClock({ frameIntervalMs: null }), withClock({ frameIntervalMs: null })],
])('%j is taken', (data, message) => {
  expect(readMessage(data)).toEqual(message)
})
