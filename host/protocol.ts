/**
 * The messages between the engine's page and the window that embeds it; `docs/reference.md` describes them
 * for hosts. A message is one flat object: its `type` and the fields beside it. Incoming messages are
 * validated here, once, so the rest of the bridge can rely on these types, except where they say `unknown`.
 */
import { fieldsOf, finite } from './outside-data'

/** A line of lyric as the host times it, in seconds of the song. */
export interface HostLine {
  text: string
  start: number
  end: number
}

/** Merged with the preferences of earlier songs: one that is left out keeps its value. */
export interface Preferences {
  /** "cinema" keeps 16:9; anything else follows the window. */
  fit?: string
  /** Keeps a scene pack off the screen. */
  themeScenesOnly?: boolean
  /** This true, or the next false, picks recipes freely for every cut instead of from a small set. */
  randomComposition?: boolean
  unifiedComposition?: boolean
  /** One of the engine's styles, in place of a look. */
  originalStyle?: string
  /** The id of a look. */
  look?: string
  /** Adds the later packs of recipes. */
  extraExpressions?: boolean
}

/** A song to plan. Only the length of `lines` is validated here; planning gives the rest their defaults. */
export interface BuildInput {
  lines: HostLine[]
  title?: string
  artist?: string
  seed?: number
  /** While it stays the same, what "randomize" and "palette" changed is kept. It does not choose the style. */
  style?: string
  /** In seconds. */
  duration?: number
  scenePack?: unknown
  preferences?: Preferences
}

export interface RenderSettings {
  /** Animation steps a second, 1 to 240. */
  fps: number
  /** "full" stays at quality tier 0; "lite" always leaves out blurs and colour fringes. */
  quality: 'full' | 'lite' | 'auto'
  /** 12 drawings a second. */
  steppedMotion: boolean
  /** For low memory: smaller caches and a lower resolution. */
  pressureReduced: boolean
  transparent: boolean
}

/** The playback position, and when it was read. */
export interface ClockPacket {
  positionMs: number
  /** `Date.now()` at that moment. */
  sampledAtMs: number
  /** Added to the position; may be negative. */
  offsetMs: number
  playbackRate: number
  playing: boolean
  /** The time from frame to frame; 0 draws at the display's rate, null draws nothing. */
  frameIntervalMs: number | null
  /** False asks for reduced motion. */
  motion: boolean
}

export type HostMessage =
  | {
      type: 'ondel:tessik:hello' | 'ondel:tessik:randomize' | 'ondel:tessik:palette' | 'ondel:tessik:dispose'
    }
  | { type: 'ondel:tessik:project'; project: BuildInput }
  | { type: 'ondel:tessik:render-settings'; settings: RenderSettings }
  | { type: 'ondel:tessik:tier'; tier: unknown }
  | { type: 'ondel:tessik:clock'; clock: ClockPacket }
  | { type: 'ondel:tessik:menu-shortcut-binding'; accelerator: unknown }

export interface StyleEntry {
  id: string
  label: string
  description: string
  palette: { bg: string; fg: string; accent: string; ghostB: string }
}

export interface FrameStats {
  fps: number
  /** Mean over the frames of the last second or so. */
  drawMs: number
  /** The quality tier is above 0. */
  fast: boolean
  /** The quality tier: 0 is the best, 4 the fastest. */
  tier: number
}

/** A key press as the keyboard reports it. */
export type KeyInput = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'altKey' | 'shiftKey' | 'metaKey'>

export type PageMessage =
  | { type: 'ondel:tessik:ready'; styles: StyleEntry[] }
  | { type: 'ondel:tessik:rendered' | 'ondel:tessik:error' | 'ondel:tessik:back' }
  | { type: 'ondel:tessik:stats'; stats: FrameStats }
  | { type: 'ondel:tessik:composition'; style: string; seed: number }
  | { type: 'ondel:tessik:shortcut' | 'ondel:tessik:menu-shortcut'; input: KeyInput }

const MAX_LINES = 512

const asBuildInput = (value: unknown): BuildInput | null => {
  const { lines } = fieldsOf(value)
  return Array.isArray(lines) && lines.length <= MAX_LINES ? (value as BuildInput) : null
}

const asSettings = (value: unknown): RenderSettings | null => {
  const { fps, quality, steppedMotion, pressureReduced, transparent } = fieldsOf(value)
  if (!finite(fps) || fps < 1 || fps > 240) return null
  return {
    fps: Math.round(fps),
    quality: quality === 'full' || quality === 'lite' ? quality : 'auto',
    steppedMotion: steppedMotion === true,
    pressureReduced: pressureReduced === true,
    transparent: transparent === true,
  }
}

const asClock = (value: unknown): ClockPacket | null => {
  const { positionMs, sampledAtMs, offsetMs, playbackRate, playing, frameIntervalMs, motion } =
    fieldsOf(value)
  if (!finite(positionMs) || !finite(sampledAtMs) || !finite(offsetMs)) return null
  if (!finite(playbackRate) || playbackRate <= 0) return null
  return {
    positionMs,
    sampledAtMs,
    offsetMs,
    playbackRate,
    playing: Boolean(playing),
    frameIntervalMs: frameIntervalMs === null || finite(frameIntervalMs) ? frameIntervalMs : 0,
    motion: motion !== false,
  }
}

/** The message in a record, or null when there is none or it fails its check. */
export const readMessage = (data: unknown): HostMessage | null => {
  const fields = fieldsOf(data)
  const type = fields.type as HostMessage['type']
  switch (type) {
    case 'ondel:tessik:hello':
    case 'ondel:tessik:randomize':
    case 'ondel:tessik:palette':
    case 'ondel:tessik:dispose':
      return { type }
    case 'ondel:tessik:project': {
      const project = asBuildInput(fields.project)
      return project && { type, project }
    }
    case 'ondel:tessik:render-settings': {
      const settings = asSettings(fields.settings)
      return settings && { type, settings }
    }
    case 'ondel:tessik:clock': {
      const clock = asClock(fields.clock)
      return clock && { type, clock }
    }
    case 'ondel:tessik:tier':
      return { type, tier: fields.tier }
    case 'ondel:tessik:menu-shortcut-binding':
      return { type, accelerator: fields.accelerator }
    default:
      return null
  }
}

/** Passes on valid messages from the embedding window, and ignores all others. */
export const onHostMessage = (take: (message: HostMessage) => void): void => {
  addEventListener('message', ({ source, data }) => {
    const message = source === parent ? readMessage(data) : null
    if (message) take(message)
  })
}

// The page cannot know its host's origin, and sends nothing secret.
export const send = (message: PageMessage): void => parent.postMessage(message, '*')
