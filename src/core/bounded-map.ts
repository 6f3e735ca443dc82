import { shrink } from './surface'

/** One mebibyte, the unit of cache limits. */
export const MIB = 1 << 20

/** What a surface weighs, in bytes. */
export const surfaceBytes = (surface: { width: number; height: number }): number =>
  surface.width * surface.height * 4

interface Entry<K, V> {
  key: K
  value: V
  bytes: number
  older?: Entry<K, V>
  newer?: Entry<K, V>
}

/**
 * A map that stays within a number of entries and a total weight by dropping what was used longest ago.
 * `get` counts as use, `has` and `peek` don't: a map that is only peeked into drops first what came first.
 */
export class TessikLruMap<K, V> {
  /** The total weight of what is stored. */
  bytes = 0
  private readonly stored = new Map<K, Entry<K, V>>()
  // The order of use is a chain through the entries: moving a key within a Map costs five times as much.
  private oldest?: Entry<K, V>
  private newest?: Entry<K, V>
  private maxEntries: number
  private maxBytes: number
  private readonly weight: (value: V) => number
  private readonly onDrop?: (value: V) => void

  /**
   * `onDrop` frees what a value holds. It is called by `clear` and `limit`, which belong between two
   * pictures, and never by `set`: the picture being drawn may still need what `set` pushes out.
   */
  constructor(
    maxEntries: number,
    maxBytes = Number.POSITIVE_INFINITY,
    weight: (value: V) => number = () => 0,
    onDrop?: (value: V) => void,
  ) {
    this.maxEntries = maxEntries
    this.maxBytes = maxBytes
    this.weight = weight
    this.onDrop = onDrop
  }

  get size(): number {
    return this.stored.size
  }

  has(key: K): boolean {
    return this.stored.has(key)
  }

  peek(key: K): V | undefined {
    return this.stored.get(key)?.value
  }

  get(key: K): V | undefined {
    const entry = this.stored.get(key)
    if (entry && entry !== this.newest) {
      this.unlink(entry)
      this.append(entry)
    }
    return entry?.value
  }

  /** What is stored under the key, else what `make` returns, stored if it fits. */
  getOrMake(key: K, make: () => V): V {
    const found = this.get(key)
    if (found !== undefined) return found
    const value = make()
    this.set(key, value)
    return value
  }

  /** Stores a value as the newest. One too heavy for the map is not kept, and neither is its predecessor. */
  set(key: K, value: V): void {
    this.delete(key)
    const bytes = Math.max(0, this.weight(value))
    if (bytes > this.maxBytes) return
    const entry: Entry<K, V> = { key, value, bytes, older: undefined, newer: undefined }
    this.stored.set(key, entry)
    this.append(entry)
    this.bytes += bytes
    this.trim()
  }

  delete(key: K): boolean {
    const entry = this.stored.get(key)
    if (!entry) return false
    this.unlink(entry)
    this.bytes -= entry.bytes
    return this.stored.delete(key)
  }

  clear(): void {
    if (this.onDrop) for (const value of this.values()) this.onDrop(value)
    this.stored.clear()
    this.oldest = this.newest = undefined
    this.bytes = 0
  }

  /** Sets new limits and drops at once what exceeds them. */
  limit(entries: number, bytes = Number.POSITIVE_INFINITY): void {
    this.maxEntries = entries
    this.maxBytes = bytes
    this.trim(this.onDrop)
  }

  /** Drops the oldest until the map keeps its limits. */
  trim(onDrop?: (value: V) => void): void {
    while (this.oldest && (this.size > this.maxEntries || this.bytes > this.maxBytes)) {
      const { key, value } = this.oldest
      this.delete(key)
      onDrop?.(value)
    }
  }

  /** Oldest first, like `values` and `forEach`. */
  *entries(): IterableIterator<[K, V]> {
    for (let entry = this.oldest; entry; entry = entry.newer) yield [entry.key, entry.value]
  }

  *values(): IterableIterator<V> {
    for (const [, value] of this.entries()) yield value
  }

  forEach(visit: (value: V, key: K) => void): void {
    for (const [key, value] of this.entries()) visit(value, key)
  }

  private append(entry: Entry<K, V>): void {
    entry.older = this.newest
    entry.newer = undefined
    if (this.newest) this.newest.newer = entry
    else this.oldest = entry
    this.newest = entry
  }

  private unlink({ older, newer }: Entry<K, V>): void {
    if (older) older.newer = newer
    else this.oldest = newer
    if (newer) newer.older = older
    else this.newest = older
  }
}

/** What the host does with a cache, whatever it holds. */
export type Cache = Pick<TessikLruMap<unknown, unknown>, 'size' | 'bytes' | 'limit' | 'clear'>

/** Every cache of the engine. */
export const caches = new Set<Cache>()

/** Makes a bounded map that the host finds in `caches`. */
export const cache = <K, V>(
  ...limits: ConstructorParameters<typeof TessikLruMap<K, V>>
): TessikLruMap<K, V> => {
  const map = new TessikLruMap<K, V>(...limits)
  caches.add(map)
  return map
}

/** The same for pictures, by a key that names every colour and size they depend on. */
export const pictureCache = (
  most: number,
  bytes = Number.POSITIVE_INFINITY,
  weigh = surfaceBytes,
): TessikLruMap<string, HTMLCanvasElement> => cache(most, bytes, weigh, shrink)

/** The caches that the next song needs as well: nothing in them has one song's colours or sizes. */
export const lastingCaches = new Set<Cache>()

export const lasting = <C extends Cache>(made: C): C => {
  lastingCaches.add(made)
  return made
}
