/** The text is cut, and its parts go their ways. */
import type { GlyphFn } from '../../contract'
import { clamp, E, mix, noise1, r, rs, smooth } from '../../core'
import {
  cutUp,
  dBox,
  lBox,
  leaving,
  linePoint,
  lineRect,
  lines,
  ordAny,
  postUnskewed,
  scaleAbout,
  shownPart,
  withCopies,
} from '../../kit'
import { exit } from '../../recipe'
import { measured } from '../../text'

/** Where a half ends; the first one overlaps the other a little, so that no seam shows. */
const halfOf = (side: number): [number, number] => (side < 0 ? [-1.6, 0.012] : [0, 1.6])

/** A bright crack opens along every line, and the halves of the letters spring apart from it. */
export const splitApart = exit({
  name: '上下に割れる',
  tags: ['graphic', 'pop'],
  apply(env, it, p) {
    const { vertical, size } = it
    const u = clamp((p - 0.16) / 0.84)
    const apart = E.outCubic(u)
    const gap = size * (0.03 * clamp(p / 0.2) + 0.75 * apart)
    const flat = 1 - 0.35 * apart
    const a = 1 - smooth(0.35, 1, u)
    const half =
      (side: number): GlyphFn =>
      (_i, g) => {
        const [dx, dy] = linePoint(vertical, 0.3 * side * gap, side * gap)
        return vertical
          ? { ...shownPart(g, halfOf(side)), dx, dy, [g.r90 ? 'sy' : 'sx']: flat, a }
          : { ...shownPart(g, undefined, halfOf(side)), dx, dy, sy: flat, a }
      }
    withCopies(env, it, half(-1), [half(1)])

    const shine = clamp(p / 0.2) * (1 - smooth(0.55, 1, p))
    postUnskewed(env, it, () => {
      const pad = size * (0.15 + 0.5 * apart)
      const thick = Math.max(1.5, size * (0.02 + 0.05 * apart))
      for (const { a0, a1, c } of lines(it)) {
        const crack = lineRect(vertical, a0 - pad, a1 + pad, c - thick / 2, c + thick / 2)
        env.rect(...crack, env.sc.accent, shine)
      }
    })
  },
})

/** Each glyph breaks into quarters, which fly apart, spin and fall. */
export const shatterLite = exit({
  name: '四分割飛散',
  tags: ['pop', 'glitch'],
  w: 0.8,
  apply(env, it, p) {
    const { seed, size } = it
    const quarter = (id: number): GlyphFn => {
      const qx = id % 2 ? 1 : -1
      const qy = id > 1 ? 1 : -1
      const flight = leaving(p, ordAny(it, 1201), 0.35, (q, { i }) => {
        const e = E.outCubic(q)
        const reach = 1.7 * size * (0.7 + 0.6 * r(seed, i, id, 1203)) * e
        return {
          dx: (qx + 0.5 * rs(seed, i, id, 1202)) * reach,
          dy: (qy + 0.5 * rs(seed, i, id, 1205)) * reach + 0.9 * size * q * q,
          rot: 110 * rs(seed, i, id, 1204) * e,
          s: 1 - 0.45 * q,
          a: 1 - smooth(0.45, 1, q),
        }
      })
      return (i, g, n) => ({ ...shownPart(g, halfOf(qx), halfOf(qy)), ...flight(i, g, n) })
    }
    withCopies(env, it, quarter(0), [1, 2, 3].map(quarter))
  },
})

/** Upright slices of the line lift a hair and drop out of the frame, one here and one there. */
export const vSliceDrop = exit({
  name: '縦スライス落下',
  tags: ['graphic', 'glitch'],
  w: 0.9,
  outDur: (dur) => clamp(0.34 * dur, 0.25, 0.62),
  apply({ H }, it, p) {
    const area = dBox(it, 0.35 * it.size)
    const distance = H - area.y0 + it.size
    cutUp(it, area, clamp(Math.round(area.w / (0.24 * it.size)), 4, 14), (k) => {
      const q = clamp((p - 0.45 * r(it.seed, k, 301)) / 0.55)
      return distance * (1.05 * q * q - 0.012 * Math.sin(Math.PI * clamp(q / 0.25)))
    })
    it.alpha *= 1 - smooth(0.95, 1, p)
  },
})

/** The line sags and runs down in uneven drips, taking on the accent's colour. */
export const melt = exit({
  name: '溶ける',
  tags: ['emotional', 'glitch'],
  w: 0.8,
  minDur: 0.9,
  outDur: (dur) => clamp(0.4 * dur, 0.3, 0.8),
  apply(env, it, p) {
    const { seed, size } = it
    const e = E.inQuad(p)
    const { cx, y0 } = lBox(it)
    scaleAbout(it, 1 - 0.05 * p, 1 + 0.8 * e, { cx, cy: y0 })
    const area = dBox(it, 0.35 * size)
    const width = size * (measured(it).lay.N === 1 ? 0.3 : 0.15)
    cutUp(it, area, clamp(Math.round(area.w / width), 4, 16), (k) => {
      const drip = 0.5 + 0.5 * noise1(0.6 * k, seed)
      const spike = r(seed, k, 311) < 0.3 ? r(seed, k, 312) : 0
      return e * size * (0.1 + 1.3 * drip + 1.1 * spike)
    })
    it.color = mix(it.color, env.sc.accent, 0.45 * smooth(0.3, 0.9, p))
    it.alpha *= 1 - smooth(0.55, 1, p)
  },
})
