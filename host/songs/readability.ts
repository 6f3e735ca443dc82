/**
 * The host's lyric has to be read, line for line, while it is sung: no lettering that overflows the frame, no
 * props with words of their own, nothing that hides or damages the text.
 */
import type { Cut, Group, Plan } from '../../src/contract'
import { h, rng } from '../../src/core'
import { entryOf } from '../../src/registry'
import { glyphCount } from '../../src/text'
import { withTwin } from './lyric-binding'

const keys = (list: string): Set<string> => new Set(list.match(/\w+/g))

const BANNED: Partial<Record<Group, Set<string>>> = {
  layout: keys(`
    huge condensed columnsBig halftoneBig poster dotMatrix mosaicTiles maskReveal sideways pile zipper shoji
    kanjiFocus contour zoomRepeat depthStack sliceStack glitchGrid
    priceTag warningLabel nameTag omikuji ema searchBar subtitleBar
    knZoomDive knTypeSlam knRhythmCuts
    tyKeySplit tyScaleSteps tyRotBlock tyErode tyCropGiant tyMargin
    hrFlashlight hrDoorGap hrWallScrawl hrCctv hrOuija hrMissing hrWrongOne hrWrongShadow hrRisingDark
    hrRedacted hrStaticTv hrSpiritPhoto
  `),
  treat: keys('ondelEmber ondelMarquee hrRedact hrEroded hrDoubleExp glow strike boxed tyHeadBig'),
}

export const isReadable = (group: Group, key: string): boolean => !BANNED[group]?.has(key)

/** What a cut that cannot be read is set in instead. */
const SAFE_LAYOUTS = ['center', 'stack', 'mirror', 'quote', 'hanging', 'lowerThird', 'frameBox', 'mixed']

const untreated = { treat: 'none', treatP: {} }

/** Takes out what the planner put in all the same. */
export const applySorvaneReadability = (plan: Plan): void => {
  for (const cut of plan.cuts) {
    if (!isReadable('treat', cut.treat)) Object.assign(cut, untreated)
    if (!isReadable('layout', cut.layout)) setSafely(cut, plan)
  }
}

const setSafely = (cut: Cut, { W, H, style }: Plan): void => {
  const { text, dur, seed } = cut
  const n = glyphCount(text)
  const pool = SAFE_LAYOUTS.filter((safe) => {
    const layout = entryOf('layout', safe)
    return layout?.fits(n) && !(layout.portrait === 0 && H > W)
  })
  const key = pool[h(seed, 41, 991) % pool.length]
  const layout = entryOf('layout', key)
  if (!layout) return
  try {
    cut.params = layout.plan(rng(h(seed, 41, 992)), { text, n, W, H, dur }, style)
  } catch {
    return // better hard to read than no song
  }
  cut.layout = key
  const fits = layout.treat === 'safe' ? entryOf('treat', cut.treat)?.safe : layout.treat !== false
  if (!fits) Object.assign(cut, untreated)
}

/**
 * Entrances, transitions and morphs take 80 ms at most, where a line has its own times. A layout's own build-up
 * is not held to that: it may take three quarters of the cut.
 */
export const limitSorvaneLyricEntrances = (plan: Plan): void => {
  for (const cut of plan.cuts) {
    if (!cut.ondelLyric || !cut.text.trim() || cut.layout === 'title' || cut.layout === 'interlude') continue
    const span = Math.min(0.08, cut.dur / 4)
    for (const half of withTwin(cut)) {
      half.inDur = Math.min(half.inDur, span)
      if (half.trans) half.transDur = Math.min(half.transDur || 0.35, span)
      if (half.morph) half.morph = { dur: Math.min(half.morph.dur, span) }
    }
  }
}
