/** What a host must not send, or hardly would, as the fields beside the type. */

const cyclic: { self?: unknown } = {}
// An object that holds itself. Structured cloning keeps such a loop, but JSON.stringify throws on
// it, and a reader that walked it without a limit would not come to an end.
cyclic.self = cyclic

/**
 * A clock with nothing wrong in it, which the rows below spoil in one or a few fields. The refused
 * ones also move positionMs from 3000 to 9000 where that is not the spoilt field, so a message
 * taken by mistake would differ from this clock.
 */
const clock = {
  positionMs: 3000,
  sampledAtMs: 0,
  offsetMs: 0,
  playbackRate: 1,
  playing: false,
  frameIntervalMs: 0,
  motion: true,
}
/**
 * Sound settings for the same use. The refused rows turn transparent on beside a bad fps, so that
 * taking them would leave a trace; the odd rows keep fps a sound number and vary the rest.
 */
const settings = {
  fps: 60,
  quality: 'auto',
  steppedMotion: false,
  pressureReduced: false,
  transparent: false,
}
/**
 * None of these is a finite number, though Number would turn '3000', null and 3000n into one. Each
 * is tried as fps and in four clock fields, which makes 7 x 5 = 35 refused messages.
 */
const numbers = ['3000', Number.NaN, Number.POSITIVE_INFINITY, null, undefined, {}, 3000n]

/** None of these is taken: nothing changes, and nobody answers. */
export const refused: unknown[] = [
  null,
  7,
  'ondel:tessik:hello',
  [],
  cyclic,
  ...['hello', 'ondel:tessik:', 'ondel:tessik:ready', 'ondel:tessik:toString', 7, cyclic].map((type) => ({
    type,
  })),
  ...[
    undefined,
    null,
    'lines',
    cyclic,
    { lines: 'a line' },
    { lines: { length: 1 } },
    { lines: Array(513) },
  ].map((project) => ({ type: 'ondel:tessik:project', project })),
  ...numbers.flatMap((value) => [
    { type: 'ondel:tessik:render-settings', settings: { ...settings, transparent: true, fps: value } },
    ...['positionMs', 'sampledAtMs', 'offsetMs', 'playbackRate'].map((field) => ({
      type: 'ondel:tessik:clock',
      clock: { ...clock, positionMs: 9000, [field]: value },
    })),
  ]),
  { type: 'ondel:tessik:clock', clock: { ...clock, positionMs: 9000, playbackRate: -1 } },
]

/**
 * A well-formed line for the odd projects. It goes along with broken neighbours, or stands alone
 * where the seed, style, preferences or scene pack is the odd part, so there is still lyric to
 * show between 1 and 4.
 */
const lines = [{ text: '夜明けの色を覚えてる', start: 1, end: 4 }]

/** These are taken, and whatever comes of it, the next sound message finds the page at work. */
export const odd: { type: string; [field: string]: unknown }[] = [
  ...[-1, 2.5, 5, '3', Number.NaN, cyclic, 1].map((tier) => ({ type: 'ondel:tessik:tier', tier })),
  ...['K'.repeat(129), 7, cyclic, '+', ''].map((accelerator) => ({
    type: 'ondel:tessik:menu-shortcut-binding',
    accelerator,
  })),
  ...[
    { positionMs: Number.MAX_VALUE },
    { positionMs: -Number.MAX_VALUE, playing: true },
    { offsetMs: Number.MAX_VALUE, positionMs: Number.MAX_VALUE },
    { playbackRate: Number.MAX_VALUE, playing: true },
    { playbackRate: Number.MIN_VALUE, playing: true, motion: false },
    { frameIntervalMs: Number.MAX_VALUE, playing: true },
    { frameIntervalMs: -40, playing: true },
    { frameIntervalMs: Number.NaN },
    { playing: cyclic, motion: 'no', frameIntervalMs: '16' },
  ].map((fields) => ({ type: 'ondel:tessik:clock', clock: { ...clock, ...fields } })),
  ...[
    { fps: 1, quality: cyclic },
    { fps: 240, steppedMotion: 1, transparent: 'yes' },
    { pressureReduced: true, steppedMotion: true, transparent: true },
  ].map((fields) => ({ type: 'ondel:tessik:render-settings', settings: { ...settings, ...fields } })),
  ...[
    { lines: [] },
    { lines: Array(512) },
    { lines: [null, 7, 'a line', {}, cyclic, { text: cyclic, start: '1', end: 4n }] },
    { lines: [{ text: '長'.repeat(5000), start: 1, end: 2 }] },
    { lines: [{ text: '過去', start: 9, end: 1 }, { text: '未来', start: 2, end: 1e300 }, ...lines] },
    { lines: [{ text: 'before', start: -1e300, end: -5 }, ...lines], duration: 1e300 },
    { lines, seed: 1e300, duration: Number.NaN, title: cyclic, artist: '名'.repeat(1e5) },
    { lines, seed: 7n, style: cyclic, preferences: cyclic },
    { lines, preferences: { look: 'nobody', fit: 7 }, style: 'toString' },
    { lines, preferences: { originalStyle: 'toString' } },
    { lines, scenePack: cyclic },
    { lines, scenePack: { schemaVersion: 1, scenes: [{ id: 'a', layers: [] }] } },
  ].map((project) => ({ type: 'ondel:tessik:project', project })),
  { type: 'ondel:tessik:randomize' },
  { type: 'ondel:tessik:palette' },
  { type: 'ondel:tessik:hello' },
]
