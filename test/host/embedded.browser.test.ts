/*
 * Runs the built page in an iframe and judges it from outside, by the messages it sends and the
 * pixels on its canvas. `started` and `playing` bring a fresh page to its first `ready` or first
 * `rendered` and leave it in the shared `page`. From there a test says something and waits with
 * `next`, which wants an exact number of messages of one type since the start, so later counts go
 * on from those first ones. Where nothing should happen, a `hello` goes last: its `ready` shows
 * that the messages before it have been received.
 */
import { afterEach, expect, test } from 'vitest'
import html from '../../dist/engine.html?raw'
import { r } from '../../src/core'
import { Embedded } from './embed'
import { odd, refused } from './odd-messages'

/**
 * Helpers and tests share this one page. Removing it after each test also takes its message
 * listener off the window.
 */
let page: Embedded
afterEach(() => page.remove())

const words = [
  '夜明けの色を覚えてる',
  'ほどけた声が遠くで鳴った',
  'Stay with me tonight',
  '*透明*なまま/終われない!',
]
/**
 * The lines run 1–3.5, 4–6.5, 7–9.5 and 10–12.5 s, with half a second between them; the tests pick
 * their clock times by this.
 */
const lines = words.map((text, i) => ({ text, start: 1 + 3 * i, end: 3.5 + 3 * i }))
const project = { lines, title: '夜明け', artist: '', seed: 7, style: 'noir', duration: 14 }

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))

/** How much of one picture differs from another. */
const change = (a: Uint8ClampedArray, b: Uint8ClampedArray) => {
  let different = 0
  for (let i = 0; i < a.length; i += 4)
    if (Math.abs(a[i] - b[i]) + Math.abs(a[i + 1] - b[i + 1]) > 24) different++
  return (4 * different) / a.length
}

/** How much of the canvas is opaque. */
const painted = () => {
  const picture = page.picture()
  // Every fourth byte is a pixel's alpha, so 1 means that no pixel lets anything through.
  return (4 * picture.filter((value, i) => i % 4 === 3 && value === 255).length) / picture.length
}

const started = async (options = {}) => {
  page = new Embedded(html, options)
  await page.next('ondel:tessik:ready')
}

const playing = async (fields: object = {}) => {
  await started()
  // The clock goes first, so that the song's first picture already belongs to 2 s, inside the
  // first line.
  page.clock(2)
  page.say('project', { project: { ...project, ...fields } })
  await page.next('ondel:tessik:rendered')
}

test('a sandboxed page says that it is ready, builds a song and paints it as long as it plays', async () => {
  // In the sandbox the frame has an origin of its own and its document is out of reach, so this
  // test relies on messages alone.
  await started({ sandbox: true })
  const { styles } = await page.next('ondel:tessik:ready')
  expect(styles[0]).toEqual({
    id: 'noir',
    label: expect.any(String),
    description: expect.any(String),
    palette: {
      bg: '#060607',
      fg: expect.any(String),
      accent: expect.any(String),
      ghostB: expect.any(String),
    },
  })
  page.say('project', { project })
  await page.next('ondel:tessik:rendered')
  page.clock(1, { playing: true, frameIntervalMs: 40 })
  const { stats } = await page.next('ondel:tessik:stats')
  expect(stats.fps).toBeGreaterThan(5)
  page.say('hello')
  expect(await page.next('ondel:tessik:ready', 2)).toEqual(page.heard[0])
})

test('the picture follows the clock', async () => {
  await playing()
  const picture = page.picture()
  expect(painted()).toBe(1)
  page.clock(8)
  await expect.poll(() => change(page.picture(), picture)).toBeGreaterThan(0.01)
  // Back at 2 s not one pixel may count as changed: the picture has to depend on the time, not on
  // what was shown in between.
  page.clock(2)
  await expect.poll(() => change(page.picture(), picture)).toBe(0)
})

test('a paused picture is painted anew when motion is switched', async () => {
  await playing()
  const moving = page.picture()
  page.clock(2, { motion: false })
  await expect.poll(() => change(page.picture(), moving)).toBeGreaterThan(0)
  page.clock(2)
  await expect.poll(() => change(page.picture(), moving)).toBe(0)
})

/** How much of the canvas stands out from the rest as only lettering does. */
const lettered = () => {
  const greens = page.picture().filter((_, i) => i % 4 === 1)
  // The median green serves as the ground, which holds as long as letters cover less than half of
  // the canvas. Typed arrays sort by number, so no comparison function is needed.
  const ground = greens.toSorted()[greens.length / 2]
  return greens.filter((green) => Math.abs(green - ground) > 110).length / greens.length
}

