/** Light brings the text out. */
import { clamp, E, lerp, lum, mix, rgba, saved, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  addPre,
  clipLocal,
  flatIn,
  glow,
  glyphAlong,
  isMain,
  isPrimary,
  lBox,
  lineExtent,
  linePoint,
  pathPoly,
  postLocal,
  preLocal,
  sizeAbout,
} from '../../kit'
import { enter } from '../../recipe'
import { drawWithin, hotOf, type Shape } from './kit'

/** The line is burnt out, bold and glowing, and comes down to its own colour. */
export const overexpose = enter({
  name: '露出オーバー',
  tags: ['emotional', 'pop', 'glitch'],
  inDur: (dur) => clamp(0.42 * dur, 0.18, 0.75),
  apply(env, it, p) {
    const { size, stroke = 0, strokeColor, fill } = it
    const hot = hotOf(env)
    const over = 1 - E.inOutSine((p - 0.12) / 0.88)
    it.color = mix(it.color, hot, 0.96 * over)
    if (stroke || fill === false) it.strokeColor = mix(strokeColor ?? it.color, hot, 0.96 * over)
    // The added outline makes the letters bold. It widens the item's own stroke, read before any
    // change, and is dropped for the last 2% so that the item ends in its own style.
    if (fill !== false && over > 0.02) {
      it.stroke = stroke + 0.045 * size * over
      it.strokeUnder = false
      if (!stroke) it.strokeColor = hot
    }
    // Squared, the blur clears sooner than the colour: at half `over` only a quarter of it is
    // left.
    it.blur += Math.min(14, 0.04 * size) * over * over
    it.alpha *= E.outCubic(p / 0.12)
    sizeAbout(it, 1 + 0.06 * over)
    // A shadow that the item already has is kept.
    if (over > 0.02) it.shadow ??= { color: rgba(hot, 0.9 * over), blur: Math.min(90, 0.5 * size) * over }
  },
})

/** Light swells behind the line, which stands before it as a dark shape and then lights up. */
export const backlight = enter({
  name: '逆光',
  tags: ['emotional', 'calm'],
  w: 0.9,
  minDur: 0.5,
  inDur: (dur) => clamp(0.48 * dur, 0.22, 0.85),
  apply(env, it, p) {
    const { size, color, strokeColor = color } = it
    const { bg, accent } = env.sc
    const rise = E.outCubic(p / 0.4)
    const lit = E.inOutSine((p - 0.3) / 0.6)
    // Full between 0.4 and 0.45 only; then it wanes while the letters go on lighting up.
    const halo = rise * (1 - smooth(0.45, 1, p))
    if (isMain(it)) {
      preLocal(env, it, ({ cx, cy, w, h }, alpha) => {
        const radius = Math.hypot(w, h) / 2 + 0.8 * size
        glow(env.ctx, cx, cy, radius, [
          [0, rgba(accent, 0.3 * halo * alpha)],
          [1, rgba(accent, 0)],
        ])
      })
    }
    // The letters start at 12% of their colour over the ground, as a silhouette. Outlined ones
    // keep at least 25%, since thin lines would be lost sooner.
    it.color = mix(bg, color, lerp(0.12, 1, lit))
    if (it.fill === false) it.strokeColor = mix(bg, strokeColor, Math.max(0.25, lit))
    it.alpha *= clamp(5 * p)
    sizeAbout(it, 1 + 0.035 * (1 - lit))
    const blur = Math.min(110, 0.55 * size) * (0.5 + 0.5 * rise)
    if (halo > 0.01) it.shadow ??= { color: rgba(accent, 0.95 * halo), blur }
  },
})

