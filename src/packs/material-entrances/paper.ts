/** The text is paper: stuck on, unfolded, crumpled and torn. */
import type { DrawEnv, LyricItem, Point } from '../../contract'
import { clamp, E, lerp, mix, rs, smooth } from '../../core'
import { clipHalf, HIDDEN, measured, PID, type Polygon, PT } from '../../glyphs'
import {
  addPost,
  addPre,
  arriving,
  clipLocal,
  clippedTo,
  copyOf,
  dirOf,
  drawTwin,
  type Extent,
  glyphMarks,
  glyphPos,
  inItem,
  inOneColour,
  isMain,
  isPrimary,
  lBox,
  lineExtent,
  linePoint,
  moveLocal,
  ordLR,
  outQuart,
  outQuint,
  passing,
  pathPoly,
  placed,
  postLocal,
  restingGlyphs,
  type SeenGlyph,
  stg,
  turned,
  withCopies,
} from '../../kit'
import { enter } from '../../recipe'
import { drawItem, glyphCount } from '../../text'
import { cellOf, hasPieces, type Shape, seamOf, uncovering } from './kit'

/** Each glyph is stuck on from its lower left corner, like a sticker: what is not down yet stands up, paler. */
export const stickerPeel = enter({
  name: 'シール貼り',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.9,
  minDur: 0.5,
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.85),
  apply(env, it, p) {
    const pad = 0.12 * it.size
    /** The fold is the line on which x - y is this. It crosses the glyph's cell at 45 degrees. */
    const foldOf = (q: number, { x, y, w, h }: SeenGlyph) =>
      x - w / 2 - (y + h / 2) - 2 * pad + lerp(-0.02, 1.02, E.inOutCubic(q)) * (w + h + 4 * pad)
    const half = (q: number, glyph: SeenGlyph, side: number) =>
      clipHalf(cellOf(glyph, pad) as Polygon, 1, -1, foldOf(q, glyph), side)
    uncovering(it, p, ordLR, 0.5, pad, (q, glyph) => half(q, glyph, -1))

    const pale = mix(it.color, env.sc.bg, 0.3)
    addPost(it, () => {
      const { lay } = measured(it)
      const copy = copyOf(it, { ...inOneColour(it, pale), x: 0, y: 0, rot: 0, skew: 0, _lay: lay })
      for (const glyph of restingGlyphs(it)) {
        const { i } = glyph.g
        const q = stg(p, ordLR(i, lay.N), 0.5)
        if (q <= 0 || q >= 1) continue
        const charFn: typeof copy.charFn = (j, g, n) => (j === i ? copy.charFn?.(j, g, n) : HIDDEN)
        const fold = foldOf(q, glyph)
        inItem(env, it, () =>
          placed(env.ctx, fold, 0, 45, 1, () => {
            env.ctx.scale(1, 0.47) // seen from above, it is shorter across the fold
            placed(env.ctx, 0, 0, -45, 1, () => {
              env.ctx.translate(-fold, 0)
              clippedTo(env.ctx, half(q, glyph, 1), () =>
                drawItem(env, { ...copy, charFn, alpha: it.alpha * clamp(6 * q) }),
              )
            })
          }),
        )
      }
    })
  },
})

