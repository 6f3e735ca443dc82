/** The text is torn, cut, smashed, shredded or crumbles, and its parts go their ways. */
import type { DrawEnv, GlyphFn, LyricItem, Point } from '../../contract'
import { clamp, DEG, E, lerp, noise1, r, rs, smooth } from '../../core'
import { HIDDEN, PID, PT } from '../../glyphs'
import {
  breakUp,
  canFlyInPieces,
  clipped,
  copyOf,
  cutTo,
  dBox,
  type Extent,
  frameMove,
  glyphPos,
  hinged,
  inItem,
  instead,
  isSingle,
  lBox,
  leaving,
  lineExtent,
  linePoint,
  offPlates,
  orderOf,
  type Part,
  part,
  pivoted,
  placedPts,
  pointAt,
  rectPts,
  toD,
  toL,
  turned,
  unskewed,
} from '../../kit'
import { exit } from '../../recipe'
import { drawItem } from '../../text'
import { chanceOf, frameMarks, ownTurn, sideOf } from './kit'

interface Fall {
  /** The part turns about a point of the item, and then moves in the frame. */
  rot: number
  about: Point
  right: number
  down: number
  a?: number
}

const falling = (it: LyricItem, corners: readonly Point[], { rot, about, right, down, a }: Fall): Part => {
  const turn = hinged(rot, ...about)
  const way = frameMove(it, right, down)
  return { corners, dx: turn.dx! + way.dx!, dy: turn.dy! + way.dy!, rot, a }
}

/** A ragged tear, in the item's space: the outline of the half on either side, and what these turn about. */
interface Tear {
  half: (side: number) => Point[]
  hinge: Point
}

const tearAcrossLine = (it: LyricItem): Tear => {
  const { size, seed, vertical } = it
  const { u0, u1, c0, c1 } = lineExtent(vertical, lBox(it, 0.3 * size))
  const n = clamp(Math.ceil((c1 - c0) / (0.08 * size)), 6, 48)
  const edge = Array.from({ length: n + 1 }, (_, k) => {
    const rough = 0.05 * rs(seed, k, 331) + 0.16 * noise1(0.35 * k, seed + 5)
    return linePoint(vertical, (u0 + u1) / 2 + rough * size, lerp(c0, c1, k / n))
  })
  const half = (side: number) => {
    const far = side < 0 ? u0 - size : u1 + size
    return [...edge, linePoint(vertical, far, c1), linePoint(vertical, far, c0)]
  }
  return { half, hinge: edge[n] }
}

/** One tear for all items of the cut, down the middle of the frame. */
const tearDownFrame = ({ W, H, cut }: DrawEnv, it: LyricItem): Tear => {
  const { y0, y1, h } = dBox(it, 0.3 * it.size)
  const n = clamp(Math.ceil(h / (0.08 * it.size)), 4, 40)
  const edge = Array.from({ length: n + 1 }, (_, k) => {
    const y = lerp(y0, y1, k / n)
    const rough =
      0.02 * noise1(y / (0.035 * H), cut.seed + 5) + 0.006 * rs(cut.seed, Math.round(y / (0.008 * H)), 331)
    return toL(it, W / 2 + rough * H, y)
  })
  const half = (side: number) => {
    const far = side < 0 ? -W : 2 * W
    return [...edge, toL(it, far, y1), toL(it, far, y0)]
  }
  return { half, hinge: toL(it, W / 2, 0.62 * H) }
}

/**
 * The line is torn across its middle; the halves swing open and drop. Single glyphs are torn as one sheet.
 */
export const tearOut = exit({
  name: '破り捨て',
  tags: ['emotional', 'graphic'],
  w: 0.9,
  outDur: (dur) => clamp(0.38 * dur, 0.3, 0.75),
  apply(env, it, p) {
    const { size, vertical } = it
    const { half, hinge } = isSingle(env, it) && !vertical ? tearDownFrame(env, it) : tearAcrossLine(it)
    const open = E.outCubic(p / 0.32)
    const fall = clamp((p - 0.26) / 0.74)
    const angle = 7 * open + 40 * fall * fall
    const drop = 1.1 * env.H * fall * fall
    const aside = 1.6 * size * fall
    const torn = (side: number) =>
      falling(it, half(side), {
        about: hinge,
        rot: vertical ? -side * angle : side * angle,
        right: aside * (vertical ? 0.35 * side - 0.4 : side),
        down: vertical ? drop + 0.3 * side * size * fall : side < 0 ? drop : 0.85 * drop,
      })
    it.alpha *= 1 - smooth(0.82, 1, p)
    breakUp(env, it, [torn(-1), torn(1)])
  },
})

