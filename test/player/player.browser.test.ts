/*
 * Runs the real player page in a browser and works it through its own controls, judging the result
 * by labels and screenshots. The setup inserts the markup, loads the player and waits for its
 * ready flag. All tests share that one running player, so they pause and seek to a known state
 * before comparing pictures.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import markup from '../../player/index.html?raw'
import '../../player/player.css'

const byId = <T extends HTMLElement>(id: string) => document.getElementById(id) as T
const say = (id: string) => byId(id).ariaLabel ?? byId(id).textContent
const picture = () => page.screenshot({ element: byId('picture'), base64: true, save: false })

/** The picture once it stands still. */
const still = async () => {
  // Two equal screenshots in a row count as standing still, so the song should be paused before
  // this is called.
  let [last, now] = ['', await picture()]
  while (now !== last) [last, now] = [now, await picture()]
  return now
}

/**
 * Setting a property from script fires no event, so the input event is sent by hand; it bubbles to
 * reach listeners on ancestors too.
 */
const set = (control: HTMLInputElement, change: Partial<HTMLInputElement>) => {
  Object.assign(control, change)
  control.dispatchEvent(new Event('input', { bubbles: true }))
}
const moveTo = (seconds: number) => set(byId<HTMLInputElement>('seek'), { value: String(seconds) })
/** Looks again and again: the engine builds and paints in its own time. */
const soon = <T>(look: () => T, message?: string) => expect.poll(look, { timeout: 10_000, message })
/**
 * The button toggles, so it is clicked only while playing; otherwise this would start the song.
 */
const pause = () => say('play') === 'Pause' && byId('play').click()

beforeAll(async () => {
  // Scripts inserted through innerHTML do not run, so the markup is cut before the script tag and
  // the player is imported afterwards, when its elements exist.
  document.body.innerHTML = markup.match(/<body>(.*)<script/s)![1]
  await import('../../player/player')
  await vi.waitUntil(() => Object.hasOwn(window, '__ready'), { timeout: 10_000 })
})

test('the song plays in the embedded document, and its picture follows a seek', async () => {
  await soon(() => say('stats')).toMatch(/^[1-9]\d* fps/)
  pause()
  set(document.querySelector('[name=quality]')!, { value: 'full' }) // whatever the machine has to do
  moveTo(6)
  expect(say('time')).toBe('0:06')
  const early = await still()
  moveTo(20)
  await soon(picture).not.toBe(early)
  // Returning to second 6 must give exactly the earlier picture, so a frame may depend only on its
  // time.
  moveTo(6)
  await soon(picture).toBe(early)
})

test('another look, composition or colouring shows at once', async () => {
  pause()
  moveTo(6)
  const changes = {
    look: () => set(document.querySelector('[value="ondel-night"]')!, { checked: true }),
    composition: () => byId('randomise').click(),
    colours: () => byId('palette').click(),
  }
  // The changes add up: each is compared with the settled picture that the one before it left.
  for (const [name, change] of Object.entries(changes)) {
    const before = await still()
    change()
    await soon(picture, name).not.toBe(before)
  }
})

test('keys that are pressed in the picture reach the player', async () => {
  pause()
  byId('picture').focus()
  await userEvent.keyboard(' ')
  await soon(() => say('play')).toBe('Pause')
  await userEvent.keyboard('m')
  await soon(() => byId('settings').hidden).toBe(false)
  await userEvent.keyboard('{Escape}')
  await soon(() => byId('settings').hidden).toBe(true)
})

test('at its end the song stops, and begins anew', async () => {
  pause()
  // Play pressed at the end of the song starts again from 0:00.
  moveTo(1000)
  byId('play').click()
  expect(say('time')).toBe('0:00')
  // Starting 0.2 s before the end lets the song run out by itself without a long wait.
  moveTo(Number(byId<HTMLInputElement>('seek').max) - 0.2)
  await soon(() => say('play')).toBe('Play')
  expect(say('time')).toBe(say('length'))
})
