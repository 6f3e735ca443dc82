/*
 * Turns one unit of a lyric line into a finished cut and appends it to the plan. The unit's text
 * and times lead to a full set of random draws, which a remembered or a locked cut may then
 * overwrite; techniques, the join with the previous cut and the screen effects follow. These steps
 * share the line's generator, while the line's background, the song's history and the plan's list
 * of cuts carry state from one call to the next. So the units of a line have to be planned in
 * their order.
 */
import { pickBg, pickCam, pickDecor, pickEnter, pickExit, pickHold, pickLayout, pickTreat } from '../choices'
import type { LockedCut } from '../contract'
import { h } from '../core'
import { chunkText, splitHalf } from '../lyrics'
import { entryOf } from '../registry'
import { glyphCount } from '../text'
import { makeCut } from './cut'
import { durs } from './durations'
import { addEffects } from './effects'
import { decorByHand, layoutParams, paramsOf, registered } from './entries'
import { joinCuts } from './joins'
import { lockedPicks } from './locked-cuts'
import type { Picks } from './picks'
import { splitCut } from './side-bands'
import type { Line, Shot, Song } from './song'
import { applyTech, techOf } from './techniques'
import type { Remembered } from './unify'

/** What unit k shows, when, and in which frame. */
const shotOf = ({ plan }: Song, { units, bounds, lyric, kime }: Line, k: number): Shot => {
  const { text: utext, recap } = units[k]
  // With side zones the text is shown in two halves: the first becomes the cut's own text, and n
  // takes the larger glyph count, so that what is measured by n has room for either half.
  const halves = plan.zones ? splitHalf(utext, plan.lang) : null
  const zone = plan.zones ? { ...plan.zones[0] } : null
  // Bounds has one entry more than there are units, because unit k ends where unit k + 1 begins.
  const [start, end] = [bounds[k], bounds[k + 1]]
  return {
    k,
    recap,
    utext,
    halves,
    text: halves ? halves[0] : utext,
    n: Math.max(...(halves ?? [utext]).map(glyphCount)),
    start,
    end,
    dur: end - start,
    emph: kime || (lyric.impact && (k === 0 || recap)) || lyric.emph.some((word) => utext.includes(word)),
    zone,
    W: zone?.w ?? plan.W,
    H: zone?.h ?? plan.H,
  }
}

/** Draws everything for one cut. The order of the draws is part of every plan: leave it as it stands. */
const pickAll = (song: Song, line: Line, shot: Shot): Picks => {
  const { enabled, history, bgHistory, unifier, plan } = song
  const { style, fx } = plan
  const { index, own, rng, hooks, kime } = line
  const { k, recap, n, dur, emph } = shot
  const portrait = shot.H > shot.W
  const info = { rng, kime, emph, nn: n, dur, portrait }

  // A registered choice made by hand skips the pick and whatever it would draw. The result comes
  // first because the picks below depend on it.
  let layout =
    registered('layout', own.layout) ??
    pickLayout(rng, style, enabled, n, dur, history, emph, recap, portrait)
  if (hooks) layout = hooks.layout(index, layout, info)
  const layoutEntry = entryOf('layout', layout)

  const isLast = k === line.units.length - 1
  let enter = registered('enter', own.enter) ?? pickEnter(rng, style, enabled, layout, dur, history, emph, n)
  let exit = registered('exit', own.exit) ?? pickExit(rng, style, enabled, layout, dur, isLast, history)
  let hold = registered('hold', own.hold) ?? pickHold(rng, enabled, fx, history)
  if (hooks) {
    enter = hooks.enter(index, enter, info, layout)
    exit = hooks.exit(index, exit, info)
    hold = hooks.hold(index, hold, info)
  }
  const weightGrow = hooks?.weightGrow(info) ?? false
  if (hooks && weightGrow) enter = hooks.softEnter(enter, rng)
  // Lengths are measured only now, since the hooks and the soft entrance may have replaced the
  // recipes they depend on.
  const [inDur, outDur] = durs(enter, exit, dur, n)

  // A unified song changes its colours and its background with a new section only.
  const schemes = style.schemes.length
  // The chance is drawn only if all the tests before it hold. With bgSwitch at 0.5 it is 6%; with
  // three schemes, a turn from 2 leads to 0. The turn holds for this cut alone, as song.scheme is
  // not written.
  const turns = !unifier && schemes > 1 && k > 0 && rng.chance(0.12 * fx.bgSwitch)
  const scheme = turns ? (song.scheme + 1) % schemes : song.scheme

  const params = layoutParams(layout, rng, shot, style)

  let decor = own.decor ? decorByHand(own.decor, rng) : pickDecor(rng, style, enabled, fx, layout, history)
  let treat = registered('treat', own.treat) ?? pickTreat(rng, style, enabled, fx, layoutEntry, emph, history)
  if (hooks) {
    decor = hooks.decor(index, decor, info)
    treat = hooks.treat(index, treat, info)
  }
  const treatP = paramsOf('treat', treat, rng, style)

  // A new background is stored on the line, so the units after this one keep it. With bgSwitch at
  // 0.5 the chance is 0.13.
  if (!own.bg && k > 0 && !unifier && rng.chance(0.18 * fx.bgSwitch + 0.04)) {
    line.bg = pickBg(rng, style, enabled, fx, bgHistory)
    line.bgP = paramsOf('bg', line.bg, rng, style)
  }
  // A busy layout drops the background of this cut unless that is subtle; the line still holds it
  // for the next unit.
  const covered = layoutEntry?.busy && !entryOf('bg', line.bg)?.subtle

  let cam = registered('cam', own.cam) ?? pickCam(rng, style, enabled, fx, layoutEntry, emph, history)
  if (hooks) cam = hooks.cam(index, cam, info)
  const camP = paramsOf('cam', cam, rng, style)

  return {
    layout,
    params,
    enter,
    exit,
    hold,
    inDur,
    outDur,
    decor,
    treat,
    treatP,
    bg: covered ? 'none' : line.bg,
    bgP: covered ? {} : line.bgP,
    cam,
    camP,
    scheme,
    seed: h(line.seed, k, 17),
    weightGrow,
  }
}

