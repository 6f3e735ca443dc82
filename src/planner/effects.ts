/*
 * Adds the short screen effects of a cut to the plan as timed events. All tests draw from the
 * line's generator one after the other, so their order decides what later tests get. The new
 * events land at the end of the list, where a locked line swaps them for its kept ones and typeset
 * mode thins them out. The cut must already be in the plan, as its count and the last cut's kime
 * are read here.
 */
import { pickFx } from '../choices'
import type { FxEvent, LockedCut } from '../contract'
import { entryOf } from '../registry'
import type { Line, Shot, Song } from './song'

/** One 24th of a second, the unit of effect lengths. */
export const FRAME = 1 / 24

/** The screen effects that fire with a cut. Each test that fails leaves out the draws behind it. */
const planEffects = (song: Song, { index, lyric, rng, kime }: Line, shot: Shot): void => {
  const { plan, enabled, fxHistory } = song
  const { fx, style } = plan
  const { start, dur, emph, k } = shot
  const glitch = fx.glitch * (style.glitchBoost ?? 1)
  const on = (key: string): boolean => enabled.fx[key] !== false
  const add = (type: string, t: number, amp: number, lasts: number) =>
    plan.events.push({ t, type, amp, dur: lasts })

  if (on('chroma')) {
    const kick = rng.range(0, 2)
    add('chroma', start, 1.4 + kick * fx.chroma + (emph ? 2.5 : 0), 0.25)
  }
  // With glitch at 0.6 the chance is 0.3, or 0.6 for an emphasised cut.
  if (on('slice') && rng.chance(0.5 * glitch + (emph ? 0.3 : 0))) {
    const force = rng.range(0, 0.8)
    const frames = rng.pick([2, 3, 4])
    add('slice', start, 0.6 + force * glitch + (emph ? 0.5 : 0), frames * FRAME)
  }
  if (on('block') && rng.chance(0.22 * glitch)) {
    const late = rng.range(0, 0.05)
    const frames = rng.pick([2, 4])
    add('block', start + late, 0.5 + glitch, frames * FRAME)
  }
  if (on('shake') && (emph || rng.chance(0.18 * fx.motion))) {
    add('shake', start, fx.motion * (emph ? 1 : 0.5), 0.3)
  }
  if (on('flash') && fx.flash && ((lyric.impact && k === 0) || kime)) add('flash', start, 1, 3 * FRAME)
  if (kime && on('zoom')) add('zoom', start, 1.1, 0.25)
  // A kime cut is emphasised too, so this shake comes on top of the one above, 0.04 seconds later.
  // The floor of 0.5 keeps it at 0.55 or more even without motion.
  if (kime && on('shake')) add('shake', start + 0.04, 1.1 * Math.max(0.5, fx.motion), 0.35)
  if (on('invert') && rng.chance(0.035 * glitch)) add('invert', start, 1, 2 * FRAME)
  if (on('zoom') && ((emph && rng.chance(0.6)) || rng.chance(0.06 * fx.motion))) {
    add('zoom', start, 0.7 + 0.5 * fx.motion, 0.22)
  }
  if (on('mosaic') && rng.chance(0.04 * glitch)) add('mosaic', start, 1, 3 * FRAME)
  if (on('slice') && dur > 0.8 && rng.chance(0.4 * glitch)) {
    const at = rng.range(0.35, 0.8)
    add('slice', start + at * dur, 0.4 + 0.4 * glitch, 2 * FRAME)
  }

  // The very first cut of the song has no cut before it, so it gets no edge effect.
  const opening = plan.cuts.length === 1 && k === 0 && index === 0
  const edge = opening ? null : pickFx(rng, style, enabled, fx, emph, fxHistory, 'edge')
  if (edge) {
    const { pre = 0, amp = 1, dur: frames = 4 } = entryOf('fx', edge) ?? {}
    // An edge effect may begin ahead of its cut: a pre of 2 frames starts it about 0.083 seconds
    // early.
    add(edge, start - pre * FRAME, amp * (0.7 + 0.5 * glitch + (emph ? 0.3 : 0)), frames * FRAME)
    fxHistory.push(edge)
  }

  const mid = dur > 1.1 ? pickFx(rng, style, enabled, fx, emph, fxHistory, 'mid') : null
  if (mid) {
    const { amp = 1, dur: frames = 3 } = entryOf('fx', mid) ?? {}
    const at = rng.range(0.4, 0.75)
    add(mid, start + at * dur, amp * (0.5 + 0.4 * glitch), frames * FRAME)
  }
}

/** Typeset mode keeps the colour kick, the shake of an emphasised cut and one effect more. */
const heldBack = (events: FxEvent[], emph: boolean): FxEvent[] => {
  const kept = (type: string): boolean => type === 'chroma' || (type === 'shake' && emph)
  // First in the order of adding, not of time: from chroma, slice, block and shake an emphasised
  // cut keeps chroma, slice and shake.
  const first = events.find(({ type }) => !kept(type))
  return events.filter((event) => kept(event.type) || event === first)
}

/** Adds the effects of the cut that was planned last. */
export const addEffects = (song: Song, line: Line, shot: Shot, locked: LockedCut | undefined): void => {
  const { events, typeset, cuts } = song.plan
  const before = events.length
  planEffects(song, line, shot)
  if (locked?.events) {
    // Cutting the list back removes just what was added for this cut. The kept times are relative
    // to the cut's start, so they move along with it.
    events.length = before
    for (const { dt, type, amp, dur } of locked.events) events.push({ t: shot.start + dt, type, amp, dur })
  } else if (typeset && !locked && !cuts.at(-1)?.kime) {
    // The splice takes this cut's events out of the list, and only those that pass go back in.
    events.push(...heldBack(events.splice(before), shot.emph))
  }
}
