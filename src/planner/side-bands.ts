import type { Cut, LockedCut, Project, SideBand, StylePack } from '../contract'
import { h, rng } from '../core'
import { chunkText } from '../lyrics'
import { glyphCount } from '../text'
import { layoutParams } from './entries'

/** The two bands that leave the middle of the frame free. */
export const sideZones = (W: number, H: number, dir: Project['centerDir']): [SideBand, SideBand] => {
  const tall = H > 1.1 * W
  if (tall && dir !== 'lr') {
    const high = Math.round(0.33 * H)
    return [
      { x: 0, y: 0, w: W, h: high, side: 'top' },
      { x: 0, y: H - high, w: W, h: high, side: 'bottom' },
    ]
  }
  const share = tall ? 0.34 : W / H > 2 ? 0.3 : 0.36
  const w = Math.round(share * W)
  return [
    { x: 0, y: 0, w, h: H, side: 'left' },
    { x: W - w, y: 0, w, h: H, side: 'right' },
  ]
}

/**
 * Leaves the first half of its text to the cut and hangs a twin on it that shows the second half in the other
 * band, a moment later. Both lay out with the same draws, so that they read as one picture.
 */
export const splitCut = (
  cut: Cut,
  halves: readonly [string, string],
  zones: readonly [SideBand, SideBand],
  style: StylePack,
  locked?: LockedCut | null,
): void => {
  const half = (side: 0 | 1) => {
    const text = halves[side]
    const { w: W, h: H } = zones[side]
    const input = { text, n: glyphCount(text), W, H, dur: cut.dur }
    return {
      text,
      lineText: text,
      words: chunkText(text),
      zone: { ...zones[side] },
      params: layoutParams(cut.layout, rng(h(cut.seed, 23)), input, style),
    }
  }
  const [first, second] = [half(0), half(1)]
  if (locked?.twinParams && locked.layout === cut.layout) {
    first.params = locked.params
    second.params = locked.twinParams
  }

  const start = cut.start + Math.min(0.12, 0.08 * cut.dur)
  const twin: Cut = {
    ...cut,
    ...second,
    start,
    dur: cut.end - start,
    bg: 'none',
    bgP: {},
    trans: null,
    transP: {},
    transDur: 0,
    companion: true,
  }
  delete twin.utext // whoever collects a line's cuts by it must not find the twin
  Object.assign(cut, first, { companion: twin })
}
