/** What the house's layouts tell about the song: the lines next to the one that is sung, and its time. */
import type { Cut, DrawEnv } from '../../src/contract'
import { clamp, padNumber } from '../../src/core'
import { furniture, isPort, shortSide } from '../../src/kit'
import { splitLines } from '../../src/text'

type Sung = Pick<DrawEnv, 'cut' | 'plan'>

/** The text as written, with its spaces, on one line. */
export const onOneLine = (text: string): string => text.replace(/[\r\n]+/g, ' ').trim()

/** The lyric in lines of about so many characters, in a tall frame of fewer. */
export const lyricIn = (env: DrawEnv, wide: number, tall = wide): string =>
  splitLines(onOneLine(env.cut.text), isPort(env) ? tall : wide)

const CARDS = new Set(['title', 'interlude'])

/** A lyric cut that has the frame to itself: where two share it, their neighbours stay out. */
const standsAlone = ({ companion }: Cut) => !companion
const isLyric = (cut: Cut) => standsAlone(cut) && !CARDS.has(cut.layout)

/** The line so many lines on, or back; empty where there is none. */
export const lineText = ({ cut, plan }: Sung, offset: number): string => {
  const found = plan.cuts.find((other) => isLyric(other) && other.line === cut.line + offset)
  return found ? onOneLine(found.lineText || found.text) : ''
}

/** How many lines the song has, cards aside. */
export const lineCount = ({ plan }: Sung): number =>
  Math.max(1, ...plan.cuts.filter(isLyric).map(({ line }) => line + 1))

/** From when to when the line is sung that the cut belongs to: an interlude behind it counts with it. */
export const lineSpan = ({ cut, plan }: Sung): { start: number; end: number } => {
  const cuts = [cut, ...plan.cuts.filter((other) => standsAlone(other) && other.line === cut.line)]
  return {
    start: Math.min(...cuts.map(({ start }) => start)),
    end: Math.max(...cuts.map(({ end }) => end)),
  }
}

/** How much of that time has passed, from 0 to 1. */
export const lineProgress = (env: Sung & Pick<DrawEnv, 'lt'>): number => {
  const { start, end } = lineSpan(env)
  return clamp((env.cut.start + env.lt - start) / Math.max(0.1, end - start))
}

/** 1:23 */
export const clock = (time: number): string => {
  const seconds = Math.max(0, time)
  return `${Math.floor(seconds / 60)}:${padNumber(seconds % 60)}`
}

export const captionSize = (env: DrawEnv): number => clamp(0.022 * shortSide(env), 13, 30)

/** Rules, marks and captions about the lyric, in the main pass only. */
export const houseBrush = (env: DrawEnv) => furniture(env, { size: captionSize(env) })
