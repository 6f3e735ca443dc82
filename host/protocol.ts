/**
 * Everything that crosses the channel between the page and the window that embeds it. A message is one flat
 * record: its `type` and the fields beside it. What arrives is checked and put in order here, once: the rest
 * of the bridge can rely on these types, except where they say `unknown`.
 */
import { fieldsOf, finite } from './outside-data'

/** A line of lyric as the host times it, in seconds of the song. */
export interface HostLine {
  text: string
  start: number
  end: number
}

/** What the host asks to see. Each build lays its preferences over the earlier ones. */
export interface Preferences {
  /** "cinema" keeps 16:9; anything else follows the window. */
  fit?: string
  themeScenesOnly?: boolean
  randomComposition?: boolean
  unifiedComposition?: boolean
  /** A style of the engine's own in place of a look. */
  originalStyle?: string
  look?: string
  extraExpressions?: boolean
}

/** A song to plan. Only the list itself has been checked: planning takes the rest as it comes. */
export interface BuildInput {
  lines: HostLine[]
  title?: string
  artist?: string
  seed?: number
  style?: string
  duration?: number
  scenePack?: unknown
  preferences?: Preferences
}

export interface RenderSettings {
  fps: number
  quality: 'full' | 'lite' | 'auto'
  steppedMotion: boolean
  pressureReduced: boolean
  transparent: boolean
}

/** Where playback stood at a moment of the host's wall clock. */
export interface ClockPacket {
  positionMs: number
  /** Since the epoch. */
  sampledAtMs: number
  /** Added to the position; may be negative. */
  offsetMs: number
  playbackRate: number
  playing: boolean
  /** The time from frame to frame; 0 draws as often as the display shows, null not at all. */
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
  fast: boolean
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

/** Hands on what the embedding window says, and nobody else. */
export const onHostMessage = (take: (message: HostMessage) => void): void => {
  addEventListener('message', ({ source, data }) => {
    const message = source === parent ? readMessage(data) : null
    if (message) take(message)
  })
}

// The page cannot know its host's origin, and tells nothing that its host may not know.
export const send = (message: PageMessage): void => parent.postMessage(message, '*')
