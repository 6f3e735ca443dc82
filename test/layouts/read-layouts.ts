/** What a layout writes on the picture, for tests of single rules. */
import type { BBox, Cut, DrawEnv, GlyphLogEntry, LayoutEntry, Params, Plan } from '../../src/contract'
import { rng } from '../../src/core'
import { completeParams, MIDDLE } from '../../src/params'
import { renderLayout } from '../../src/render/layout-clock'
import { STYLES } from '../../src/styles'
import { glyphCount } from '../../src/text'
import { SCALE, shoot } from '../motion/stage'

export interface Scene extends Partial<Omit<Cut, 'params'>> {
  /** Instead of the middle of what the layout's plan draws. */
  params?: Params
  W?: number
  H?: number
  /** Seconds into a cut of 4. */
  at?: number
  pass?: DrawEnv['pass']
  /** The rest of the song. */
  plan?: Partial<Plan>
}

export const TALL = { W: 1080, H: 1920 }

/** The glyphs that a layout draws in the main pass, in design pixels, and the box that it answers with. */
export const drawn = (
  entry: LayoutEntry,
  text: string,
  { params = {}, W = 1920, H = 1080, at = 2, pass, plan, ...cut }: Scene = {},
) => {
  const input = { text, n: glyphCount(text), W, H, dur: 4 }
  const whole = completeParams(entry, params, () => entry.plan(MIDDLE, input, STYLES.noir))
  const glyphLog: GlyphLogEntry[] = []
  const given = { text, lineText: text, words: [], note: null, line: 4, start: 83.456, ...cut, params: whole }
  const draw = (env: DrawEnv) =>
    renderLayout(entry, env.derive({ W, H, glyphLog, plan: { ...env.plan, ...plan } }))
  const { result } = shoot(given, at, draw, pass)
  const glyphs = glyphLog.map(({ ch, px, color, m }) => {
    return { ch, px, color, x: Math.round(m[4] / SCALE), y: Math.round(m[5] / SCALE) }
  })
  return { glyphs, read: glyphs.map(({ ch }) => ch).join(''), box: result as BBox | null }
}

/** What is read from top to bottom, or in columns from left to right. */
export const linesOf = (entry: LayoutEntry, text: string, scene: Scene = {}, axis: 'x' | 'y' = 'y') => {
  const lines = new Map<number, string>()
  for (const glyph of drawn(entry, text, scene).glyphs) {
    lines.set(glyph[axis], (lines.get(glyph[axis]) ?? '') + glyph.ch)
  }
  return [...lines].sort(([a], [b]) => a - b).map(([, line]) => line)
}

/** How many values a plan takes: one more or fewer changes everything that the song draws afterwards. */
export const valuesTaken = (
  entry: LayoutEntry,
  text: string,
  { W = 1920, H = 1080, style = 'noir' } = {},
) => {
  const random = rng(5)
  const after = Array.from({ length: 16 }, rng(5))
  entry.plan(random, { text, n: glyphCount(text), W, H, dur: 4 }, STYLES[style])
  return after.indexOf(random())
}
