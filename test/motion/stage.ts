/*
 * Renders one moment of a cut at quarter size and hands back the pixels, together with two
 * measures for comparing them. shoot resets the one shared canvas, wraps it in strict, builds an
 * environment from the fixed plan and the usual cut, runs the callback and then checks that it
 * left canvas and clock as found. The callback has to finish synchronously, since the checks and
 * the pixel copy follow at once.
 */
import type { Ctx, Cut, DrawEnv, Plan } from '../../src/contract'
import { mk } from '../../src/core'
import { coreEntrances, coreExits, coreHolds } from '../../src/motion'
import { ENTER, registerCore } from '../../src/registry'
import { makeEnv } from '../../src/render/environment'
import { STYLES } from '../../src/styles'

// The cut entrance stands for the whole core set: if it is there, holds and exits count as
// registered too.
if (!ENTER.cut) {
  registerCore('enter', coreEntrances)
  registerCore('hold', coreHolds)
  registerCore('exit', coreExits)
}

/** A quarter of a full-HD frame. */
export const SCALE = 0.25
/**
 * The hint suits a canvas that is read back after each shot.
 */
const surface = mk(1920 * SCALE, 1080 * SCALE).getContext('2d', { willReadFrequently: true })!

/** Surfaces that refuse numbers which are none, and count what is saved and not restored. */
export const strict = (ctx: Ctx, state: { depth: number }): Ctx =>
  new Proxy(ctx, {
    get(_, key) {
      // Read from the real context, not the proxy: canvas attributes are accessors that throw on a
      // foreign receiver.
      const value = Reflect.get(ctx, key)
      if (typeof value !== 'function') return value
      return (...args: unknown[]) => {
        // A canvas quietly ignores many calls with NaN or Infinity; throwing makes a bad
        // calculation visible where it happens.
        if (args.some((arg) => typeof arg === 'number' && !Number.isFinite(arg))) {
          throw new Error(`${String(key)}(${args})`)
        }
        if (key === 'save') state.depth++
        if (key === 'restore') state.depth--
        return value.apply(ctx, args)
      }
    },
    set(_, key, value) {
      // Strings pass, because Number.isNaN is true for nothing but NaN itself.
      if (Number.isNaN(value)) throw new Error(`${String(key)} = ${value}`)
      return Reflect.set(ctx, key, value)
    },
  })

export const plan = {
  W: 1920,
  H: 1080,
  fps: 24,
  style: STYLES.noir,
  fx: { motion: 0.7, glitch: 1 },
  cuts: [] as Cut[],
  beats: [] as number[],
} as Plan

const usual = {
  words: [],
  seed: 77,
  dur: 4,
  inDur: 0.6,
  outDur: 0.5,
  stagger: 0.1,
  enter: 'cut',
  hold: 'still',
  exit: 'cut',
}

/** Draws `lt` seconds into a cut, and returns the pixels with whatever `draw` gives. */
export const shoot = <R>(
  cut: Partial<Cut>,
  lt: number,
  draw: (env: DrawEnv) => R,
  pass: DrawEnv['pass'] = 'main',
) => {
  const state = { depth: 0 }
  const { width, height } = surface.canvas
  // Clears pixels, matrix and saved states, so a shot that threw half way cannot affect the next.
  surface.reset()
  surface.scale(SCALE, SCALE)
  const env = makeEnv(strict(surface, state), plan, { ...usual, ...cut } as Cut, STYLES.noir.schemes[0], {
    pass,
    passColor: pass === 'main' ? null : '#FF0000',
    t: lt,
    lt,
    ltb: lt,
    step: Math.floor(lt * 12),
    scale: SCALE,
    allowFilter: true,
    energy: null,
    beat: null,
  })
  const result = draw(env)
  const matrix = surface.getTransform()
  // A missing restore leaves the depth positive, one too many makes it negative; either is caught.
  if (state.depth || matrix.a !== SCALE || matrix.b || matrix.e)
    throw new Error('the surface was left changed')
  if (env.lt !== lt) throw new Error('the clock was left changed')
  // getImageData copies, so earlier pictures stay valid when the canvas is used again.
  return { result, pixels: surface.getImageData(0, 0, width, height).data }
}

/** How many pixels hold any ink. */
export const ink = (pixels: Uint8ClampedArray) => {
  let count = 0
  // Looks at alpha alone, the fourth byte of each pixel, so black counts as ink too.
  for (let i = 3; i < pixels.length; i += 4) if (pixels[i]) count++
  return count
}

/** The largest difference between two pictures, from 0 to 255. */
export const difference = (a: Uint8ClampedArray, b: Uint8ClampedArray) => {
  let most = 0
  // Both pictures must be of one size: a missing byte in the second would turn the result into
  // NaN.
  for (let i = 0; i < a.length; i++) most = Math.max(most, Math.abs(a[i] - b[i]))
  return most
}