/**
 * A blade flashes through the line at a slant. For a moment nothing happens; then the upper part slides off.
 */
export const slashOut = exit({
  name: '一刀両断',
  tags: ['graphic', 'emotional', 'pop'],
  outDur: (dur) => clamp(0.4 * dur, 0.32, 0.8),
  apply(env, it, p) {
    const { size, vertical } = it
    const { cx, cy, w, h } = lBox(it, 0.2 * size)
    const slant = vertical ? 16 + 8 * chanceOf(env, 302) : 7 + 5 * chanceOf(env, 302)
    const angle = (vertical ? 90 : 0) + sideOf(env, 301) * slant
    const [, downhill] = pointAt(0, 0, angle, 1)

    const reach = Math.hypot(w, h) + 4 * size
    /** The part on one side of the blade, moved along it downhill, and away from it. */
    const half = (side: number, down: number, away: number, a: number): Part => {
      const [dx, dy] = turned(Math.sign(downhill) * down, side * away, angle)
      const corners = placedPts(rectPts(-reach, 0, 2 * reach, side * reach), cx, cy, angle)
      return { corners, dx, dy, rot: 0, a }
    }
    const gap = size * smooth(0.12, 0.3, p)
    const slide = size * E.inQuad((p - 0.3) / 0.7)
    const lower = half(1, -0.35 * slide, 0.03 * gap, 1 - smooth(0.5, 0.95, p))
    const upper = half(-1, 0.06 * gap + 2.2 * slide, 0.05 * gap, 1 - smooth(0.62, 0.98, p))
    lower.dy += 0.5 * slide * Math.cos(angle * DEG)
    const rest = unskewed(it)
    breakUp(env, it, [lower, upper])

    const flash = 1 - smooth(0.12, 0.34, p)
    const length = ((vertical ? h : w) / 2 + 0.9 * size) * sideOf(env, 303)
    const blade = [pointAt(cx, cy, angle, length), pointAt(cx, cy, angle, -length)]
    const stroke = part(blade, smooth(0.08, 0.3, p), E.outExpo(p / 0.12))
    frameMarks(env, it, () =>
      inItem(env, rest, () => {
        env.line(stroke, env.sc.accent, Math.max(2, 0.09 * size * flash), 0.35 * flash)
        env.line(stroke, env.sc.accent, Math.max(1.5, 0.03 * size * flash), flash)
      }),
    )
  },
})

/**
 * The cracks of a pane that is struck at a point: each runs outward to the pane's edge, and a ring joins
 * them.
 */
const cracksFrom = ([x, y]: Point, { x0, y0, x1, y1 }: Extent, seed: number, n: number) =>
  Array.from({ length: n }, (_, k) => {
    const [dx, dy] = pointAt(0, 0, (360 * (k + 0.35 * rs(seed, k, 153))) / n, 1)
    const far = Math.min(((dx > 0 ? x1 : x0) - x) / dx, ((dy > 0 ? y1 : y0) - y) / dy)
    const at = (f: number): Point => [x + dx * far * f, y + dy * far * f]
    return { ring: at(0.3 + 0.25 * r(seed, k, 154)), edge: at(1), beyond: at(1000) }
  })

const centroidOf = (corners: readonly Point[]): Point => {
  const [sumX, sumY] = corners.reduce((sum, [x, y]) => [sum[0] + x, sum[1] + y])
  return [sumX / corners.length, sumY / corners.length]
}

/** What is left of the item itself once it lies in shards: what a treatment draws with it goes too. */
const NO_PART: Part = { corners: [], dx: 0, dy: 0, rot: 0, a: 0 }

interface BrokenPane {
  pane: Extent
  struck: Point
  cracks: ReturnType<typeof cracksFrom>
}

