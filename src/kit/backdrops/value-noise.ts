import { lerp, noise1 } from '../../core'

/** Hashes a point of the grid into [0, 1); fractions are cut off. */
export const hash2 = (x: number, y: number, seed: number): number => {
  let h = Math.imul(x, 374761393) + Math.imul(y, 668265263) + Math.imul(seed, 144665)
  h = Math.imul(h ^ (h >>> 13), 1274126177)
  return ((h ^ (h >>> 16)) >>> 0) / 0x100000000
}

/** Smooth noise over the plane in [0, 1), which passes through `hash2` at every whole point. */
export const noise2 = (x: number, y: number, seed: number): number => {
  const i = Math.floor(x)
  const j = Math.floor(y)
  const fx = x - i
  const fy = y - j
  const u = fx * fx * (3 - 2 * fx)
  const above = lerp(hash2(i, j, seed), hash2(i + 1, j, seed), u)
  const below = lerp(hash2(i, j + 1, seed), hash2(i + 1, j + 1, seed), u)
  return lerp(above, below, fy * fy * (3 - 2 * fy))
}

/** The same with finer and fainter noise over it, still 0 to 1. */
export const fbm2 = (x: number, y: number, seed: number, octaves = 3): number => {
  let sum = 0
  let all = 0
  for (let i = 0, a = 0.5, f = 1; i < octaves; i++, a /= 2, f *= 2.03) {
    sum += a * noise2(x * f, y * f, seed + 101 * i)
    all += a
  }
  return sum / all
}

/** `noise1` with finer and fainter noise over it, -1 to 1. */
export const fbm1 = (x: number, seed: number, octaves = 3): number => {
  let sum = 0
  let all = 0
  for (let i = 0, a = 0.5, f = 1; i < octaves; i++, a /= 2, f *= 2.1) {
    sum += a * noise1(x * f, seed + 53 * i)
    all += a
  }
  return sum / all
}
