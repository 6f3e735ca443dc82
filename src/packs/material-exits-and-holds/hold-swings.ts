/** Something shakes, plucks or blows at the glyphs. `k` is the strength: 1 at the usual motion. */
import type { DrawEnv } from '../../contract'
import { clamp, noise1, r, rs, smooth, TAU } from '../../core'
import { beatOf, cutN, drawnOut, glyphPos, hinged, isSingle, lBox, orderOf, toL, wrap } from '../../kit'
import { hold } from '../../recipe'

/** How far a glyph leans so many seconds after a gust got there: pushed over, buffeted, springing back. */
const gustPush = (blown: number): number => {
  if (blown < 0.25) return smooth(0, 0.25, blown)
  if (blown < 0.6) return 1 + 0.08 * Math.sin(30 * (blown - 0.25))
  return Math.cos(9 * (blown - 0.6)) * Math.exp(-4 * (blown - 0.6))
}

/** Now and then a gust runs along the line; each glyph is pushed over, buffeted, and springs back. */
export const windGust = hold({
  name: '突風',
  tags: ['pop', 'emotional'],
  w: 0.5,
  apply(env, it, k) {
    const { ltb, beat, cut } = env
    // With every fourth beat, from the second on.
    const t = beat ? (beat.index - 1) * beat.len + beat.since : ltb - 0.5 - ((cut.seed | 0) % 5) * 0.06
    const period = beat ? 4 * beat.len : 2.2
    const gust = Math.floor(t / period)
    const since = t - gust * period
    const side = r(cut.seed, gust, 601) < 0.5 ? 1 : -1
    const strength = side * (0.7 + 0.3 * r(cut.seed, gust, 602)) * k
    const order = orderOf(env, it, side)
    it.charFns.push((i, _g, n) => {
      const blown = since - 0.4 * order(i, n)
      if (blown <= 0 || blown > 1.7) return null
      const bent = gustPush(blown) * strength
      return { dx: 0.12 * it.size * bent, skew: -18 * bent, rot: 3 * bent }
    })
  },
})

/** Every glyph hangs from the middle of its upper edge and swings, each in its own time. */
export const dangle = hold({
  name: 'ぶら下がり',
  tags: ['calm', 'emotional'],
  w: 0.5,
  apply({ ltb: t }, { size, seed, sy, vertical, charFns }, k) {
    charFns.push((i, g) => {
      const rate = TAU * (0.5 + 0.28 * r(seed, i, 611)) * t
      const phase = TAU * r(seed, i, 612)
      const angle = 6.5 * Math.sin(rate + phase) + 1.6 * Math.sin(2.7 * rate + 2 * phase)
      return hinged(angle * k, 0, (-(vertical ? g.h : size) * sy) / 2)
    })
  },
})

/** How loud it is, from 0 to 1: by the music's energy, else by its beat, else as noise has it. */
const loudnessOf = ({ ltb: t, energy, beat }: DrawEnv, seed: number): number => {
  if (energy !== null) return clamp(1.2 * energy)
  return beat ? 0.25 + 0.75 * Math.exp(-7 * beat.since) : 0.45 + 0.4 * noise1(2.6 * t, seed)
}

/** The glyphs are the bars of a level meter: they stand taller with the music, and the tallest flush. */
export const eqBounce = hold({
  name: '音圧で伸びる',
  tags: ['pop', 'graphic'],
  w: 0.5,
  apply(env, it, k) {
    const { ltb: t, sc } = env
    const { size, seed, sy, vertical, mi = 0 } = it
    const loud = loudnessOf(env, seed)
    it.charFns.push((i, g) => {
      const band = 0.5 + 0.5 * noise1(6.5 * t + 1.9 * (i + mi), seed + 3)
      const level = clamp(1.15 * loud * (0.3 + 0.7 * band))
      const taller = 0.32 * level * k
      const hot = clamp((level - 0.72) / 0.28)
      return {
        ...(vertical ? drawnOut(g, 1 + taller, 1) : { sy: 1 + taller, dy: (-taller * size * sy) / 2 }),
        tint: hot ? [sc.accent, 0.7 * hot * Math.min(1, k)] : undefined,
      }
    })
  },
})

/** A magnet that nobody sees roams over the line; glyphs near it are drawn to it, and tremble. */
export const magnetJiggle = hold({
  name: '磁力',
  tags: ['pop', 'glitch'],
  w: 0.4,
  apply(env, it, k) {
    const { W, H, ltb: t, step, cut } = env
    const { size, seed } = it
    const { cx, cy, w, h } = lBox(it)
    // One for all, where a layout makes every glyph an item of its own.
    const magnet = isSingle(env, it)
      ? toL(
          it,
          W * (0.5 + 0.36 * Math.sin(0.9 * t + (cut.seed % 9))),
          H * (0.5 + 0.12 * Math.sin(1.7 * t + 1)),
        )
      : [cx + 0.5 * w * Math.sin(0.9 * t + ((seed | 0) % 9)), cy + 0.9 * h * Math.sin(1.7 * t + 1)]
    it.charFns.push((i, g) => {
      const [x, y] = glyphPos(g, it)
      const [right, down] = [magnet[0] - x, magnet[1] - y]
      const far = Math.hypot(right, down) || 1
      const force = k / (1 + (far / (1.1 * size)) ** 2)
      const buzz = force > 0.35 * k ? 0.014 * size * rs(seed, step, i, 641) * force : 0
      const pull = (0.2 * size * force) / far
      return { dx: right * pull + buzz, dy: down * pull, rot: (7 * right * force) / far }
    })
  },
})

/** The line is typed on an old machine, uneven and badly inked; with each beat some keys strike again. */
export const typeRattle = hold({
  name: 'タイプの震え',
  tags: ['editorial', 'glitch'],
  w: 0.5,
  apply(env, { size, seed, charFns }, k) {
    const { since, index } = beatOf(env, 0.45)
    const most = Math.min(1, k)
    charFns.push((i) => {
      const strike =
        [0, 1, 2, 3, 4, 5, 6].map((ago) => index - ago).find((beat) => r(seed, beat, i, 651) < 0.3) ?? -1
      const hit = strike === index ? clamp(1 - since / 0.1) : 0
      return {
        dx: 0.01 * size * rs(seed, strike, i, 655) * k,
        dy: 0.045 * size * rs(seed, strike, i, 652) * k + 0.04 * size * hit * k,
        rot: 3.2 * rs(seed, strike, i, 653) * k,
        a: 1 - (0.2 * r(seed, strike, i, 654) + 0.15 * hit) * most,
      }
    })
  },
})

/** The line is a string, held at both ends: it is plucked, swings and comes to rest. */
export const pluckString = hold({
  name: '弦の振動',
  tags: ['pop', 'emotional'],
  w: 0.4,
  apply(env, it, k) {
    const { ltb, beat } = env
    const since = beat ? wrap(beat.index, 4) * beat.len + beat.since : wrap(ltb - 0.45, 2.4)
    const wide = 0.18 * it.size * k * Math.exp(-1.7 * since) * Math.min(1, since / 0.04)
    if (wide < 0.3) return
    const single = isSingle(env, it)
    const { mi = 0 } = it
    it.charFns.push((_i, g) => {
      const x = Math.PI * (single ? (mi + 1) / (cutN(env) + 1) : (g.ci + 1) / (g.n + 1))
      const swing =
        Math.sin(x) * Math.cos(3.2 * TAU * since) + 0.3 * Math.sin(2 * x) * Math.cos(6.6 * TAU * since + 1)
      return it.vertical ? { dx: wide * swing } : { dy: wide * swing }
    })
  },
})
