import type {
  Cut,
  DrawEnv,
  GlyphFn,
  GlyphOp,
  LyricItem,
  MotionEntry,
  TextItem,
  TreatEntry,
} from '../../src/contract'
import { combineChar } from '../../src/glyphs'
import { MIDDLE } from '../../src/params'
import { measured } from '../../src/text'
import { shoot } from '../motion/stage'

/** An item as recipes get it. Japanese glyphs are as wide as they are high. */
export const lyricItem = (fields: Partial<TextItem> = {}): LyricItem => ({
  text: '夜空に響く',
  font: 'gothic_bold',
  size: 100,
  x: 960,
  y: 540,
  color: '#FFFFFF',
  alpha: 1,
  blur: 0,
  rot: 0,
  skew: 0,
  sx: 1,
  sy: 1,
  track: 0,
  seed: 5,
  delay: 0,
  charFn: null,
  charFns: [],
  pieceFns: [],
  ...fields,
})

/** An environment `lt` seconds into a cut. Nothing that it draws is looked at. */
export const envAt = (lt = 0, cut: Partial<Cut> = {}, fields: Partial<DrawEnv> = {}): DrawEnv =>
  Object.assign(shoot({ text: '夜空に響く', ...cut }, lt, (env) => env.derive({})).result, fields)

const times = { dur: 4, inDur: 0.6, outDur: 0.5 }

/** An item after one recipe, which a treatment's middling params or the motion's progress `p` go to. */
export const after = (
  entry: TreatEntry | MotionEntry | undefined,
  p: number,
  fields: Partial<TextItem> = {},
  env = envAt(1.5),
): LyricItem => {
  const it = lyricItem(fields)
  if (!entry) throw new Error('There is no such recipe')
  if ('plan' in entry) entry.apply(env, it, entry.plan?.(MIDDLE, env.st) ?? {})
  else (entry as MotionEntry).apply(env, it, p, times)
  it.charFn = combineChar(it.charFns) // as `mainDraw` does before the hooks run
  return it
}

/** What a glyph function, or all of an item's, asks for each glyph. */
export const opsOf = (it: LyricItem, fn: GlyphFn | null = combineChar(it.charFns)): (GlyphOp | null)[] => {
  const { lay } = measured(it)
  return lay.map((g) => fn?.(g.i, g, lay.N) ?? null)
}
