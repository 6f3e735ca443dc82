import type { BBox, Cut, DrawEnv, LyricItem, TextItem } from '../contract'
import { clamp, h } from '../core'
import { combineChar, combinePiece } from '../glyphs'
import { paramsFor } from '../params'
import { ENTER, EXIT, entryOf, HOLD } from '../registry'
import { keepingReadable } from './colours-on-plates'
import { drawFx } from './item-copies'

/** Gives the item its seed, its delay, empty lists and every value that recipes build on. */
const prepare = (it: TextItem, { seed, stagger }: Cut, pace: number): LyricItem =>
  Object.assign(it, {
    seed: it.seed ?? h(seed, Math.trunc(it.mi || 0) + 1, 7),
    delay: ((it.mi || 0) * (stagger || 0)) / pace,
    charFns: [],
    pieceFns: [],
    color: it.color ?? '#ffffff',
    alpha: it.alpha ?? 1,
    blur: it.blur ?? 0,
    track: it.track ?? 0,
    rot: it.rot ?? 0,
    skew: it.skew ?? 0,
    sx: it.sx || 1,
    sy: it.sy || 1,
  })

const applyTreatment = (env: DrawEnv, it: LyricItem) => {
  const { treat, treatP } = env.cut
  const entry = it.plain ? undefined : entryOf('treat', treat)
  try {
    entry?.apply(env, it, paramsFor(entry, treatP, env.st))
  } catch (error) {
    console.warn('treat', treat, error)
  }
}

const unhurried = new WeakMap<DrawEnv, DrawEnv>()

/** The same environment for all items of a pass: treatments that happen once in a lyric go by it. */
const onSongClock = (env: DrawEnv): DrawEnv => {
  const { lt, ltb, pace } = env
  if (pace === 1) return env
  if (!unhurried.has(env)) unhurried.set(env, env.derive({ lt: lt / pace, ltb: ltb / pace, pace: 1 }))
  return unhurried.get(env)!
}

/** Sets `env.lt` during a call, on the environment itself: the call's hooks find the cut's clock again. */
const atTime = (env: DrawEnv, time: number, apply: () => void) => {
  const { lt } = env
  env.lt = time
  try {
    apply()
  } finally {
    env.lt = lt
  }
}

/**
 * Draws an item of lyric as the cut wants it: its lettering, then how it arrives, rests and leaves. Every
 * layout draws its lyric through here. The item is changed on the way: make it afresh for every draw.
 * Returns where it stands, or null as long as nothing of it shows.
 */
export const mainDraw = (layoutEnv: DrawEnv, item: TextItem): BBox | null => {
  // In a hurried layout the lyric comes sooner and arrives faster; it rests and leaves on the song's clock.
  const { cut, pace } = layoutEnv
  const env = onSongClock(layoutEnv)
  const { lt } = env
  const { dur, outDur } = cut
  const inDur = cut.inDur / pace
  const it = prepare(item, cut, pace)
  const own = lt - it.delay // the item's own clock: only the exit leaves all items at once
  const pIn = clamp(own / Math.max(0.01, inDur))
  const pOut = outDur > 0 ? clamp((lt - (dur - outDur)) / outDur) : 0
  const enter = entryOf('enter', it.enter || cut.enter) ?? ENTER.cut
  const hold = entryOf('hold', it.hold || cut.hold) ?? HOLD.still
  const exit = entryOf('exit', it.exit || cut.exit) ?? EXIT.cut
  const times = { dur, inDur, outDur }

  // Pieces are there before their time, hidden, and may settle after it.
  if (own < 0 && !enter.pieces) return null
  keepingReadable(it, () => applyTreatment(env, it))
  const arriving = enter !== ENTER.cut && (pIn < 1 || enter.pieces)
  if (arriving) atTime(env, own, () => enter.apply(env, it, pIn, times))
  const amount = clamp((own - 0.85 * inDur) / 0.25) * (1 - pOut)
  if (amount > 0 && !it.noHold) keepingReadable(it, () => hold.apply(env, it, amount, times))
  if (pOut > 0 && exit !== EXIT.cut) exit.apply(env, it, pOut, times)

  it.charFn = combineChar(it.charFns)
  it.pieceFn = combinePiece(it.pieceFns)
  return drawFx(env, it)
}
