/** The line arrives as one. */
import type { DrawEnv, LyricItem } from '../../contract'
import { clamp, DEG, E, lerp, rs, smooth } from '../../core'
import { bell, dirOf, lBox, outQuart, outQuint, pointAt, postLocal, setTrack, sizeAbout } from '../../kit'
import { enter } from '../../recipe'
import { glyphCount } from '../../text'

/** The line cracks in from the side like a whip, leaning, with a trail, and swings back upright. */
export const whip = enter({
  name: 'ホイップ',
  tags: ['pop', 'graphic'],
  inDur: (dur) => clamp(0.3 * dur, 0.12, 0.45),
  apply(env, it, p) {
    const { size } = it
    const dir = dirOf(env, 19)
    const away = 1 - E.outExpo(p)
    it.x += dir * Math.max(4.5 * size, 0.9 * lBox(it).w) * away
    it.skew += dir * (34 * away ** 0.7 - 14 * bell((p - 0.3) / 0.7) * (1 - smooth(0.6, 1, p)))
    it.streak = { n: 6, dx: dir * 0.42 * size * away, a: 0.5 * away }
    it.alpha *= clamp(8 * p)
  },
})

/** The letters, set wide apart, draw together. A single one comes in from the side where it stands. */
export const trackIn = enter({
  name: '字間収束',
  tags: ['calm', 'editorial', 'emotional'],
  w: 1.2,
  apply({ W }, it, p) {
    const away = 1 - outQuint(p)
    if (glyphCount(it.text) > 1) setTrack(it, it.track + 1.6 * away)
    else it.x = W / 2 + (it.x - W / 2) * (1 + 0.9 * away)
    it.alpha *= E.outCubic(1.7 * p)
  },
})

/** The letters, set on top of each other, spread out. A single one comes from the middle of the frame. */
export const trackOut = enter({
  name: '字間拡張',
  tags: ['calm', 'editorial', 'pop'],
  apply({ W, H }, it, p) {
    const e = outQuint(p)
    if (glyphCount(it.text) > 1) setTrack(it, it.track - 0.72 * (1 - e))
    else {
      it.x = lerp(W / 2, it.x, e)
      it.y = lerp(H / 2, it.y, e)
    }
    it.alpha *= clamp(2.5 * p)
    it.charFns.push(() => ({ a: lerp(0.55, 1, e) }))
  },
})

/** The line falls back from right before the eye to its place. */
export const zoomOut = enter({
  name: '巨大→等倍',
  tags: ['pop', 'graphic', 'glitch'],
  apply(_env, it, p) {
    sizeAbout(it, 1 + 3.4 * (1 - E.outExpo(p)) - 0.035 * bell((p - 0.22) / 0.58))
    it.alpha *= clamp(6 * p)
  },
})

/** Short lines that burst out around the text; `q` runs from 0 to 1. */
const impactLines = (env: DrawEnv, it: LyricItem, q: number) =>
  postLocal(env, it, ({ cx, cy, w, h }, alpha) => {
    const { size } = it
    const e = outQuart(q)
    const length = 0.42 * size
    const n = glyphCount(it.text) > 1 ? 12 : 6
    for (let k = 0; k < n; k++) {
      const angle = (360 * k) / n + 0.26 / DEG
      const [rx, ry] = [w, h].map((side) => (side / 2 + 0.28 * size) * (1 + 0.08 * e))
      const [dx, dy] = pointAt(0, 0, angle, 1)
      const from = pointAt(cx + dx * rx, cy + dy * ry, angle, 0.6 * length * e)
      const to = pointAt(...from, angle, length * (1 - 0.6 * e))
      env.line([from, to], env.sc.accent, Math.max(2, 0.05 * size), alpha * (1 - q))
    }
  })

/** The line slams down like a stamp, tilted, shakes and throws off a ring of lines. */
export const stamp = enter({
  name: 'スタンプ',
  tags: ['pop', 'graphic'],
  w: 0.9,
  inDur: (dur) => clamp(0.4 * dur, 0.14, 0.7),
  apply(env, it, p) {
    const { cut, step } = env
    if (p < 0.42) {
      const up = 1 - E.inQuad(p / 0.42)
      sizeAbout(it, lerp(1, 2.3, up))
      it.rot -= 22 * dirOf(env, 37) * up
      it.alpha *= clamp((3 * p) / 0.42)
      return
    }
    const t = (p - 0.42) / 0.58
    const shake = it.size * (1 - t) ** 2
    it.x += 0.05 * shake * rs(cut.seed, step, 1)
    it.y += 0.03 * shake * rs(cut.seed, step, 2)
    sizeAbout(it, 1 - 0.05 * Math.exp(-9 * t) * (1 - t))
    if (t < 0.7) impactLines(env, it, t / 0.7)
  },
})
