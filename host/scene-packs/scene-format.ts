/** Scene packs come from outside: everything about them is checked here, before anything is drawn or kept. */
import { clamp, sum } from '../../src/core'
import { fieldsOf, finite } from '../outside-data'

/** The numbers that each type of layer takes, beside its place, its turn and its opacity. */
const LAYER_NUMBERS = {
  circle: ['radius'],
  ellipse: ['width', 'height'],
  rect: ['width', 'height'],
  line: ['width', 'height', 'strokeWidth'],
  polygon: [],
  text: ['fontSize'],
  particles: ['count', 'radius', 'width', 'height'],
} as const

/**
 * One shape. `x` and `width` are fractions of the frame's width, `y` and `height` of its height, other
 * lengths of its short side; angles are in radians. The numbers that its type takes are there, the others may
 * not be.
 */
export interface Layer {
  type: keyof typeof LAYER_NUMBERS
  x: number
  y: number
  rotation: number
  opacity: number
  /** "transparent", "#RRGGBB" or the name of a colour of the scheme. */
  color?: unknown
  stroke?: unknown
  strokeWidth: number
  radius: number
  width: number
  height: number
  points: [x: number, y: number][]
  text: string
  fontSize: number
  count: number
  motion: Motion
}

interface Motion {
  /** Radians of drift a second, and where the drift begins. */
  speed: number
  phase: number
  floatX: number
  floatY: number
  /** Radians a second. */
  spin: number
}

export interface Scene {
  id: string
  title: string
  /** In drawing order; null stands for a layer that cannot be drawn. */
  layers: (Layer | null)[]
}

export interface ScenePack {
  /** Every cut gets a scene; otherwise every third pair of lines does. */
  everywhere: boolean
  scenes: Scene[]
}

const MAX_SIZE = 128 * 1024
const MAX_PARTICLES = 2000
const ID = /^[a-z][a-z0-9_-]{0,31}$/
const AT_REST: Motion = { speed: 0, phase: 0, floatX: 0, floatY: 0, spin: 0 }

const isPoint = (value: unknown) => Array.isArray(value) && finite(value[0]) && finite(value[1])

/** The pack as text, or nothing when it is no plain data or too large. */
export const packText = (pack: unknown): string | undefined => {
  let values = 0
  const counted = (_key: string, value: unknown) => {
    // A list may claim any length: better to stop at the first value too many than to write them all.
    if (++values > MAX_SIZE) throw new RangeError('too large')
    return value
  }
  try {
    const text = JSON.stringify(pack, counted)
    return text.length <= MAX_SIZE ? text : undefined
  } catch {
    return undefined
  }
}

const readLayer = (value: unknown): Layer | null => {
  const layer = fieldsOf(value)
  const type = layer.type as Layer['type']
  if (!Object.hasOwn(LAYER_NUMBERS, type)) return null
  const numbers = ['x', 'y', 'rotation', 'opacity', ...LAYER_NUMBERS[type]]
  if (layer.stroke) numbers.push('strokeWidth')
  const motion = { ...AT_REST, ...fieldsOf(layer.motion) }
  const whole =
    numbers.every((name) => finite(layer[name])) &&
    Object.keys(AT_REST).every((name) => finite(motion[name as keyof Motion])) &&
    (type !== 'polygon' || (Array.isArray(layer.points) && layer.points.every(isPoint))) &&
    (type !== 'text' || typeof layer.text === 'string')
  return whole ? ({ ...layer, motion } as unknown as Layer) : null
}

/** So that no frame stalls, a scene that asks for too many particles gets fewer, in every layer alike. */
const thinnedOut = (layers: Scene['layers']): Scene['layers'] => {
  const countOf = (layer: Layer | null) =>
    layer?.type === 'particles' ? Math.ceil(clamp(layer.count, 0, MAX_PARTICLES)) : 0
  const share = Math.min(1, MAX_PARTICLES / sum(layers.map(countOf)))
  return layers.map((layer) => layer && { ...layer, count: Math.floor(countOf(layer) * share) })
}

const readScene = (value: unknown): Scene => {
  const { id, title, layers } = fieldsOf(value)
  const named = typeof id === 'string' && ID.test(id) && typeof title === 'string' && title !== ''
  if (!named || !Array.isArray(layers) || layers.length > 64) throw new Error('Invalid Sorvane scene')
  return { id, title, layers: thinnedOut(layers.map(readLayer)) }
}

/** The pack in a text, whole. */
export const readPack = (text: string | undefined): ScenePack => {
  const { schemaVersion, mode, scenes } = fieldsOf(text && JSON.parse(text))
  const sound = schemaVersion === 1 && Array.isArray(scenes) && scenes.length >= 1 && scenes.length <= 12
  if (!sound) throw new Error('Invalid Sorvane pack')
  return { everywhere: mode === 'only', scenes: scenes.map(readScene) }
}