/** Each glyph is a note folded twice: its upper left quarter shows, the right half opens, and then the lower one. */
export const noteUnfold = enter({
  name: '手紙開き',
  tags: ['emotional', 'calm', 'graphic'],
  w: 0.8,
  minDur: 0.6,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { size } = it
    const { sub, bg } = env.sc
    const upper: [number, number] = [-0.66, 0.004]
    const wide: [number, number] = [-0.7, 0.7]
    const shade = (open: number) => mix(it.color, bg, 0.55 * (1 - open))
    const first = arriving(p, ordLR, 0.45, (q, { r90 }) => {
      if (r90) return { a: clamp(2 * q) }
      if (q >= 0.52) return { clipX: wide, clipY: upper }
      return {
        a: clamp(q / 0.14),
        s: lerp(0.9, 1, E.outBack(q / 0.14, 2)),
        clipX: [-0.64, 0.004],
        clipY: upper,
      }
    })
    const right = passing(p, ordLR, 0.45, (q, { r90 }) => {
      const open = E.outCubic((q - 0.14) / 0.38)
      return r90 || q >= 0.52 ? HIDDEN : { sx: open, clipX: [0, 0.64], clipY: upper, color: shade(open) }
    })
    const lower = passing(p, ordLR, 0.45, (q, { r90 }) => {
      const open = E.outCubic((q - 0.5) / 0.44)
      return r90 ? HIDDEN : { sy: open, clipX: wide, clipY: [0, 0.66], color: shade(open) }
    })
    withCopies(env, it, first, [right, lower], { shadow: null, extrude: null })

    if (!isMain(it)) return
    glyphMarks(env, it, p, ordLR, 0.45, (q, { g, x, y, w, h }, alpha) => {
      if (g.r90) return
      const crease = (from: Point, to: Point) =>
        env.line(
          [from, to],
          sub,
          Math.max(1, 0.012 * size),
          0.6 * alpha * clamp(6 * q) * (1 - smooth(0.85, 1, q)),
        )
      crease([x, y - 0.58 * h], [x, q < 0.52 ? y : y + 0.58 * h])
      crease([x - 0.55 * w, y], [q < 0.14 ? x : x + 0.55 * w, y])
    })
  },
})

/** Each glyph is a ball of its own strokes, which springs open. */
export const crumple = enter({
  name: 'くしゃ戻り',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.7,
  minDur: 0.5,
  pieces: true,
  inDur: (dur) => clamp(0.45 * dur, 0.22, 0.8),
  apply(_env, it, p) {
    if (p >= 1) return
    const { seed } = it
    if (!hasPieces(it)) {
      it.charFns.push(
        arriving(p, ordLR, 0.45, (q, { i }) => {
          const open = E.outBack(q, 1.6)
          return { s: lerp(0.35, 1, open), rot: 120 * rs(seed, i, 92) * (1 - open), a: clamp(4 * q) }
        }),
      )
      return
    }
    const { N } = measured(it).lay
    it.pieceFns.push((i, j, _piece, ox, oy, g) => {
      const q = stg(p, ordLR(i, N), 0.45)
      if (q <= 0) return null
      const t = (q - 0.3) / 0.7
      if (t > 0.95) return PID
      const ball = clamp(q / 0.3)
      const shut = 1 - E.outBack(t, 1.5)
      const [x, y] = glyphPos(g, it)
      const turn = 137 * rs(seed, i, 92) * (shut + 0.3 * (1 - ball))
      const [toX, toY] = turned((ox - x) * (1 - 0.78 * shut), (oy - y) * (1 - 0.78 * shut), turn)
      const rot = turn + 160 * rs(seed, i, j, 91) * shut
      return PT(
        x + toX - ox,
        y + toY - oy,
        rot,
        lerp(1, 0.72, shut) * E.outBack(ball, 2),
        1,
        0,
        clamp(4 * ball),
      )
    })
  },
})

/** A part of the line: its way to its place, its turn about it, and the shape it is cut to. */
interface Part {
  dx: number
  dy: number
  rot: number
  shape: Shape
}

/**
 * Draws the line in parts that lie apart. The item itself becomes the first; the others lie under it. `edge` is
 * drawn on each.
 */
const inParts = (
  env: DrawEnv,
  it: LyricItem,
  parts: readonly Part[],
  edge?: (box: Extent, alpha: number) => void,
) => {
  const { x, y, rot } = it
  const places = parts.map((part) => {
    const place = { x, y, rot }
    moveLocal(place, part.dx, part.dy)
    place.rot += part.rot
    return place
  })
  const [first] = places
  addPre(it, () => {
    for (const [k, place] of places.entries()) {
      if (!k) continue
      const off = {
        x: it.x + place.x - first.x,
        y: it.y + place.y - first.y,
        rot: it.rot + place.rot - first.rot,
      }
      const copy: LyricItem = { ...it, ...off, post: null }
      clipLocal(copy, parts[k].shape)
      if (edge) postLocal(env, copy, edge)
      drawTwin(env, copy, { post: copy.post })
    }
  })
  Object.assign(it, first)
  clipLocal(it, parts[0].shape)
  if (edge) postLocal(env, it, edge)
}

