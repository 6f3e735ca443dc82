/** The text is something stuck on, or printed on a sheet that is rolled up. */
import { clamp, E, h, lerp, mix, rgba, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  byLine,
  clippedTo,
  copyOf,
  dBox,
  glyphPos,
  isSingle,
  lBox,
  lineExtent,
  linePoint,
  lineRect,
  pathPoly,
  placed,
  placedPts,
  postUnskewed,
  rectPts,
} from '../../kit'
import { exit } from '../../recipe'
import { drawItem } from '../../text'
import { darkGround, ownTurn, reachOf, refilled, seenAlong, sideOf } from './kit'

/** The line is a sticker: it is peeled off from one corner, folded back over itself, and flies away. */
export const peelOff = exit({
  name: 'ステッカー剥がし',
  tags: ['pop', 'graphic'],
  outDur: (dur) => clamp(0.36 * dur, 0.3, 0.7),
  apply(env, it, p) {
    const { ctx, W, H, sc } = env
    const { size, alpha, color } = it
    const q = ownTurn(env, it, p, 0.4)
    if (!q) return
    // The seed belongs to the cut, not to the line, so lines of the same cut peel from the same
    // corner.
    const corner = (h(env.cut.seed, 311) >>> 5) & 3
    const angle = [34, 146, -34, -146][corner] // the way that the fold travels
    const { u0, u1 } = reachOf(dBox(it, 0.06 * size), angle)
    const peeled = clamp(q / 0.74)
    const flying = clamp((q - 0.74) / 0.26)
    // The linear tenth keeps the fold moving at both ends, where the smoothstep alone would stand
    // still. Halfway, 0.05 + 0.45 gives exactly 0.5.
    const fold = lerp(u0, u1, 0.1 * peeled + 0.9 * peeled * peeled * (3 - 2 * peeled))
    const far = 3 * (W + H)
    // The half-plane beyond the fold, far larger than the frame so that its other edges stay out
    // of sight.
    const stuck = placedPts(rectPts(fold, -far, far, 2 * far), 0, 0, angle)
    // Once the fold has crossed the box, nothing is left stuck and the line itself is hidden. The
    // flap uses the `alpha` read at the top, which this zero does not touch.
    if (peeled < 1) it.clipFn = (pen) => pathPoly(pen, stuck)
    else it.alpha = 0

    addPost(it, () => {
      if (env.pass !== 'main') return
      const back = mix(mix(color, sc.bg, 0.5), sc.accent, 0.18)
      const lift = size * (0.05 + 0.1 * peeled)
      const [dx, dy] = placedPts([[1, 0]], 0, 0, angle)[0]
      const flap = copyOf(it, {
        ...refilled(env, it, back),
        alpha: alpha * (1 - E.inQuad(flying)),
        blur: 0,
        shadow: {
          color: rgba('#000000', darkGround(env) ? 0.5 : 0.28),
          blur: 0.12 * size,
          dx: dx * lift,
          dy: dy * lift + lift,
        },
      })
      const away = 2.2 * size * flying * flying
      const draw = () =>
        // Mirrored in the fold.
        placed(ctx, 0, 0, angle, 1, () => {
          // Along the turned axis this maps u to 2 * fold - u: with the fold at 100, a point at 90
          // lands at 110.
          ctx.translate(2 * fold, 0)
          ctx.scale(-1, 1)
          placed(ctx, 0, 0, -angle, 1, () => drawItem(env, flap))
        })
      // The whole text is mirrored, so what is not yet peeled lands behind the fold and has to be
      // clipped off. In flight the fold stands at u1, all of it has turned over, and no clip is
      // needed.
      if (!flying) clippedTo(ctx, stuck, draw)
      else placed(ctx, dx * away, dy * away - 1.2 * size * flying, 0, 1, draw)
    })
  },
})

/** A paper roll runs along the line and winds the text up; at the end it is lifted off. */
export const rollUpOut = exit({
  name: '巻き取る',
  tags: ['graphic', 'editorial'],
  w: 0.8,
  outDur: (dur) => clamp(0.4 * dur, 0.32, 0.8),
  apply(env, it, p) {
    const { W, sc } = env
    const { size, color, sx, sy } = it
    const single = isSingle(env, it)
    const vertical = it.vertical && !single
    const side = -sideOf(env, 221)
    const { u0, u1, c0, c1 } = lineExtent(vertical, lBox(it), 0.08 * size)
    // Single glyphs share one roll that crosses the frame; subtracting `it.x` puts its way into
    // each item's own coordinates.
    const [low, high] = single ? [0.03 * W - it.x, 0.97 * W - it.x] : [u0, u1]
    const [start, end] = side > 0 ? [low, high] : [high, low]
    const thin = 0.26 * size
    const runUp = single ? 0 : side * thin
    // Starting one `thin` early puts `front` exactly on `start` at p = 0, so winding begins at the
    // edge of the line.
    const roll = lerp(start - runUp, end + 3 * runUp, E.inOutSine(p / 0.86))
    // Wound paper adds area in proportion to its length, so the radius grows with the root: after
    // 6 sizes of travel it is sqrt(4) = 2 times `thin`.
    const radius = thin * Math.sqrt(1 + Math.max(0, side * (roll - start)) / (2 * size))
    const front = roll + side * radius // here the paper is flat yet

    it.charFns.push((_i, g) => {
      const half = (vertical ? g.h * sy : g.w * sx) / 2
      const ahead = side * (linePoint(vertical, ...glyphPos(g, it))[0] - front)
      if (ahead + half <= 0) return HIDDEN
      const near = clamp(1 - (ahead - half) / (2.6 * radius))
      if (!near) return null
      const long = 1 - 0.55 * near ** 1.6
      // The shift makes up for the shortening, so the edge next to the roll stays where it was and
      // only the far edge is drawn in.
      const op = byLine(vertical, g, { along: -side * (1 - long) * half, long })
      const flat = seenAlong(it, vertical, g, op, side > 0 ? [front, 1e5] : [-1e5, front])
      return { ...flat, tint: [sc.bg, 0.45 * near] }
    })

    postUnskewed(env, it, (_box, alpha) => {
      const lifted = E.inCubic((p - 0.8) / 0.18)
      const shown = alpha * (1 - smooth(0.82, 0.98, p))
      const wide = 2 * radius * (1 - lifted)
      const [top, foot] = [c0 - 0.06 * size, c1 + 0.06 * size].map((c) => lerp(c, (c0 + c1) / 2, lifted))
      const band = (a: number, b: number, pale: number) => {
        const area = lineRect(vertical, roll + (a - 0.5) * wide, roll + (b - 0.5) * wide, top, foot)
        env.rect(...area, mix(color, sc.bg, pale), shown)
      }
      band(0, 1, 0.55)
      band(0.18, 0.38, 0.25)
      band(0.72, 1, 0.8)
    })
  },
})
