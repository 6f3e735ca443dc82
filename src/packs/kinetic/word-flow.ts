/** Words set in lines as even as can be, each with a place of its own to move to. */
import type { FontKey } from '../../contract'
import { needsSpaces, sum } from '../../core'
import { widthOf } from '../../kit'

/** How wide a text is at size 1. */
export const emWidth = (text: string, font: FontKey, track = 0): number =>
  widthOf({ text, font, track, size: 100 }) / 100

const lineWidth = (line: number[], gap: number) => sum(line) + (line.length - 1) * gap

/** Every way to part n words into lines, by where the lines end: those with a short first line come first. */
const partitions = (n: number, lines: number, from = 0): number[][] => {
  if (lines === 1) return [[n]]
  const ends = Array.from({ length: n - from - lines + 1 }, (_, i) => from + 1 + i)
  return ends.flatMap((end) => partitions(n, lines - 1, end).map((rest) => [end, ...rest]))
}

interface Flow {
  size: number
  /** Of the block. */
  w: number
  h: number
  /** Each word's middle, from the middle of the block, its width and its line. */
  places: { x: number; y: number; w: number; li: number }[]
}

interface Setting {
  font: FontKey
  track?: number
  /** Line pitch, in em. */
  lead?: number
  /** Space between two words, in em. */
  space?: number
  maxLines?: number
  maxSize?: number
}

/** Sets at most eight words as large as the room allows. Another line must let them grow by a tenth. */
export const flowUnits = (
  units: readonly string[],
  maxW: number,
  maxH: number,
  { font, track = 0, lead = 1.22, space, maxLines = 4, maxSize = Number.POSITIVE_INFINITY }: Setting,
): Flow => {
  const gap = space ?? (needsSpaces(units.join(' ')) ? 0.32 : 0.08)
  const widths = units.map((unit) => emWidth(unit, font, track))
  const height = (count: number) => (count - 1) * lead + 1

  let best = { size: 0, wide: 0, lines: [] as number[][] }
  for (let count = 1; count <= Math.min(units.length, maxLines); count++) {
    const settings = partitions(units.length, count).map((ends) => {
      const parted = ends.map((end, i) => widths.slice(ends[i - 1] ?? 0, end))
      return { lines: parted, wide: Math.max(...parted.map((line) => lineWidth(line, gap))) }
    })
    const evenest = settings.reduce((a, b) => (b.wide < a.wide ? b : a))
    const largest = Math.min(maxW / evenest.wide, maxH / height(count), maxSize)
    if (largest > 1.1 * best.size) best = { ...evenest, size: largest }
  }

  const { size, wide, lines } = best
  const places = lines.flatMap((line, li) => {
    const y = (li - (lines.length - 1) / 2) * lead * size
    let pen = -lineWidth(line, gap) / 2
    return line.map((w) => {
      const x = pen + w / 2
      pen += w + gap
      return { x: x * size, y, w: w * size, li }
    })
  })
  return { size, w: wide * size, h: height(lines.length) * size, places }
}