/** The cracks run out from a flash as far as `spread` says, and thin away once the shards fall. */
const drawCracks = (
  env: DrawEnv,
  size: number,
  { struck, cracks }: BrokenPane,
  spread: number,
  fall: number,
) => {
  const { sc } = env
  const next = (k: number) => cracks[(k + 1) % cracks.length]
  if (fall >= 0.25) return
  const width = Math.max(1.5, 0.032 * size) * (1 - 4 * fall)
  for (const { edge } of cracks) env.line(part([struck, edge], 0, fall ? 1 : spread), sc.bg, width)
  if (fall) return
  for (const [k, { ring }] of cracks.entries()) {
    env.line(part([ring, next(k).ring], 0, 2 * spread - 1), sc.bg, 0.8 * width)
  }
  env.circle(...struck, size * (0.06 + 0.2 * spread), sc.accent, null, 0, 0.5 * (1 - spread))
}

/** The shards between the cracks, tumbling down and away from the blow. */
const fallingShards = ({ H }: DrawEnv, it: LyricItem, { pane, struck, cracks }: BrokenPane, fall: number) => {
  const { size, seed } = it
  const { w, h } = pane
  const next = (k: number) => cracks[(k + 1) % cracks.length]
  // Those about the blow fall last.
  const shards = cracks.flatMap(({ ring, beyond }, k) => [
    [struck, ring, next(k).ring],
    cutTo([ring, beyond, next(k).beyond, next(k).ring], pane),
  ])
  return shards.map((corners, j) => {
    const middle = centroidOf(corners)
    const wait = 0.3 * r(seed, j, 155) + (j % 2 ? 0 : 0.12)
    const u = clamp((fall - wait) / (1 - wait))
    const away = [(1.2 * (middle[0] - struck[0])) / w, (0.5 * (middle[1] - struck[1])) / h] as const
    const [right, down] = turned(...away, it.rot)
    return falling(it, corners, {
      about: middle,
      rot: 120 * u * u * rs(seed, j, 156),
      right: right * size * u,
      down: down * size * u + 1.1 * H * u * u,
      a: 1 - smooth(0.75, 1, u),
    })
  })
}

/** Something strikes the line. It cracks like a window pane, and the shards tumble out. */
export const glassBreak = exit({
  name: 'ガラス割れ',
  tags: ['graphic', 'pop', 'glitch'],
  w: 0.8,
  outDur: (dur) => clamp(0.42 * dur, 0.36, 0.85),
  apply(env, it, p) {
    const { size, seed } = it
    const q = ownTurn(env, it, p, 0.4)
    if (!q) return
    const pane = lBox(it, 0.12 * size)
    const { w, h, cx, cy } = pane
    const struck: Point = [cx + 0.2 * w * rs(seed, 151), cy + 0.12 * h * rs(seed, 152)]
    const n = isSingle(env, it) ? 4 : clamp(Math.round(5 + (0.8 * w) / h), 6, 10)
    const broken = { pane, struck, cracks: cracksFrom(struck, pane, seed, n) }
    const rest = unskewed(it)
    const fall = clamp((q - 0.18) / 0.82)
    const cracked = () => inItem(env, rest, () => drawCracks(env, size, broken, q / 0.2, fall))
    if (!fall) {
      frameMarks(env, it, cracked)
      return
    }
    if (env.pass !== 'main') {
      it.alpha = 0
      return
    }
    breakUp(env, it, [NO_PART, ...fallingShards(env, it, broken, fall)])
    frameMarks(env, it, cracked)
  },
})

/** Hides the glyphs that rest well beside an upright strip of the frame: it need not draw them. */
const nearStrip =
  (it: LyricItem, x: number, width: number): GlyphFn =>
  (_i, g) => {
    const [centre] = toD(it, ...glyphPos(g, it))
    return Math.abs(centre - x) > (width + g.w * it.sx) / 2 + 0.6 * it.size ? HIDDEN : null
  }