/** A patch of warm light wanders along the line; where it passes, glyphs come out of it bright and soft. */
export const lightLeak = enter({
  name: '光漏れ',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.9,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { vertical, size } = it
    const { bg, accent } = env.sc
    const dark = lum(bg) < 0.5
    const core = mix(accent, '#ffffff', dark ? 0.45 : 0.2)
    const { u0, u1 } = lineExtent(vertical, lBox(it))
    it.charFns.push((_i, g) => {
      const u = glyphAlong(g, it)
      // Starts are spread over 0.55 of the time and each glyph takes 0.45, so the last ends at 1.
      // One halfway along runs from 0.275 to 0.725. The lower bound of 1 avoids dividing by zero
      // on a line without length.
      const q = clamp((p - (0.55 * (u - u0)) / Math.max(1, u1 - u0)) / 0.45)
      if (!q) return HIDDEN
      if (q === 1) return null
      const heat = 1 - E.outCubic(q)
      // The tint leans towards `core` only while the heat is above 0.6, and stays at full strength
      // until it has dropped to two thirds.
      return {
        tint: [mix(accent, core, clamp((heat - 0.6) / 0.4)), Math.min(1, 1.5 * heat)],
        s: 1 + 0.07 * heat,
        blur: Math.min(20, 0.06 * size) * heat * heat,
        a: clamp(4 * q),
      }
    })

    if (!isPrimary(it)) return
    postLocal(env, it, (box, alpha) => {
      const shown = (dark ? 0.55 : 0.4) * alpha * clamp(6 * p) * (1 - smooth(0.55, 0.95, p))
      const { c0, c1 } = lineExtent(vertical, box)
      const at = linePoint(vertical, lerp(u0 - 0.5 * size, u1 + 0.5 * size, clamp(p / 0.62)), (c0 + c1) / 2)
      const tint = dark ? accent : mix(accent, '#ffffff', 0.55)
      saved(env.ctx, () => {
        // Screen brightens a dark ground but would hardly show on a light one, where multiply lays
        // the tint on instead. `saved` encloses the change of blend mode so that it does not carry
        // over to later drawing.
        env.ctx.globalCompositeOperation = dark ? 'screen' : 'multiply'
        glow(env.ctx, ...at, Math.max(1.4 * size, 1.1 * (c1 - c0)), [
          [0, rgba(dark ? core : tint, shown)],
          [0.45, rgba(tint, 0.4 * shown)],
          [1, rgba(tint, 0)],
        ])
      })
    })
  },
})

/** The line is a pale ghost until a slanted gleam has crossed it. */
export const glint = enter({
  name: 'グリント',
  tags: ['editorial', 'emotional', 'graphic'],
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.8),
  apply(env, it, p) {
    const { vertical, size } = it
    const { bg, accent } = env.sc
    // A white gleam would be lost on pale letters or a light ground, so the accent takes its place
    // there.
    const hot = lum(it.color) > 0.7 || lum(bg) > 0.5 ? accent : '#ffffff'
    const width = 0.55 * size
    /** A slanted band over the text, from `from` to `to` behind or before the gleam, in widths of it. */
    const band =
      (from: number, to: number): Shape =>
      (ctx, box) => {
        const { u0, u1, c0, c1 } = lineExtent(vertical, box)
        const [top, foot] = [c0 - 0.3 * size, c1 + 0.3 * size]
        // Half the slant: the top edge is moved forward by this and the foot back. The path of the
        // gleam is longer by the same amount at both ends, so the slanted edge starts and finishes
        // clear of the text.
        const lean = (0.45 * (foot - top)) / 2
        const gleam = lerp(u0 - width - lean, u1 + width + lean, E.inOutSine(p / 0.9))
        const corner = (at: number, side: number) =>
          linePoint(vertical, gleam + at * width - side * lean, side < 0 ? top : foot)
        pathPoly(ctx, [corner(from, -1), corner(to, -1), corner(to, 1), corner(from, 1)])
      }
    // 99 widths stand for no limit. This band shows the finished text behind the gleam, and the
    // ghost below takes the band from 0 onwards, so the two meet at the edge without overlapping.
    clipLocal(it, band(-99, 0))
    addPre(it, () => {
      const pale = { alpha: 0.2 * clamp(6 * p) * it.alpha, shadow: null }
      drawWithin(env, it, band(0, 99), pale)
    })
    addPost(it, () => {
      if (env.pass !== 'main') return
      const shown = it.alpha * (1 - smooth(0.85, 1, p))
      // A wide faint band lies under a narrow bright one. At size 100 a width is 55, which makes
      // them about 63 and 25 across.
      drawWithin(env, it, band(-1, 0.15), { ...flatIn(hot), alpha: 0.45 * shown })
      drawWithin(env, it, band(-0.45, 0), { ...flatIn(hot), alpha: shown })
    })
  },
})
