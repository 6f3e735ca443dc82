import type { DecorParams, Rng } from '../contract'

/** Accents made of many small marks have more than one to three of them. */
const MORE: Record<string, number> = { shapes: 3, sparks: 4 }

/** What an accent looks like this time. Drawn in this order: moving a line changes every song. */
export const decorParams = (rng: Rng, id: string): DecorParams => {
  const seed = rng.int(1, 1e9)
  const n = rng.int(1, 3) + (MORE[id] ?? 0)
  const right = rng.chance(0.5)
  const low = rng.chance(0.5)
  const accent = rng.chance(0.4)
  const corner = rng.chance(0.5)
  const big = rng.chance(0.4)
  const mode = rng.pick(['count', 'index'])
  const from = rng.int(0, 20)
  const to = rng.int(30, 999)
  const v = rng.int(0, 5)
  const r = rng()
  return { id, seed, n, right, low, accent, corner, big, mode, from, to, v, r }
}