test('before, between and after the lines nothing stands in the lyric’s place', async () => {
  const apart = [
    { text: '遠くの街の灯り', start: 3, end: 6 },
    { text: 'きみの声', start: 6.8, end: 9 },
  ]
  await playing({ lines: apart, title: '', preferences: { look: 'night' } })
  const shown: Record<number, boolean> = {}
  // One time before the lines, one in each, one in the gap from 6 to 6.8, and three from 9.5 on,
  // the last far beyond the song's 14 s.
  for (const [i, time] of [1, 3.8, 6.4, 7.5, 9.5, 12, 200].entries()) {
    page.clock(time)
    page.say('hello') // answered once the frame is painted
    // The first `ready` came at the start, so the answer to the hello of round 0 is the second.
    await page.next('ondel:tessik:ready', i + 2)
    expect(painted()).toBe(1)
    shown[time] = lettered() > 0.001
  }
  expect(shown).toEqual({ 1: false, 3.8: true, 6.4: false, 7.5: true, 9.5: false, 12: false, 200: false })
})

test.each([
  ['a line feed', 'hold on\ntonight', 'hold on tonight'],
  ['decomposed kana', 'ありがとう'.normalize('NFD'), 'ありがとう'],
  ['decomposed hangul', '사랑해'.normalize('NFD'), '사랑해'],
  ['a variation selector', '葛\u{e0100}飾の空', '葛飾の空'],
  ['an emoji selector', 'I ❤\ufe0f you', 'I ❤ you'],
  ['a space without width', '君\u200bの声', '君の声'],
])('a line with %s looks like the plain one', async (_, unusual, plain) => {
  // Seed and times are the same for both texts, so a difference in the pictures can come from the
  // text alone. The clock's 2 s lie within the line.
  const songOf = (text: string) => ({ ...project, seed: 42, lines: [{ text, start: 1.3, end: 2.5 }] })
  await playing(songOf(plain))
  const picture = page.picture()
  page.say('project', { project: songOf(unusual) })
  await page.next('ondel:tessik:rendered', 2)
  expect(change(page.picture(), picture)).toBe(0)
})

test('a record that fails its check changes nothing and gets no answer', async () => {
  await playing()
  const picture = page.picture()
  const heard = page.types()
  // These go out raw, since `say` would put its own prefix and fields around them.
  for (const record of refused) page.frame.contentWindow!.postMessage(record, '*')
  page.say('hello')
  await page.next('ondel:tessik:ready', 2)
  // An answer to one of the records would stand between the old types and this `ready`.
  expect(page.types()).toEqual([...heard, 'ready'])
  expect(change(page.picture(), picture)).toBe(0)
})

/** The fields that each message has, and no others. */
const FIELDS: Record<string, string[]> = {
  ready: ['styles'],
  rendered: [],
  error: [],
  stats: ['stats'],
  composition: ['seed', 'style'],
}

test.each([1, 2, 3, 4])('messages in any order leave the page at work (%i)', async (seed) => {
  await started()
  // Each message gets its place once, before sorting, so that the comparison stays consistent and
  // the pauses below can use the same number.
  const place = new Map(odd.map((message, i) => [message, r(seed, i)]))
  for (const message of odd.toSorted((a, b) => place.get(a)! - place.get(b)!)) {
    page.frame.contentWindow!.postMessage(message, '*')
    // The place's second decimal decides: 0.42 gives 0.2 and a pause, 0.47 gives 0.7 and none. The
    // pauses let the page work in the midst of the messages.
    if ((place.get(message)! * 10) % 1 < 0.3) await pause(20)
  }

  // One `ready` from the start and one more from the odd messages; a different number of greetings
  // among them would break this count and the next.
  await page.next('ondel:tessik:ready', 2)
  await pause(100) // for a build that still waits
  page.say('hello')
  await page.next('ondel:tessik:ready', 3)

  const count = (type: string) => page.types().filter((heard) => heard === type).length
  expect(count('error')).toBeLessThanOrEqual(2) // the two scene packs that are not sound
  // How many songs were built so far depends on the order, so the next one is counted from here.
  const before = count('rendered')
  page.say('render-settings', { settings: { fps: 60 } })
  page.clock(2)
  page.say('project', { project: { ...project, preferences: { look: 'mist', originalStyle: '' } } })
  await page.next('ondel:tessik:rendered', before + 1)
  expect(painted()).toBe(1)
  for (const { type, ...fields } of page.heard) {
    // The keys are sorted, so a list in FIELDS has to be alphabetical. A type without an entry
    // gives undefined and fails.
    expect(Object.keys(fields).sort()).toEqual(FIELDS[type.slice('ondel:tessik:'.length)])
  }
})

test('only the newest of several songs is built, and a request for another look waits for it', async () => {
  await started()
  page.clock(2)
  page.say('randomize')
  page.say('palette')
  for (const style of ['noir', 'mono', 'hud']) page.say('project', { project: { ...project, style } })
  await page.next('ondel:tessik:rendered')
  // Three songs, one `rendered`, and no `composition` for the two requests that came before there
  // was a song.
  expect(page.types()).toEqual(['ready', 'rendered'])

  page.say('project', { project: { ...project, preferences: { originalStyle: 'paper' } } })
  page.say('randomize')
  const { style, seed } = await page.next('ondel:tessik:composition')
  // The second `rendered` precedes the `composition`, so the request waited for the new song. A
  // late build of a song that was passed over would show here too.
  expect(page.types()).toEqual(['ready', 'rendered', 'rendered', 'composition'])
  expect(style).not.toBe('paper')
  // Holds just for a whole number of less than 1e9 in size.
  expect(seed).toBe(Math.floor(seed) % 1e9)
})

