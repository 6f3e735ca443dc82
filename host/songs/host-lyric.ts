import type { LyricSource } from '../../src/contract'
import { clamp } from '../../src/core'
import { LATEST_MS } from '../frames/clock-anchor'
import { finite } from '../outside-data'
import type { BuildInput, HostLine } from '../protocol'

/**
 * The host's text as one line of glyphs. Its stars, slashes and bars are shown, not read as marks. It is
 * composed, for every code point is drawn by itself, and has nothing invisible, which would get a cell.
 */
export const oneLine = (text: unknown): string =>
  String(text ?? '')
    .replace(/\p{Default_Ignorable_Code_Point}/gu, '')
    .replace(/[\p{Cc}\p{Zl}\p{Zp}]+/gu, ' ')
    .normalize('NFC')

export const textOf = (line: Partial<HostLine> | null | undefined): string => oneLine(line?.text)

/** A time that the clock can reach. */
const timeOf = (seconds: unknown, otherwise: number): number =>
  finite(seconds) ? clamp(seconds, 0, LATEST_MS / 1000) : otherwise

/**
 * The host's lines at the host's times. A line without a start begins where the one before it ended, one
 * without an end has no length: every line keeps its place.
 */
export const hostLyric = ({ lines, duration }: BuildInput): LyricSource => {
  const starts: number[] = []
  const ends: number[] = []
  for (const line of lines) {
    const start = timeOf(line?.start, ends.at(-1) ?? 0)
    starts.push(start)
    ends.push(timeOf(line?.end, start))
  }
  return {
    parseLyrics: () => ({
      meta: {},
      lines: Array.from(lines, (line, src) => ({
        text: textOf(line),
        note: null,
        impact: false,
        emph: [],
        manual: null,
        gapBefore: false,
        src,
        lrc: starts[src],
      })),
    }),
    computeTiming: () => ({ starts, ends, duration: Math.max(timeOf(duration, 0), ...ends) }),
  }
}
