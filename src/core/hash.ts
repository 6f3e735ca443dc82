import { cache, lasting } from './bounded-map'
import { lerp } from './math'

// Every seed and every variation in a picture comes from here: a changed bit changes every song.
// Keys are truncated to 32-bit integers, so -1 and 2 ** 32 - 1 are one key, and 2.9 is 2.

/** Hashes up to five whole numbers to an unsigned 32-bit one. */
export const h = (a = 0, b = 0, c = 0, d = 0, e = 0): number => {
  let x = 0x9e3779b9 ^ a
  x = Math.imul(x ^ (x >>> 16), 0x85ebca6b)
  x = (x + Math.imul((b | 0) + 0x632be5ab, 0xc2b2ae35)) | 0
  x = Math.imul(x ^ (x >>> 13), 0xc2b2ae35)
  x = (x + Math.imul((c | 0) + 0x5bd1e995, 0x27d4eb2f)) | 0
  x = Math.imul(x ^ (x >>> 15), 0x165667b1)
  x = (x + Math.imul((d | 0) + 0x1b873593, 0x85ebca6b)) | 0
  x = Math.imul(x ^ (x >>> 16), 0x27d4eb2f)
  x = (x + Math.imul((e | 0) + 0x68e31da4, 0x9e3779b1)) | 0
  x = Math.imul(x ^ (x >>> 15), 0x2c1b3c6d)
  x = Math.imul(x ^ (x >>> 12), 0x297a2d39)
  return (x ^ (x >>> 15)) >>> 0
}

/** Hashed into [0, 1). */
export const r = (a?: number, b?: number, c?: number, d?: number, e?: number): number =>
  h(a, b, c, d, e) / 0x100000000

/** Hashed into [-1, 1). */
export const rs = (a?: number, b?: number, c?: number, d?: number, e?: number): number =>
  2 * r(a, b, c, d, e) - 1

/** Hashed into [lo, hi). */
export const rr = (
  lo: number,
  hi: number,
  a?: number,
  b?: number,
  c?: number,
  d?: number,
  e?: number,
): number => lo + (hi - lo) * r(a, b, c, d, e)

/** One element of a list, or one character of a text, chosen by hash. */
export const pick = <T>(list: ArrayLike<T>, a?: number, b?: number, c?: number, d?: number): T =>
  list[Math.floor(r(a, b, c, d) * list.length) % list.length]

const known = lasting(cache<string, number>(4096))

/** Hashes a text to an unsigned 32-bit key for the functions above. Keep the number: don't hash per glyph. */
export const sid = (text: string): number => {
  const found = known.peek(text)
  if (found !== undefined) return found
  let x = 0x811c9dc5
  for (let i = 0; i < text.length; i++) x = Math.imul(x ^ text.charCodeAt(i), 0x01000193)
  known.set(text, x >>> 0)
  return x >>> 0
}

/** Smooth noise in [-1, 1) that passes through rs(seed, x) at every whole x. Feed it time × rate to drift. */
export const noise1 = (x: number, seed = 0): number => {
  const i = Math.floor(x)
  const f = x - i
  return lerp(rs(seed, i), rs(seed, i + 1), f * f * (3 - 2 * f))
}
