import { caches, MIB } from '../src/core'

type Limits = [entries: number, bytes?: number]

/** What a page that runs for hours may keep: usually, and when memory is short. */
const LIMITS: Record<string, { normal: Limits; tight: Limits }> = {
  glyphs: { normal: [256, 6 * MIB], tight: [96, 2 * MIB] },
  'glyph tints': { normal: [1024, 6 * MIB], tight: [256, 2 * MIB] },
  // Paper weighs 2 MiB and more. Refused, it would be made anew for every ground, each time with other grain.
  paper: { normal: [2, 4 * MIB], tight: [1, 4 * MIB] },
  // One backdrop may lay three plates over each other in every frame.
  plates: { normal: [12, 120 * MIB], tight: [3, 120 * MIB] },
  tiles: { normal: [40], tight: [12] },
  sprites: { normal: [40], tight: [16] },
}

/** Sets the limits, and drops at once what exceeds them. */
export const limitCaches = (pressureReduced: boolean): void => {
  for (const [name, { normal, tight }] of Object.entries(LIMITS)) {
    caches.get(name)!.limit(...(pressureReduced ? tight : normal))
  }
}

/** What the next song needs as well. All else was painted in the colours and sizes of one song. */
const LASTING = new Set([
  'glyphs',
  'glyph tints',
  'paper',
  'advance widths',
  'crossing strokes',
  'language faces',
  'string hashes',
])

export const clearScenery = (): void => {
  for (const [name, cache] of caches) if (!LASTING.has(name)) cache.clear()
}

export const clearCaches = (): void => {
  for (const cache of caches.values()) cache.clear()
}