/** The line is fed into a shredder, and comes out below in strips that curl apart and drop. */
export const shredOut = exit({
  name: 'シュレッダー',
  tags: ['graphic', 'pop'],
  w: 0.8,
  minDur: 0.9,
  outDur: (dur) => clamp(0.44 * dur, 0.38, 0.9),
  apply(env, it, p) {
    const { ctx, H, sc } = env
    const { size, seed } = it
    const { x0, y0, y1, w, cx } = dBox(it, 0.06 * size)
    const slot = isSingle(env, it) ? Math.max(y1 + 0.1 * size, 0.66 * H) : y1 + 0.12 * size
    const feed = clamp((p - 0.08) / 0.72)
    const fed = (slot - y0 + 0.1 * size) * feed * (0.8 + 0.2 * feed)
    const drop = 0.9 * H * clamp((p - 0.72) / 0.28) ** 2
    const n = clamp(Math.round(w / (0.2 * size)), 5, 20)
    const pitch = w / n
    const out = y1 + fed - slot
    const curl = clamp(out / (1.5 * size))
    it.y += fed
    it.clipY = [-H, slot]
    frameMarks(env, it, () => {
      if (out <= 0.5) return
      const alpha = it.alpha * (1 - smooth(0.8, 0.97, p))
      const width = 0.74 * pitch
      for (let k = 0; k < n; k++) {
        const x = x0 + (k + 0.5) * pitch
        const fanned = 0.5 * ((k + 0.5) / n - 0.5) + 0.12 * rs(seed, k, 131) + 0.03 * Math.sin(9 * p + k)
        const charFn = offPlates(env, instead(it, null, nearStrip(it, x, width))) // plates end at the slot
        const strip = () => drawItem(env, copyOf(it, { alpha, charFn }))
        pivoted(ctx, [x, slot], (fanned * curl) / DEG, 1, () => {
          ctx.translate(0, drop * (0.7 + 0.6 * r(seed, k, 132)))
          clipped(ctx, x - width / 2, slot, width, 3 * H, strip)
        })
      }
    })
    frameMarks(env, it, () => {
      const there = smooth(0, 0.1, p) * (1 - smooth(0.82, 0.98, p))
      const length = (w + 0.5 * size) * E.outCubic(smooth(0, 0.12, p))
      const thick = Math.max(2, 0.05 * size)
      env.rect(cx - length / 2, slot - thick / 2, length, thick, sc.ink, there)
    })
  },
})

/** The letters crumble, and the wind carries them off like sand, the downwind end first. */
export const sandOut = exit({
  name: '砂になって飛ぶ',
  tags: ['emotional', 'calm'],
  minDur: 0.8,
  outDur: (dur) => clamp(0.44 * dur, 0.36, 0.9),
  apply(env, it, p) {
    const { size, seed, rot, vertical } = it
    const single = isSingle(env, it)
    const wind = sideOf(env, 71)
    const { u0, u1 } = lineExtent(vertical, lBox(it))
    const alone = orderOf(env, it, -wind)(0, 1)
    /** When the wind gets to what lies at (x, y): columns go from the top. */
    const turnOf = (x: number, y: number) => {
      const [u] = linePoint(vertical, x, y)
      const along = (u - u0) / Math.max(1, u1 - u0)
      const place = vertical || wind < 0 ? along : 1 - along
      return clamp(single ? lerp(alone, place, 0.2) : place)
    }
    const blown = (q: number, chance: number) => {
      const up = q * (0.55 + 0.07 * Math.sin(5 * q + 6 * chance))
      return frameMove(it, wind * (3 * size + 0.18 * env.W) * q * q, -size * up)
    }
    if (canFlyInPieces(it)) {
      it.shatter = true
      it.pieceFns.push((i, j, _piece, ox, oy) => {
        const q = (p - 0.5 * turnOf(ox, oy) - 0.18 * r(seed, i, j, 81)) / 0.32
        if (q <= 0) return PID
        if (q >= 1) return null
        const { dx, dy } = blown(q, r(seed, i, j, 82))
        return PT(dx, dy, 140 * rs(seed, i, j, 83) * q, 1 - 0.55 * q, 1 + 2.4 * q, -rot, 1 - q * q)
      })
      return
    }
    const blur = env.pass === 'main' ? 0.05 * size : 0
    it.charFns.push(
      leaving(
        p,
        (_i, _n, g) => turnOf(...glyphPos(g, it)),
        0.5,
        (q, { i }) => ({ ...blown(q, r(seed, i, 82)), a: 1 - q, s: 1 - 0.4 * q, sx: 1 + q, blur: blur * q }),
      ),
    )
  },
})
