/** The new picture shows through an opening that grows over the old one. */
import type { Point } from '../../contract'
import { clamp, DEG, E, r, saved, smooth, TAU } from '../../core'
import {
  bell,
  frameAxis,
  lwOf,
  pathDisc,
  pathPoly,
  pointAt,
  reveal,
  type TransEnv,
  tAcc,
  tint,
  transition,
} from '../../kit'
import { along, dirPick } from './kit'

/** Shows the new picture inside the path that `trace` makes. */
const revealWithin = ({ ctx, B }: TransEnv, trace: (pen: Path2D) => void) =>
  saved(ctx, () => {
    const path = new Path2D()
    trace(path)
    ctx.clip(path)
    ctx.drawImage(B, 0, 0)
  })

/** The point that an opening grows from, and how far away the farthest corner is. */
const centreOf = ({ cw, ch, P }: TransEnv<{ x: number; y: number }>) => {
  const [x, y] = [cw * P.x, ch * P.y]
  return { x, y, reach: Math.hypot(Math.max(x, cw - x), Math.max(y, ch - y)) }
}

/** A bright edge runs over the frame and leaves the new picture behind it. */
export const wipe = transition({
  name: 'エッジワイプ',
  tags: ['graphic', 'editorial', 'pop'],
  w: 1.2,
  dur: 0.35,
  plan: (rng) => ({ dir: dirPick(rng, 3, 2, 1.4, 0.8) }),
  draw(env) {
    const { ctx, A, p, P } = env
    const { length, breadth, rect } = along(env)
    const edge = length * E.inOutCubic(p)
    const line = lwOf(env, 0.007)
    const accent = tAcc(env)
    const alpha = bell(p) ** 0.6
    ctx.drawImage(A, 0, 0)
    reveal(env, ...rect(0, 0, edge, breadth))
    const bar = rect(edge - line / 2, 0, line, breadth)
    tint(env, accent, alpha, bar)

    // A hairline follows it.
    const [x, y] = bar
    const hair = Math.max(1, 0.35 * line)
    const behind = 3.2 * line * (P.dir === 'L' || P.dir === 'U' ? 1 : -1)
    const sideways = P.dir === 'L' || P.dir === 'R'
    tint(env, accent, 0.5 * alpha, sideways ? [x + behind, y, hair, breadth] : [x, y + behind, breadth, hair])
  },
})

/** A slanting band runs over the frame, a thin one before it, and leaves the new picture behind it. */
export const diagonalWipe = transition({
  name: '斜め帯ワイプ',
  tags: ['pop', 'graphic'],
  dur: 0.35,
  // The slant, × H.
  plan: (rng) => ({ k: rng.range(0.3, 0.55) * (rng.chance(0.5) ? 1 : -1), rev: rng.chance(0.4) }),
  draw(env) {
    const { ctx, A, p, cw, ch, short, P } = env
    const { point } = frameAxis(env, 'x', P.rev)
    const slant = P.k * ch
    const band = 0.07 * short * bell(p)
    const outside = Math.abs(slant) / 2 + band + 2
    const edge = (cw + 2 * outside) * E.inOutCubic(p) - outside
    const strip = (x0: number, x1: number) => [
      point(x0 - slant / 2, 0),
      point(x1 - slant / 2, 0),
      point(x1 + slant / 2, ch),
      point(x0 + slant / 2, ch),
    ]
    ctx.drawImage(A, 0, 0)
    revealWithin(env, (path) => pathPoly(path, strip(-2 * cw, edge)))
    const stripe = (colour: string, alpha: number, from: number, to: number) => {
      ctx.globalAlpha = alpha
      ctx.fillStyle = colour
      ctx.beginPath()
      pathPoly(ctx, strip(edge + from * band, edge + to * band))
      ctx.fill()
    }
    if (band <= 0.5) return
    stripe(tAcc(env), 1, 0, 1)
    stripe(tAcc(env, true), 0.85, 1.35, 1.6)
  },
})

