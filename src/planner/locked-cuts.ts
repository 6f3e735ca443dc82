import type { Cut, LineOverride, LockedCut, Plan } from '../contract'
import { registered } from './entries'
import type { Picks } from './picks'
import type { Unit } from './song'
import { weighed } from './units-and-times'

const keep = (cut: Cut): LockedCut => {
  const twin = typeof cut.companion === 'object' ? cut.companion : null
  // Typeset mode thins out the cut but not its twin, which still has what both were made with.
  const { decor, treat, treatP } = twin ?? cut
  return {
    utext: cut.utext ?? '',
    layout: cut.layout,
    params: cut.params,
    enter: cut.enter,
    exit: cut.exit,
    hold: cut.hold,
    inDur: cut.inDur,
    outDur: cut.outDur,
    stagger: cut.stagger,
    decor,
    treat,
    treatP,
    bg: cut.bg,
    bgP: cut.bgP,
    cam: cut.cam,
    camP: cut.camP,
    scheme: cut.scheme,
    seed: cut.seed,
    trans: cut.trans,
    transP: cut.transP,
    transDur: cut.transDur,
    morph: cut.morph ?? null,
    weightGrow: !!cut.weightGrow,
    kime: !!cut.kime,
    recap: !!cut.recap,
    twinParams: twin?.params ?? null,
    events: [],
  }
}

/** What a line's cuts show: planned from this, a locked line comes out the same. Null without lyric. */
export const lineSnapshot = (plan: Plan, line: number): LockedCut[] | null => {
  const cuts = plan.cuts.filter((cut) => cut.line === line && cut.utext !== undefined)
  if (!cuts.length) return null
  const kept = structuredClone(cuts.map(keep))
  // An effect may fire a little ahead of its cut; so may those of the next line, before this one ends.
  for (const { t, type, amp, dur } of plan.events) {
    const owner = cuts.findLastIndex(({ start }) => start - 0.25 <= t)
    if (owner < 0 || (owner === cuts.length - 1 && t >= cuts[owner].end - 0.3)) continue
    const dt = Math.round((t - cuts[owner].start) * 1e4) / 1e4
    kept[owner].events.push({ dt, type, amp, dur })
  }
  return kept
}

const letters = (text: string): string => text.replace(/\s+/g, '')

/** The units that a line was locked with, as long as they say all of its words. */
export const lockedUnits = ({ lock, lockedCuts }: LineOverride, text: string): Unit[] | null => {
  if (!lock || !lockedCuts?.every(({ utext }) => utext)) return null
  const parts = lockedCuts.map(({ utext, recap }) => ({ text: utext, recap }))
  const said = parts.map((part) => (part.recap ? '' : part.text)).join('')
  return said && letters(said) === letters(text) ? weighed(parts) : null
}

/** What the line showed when it was locked, if it still has these units and their layouts exist. */
export const lockedCutsFor = ({ lock, lockedCuts }: LineOverride, units: Unit[]): LockedCut[] | null => {
  if (!lock || lockedCuts?.length !== units.length) return null
  const same = lockedCuts.every(
    ({ utext, layout }, k) => utext === units[k].text && registered('layout', layout) !== undefined,
  )
  return same ? lockedCuts : null
}

/** A locked cut's picks, with quiet ones in place of recipes that are gone. */
export const lockedPicks = (kept: LockedCut): Omit<Picks, 'bg' | 'bgP'> => {
  const treat = registered('treat', kept.treat)
  const cam = registered('cam', kept.cam)
  return {
    layout: kept.layout,
    params: kept.params,
    enter: registered('enter', kept.enter) ?? 'blur',
    exit: registered('exit', kept.exit) ?? 'blur',
    hold: registered('hold', kept.hold) ?? 'still',
    inDur: kept.inDur,
    outDur: kept.outDur,
    decor: kept.decor.filter(({ id }) => registered('decor', id)),
    treat: treat ?? 'none',
    treatP: treat ? kept.treatP : {},
    cam: cam ?? 'push',
    camP: cam ? kept.camP : {},
    scheme: kept.scheme | 0,
    seed: kept.seed,
    weightGrow: kept.weightGrow,
  }
}