/** The line comes in two torn halves, which meet with a jolt; the fibres of the tear show for a moment. */
export const tornJoin = enter({
  name: '破れ合わせ',
  tags: ['graphic', 'emotional', 'pop'],
  w: 0.8,
  inDur: (dur) => clamp(0.42 * dur, 0.18, 0.75),
  apply(env, it, p) {
    const { vertical, seed, size } = it
    const { w, h } = lBox(it)
    const apart = 1 - outQuart(p / 0.72)
    const jolt = smooth(0.62, 0.72, p) * (1 - smooth(0.72, 1, p)) * Math.sin(90 * p)

    /** The tear runs across the line's middle in a rough zigzag, `off` beside its place. */
    const tear = (box: Extent, off = 0): Point[] => {
      const { u0, u1, c0, c1 } = lineExtent(vertical, box)
      return Array.from({ length: 12 }, (_, j) => {
        const rough = 0.1 * rs(seed, j, 95) + (j % 2 ? 0.03 : -0.03)
        return linePoint(
          vertical,
          (u0 + u1) / 2 + rough * size + off,
          lerp(c0 - 0.15 * size, c1 + 0.15 * size, j / 11),
        )
      })
    }
    const half = (side: number): Part => ({
      dx: vertical ? 0 : side * (2 * size + 0.25 * w) * apart,
      dy: vertical ? side * (2 * size + 0.25 * h) * apart : 0,
      rot: 5 * side * apart,
      shape: (ctx, box) => {
        const { u0, u1, c0, c1 } = lineExtent(vertical, box, 0.15 * size)
        const far = side < 0 ? u0 - 6 * size : u1 + 6 * size
        const edge = tear(box, side > 0 ? -seamOf(env) : 0)
        pathPoly(ctx, [...edge, linePoint(vertical, far, c1), linePoint(vertical, far, c0)])
      },
    })

    const fibres = mix(env.sc.fg, env.sc.bg, 0.35)
    const edge = (box: Extent, alpha: number) =>
      env.line(tear(box), fibres, Math.max(1, 0.018 * size), 0.8 * alpha * (1 - smooth(0.7, 0.95, p)))
    const torn = isPrimary(it) ? edge : undefined
    it.alpha *= clamp(5 * p)
    moveLocal(it, ...linePoint(vertical, 0, 0.035 * size * jolt))
    if (apart > 0.0001) inParts(env, it, [half(-1), half(1)], torn)
    else if (torn) postLocal(env, it, torn)
  },
})

/** Four quarters of the line come together from the corners, one diagonal pair after the other. */
export const quarters = enter({
  name: '四方集結',
  tags: ['graphic', 'pop'],
  w: 0.9,
  apply(env, it, p) {
    const { size } = it
    const { w, h } = lBox(it)
    const distance = size * (glyphCount(it.text) > 1 ? 1.1 : 0.5) + 0.12 * Math.max(w, h)
    const dir = dirOf(env, 161)
    const quarter = (right: number, down: number): Part => {
      const away = 1 - outQuint(stg(p, right === down ? 0 : 1, 0.2))
      const over = right < 0 && down < 0 ? 0 : seamOf(env)
      return {
        dx: right * distance * away,
        dy: down * distance * away,
        rot: 9 * dir * right * down * away,
        shape: (ctx, { cx, cy }) =>
          ctx.rect(cx - right * over, cy - down * over, right * 30 * size, down * 30 * size),
      }
    }
    it.alpha *= clamp(5 * p)
    inParts(env, it, [quarter(-1, -1), quarter(1, 1), quarter(1, -1), quarter(-1, 1)])
  },
})
