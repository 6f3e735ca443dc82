/** The pictures themselves move: they push, cover, turn and fly away. */
import type { Picture } from '../../contract'
import { clamp, E, lerp, mix, rgba } from '../../core'
import {
  bell,
  drawZoomed,
  type FrameAxis,
  frameAxis,
  linear,
  lwOf,
  pathPoly,
  placed,
  type TransEnv,
  tAcc,
  tint,
  transition,
} from '../../kit'
import { flood } from '../../render/pixels'
import { along, dirPick } from './kit'

/** Draws a whole picture moved by `by` in the direction of travel. */
const drawMoved = ({ ctx }: TransEnv, { length, breadth, rect }: FrameAxis, picture: Picture, by: number) => {
  const [x, y] = rect(by, 0, length, breadth)
  ctx.drawImage(picture, x, y)
}

/** A picture's edge throws a shadow, ahead of it or, with a negative reach, behind. */
const drawEdgeShadow = (
  { ctx, p }: TransEnv,
  { breadth, point, rect }: FrameAxis,
  edge: number,
  reach: number,
  dark: number,
) => {
  ctx.globalAlpha = bell(p)
  ctx.fillStyle = linear(ctx, point(edge, 0), point(edge + reach, 0), [
    [0, `rgba(0, 0, 0, ${dark})`],
    [1, 'rgba(0, 0, 0, 0)'],
  ])
  ctx.fillRect(...rect(Math.min(edge, edge + reach), 0, Math.abs(reach), breadth))
  ctx.globalAlpha = 1
}

/** The new picture lies ready behind the old one: in the dark, and not quite at its size. */
const drawBehind = (env: TransEnv, scale: number, dark = 0) => {
  if (scale < 1) flood(env.ctx, env.sc.bg)
  drawZoomed(env, env.B, scale)
  if (dark) flood(env.ctx, '#000000', dark)
}

/** The new picture pushes the old one out of the frame. */
export const pushSlide = transition({
  name: 'プッシュ',
  tags: ['graphic', 'pop', 'editorial'],
  dur: 0.35,
  plan: (rng) => ({ dir: dirPick(rng, 3, 1.6, 1.4, 0.6) }),
  draw(env) {
    const { A, B, p } = env
    const way = along(env)
    const { length, breadth, rect } = way
    const seam = Math.round(length * E.inOutCubic(p))
    const line = lwOf(env, 0.005)
    drawMoved(env, way, A, seam)
    drawMoved(env, way, B, seam - length)
    tint(env, tAcc(env), bell(p) ** 0.6, rect(seam - line / 2, 0, line, breadth))
  },
})

/** The new picture slides over the old one, which darkens and gives way a little. */
export const cover = transition({
  name: 'カバー',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.9,
  dur: 0.35,
  plan: (rng) => ({ dir: dirPick(rng, 2, 2, 1.5, 1) }),
  draw(env) {
    const { ctx, A, B, p, short } = env
    const way = along(env)
    const e = E.inOutCubic(p)
    const edge = Math.round(way.length * e)
    drawMoved(env, way, A, Math.round(0.18 * edge))
    flood(ctx, '#000000', 0.45 * e)
    drawEdgeShadow(env, way, edge, 0.06 * short, 0.45)
    drawMoved(env, way, B, edge - way.length)
  },
})

/** The old picture slides away from the new one, which lay beneath it. */
export const uncover = transition({
  name: 'アンカバー',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.8,
  dur: 0.35,
  plan: (rng) => ({ dir: dirPick(rng, 2, 2, 1.6, 1) }),
  draw(env) {
    const { A, p, short } = env
    const way = along(env)
    const e = E.inOutCubic(p)
    const edge = Math.round(way.length * e)
    drawBehind(env, 1.05 - 0.05 * E.outCubic(p), 0.4 * (1 - e))
    drawEdgeShadow(env, way, edge, -0.07 * short, 0.5)
    drawMoved(env, way, A, edge)
  },
})

/** The old picture flies past the viewer, and the new one comes to rest behind it. */
export const zoomThrough = transition({
  name: 'ズームスルー',
  tags: ['pop', 'emotional', 'glitch'],
  dur: 0.35,
  plan: (rng) => ({ z: rng.range(1.5, 2.2) }),
  draw(env) {
    const { ctx, A, p, allowFilter, P } = env
    const size = 1 + (P.z - 1) * p ** 1.4
    const alpha = 1 - E.inCubic(1.12 * p)
    drawBehind(env, 0.86 + 0.14 * E.outCubic(p))
    ctx.globalAlpha = alpha
    drawZoomed(env, A, size)
    if (!allowFilter || p <= 0.08 || alpha <= 0.15) return
    ctx.globalAlpha = 0.35 * alpha
    drawZoomed(env, A, size * (1 + 0.08 * p))
  },
})

