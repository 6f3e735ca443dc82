import type { LyricSource } from '../src/contract'
import type { BuildInput, HostLine } from './protocol'

/** The text of a line as sent: its stars, slashes and bars are shown, not read as marks. */
export const textOf = (line: Partial<HostLine> | null | undefined): string => String(line?.text ?? '')

const finite = (value: unknown): value is number => Number.isFinite(value)

/**
 * The host's lines at the host's times. A line without a start begins where the one before it ended, one
 * without an end has no length: every line keeps its place.
 */
export const hostLyric = ({ lines, duration }: BuildInput): LyricSource => {
  const starts: number[] = []
  const ends: number[] = []
  for (const line of lines) {
    const start = finite(line?.start) ? line.start : (ends.at(-1) ?? 0)
    starts.push(start)
    ends.push(finite(line?.end) ? line.end : start)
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
    computeTiming: () => ({ starts, ends, duration: Math.max(finite(duration) ? duration : 0, ...ends) }),
  }
}
