import { type Cache, caches, lastingCaches, MIB } from '../../src/core'
import { glyphs } from '../../src/glyphs'
import { plateCache, spriteCache, tileCache } from '../../src/kit'
import { paperCache } from '../../src/render/paper-and-grain'

type Limits = [entries: number, bytes?: number]

/** What a page that runs for hours may keep: usually, and when memory is short. */
const LIMITS: { cache: Cache; normal: Limits; tight: Limits }[] = [
  { cache: glyphs.map, normal: [256, 6 * MIB], tight: [96, 2 * MIB] },
  { cache: glyphs.tint, normal: [1024, 6 * MIB], tight: [256, 2 * MIB] },
  // Paper weighs 2 MiB and more. Refused, it would be made anew for every ground, each time with other grain.
  { cache: paperCache, normal: [2, 4 * MIB], tight: [1, 4 * MIB] },
  // One backdrop may lay three plates over each other in every frame.
  { cache: plateCache, normal: [12, 120 * MIB], tight: [3, 120 * MIB] },
  { cache: tileCache, normal: [40], tight: [12] },
  { cache: spriteCache, normal: [40], tight: [16] },
]

/** Sets the limits, and drops at once what exceeds them. */
export const limitCaches = (pressureReduced: boolean): void => {
  for (const { cache, normal, tight } of LIMITS) cache.limit(...(pressureReduced ? tight : normal))
}

/** Drops what was painted or measured for the song before. */
export const clearScenery = (): void => {
  for (const cache of caches) if (!lastingCaches.has(cache)) cache.clear()
}

export const clearCaches = (): void => {
  for (const cache of caches) cache.clear()
}
