/**
 * A small host of the engine: a song, a clock and a few controls. It knows the engine by its messages alone,
 * so that another host can start from here.
 */
import type { KeyInput } from '../host/protocol'
import { byId, choose, offer, openMenu, settings, showPosition, showSong } from './controls'
import { clockMessage, drawingMessage, embed, projectMessage } from './engine'
import { looks } from './looks'
import { createPlayback } from './playback'
import { duration, songIn } from './song'
import { createSound, type Sound } from './sound'

const playback = createPlayback(duration)
let sound: Sound | null = null
let seed = 1

const sendSong = () => say(projectMessage(settings(), seed))
const sendDrawing = () => say(drawingMessage(settings()))
const sendClock = () => say(clockMessage(settings(), playback))

const say = embed(byId('picture'), '/engine.html', {
  'ondel:tessik:ready': ({ styles }) => {
    offer('styles', styles)
    say({ type: 'ondel:tessik:menu-shortcut-binding', accelerator: 'M' })
    sendDrawing()
    sendClock()
    sendSong()
  },
  'ondel:tessik:rendered': () => {
    byId('trouble').hidden = true
    Object.assign(window, { __ready: true }) // for tools/shoot.mjs
  },
  'ondel:tessik:error': () => {
    byId('trouble').hidden = false
  },
  // What was randomised shows when the host sends it back.
  'ondel:tessik:composition': (composition) => {
    seed = composition.seed
    choose(composition.style)
    sendSong()
  },
  'ondel:tessik:stats': ({ stats: { fps, drawMs, tier } }) => {
    byId('stats').textContent = `${fps} fps, ${drawMs} ms a frame, tier ${tier}`
  },
  // Once it was clicked, the frame has the keyboard, and hands every key on.
  'ondel:tessik:shortcut': ({ input }) => {
    byId('key').textContent = input.code
    press(input)
  },
  'ondel:tessik:menu-shortcut': () => openMenu(),
  'ondel:tessik:back': () => openMenu(false),
})

/** Tells everybody where the song stands. */
const follow = (): void => {
  showPosition(playback.now(), duration, playback.isPlaying())
  sound?.follow(playback.now(), playback.isPlaying())
  sendClock()
}

const moveTo = (seconds: number): void => {
  playback.seek(seconds)
  follow()
}

const playOrPause = (): void => {
  playback.play(!playback.isPlaying())
  follow()
}

const soundOnOrOff = (): void => {
  sound?.stop()
  sound = sound ? null : createSound()
  byId('sound').ariaPressed = String(Boolean(sound))
  follow()
}

/** What the keys stand for, in the page and in the picture. Every button has the value of its key. */
const keys: Record<string, () => void> = {
  Space: playOrPause,
  ArrowLeft: () => moveTo(playback.now() - 5),
  ArrowRight: () => moveTo(playback.now() + 5),
  KeyS: soundOnOrOff,
  KeyP: () => say({ type: 'ondel:tessik:palette' }),
  KeyR: () => say({ type: 'ondel:tessik:randomize' }),
  KeyM: () => openMenu(),
  Escape: () => openMenu(false),
}

/** Does what a key stands for; false when it stands for nothing. */
const press = ({ code, ctrlKey, altKey, metaKey }: KeyInput): boolean => {
  if (ctrlKey || altKey || metaKey || !Object.hasOwn(keys, code)) return false
  keys[code]()
  return true
}

/** Buttons and boxes keep Space and the arrows for themselves. */
const isTaken = (target: Element, code: string): boolean =>
  target.matches('select') ||
  (target.matches('button, input:not(#seek)') && (code === 'Space' || code.startsWith('Arrow')))

addEventListener('keydown', (event) => {
  if (!isTaken(event.target as Element, event.code) && press(event)) event.preventDefault()
})

byId('settings').addEventListener('input', ({ target }) => {
  const { name } = target as HTMLInputElement
  if (['language', 'style', 'fit'].includes(name)) return sendSong()
  sendDrawing()
  sendClock()
})
byId('seek').addEventListener('input', ({ target }) => moveTo(Number((target as HTMLInputElement).value)))
for (const button of document.querySelectorAll('button')) button.addEventListener('click', keys[button.value])

offer('looks', looks)
choose(looks[0].id)
document.querySelector<HTMLInputElement>('[name=still]')!.checked = matchMedia(
  '(prefers-reduced-motion: reduce)',
).matches
showSong(songIn('ja').lines, duration)
playOrPause()
setInterval(() => {
  if (!playback.isPlaying()) return
  if (playback.now() === duration) playback.play(false)
  follow()
}, 250)
