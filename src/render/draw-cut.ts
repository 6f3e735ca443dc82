import type { BBox, Cut, DecorEntry, DrawEnv, GlyphLogEntry, LayoutEntry } from '../contract'
import { mk } from '../core'
import { completeParams, MIDDLE, NO_PARAMS } from '../params'
import { entryOf } from '../registry'
import { glyphCount } from '../text'
import { guarded } from './guard'
import { renderLayout } from './layout-clock'

const standIns = new WeakMap<Cut, Cut>()

/** The cut with whole params for its layout. It is one object for good: recipes remember things by cut. */
const wholeCut = (entry: LayoutEntry, { cut, W, H, st }: DrawEnv): Cut => {
  const params = completeParams(entry, cut.params ?? NO_PARAMS, () => {
    const { text, dur } = cut
    return entry.plan(MIDDLE, { text, n: glyphCount(text), W, H, dur }, st)
  })
  if (params === cut.params) return cut
  const known = standIns.get(cut)
  if (known?.params === params) return known
  const standIn = { ...cut, params }
  standIns.set(cut, standIn)
  return standIn
}

const drawLayout = (env: DrawEnv): BBox | null => {
  const { ctx, cut } = env
  const entry = entryOf('layout', cut.layout) ?? entryOf('layout', 'center')
  if (!entry) return null
  const render = () => {
    const whole = wholeCut(entry, env)
    return renderLayout(entry, whole === cut ? env : env.derive({ cut: whole }))
  }
  return guarded(ctx, render, 'layout', cut.layout)
}

/** The lyric's letters as the exit begins, read off a drawing that nobody sees. */
const lettersBeforeExit = (env: DrawEnv): GlyphLogEntry[] => {
  const { cut } = env
  const glyphLog: GlyphLogEntry[] = []
  const lt = cut.dur - cut.outDur
  const moment = { t: cut.start + lt, lt, ltb: lt, step: 0, pIn: 1, pOut: 0, energy: null, beat: null }
  const unseen = { ctx: mk(1, 1).getContext('2d')!, pass: 'main', hideText: true, glyphLog } as const
  drawLayout(env.derive({ ...moment, ...unseen }))
  return glyphLog.filter(({ ch, a }) => a > 0.5 && cut.text.includes(ch))
}

const resting = new WeakMap<Cut, GlyphLogEntry[]>()

/** The same, once for a cut, and only when an accent asks. */
const restingLetters = (env: DrawEnv): GlyphLogEntry[] => {
  if (!resting.has(env.cut)) resting.set(env.cut, lettersBeforeExit(env))
  return resting.get(env.cut)!
}

const drawAccents = (env: DrawEnv, layer: DecorEntry['layer'], box: BBox | null) => {
  for (const pick of env.cut.decor ?? []) {
    const entry = entryOf('decor', pick.id)
    if (entry?.layer === layer) guarded(env.ctx, () => entry.draw(env, box, pick, () => restingLetters(env)))
  }
}

/** Draws a cut in one pass: the accents behind, the lyric, and those in front, which stand around its box. */
export const drawCut = (env: DrawEnv, accents = true): void => {
  if (accents && env.layer !== 'front') drawAccents(env, 'back', null)
  if (env.layer === 'back') return
  const box = drawLayout(env)
  if (accents) drawAccents(env, 'front', box)
}