/** A hand goes round like that of a clock, and the new picture fills what it has passed. */
export const clockWipe = transition({
  name: 'クロックワイプ',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.7,
  dur: 0.45,
  plan: (rng) => ({ dir: rng.chance(0.7) ? 1 : -1, a0: rng.pick([-90, -90, 0, 180]) }),
  draw(env) {
    const { ctx, A, p, cw, ch, P } = env
    const [x, y] = [cw / 2, ch / 2]
    const radius = Math.hypot(x, y) + 4
    const angle = P.a0 + 360 * P.dir * E.inOutCubic(p)
    ctx.drawImage(A, 0, 0)
    revealWithin(env, (path) => {
      path.moveTo(x, y)
      path.arc(x, y, radius, P.a0 * DEG, angle * DEG, P.dir < 0)
    })
    ctx.globalAlpha = bell(p) ** 0.5
    ctx.strokeStyle = ctx.fillStyle = tAcc(env)
    ctx.lineWidth = lwOf(env)
    ctx.lineCap = 'round'
    ctx.beginPath()
    ctx.moveTo(x, y)
    ctx.lineTo(...pointAt(x, y, angle, radius))
    ctx.stroke()
    ctx.beginPath()
    pathDisc(ctx, x, y, 2.2 * ctx.lineWidth)
    ctx.fill()
  },
})

/** A hole opens on the new picture, with a ring of either accent around it. */
export const irisOpen = transition({
  name: 'アイリスイン',
  tags: ['emotional', 'pop', 'editorial'],
  w: 0.8,
  dur: 0.4,
  plan: (rng) => ({ x: 0.5 + rng.range(-0.12, 0.12), y: 0.5 + rng.range(-0.1, 0.1) }),
  draw(env) {
    const { ctx, A, p } = env
    const { x, y, reach } = centreOf(env)
    const radius = (reach + 4) * E.inOutCubic(p)
    const line = lwOf(env, 0.009)
    ctx.drawImage(A, 0, 0)
    revealWithin(env, (path) => pathDisc(path, x, y, radius))
    const ring = (size: number, width: number, colour: string, strength: number) => {
      ctx.globalAlpha = strength * bell(p) ** 0.6
      ctx.strokeStyle = colour
      ctx.lineWidth = width
      ctx.beginPath()
      pathDisc(ctx, x, y, size)
      ctx.stroke()
    }
    ring(radius + line / 2, line, tAcc(env), 1)
    ring(1.06 * radius + 2.5 * line, 0.4 * line, tAcc(env, true), 0.6)
  },
})

/** Adds a closed curve that follows a ring of points and rounds its corners. */
const pathRounded = (path: Path2D, points: readonly Point[]) => {
  const at = (i: number) => points[i % points.length]
  const middle = (i: number): Point => [(at(i)[0] + at(i + 1)[0]) / 2, (at(i)[1] + at(i + 1)[1]) / 2]
  path.moveTo(...middle(0))
  for (let i = 1; i <= points.length; i++) path.quadraticCurveTo(...at(i), ...middle(i))
}

/** Ink spreads from one point, splashing, and the new picture is in it. */
export const inkBlob = transition({
  name: 'インク',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.7,
  dur: 0.5,
  plan: (rng) => ({
    x: rng.pick([0.5, 0.5, 0.15, 0.85]) + rng.range(-0.08, 0.08),
    y: rng.pick([0.5, 0.25, 0.8]) + rng.range(-0.06, 0.06),
  }),
  draw(env) {
    const { ctx, A, p, seed, short } = env
    const { x, y, reach } = centreOf(env)
    const grown = E.inOutSine(p)
    const radius = 1.36 * reach * grown
    const turn = 2.4 * p
    const outline = (path: Path2D, size: number) => {
      const points = Array.from({ length: 56 }, (_, i) => {
        const a = (i / 56) * TAU
        const uneven =
          0.13 * Math.sin(3 * a + 6 * r(seed, 1) + turn) +
          0.08 * Math.sin(5 * a + 6 * r(seed, 2) - 1.3 * turn) +
          0.05 * Math.sin(9 * a + 6 * r(seed, 3) + 0.7 * turn)
        return pointAt(x, y, a / DEG, size * (1 + uneven))
      })
      pathRounded(path, points)
    }
    ctx.drawImage(A, 0, 0)
    ctx.globalAlpha = 1 - smooth(0.75, 0.98, p)
    ctx.fillStyle = tAcc(env)
    const rim = 0.035 * short * (0.4 + grown)
    const ink = new Path2D()
    outline(ink, radius + rim)
    ctx.fill(ink)
    for (let i = 0; i < 6; i++) {
      const away = radius * (1.12 + 0.3 * r(seed, i, 8)) + rim
      ctx.beginPath()
      pathDisc(
        ctx,
        ...pointAt(x, y, 360 * r(seed, i, 7), away),
        short * (0.008 + 0.02 * r(seed, i, 9)) * clamp(4 * p),
      )
      ctx.fill()
    }
    ctx.globalAlpha = 1
    revealWithin(env, (path) => outline(path, radius))
  },
})