test('the palette request shows the same song in other colours, and the third time in the first ones', async () => {
  await playing({ preferences: { look: 'aozora' } })
  const pictures = [page.picture()]
  // The song's own build was the first, so the three requests are answered by builds 2 to 4.
  for (let build = 2; build <= 4; build++) {
    page.say('palette')
    await page.next('ondel:tessik:rendered', build)
    pictures.push(page.picture())
  }
  const [first, second, third, last] = pictures
  expect(change(first, second)).toBeGreaterThan(0.5)
  expect(change(second, third)).toBeGreaterThan(0.5)
  expect(change(first, last)).toBeLessThan(0.01)
})

test('a paused picture stands through every change of size and quality', async () => {
  await playing()
  const sizes = [[page.canvas.width, page.canvas.height]]
  const changes = [
    () => page.say('tier', { tier: 3 }),
    () => page.say('render-settings', { settings: { fps: 60, quality: 'lite' } }),
    () => Object.assign(page.frame.style, { width: '600px', height: '600px' }),
  ]
  for (const act of changes) {
    act()
    // Setting a canvas's size clears it. The paint is therefore checked as soon as the new size is
    // seen, with no wait that could hide an empty picture.
    await expect.poll(() => [page.canvas.width, page.canvas.height]).not.toEqual(sizes.at(-1))
    sizes.push([page.canvas.width, page.canvas.height])
    expect(painted()).toBeGreaterThan(0.99)
  }
  // The fourth size, from the square frame, is left out here; it only had to differ from the
  // third.
  expect(sizes.slice(0, 3)).toEqual([
    [960, 540],
    [640, 360],
    [960, 540],
  ])
})

test('keys go to the host, but for those that the page needs', async () => {
  await started()
  const press = (key: string, more: object = {}) => {
    const event = new KeyboardEvent('keydown', { key, cancelable: true, bubbles: true, ...more })
    page.canvas.dispatchEvent(event)
    // Dispatching runs the listeners at once, so it is already known whether the page took the
    // key.
    return event.defaultPrevented
  }
  page.say('menu-shortcut-binding', { accelerator: 'CommandOrControl+K' })
  page.say('hello')
  // The binding travels as a message while `press` acts at once. Without this wait the first key
  // could come before it.
  await page.next('ondel:tessik:ready', 2)
  // The three keys taken are the bound Ctrl+K, a plain K and Escape; they match the three messages
  // below, in this order. Repeats, Tab, Shift alone and Process keep their default.
  expect([
    press('k', { code: 'KeyK', ctrlKey: true }),
    press('k', { code: 'KeyK' }),
    press('k', { code: 'KeyK', repeat: true }),
    press('Tab', { shiftKey: true }),
    press('Shift', { shiftKey: true }),
    press('Process'),
    press('Escape', { shiftKey: true }),
  ]).toEqual([true, true, false, false, false, false, true])
  await page.next('ondel:tessik:back')
  expect(page.types()).toEqual(['ready', 'ready', 'menu-shortcut', 'shortcut', 'back'])
  expect(page.heard[2]).toEqual({
    type: 'ondel:tessik:menu-shortcut',
    input: { key: 'k', code: 'KeyK', ctrlKey: true, altKey: false, shiftKey: false, metaKey: false },
  })
})

test('after its end the page keeps no picture and answers nothing but keys', async () => {
  // Notes every surface that is made, from the first on; the policy would not have it.
  const note = `<script>
    surfaces = []
    const make = document.createElement
    document.createElement = (name) => surfaces[surfaces.length] = make.call(document, name)
  </script>`
  // The script takes the place of the policy's meta tag, so it runs before whatever follows there.
  // Its undeclared `surfaces` becomes a property of the frame's window, where the test finds it.
  page = new Embedded(html.replace(/<meta http-equiv[^>]*>/, note))
  await page.next('ondel:tessik:ready')
  page.say('project', { project })
  await page.next('ondel:tessik:rendered')
  for (const time of [2, 4.05, 7, 8, 12]) {
    page.clock(time)
    await pause(50)
  }
  const { surfaces } = page.frame.contentWindow as unknown as { surfaces: HTMLCanvasElement[] }
  const pixels = () => [page.canvas, ...surfaces].reduce((sum, { width, height }) => sum + width * height, 0)
  // The page's canvas has 960 × 540 = 518,400 pixels, so other surfaces must hold a good part of
  // this. Otherwise the drop after `dispose` would prove little.
  expect(pixels()).toBeGreaterThan(1e6)

  page.say('dispose')
  page.say('hello')
  page.say('project', { project })
  await expect.poll(pixels).toBeLessThan(2000) // what was used once and thrown away
  // Leaves time for a wrong answer to arrive before the types are compared.
  await pause(100)
  expect(page.types()).toEqual(['ready', 'rendered'])
})