/** The old picture parts in the middle like a pair of doors. */
export const doorsOpen = transition({
  name: '観音開き',
  tags: ['graphic', 'pop', 'emotional'],
  w: 0.7,
  dur: 0.4,
  plan: (rng) => ({ vert: rng.chance(0.3) }),
  draw(env) {
    const { ctx, A, p, P } = env
    const { length, breadth, rect } = frameAxis(env, P.vert ? 'y' : 'x')
    const e = E.inOutCubic(p)
    const line = lwOf(env, 0.005)
    const half = Math.floor(length / 2)
    const gone = Math.round(e * (length - half + 2 * line))
    drawBehind(env, 0.93 + 0.07 * E.outCubic(p), 0.35 * (1 - e))
    ctx.drawImage(A, ...rect(0, 0, half, breadth), ...rect(-gone, 0, half, breadth))
    ctx.drawImage(
      A,
      ...rect(half, 0, length - half, breadth),
      ...rect(half + gone, 0, length - half, breadth),
    )
    for (const edge of [half - gone - line, half + gone]) {
      tint(env, tAcc(env), bell(p) ** 0.5, rect(edge, 0, line, breadth))
    }
  },
})

/** The old picture whirls off into the distance. */
export const spinOut = transition({
  name: '回転アウト',
  tags: ['pop', 'glitch'],
  w: 0.6,
  dur: 0.45,
  plan: (rng) => ({ rot: rng.range(100, 200) * (rng.chance(0.5) ? 1 : -1) }), // degrees
  draw(env) {
    const { ctx, A, p, cw, ch, short, P } = env
    const e = E.inCubic(p)
    const size = 1 - e
    const settled = E.outCubic(p)
    drawBehind(env, 1.08 - 0.08 * settled, 0.4 * (1 - settled))
    if (size < 0.004) return
    placed(ctx, cw / 2, ch / 2, P.rot * e, size, () => {
      const [x, y] = [-cw / 2, -ch / 2]
      ctx.fillStyle = 'rgba(0, 0, 0, 0.35)'
      ctx.fillRect(x + 0.02 * short, y + 0.03 * short, cw, ch)
      ctx.drawImage(A, x, y)
      const line = lwOf(env, 0.008) / size
      ctx.globalAlpha = clamp(6 * p)
      ctx.strokeStyle = tAcc(env)
      ctx.lineWidth = line
      ctx.strokeRect(x + line / 2, y + line / 2, cw - line, ch - line)
    })
  },
})

/** Both pictures are on sides of a cube, which turns from the one to the other. */
export const cubeTurn = transition({
  name: 'キューブ',
  tags: ['graphic', 'pop'],
  w: 0.6,
  dur: 0.45,
  plan: (rng) => ({ dir: rng.chance(0.6) ? 1 : -1 }),
  draw(env) {
    const { ctx, A, B, p, cw, ch, sc, scPrev, allowFilter, P } = env
    const angle = (E.inOutCubic(p) * Math.PI) / 2
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
    /** A point of the cube from above, its corners at 1 and -1: where it shows, and half the height there. */
    const seen = (x: number, z: number) => {
      const near = 2.4 / (3.4 - x * sin - z * cos)
      return { x: (cw / 2) * (1 + (x * cos - z * sin) * P.dir * near), half: (ch / 2) * near }
    }
    const n = allowFilter ? 28 : 14

    /** A side from one corner to the next, in upright strips. */
    const side = (picture: Picture, from: [number, number], to: [number, number], dark: number) => {
      const start = seen(...from)
      const end = seen(...to)
      if ((end.x - start.x) * P.dir <= 0.5) return // it faces away
      let last = start
      for (let k = 1; k <= n; k++) {
        const next = seen(lerp(from[0], to[0], k / n), lerp(from[1], to[1], k / n))
        const left = Math.floor(Math.min(last.x, next.x))
        const right = Math.ceil(Math.max(last.x, next.x)) + 1 // under the next strip, or seams would show
        const half = (last.half + next.half) / 2
        const strip = [left, ch / 2 - half, right - left, 2 * half] as const
        const column = P.dir > 0 ? k - 1 : n - k
        ctx.drawImage(picture, (column * cw) / n, 0, cw / n, ch, ...strip)
        last = next
      }
      if (dark <= 0.005) return
      ctx.fillStyle = rgba('#000000', dark)
      ctx.beginPath()
      pathPoly(ctx, [
        [start.x, ch / 2 - start.half],
        [end.x, ch / 2 - end.half],
        [end.x, ch / 2 + end.half],
        [start.x, ch / 2 + start.half],
      ])
      ctx.fill()
    }
    flood(ctx, mix(mix(scPrev.bg, sc.bg, p), '#000000', 0.55))
    side(A, [-1, 1], [1, 1], 0.55 * (1 - cos))
    side(B, [1, 1], [1, -1], 0.55 * (1 - sin))
  },
})
