import { caches, MIB } from '../src/core'

type Limits = [entries: number, bytes: number]

/** What each of the engine's surface caches may hold in a page that runs for hours: usually, and when memory is short. */
const LIMITS: Record<string, { normal: Limits; tight: Limits }> = {
  glyphs: { normal: [256, 6 * MIB], tight: [96, 2 * MIB] },
  'glyph tints': { normal: [1024, 6 * MIB], tight: [256, 2 * MIB] },
  // One paper of a full frame weighs 2 MiB. Were it refused, it would be made anew, with other grain, for every frame.
  paper: { normal: [2, 4 * MIB], tight: [1, 4 * MIB] },
}

/** Sets the limits; shrinking drops at once what is too much. */
export const limitCaches = (pressureReduced: boolean): void => {
  for (const [name, { normal, tight }] of Object.entries(LIMITS)) {
    caches.get(name)!.limit(...(pressureReduced ? tight : normal))
  }
}

export const clearCaches = (): void => {
  for (const cache of caches.values()) cache.clear()
}
