import type { HostMessage, PageMessage, RenderSettings } from '../host/protocol'
import { preferencesFor } from './looks'
import type { Playback } from './playback'
import { songIn } from './song'

/** What to do with each message of the engine. */
export type Hear = { [T in PageMessage['type']]: (message: PageMessage & { type: T }) => void }

/** Puts the engine's document into a frame. Gives the function that talks to it. */
export const embed = (frame: HTMLIFrameElement, url: string, hear: Hear) => {
  addEventListener('message', ({ source, data }: MessageEvent<PageMessage>) => {
    if (source === frame.contentWindow) hear[data.type]?.(data as never)
  })
  frame.src = url // now that somebody listens
  // In its sandbox the document has no origin that one could name.
  return (message: HostMessage): void => frame.contentWindow?.postMessage(message, '*')
}

/** The settings as their form gives them: a box that is not ticked is missing. */
export interface Settings {
  language: string
  style: string
  fit: string
  quality: RenderSettings['quality']
  still?: string
  stepped?: string
  transparent?: string
}

/** What to show. The engine plans the song anew. */
export const projectMessage = ({ language, style, fit }: Settings, seed: number): HostMessage => ({
  type: 'ondel:tessik:project',
  // While the style stays the same, the engine keeps what it has randomised.
  project: { ...songIn(language), seed, style, preferences: { ...preferencesFor(style), fit } },
})

/** How to draw it, from the next frame on. */
export const drawingMessage = ({ quality, stepped, transparent }: Settings): HostMessage => ({
  type: 'ondel:tessik:render-settings',
  settings: {
    fps: 60,
    quality,
    steppedMotion: Boolean(stepped),
    pressureReduced: false,
    transparent: Boolean(transparent),
  },
})

/** Where the song stands. The engine goes on by itself from there, and wants to hear it now and then. */
export const clockMessage = ({ still }: Settings, playback: Playback): HostMessage => ({
  type: 'ondel:tessik:clock',
  clock: {
    positionMs: playback.now() * 1000,
    sampledAtMs: Date.now(),
    offsetMs: 0,
    playbackRate: 1,
    playing: playback.isPlaying(),
    frameIntervalMs: 1000 / 60,
    motion: !still,
  },
})
