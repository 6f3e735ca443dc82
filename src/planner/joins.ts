/*
 * Decides whether a cut is joined to the one before, and by a transition or a morph. After the
 * test of whether the two touch, a locked cut's join comes first, then a morph in a unified song,
 * then a repeat's transition, then a choice by hand or a draw. A technique may still replace or
 * remove the result. A join that remains also changes the previous cut, which must therefore be
 * the last one in the plan.
 */
import { pickTrans } from '../choices'
import type { Cut, CutTech, LockedCut, Rng, StylePack } from '../contract'
import { clamp, h, rng } from '../core'
import { entryOf } from '../registry'
import { paramsOf, registered } from './entries'
import type { Join } from './picks'
import type { Line, Shot, Song } from './song'
import type { Remembered } from './unify'

/**
 * The upper limit keeps a transition below half of its cut: one of 0.5 seconds on a cut of 0.8 is
 * held to 0.36.
 */
const joinBy = (trans: string, dur: number, draws: Rng, style: StylePack): Join => ({
  trans,
  transDur: clamp(entryOf('trans', trans)?.dur ?? 0.35, 0.12, Math.min(0.6, 0.45 * dur)),
  transP: paramsOf('trans', trans, draws, style),
})

const morph = (dur: number): Join => ({ trans: null, transP: {}, transDur: 0, morph: { dur } })

/** Cuts join where one follows on the other, and never across the edge of a locked line. */
const touches = ({ project }: Song, line: Line, shot: Shot, previous: Cut | undefined): boolean => {
  if (!previous || previous.layout === 'interlude') return false
  if (Math.abs(previous.end - shot.start) > 0.06 || shot.dur <= 0.5) return false
  // A line with locked cuts passes and takes the join it was kept with. An unlocked line may not
  // join the end of a locked one, because the join would change that cut's exit.
  return line.locked !== null || previous.line === line.index || !project.overrides?.[previous.line]?.lock
}

const pickJoin = (
  { plan, enabled, history }: Song,
  { index, own, rng: draws, hooks, kime }: Line,
  { k, recap, dur, emph }: Shot,
  locked: LockedCut | undefined,
  repeat: Remembered | null,
): Join | null => {
  const again = (join: Pick<Cut, 'trans' | 'transP' | 'transDur'> | null): Join | null => {
    const trans = registered('trans', join?.trans)
    return trans ? { trans, transP: join?.transP ?? {}, transDur: join?.transDur ?? 0.35 } : null
  }
  if (locked) return locked.morph ? morph(locked.morph.dur) : again(locked)

  if (hooks && k > 0 && !kime) {
    // A repeat follows its first showing without a draw; if that had no morph, its transition is
    // looked up below.
    const morphs = repeat ? repeat.join?.morph : draws.chance(recap ? 0.85 : 0.4)
    if (morphs) return morph(clamp(0.45 * dur, 0.28, 0.6))
  }
  if (repeat) return again(repeat.join)

  const { style, fx } = plan
  let trans = registered('trans', own.trans) ?? pickTrans(draws, style, enabled, fx, emph, history)
  if (hooks && trans) trans = hooks.trans(index, trans, draws)
  return trans ? joinBy(trans, dur, draws, style) : null
}

/**
 * How the cut follows from the one before, as drawn and with the choice made for this cut. The previous cut
 * then stays to the end: the join itself takes it away.
 */
export const joinCuts = (
  song: Song,
  line: Line,
  shot: Shot,
  tech: CutTech,
  locked: LockedCut | undefined,
  repeat: Remembered | null,
): { drawnJoin: Join | null; join: Join | null } => {
  const previous = song.plan.cuts.at(-1)
  const possible = touches(song, line, shot, previous)
  const drawnJoin = possible ? pickJoin(song, line, shot, locked, repeat) : null

  let join = drawnJoin
  const trans = registered('trans', tech.trans)
  if (tech.trans === 'none') join = null
  else if (trans && possible) {
    // This choice has a generator of its own, seeded by line and unit, so it takes no draws from
    // the line's.
    join = joinBy(trans, shot.dur, rng(h(line.seed, shot.k, 96)), song.plan.style)
  }
  if (join && previous) {
    previous.exit = 'cut'
    previous.outDur = 0
  }
  return { drawnJoin, join }
}
