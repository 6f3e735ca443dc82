/** The text as seen through glass, hot air and a film gate. */
import { clamp, E, lerp, mix, r, rs, smooth } from '../../core'
import {
  addPre,
  cutAcross,
  cutUp,
  dRange,
  drawTwin,
  glyphPos,
  isPrimary,
  lBox,
  lineExtent,
  linePoint,
  pointAt,
  postLocal,
  wrap,
} from '../../kit'
import { enter } from '../../recipe'

/** A magnifier moves along the line. The glyphs are faint before it, large under it and clear behind it. */
export const loupe = enter({
  name: 'ルーペ',
  tags: ['editorial', 'pop', 'calm'],
  w: 0.8,
  minDur: 0.6,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { vertical, size } = it
    const { u0, u1, c0, c1 } = lineExtent(vertical, lBox(it))
    const radius = Math.max(0.95 * size, 0.62 * (c1 - c0))
    // At 0.9 the lens stands 1.4 radii past the line's end, so it has left the text before the
    // entrance is over.
    const centre = linePoint(
      vertical,
      lerp(u0 - 0.7 * radius, u1 + 1.4 * radius, E.inOutSine(p / 0.9)),
      (c0 + c1) / 2,
    )
    const faint = 0.14 * clamp(5 * p)
    it.charFns.push((_i, g) => {
      const [x, y] = glyphPos(g, it)
      const [dx, dy] = [x - centre[0], y - centre[1]]
      // 1 at the centre of the lens, 0 at its rim and negative outside.
      const near = 1 - (dx * dx + dy * dy) / (radius * radius)
      const ahead = (vertical ? dy : dx) > 0
      if (near <= 0) return ahead ? { a: faint } : null
      // A glyph ahead of the centre clears up within the outer part of the lens and is at full
      // strength once `near` is a third.
      const a = clamp(6 * p) * (ahead ? lerp(faint, 1, Math.min(1, 3 * near)) : 1)
      // The push outwards vanishes at both centre and rim, so glyphs don't jump as the rim passes.
      // With radius 100, a glyph 50 from the centre has `near` 0.75, moves 13 further out and
      // grows to 1.45.
      return { dx: 0.35 * near * dx, dy: 0.35 * near * dy, s: 1 + 0.6 * near, a }
    })

    if (!isPrimary(it)) return
    postLocal(env, it, (_box, alpha) => {
      const { accent, fg } = env.sc
      const shown = alpha * clamp(8 * p) * (1 - smooth(0.8, 0.97, p))
      const width = Math.max(2, 0.05 * size)
      env.circle(...centre, radius, null, accent, width, shown)
      env.arc(...centre, 0.8 * radius, 200, 250, fg, width / 2, shown / 2)
      const handle = [1, 1 + 0.55 * Math.SQRT2].map((far) => pointAt(...centre, 45, far * radius))
      env.line(handle, accent, 2 * width, shown)
    })
  },
})

/**
 * Film slips in a projector: the picture rolls, with a bar between the frames and a flickering lamp, and
 * holds.
 */
export const filmFeed = enter({
  name: 'フィルム送り',
  tags: ['emotional', 'glitch', 'editorial'],
  w: 0.8,
  minDur: 0.55,
  inDur: (dur) => clamp(0.48 * dur, 0.22, 0.85),
  apply(env, it, p) {
    const { step, sc } = env
    const { seed } = env.cut
    const { size } = it
    const { x0, w, h, cy } = dRange(it)
    const frame = h + 0.7 * size
    // The picture starts 2.35 frames away, which wraps to 0.35 of a frame, and rolls through two
    // more before it stops at 0.82.
    const slip = wrap(2.35 * frame * (1 - E.outCubic(p / 0.82)), frame)
    const loose = 1 - smooth(0.55, 0.95, p)
    // Keyed to `step`, the flicker holds its value for as long as the step does; `loose` calms
    // lamp and jitter together.
    it.alpha *= clamp(7 * p) * (1 - 0.45 * loose * r(seed, step, 99))
    it.x += 0.02 * size * loose * rs(seed, step, 98)
    if (slip < 0.5) return
    const top = cy - frame / 2
    // The item moves down within a window one frame high, and the twin one frame above fills the
    // gap it leaves. The bar lies on the border between the two.
    it.y += slip
    it.clipY = [top, top + frame]
    addPre(it, () => {
      drawTwin(env, it, { y: it.y - frame })
      const bar = [x0 - 0.6 * size, top + slip - 0.06 * size, w + 1.2 * size, 0.12 * size] as const
      env.rect(...bar, mix(sc.bg, sc.fg, 0.18), it.alpha, false)
    })
  },
})

/** The line wavers as through hot air, and comes to rest. */
export const heatHaze = enter({
  name: '陽炎',
  tags: ['emotional', 'calm', 'glitch'],
  w: 0.9,
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.8),
  apply({ pass, lt }, it, p) {
    const { vertical, size } = it
    const reach = 0.36 * size * (1 - E.inOutSine(p))
    it.alpha *= E.outCubic(2.4 * p)
    // The fade above applies in every pass, but the strips are cut in the main pass only, and no
    // longer once the waver is under half a unit.
    if (pass !== 'main' || reach < 0.5) return
    const area = dRange(it, 0.3 * size)
    const n = clamp(Math.round((vertical ? area.w : area.h) / (0.085 * size)), 8, 14)
    // Two waves of different speed keep the motion from looking regular; the second scales the
    // first by 0.1 to 1.
    const waver = (k: number) =>
      reach * Math.sin(0.9 * k + 17 * lt) * (0.55 + 0.45 * Math.sin(0.37 * k + 6 * lt))
    if (vertical) cutUp(it, area, n, waver, 0.5)
    else cutAcross(it, area, n, waver)
  },
})
