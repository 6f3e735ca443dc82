import type { AudioInfo, LineTiming, LyricLine, ParsedLyrics, Timing } from '../contract'
import { clamp } from '../core'

/**
 * Gives every line a start and an end: set by hand, else from the time tags when all lines have one, else
 * estimated from the lines' lengths, on the song's beat when its tempo is known.
 */
export const computeTiming = (
  { timing = {} }: { timing?: Partial<Timing> },
  { lines }: Pick<ParsedLyrics, 'lines'>,
  audio: AudioInfo | null = null,
): LineTiming => {
  const { bpm = 0, offset = 0.4, tail = 0.9, lineTimes = {}, useAudioLength = true } = timing
  const scale = timing.lineScale || 1
  const beat = bpm > 0 ? 60 / bpm : 0
  const timed = lines.every(({ lrc }) => lrc !== null)

  const estimate = ({ text, interlude, secs }: LyricLine, shortest: number): number => {
    if (interlude && secs) return secs
    const length = interlude ? 4 : clamp(0.8 + 0.17 * [...text].length, shortest, 5.2) * scale
    return beat ? Math.max(2, Math.round(length / beat)) * beat : length
  }

  const starts: number[] = []
  lines.forEach((line, i) => {
    const byHand = Number(lineTimes[i] ?? Number.NaN)
    const pause = line.gapBefore ? 2 * beat || 0.8 : 0
    if (Number.isFinite(byHand)) starts.push(byHand)
    else if (timed) starts.push(line.lrc ?? 0)
    else starts.push(i ? starts[i - 1] + estimate(lines[i - 1], 1.3) + pause : offset)
  })
  const ends = lines.map((line, i) =>
    i < lines.length - 1 ? Math.max(starts[i] + 0.35, starts[i + 1]) : starts[i] + estimate(line, 1.5),
  )

  const end = ends.at(-1)
  if (!audio?.duration || !useAudioLength) return { starts, ends, duration: (end ?? 3) + tail }
  return { starts, ends, duration: Math.max(audio.duration, end === undefined ? 1 : end + 0.2) }
}
