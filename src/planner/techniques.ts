import { decorParams } from '../choices'
import type { CutTech, LineOverride, StylePack } from '../contract'
import { h, rng } from '../core'
import { entryOf } from '../registry'
import { durs } from './durations'
import { layoutParams, paramsOf, registered } from './entries'
import type { Picks } from './picks'
import type { Shot } from './song'

/** What the user chose for cut k of a line. */
export const techOf = ({ cutTech, cutLayouts }: LineOverride, k: number): CutTech => {
  const tech = cutTech?.[k] ?? {}
  return tech.layout ? tech : { ...tech, layout: cutLayouts?.[k] }
}

/**
 * Lays the choices made for one cut over what was drawn for it. Each draws from a generator of its own, so
 * that no other cut changes.
 */
export const applyTech = (
  picks: Picks,
  tech: CutTech,
  shot: Shot,
  lineSeed: number,
  style: StylePack,
): void => {
  const salted = (salt: number) => rng(h(lineSeed, shot.k, salt))

  const layout = registered('layout', tech.layout)
  if (layout && !entryOf('layout', layout)?.special) {
    picks.layout = layout
    try {
      picks.params = layoutParams(layout, salted(91), shot, style)
    } catch {
      // It was not made for this text: it is drawn with the params of the layout it replaces.
    }
  }

  const enter = registered('enter', tech.enter)
  const exit = registered('exit', tech.exit)
  picks.enter = enter ?? picks.enter
  picks.exit = exit ?? picks.exit
  picks.hold = registered('hold', tech.hold) ?? picks.hold

  if (tech.decor !== undefined) {
    const decor = registered('decor', tech.decor)
    picks.decor = decor ? [decorParams(salted(92), decor)] : []
  }

  const treat = registered('treat', tech.treat)
  if (treat) {
    picks.treat = treat
    picks.treatP = paramsOf('treat', treat, salted(93), style)
  }
  const bg = registered('bg', tech.bg)
  if (bg) {
    picks.bg = bg
    picks.bgP = paramsOf('bg', bg, salted(94), style)
  }
  const cam = registered('cam', tech.cam)
  if (cam) {
    picks.cam = cam
    picks.camP = paramsOf('cam', cam, salted(95), style)
  }

  const [inDur, outDur] = durs(picks.enter, picks.exit, shot.dur, shot.n)
  if (enter) picks.inDur = inDur
  if (exit) picks.outDur = outDur
}
