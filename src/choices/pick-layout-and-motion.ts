import type { FxSettings, Rng, StylePack, Weights } from '../contract'
import { entryOf } from '../registry'
import { candidates, type Enabled, novelty, type Picked, pickWeighted } from './candidates'

// Every table holds factors on an entry's weight; what it does not list keeps its own.

/** On frames taller than wide, unless the entry says its own `portrait`. */
const PORTRAIT_W: Weights = {
  vcols: 1.9,
  condensed: 1.3,
  huge: 1.3,
  center: 1.2,
  stack: 1.1,
  mixed: 0.7,
  marquee: 0.6,
  wave: 0.6,
  diag: 0.8,
  type: 0.8,
  gloss: 0.5,
}

const EMPHASISED_LAYOUT: Weights = { huge: 2, center: 2, tile: 2, marquee: 2, condensed: 2 }

/** For the cut that says the whole line once more. */
const RECAP_LAYOUT: Weights = {
  center: 1.8,
  stack: 1.8,
  marquee: 1.8,
  tile: 1.8,
  mixed: 1.8,
  type: 1.8,
  gloss: 1.8,
}

/** On cuts under half a second: what needs time to read gives way. */
const QUICK_LAYOUT: Weights = {
  wave: 0.3,
  ring: 0.3,
  labels: 0.3,
  gloss: 0.3,
  type: 0.3,
  tile: 0.3,
  center: 1.4,
  huge: 1.4,
  condensed: 1.4,
  vcols: 1.4,
}

export const pickLayout = (
  rng: Rng,
  st: StylePack,
  enabled: Enabled,
  n: number,
  dur: number,
  history: readonly Picked[],
  emph: boolean,
  recap: boolean,
  portrait: boolean,
): string => {
  const fresh = novelty(history, 'layout')
  const layouts = candidates('layout', enabled, st, (key, layout, base) => {
    if (!layout.fits(n)) return null
    let w = base * fresh(key)
    if (portrait) w *= layout.portrait ?? PORTRAIT_W[key] ?? 1
    if (emph) w *= (layout.emph || 1) * (EMPHASISED_LAYOUT[key] ?? 1)
    if (recap) w *= RECAP_LAYOUT[key] ?? 1
    if (dur < 0.5) w *= QUICK_LAYOUT[key] ?? 1
    return w
  })
  return pickWeighted(rng, layouts, 'center')
}

/** Entrances by layout. A layout with a row here is not asked for its `enterBias`. */
const LAYOUT_ENTER: Record<string, Weights> = {
  type: { type: 4, scramble: 1.5 },
  ring: { pop: 2, spin: 2, cut: 1, assemble: 0.4, slice: 0.2, wipe: 0.2 },
  labels: { cut: 3, pop: 1 },
  wave: { pop: 1.5, drop: 1.5, blur: 1, slice: 0.3 },
  tile: { assemble: 1.3, slice: 1.4, zoom: 1.4 },
  huge: { zoom: 1.5, wipe: 1.5, slice: 1.4, stretch: 1.3, type: 0.2 },
  mixed: { pop: 1.6, drop: 1.6, spin: 1.3 },
  scatter: { pop: 1.5, spin: 1.5, drop: 1.2, assemble: 1.3 },
  vcols: { assemble: 1.8, type: 1.2 },
  pill: { wipe: 1.8, type: 1.2 },
}

const QUICK_ENTER: Weights = {
  type: 0.25,
  assemble: 0.25,
  drop: 0.25,
  spin: 0.25,
  pop: 0.25,
  flicker: 0.25,
  cut: 1.8,
  slice: 1.8,
  zoom: 1.8,
  stretch: 1.8,
}

const EMPHASISED_ENTER: Weights = { zoom: 1.8, assemble: 1.8, slice: 1.8 }

export const pickEnter = (
  rng: Rng,
  st: StylePack,
  enabled: Enabled,
  layout: string,
  dur: number,
  history: readonly Picked[],
  emph: boolean,
  n: number,
): string => {
  const fresh = novelty(history, 'enter')
  const suits = LAYOUT_ENTER[layout] ?? entryOf('layout', layout)?.enterBias ?? {}
  const entrances = candidates('enter', enabled, st, (key, enter, base) => {
    let w = base * fresh(key) * (suits[key] ?? 1)
    if (enter.minDur && dur < enter.minDur) w *= 0.15
    if (enter.maxChars && n > enter.maxChars) w *= 0.2
    if (key === 'cut') w *= 0.5
    if (dur < 0.45) w *= QUICK_ENTER[key] ?? 1
    if (key === 'type' && n > 18) w *= 0.3
    if (emph) w *= EMPHASISED_ENTER[key] ?? 1
    return w
  })
  return pickWeighted(rng, entrances, 'cut')
}

/** Layouts of many small parts fall to pieces when these take them away. */
const SMALL_PARTS = ['labels', 'ring', 'tile']
const SCATTERING = ['explode', 'fall', 'drift']

export const pickExit = (
  rng: Rng,
  st: StylePack,
  enabled: Enabled,
  layout: string,
  dur: number,
  lastOfLine: boolean,
  history: readonly Picked[],
): string => {
  const fresh = novelty(history, 'exit')
  const quick = dur < 0.6
  const exits = candidates('exit', enabled, st, (key, exit, base) => {
    let w = base * fresh(key)
    if (exit.minDur && dur < exit.minDur) w *= 0.15
    if (key === 'cut') w *= quick ? 4 : lastOfLine ? 1.2 : 2.2
    else if (quick) w *= 0.4
    if (SMALL_PARTS.includes(layout) && SCATTERING.includes(key)) w *= 0.3
    return w
  })
  return pickWeighted(rng, exits, 'cut')
}

/** In place of the core holds' own weights; styles have no say in holds. */
const HOLD_W: Weights = { still: 1, jitter: 1.2, drift: 1, breathe: 0.7, wave: 0.4, glitchtick: 0.9 }

export const pickHold = (
  rng: Rng,
  enabled: Enabled,
  { motion, glitch }: Pick<FxSettings, 'motion' | 'glitch'>,
  history: readonly Picked[],
): string => {
  const fresh = novelty(history, 'hold')
  const holds = candidates('hold', enabled, null, (key, hold) => {
    let w = HOLD_W[key] ?? hold.w ?? 0.8
    if (key === 'jitter' || hold.tags?.includes('glitch')) w *= 0.4 + motion
    if (key === 'glitchtick') w *= glitch
    return w * fresh(key)
  })
  return pickWeighted(rng, holds, 'still')
}