/** A repeated line looks as it did the first time. */
const repeatPicks = (picks: Picks, repeat: Remembered, line: Line, { dur, n }: Shot): void => {
  // The background is kept apart because a remembered 'none' must not replace the one drawn for
  // this cut and its line.
  const { bg, bgP, ...look } = repeat.picks
  Object.assign(picks, look)
  if (bg !== 'none') {
    picks.bg = line.bg = bg
    picks.bgP = line.bgP = bgP
  }
  // The repeat may have another length or glyph count than the first time, so its entrance and
  // exit are measured anew instead of copied.
  const [inDur, outDur] = durs(picks.enter, picks.exit, dur, n)
  picks.inDur = inDur
  picks.outDur = outDur
}

/** A locked line looks as it did when it was locked. */
const restorePicks = (picks: Picks, kept: LockedCut, line: Line): void => {
  Object.assign(picks, lockedPicks(kept))
  // If the recipe is gone, the cut gets no background, and the line keeps its own for the units
  // that follow.
  picks.bg = registered('bg', kept.bg) ?? 'none'
  picks.bgP = picks.bg === 'none' ? {} : (kept.bgP ?? {})
  if (picks.bg !== 'none') {
    line.bg = picks.bg
    line.bgP = picks.bgP
  }
}

/** Makes unit k of a line into a cut: drawn, joined to the cut before, and given its effects. */
export const planCut = (song: Song, line: Line, k: number): void => {
  const { plan } = song
  const { index, lyric, own, rng, hooks, kime } = line
  const shot = shotOf(song, line, k)
  const locked = line.locked?.[k]
  const repeat = hooks?.again(index, k, shot.text) ?? null

  // Draws are made even when a repeat or a lock replaces them, so that the generator still
  // advances. The lock comes last and therefore wins over a repeat.
  const picks = pickAll(song, line, shot)
  if (repeat) repeatPicks(picks, repeat, line, shot)
  if (locked) restorePicks(picks, locked, line)

  // Copied before the technique changes the picks, because the history below needs the values from
  // before that choice.
  const drawn = { ...picks }
  const tech = techOf(own, k)
  applyTech(picks, tech, shot, line.seed, plan.style)

  // This has to run before the new cut is pushed: the last cut in the plan is taken as the
  // previous one.
  const { drawnJoin, join } = joinCuts(song, line, shot, tech, locked, repeat)
  if (join) {
    picks.enter = 'cut'
    picks.inDur = 0.12
  }

  // Drawn even if a locked value takes its place; skipping it would shift the draws of the
  // effects.
  const stagger = rng.range(0.025, 0.06)
  const cut = makeCut({
    ...picks,
    text: shot.text,
    utext: shot.utext,
    lineText: lyric.text,
    words: chunkText(shot.text),
    note: lyric.note,
    line: index,
    start: shot.start,
    end: shot.end,
    stagger: locked?.stagger ?? stagger,
    emph: shot.emph,
    recap: shot.recap,
    trans: join?.trans ?? null,
    transP: join?.transP ?? {},
    transDur: join?.transDur ?? 0,
    zone: shot.zone,
  })
  if (kime || locked?.kime) cut.kime = true
  if (join?.morph) cut.morph = join.morph
  hooks?.remember(index, k, { text: shot.text, picks, join })

  // The split comes before the typeset thinning, so that the twin keeps the full decor and
  // treatment.
  if (shot.halves && plan.zones) splitCut(cut, shot.halves, plan.zones, plan.style, locked)
  if (plan.typeset) {
    cut.decor = cut.decor.slice(0, 1)
    if (cut.decor.length) Object.assign(cut, { treat: 'none', treatP: {} })
  }
  plan.cuts.push(cut)

  // What was drawn, not what was chosen for this one cut: a choice must not move the picks of later cuts.
  const { layout, exit, hold, treat, cam } = drawn
  // A drawn join counts as a 'cut' entrance even where the technique took that join away.
  const enter = drawnJoin ? 'cut' : drawn.enter
  const decor = drawn.decor.map(({ id }) => id)
  song.history.push({ layout, enter, exit, hold, treat, cam, decor, trans: drawnJoin?.trans ?? null })
  addEffects(song, line, shot, locked)
}
