/** The text is paper: stuck on, unfolded, crumpled and torn. */
import type { GlyphOp, Point } from '../../contract'
import { clamp, DEG, E, lerp, mix, rs, smooth } from '../../core'
import { HIDDEN, PT } from '../../glyphs'
import {
  addPost,
  arriving,
  canFlyInPieces,
  cellOf,
  clippedTo,
  copyOf,
  dirOf,
  type Extent,
  glyphMarks,
  glyphPos,
  inItem,
  inOneColour,
  inParts,
  isMain,
  isPrimary,
  lBox,
  lineExtent,
  linePoint,
  ordLR,
  outQuart,
  outQuint,
  type Part,
  passing,
  postLocal,
  rectPts,
  restingGlyphs,
  type SeenGlyph,
  stg,
  turned,
  uncovering,
  withCopies,
} from '../../kit'
import { enter } from '../../recipe'
import { drawItem, glyphCount, measured } from '../../text'
import { seamOf, strokeByStroke } from './kit'

/**
 * Each glyph is stuck on from its lower left corner, like a sticker: what is not down yet stands up, paler.
 */
export const stickerPeel = enter({
  name: 'シール貼り',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.9,
  minDur: 0.5,
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.85),
  apply(env, it, p) {
    /** The fold crosses a glyph's cell at 45 degrees, where x - y is `fold`. */
    const parted = (q: number, glyph: SeenGlyph) => {
      const { x0, y0, x1, y1 } = cellOf(it, glyph)
      const way = x1 - x0 + y1 - y0
      const down = way * lerp(-0.02, 1.02, E.inOutCubic(q))
      const up = way - down
      const stuck: Point[] = [
        [x0, y1],
        [x0, y1 - down],
        [x0 + down, y1],
      ]
      const loose: Point[] = [
        [x1, y0],
        [x1, y0 + up],
        [x1 - up, y0],
      ]
      return { fold: x0 - y1 + down, stuck, loose }
    }
    uncovering(it, p, ordLR, 0.5, (q, glyph) => parted(q, glyph).stuck)

    const pale = mix(it.color, env.sc.bg, 0.3)
    addPost(it, () => {
      const { lay } = measured(it)
      const copy = copyOf(it, { ...inOneColour(it, pale), x: 0, y: 0, rot: 0, skew: 0, _lay: lay })
      for (const glyph of restingGlyphs(it)) {
        const { i } = glyph.g
        const q = stg(p, ordLR(i, lay.N), 0.5)
        if (q <= 0 || q >= 1) continue
        // The flap keeps the size and place that a treatment gives its glyph, or it would not meet the
        // stuck part.
        const charFn: typeof copy.charFn = (j, g, n) => (j === i ? copy.charFn?.(j, g, n) : HIDDEN)
        const { fold, loose } = parted(q, glyph)
        inItem(env, it, () => {
          const { ctx } = env
          ctx.translate(fold, 0)
          ctx.rotate(45 * DEG)
          ctx.scale(1, Math.cos(62 * DEG)) // seen from above, it is shorter across the fold
          ctx.rotate(-45 * DEG)
          ctx.translate(-fold, 0)
          clippedTo(ctx, loose, () => drawItem(env, { ...copy, charFn, alpha: it.alpha * clamp(6 * q) }))
        })
      }
    })
  },
})

/**
 * Each glyph is a note folded twice: its upper left quarter shows, the right half opens, and then the lower
 * one.
 */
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
    const shade = (open: number): GlyphOp['tint'] => [bg, 0.55 * (1 - open)]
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
      if (r90 || q <= 0.14 || q >= 0.52) return HIDDEN
      return { sx: Math.max(0.03, open), clipX: [0, 0.64], clipY: upper, tint: shade(open) }
    })
    const lower = passing(p, ordLR, 0.45, (q, { r90 }) => {
      const open = E.outCubic((q - 0.5) / 0.44)
      if (r90 || q <= 0.5) return HIDDEN
      return { sy: Math.max(0.03, open), clipX: wide, clipY: [0, 0.66], tint: shade(open) }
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
    const { seed } = it
    const whole = arriving(p, ordLR, 0.45, (q, { i }) => {
      const open = E.outBack(q, 1.6)
      return { s: lerp(0.35, 1, open), rot: 120 * rs(seed, i, 92) * (1 - open), a: clamp(4 * q) }
    })
    const progress = (i: number, n: number) => {
      const q = stg(p, ordLR(i, n), 0.45)
      return (q - 0.3) / 0.7 > 0.95 ? 1 : q // as good as open
    }
    const comesApart = canFlyInPieces({ ...it, pattern: undefined }) // a pattern shows once the glyph is open
    strokeByStroke(it, p, comesApart ? null : whole, progress, (q, i, j, ox, oy, g) => {
      const ball = clamp(q / 0.3)
      const shut = 1 - E.outBack((q - 0.3) / 0.7, 1.5)
      const turn = (2.4 / DEG) * rs(seed, i, 92) * (shut + 0.3 * (1 - ball))
      const [x, y] = glyphPos(g, it)
      const [dx, dy] = turned((ox - x) * (1 - 0.78 * shut), (oy - y) * (1 - 0.78 * shut), turn)
      const rot = turn + 160 * rs(seed, i, j, 91) * shut
      const size = lerp(1, 0.72, shut) * E.outBack(ball, 2)
      return PT(x + dx - ox, y + dy - oy, rot, size, 1, 0, clamp(4 * ball))
    })
  },
})

/** The line comes in two torn halves, which meet with a jolt; the fibres of the tear show for a moment. */
export const tornJoin = enter({
  name: '破れ合わせ',
  tags: ['graphic', 'emotional', 'pop'],
  w: 0.8,
  inDur: (dur) => clamp(0.42 * dur, 0.18, 0.75),
  apply(env, it, p) {
    const { vertical, seed, size } = it
    const apart = 1 - outQuart(p / 0.72)
    const jolt = smooth(0.62, 0.72, p) * (1 - smooth(0.72, 1, p)) * Math.sin(90 * p)

    const box = lBox(it)
    const distance = 2 * size + 0.25 * (vertical ? box.h : box.w)
    const { u0, u1, c0, c1 } = lineExtent(vertical, box, 0.15 * size)
    /** The tear runs across the line's middle in a rough zigzag, `off` beside its place. */
    const tear = (off = 0) =>
      Array.from({ length: 12 }, (_, j) => {
        const rough = 0.1 * rs(seed, j, 95) + (j % 2 ? 0.03 : -0.03)
        return linePoint(vertical, (u0 + u1) / 2 + rough * size + off, lerp(c0, c1, j / 11))
      })
    const half = (side: number): Part => {
      const [dx, dy] = turned(...linePoint(vertical, side * distance * apart, 0), -it.rot) // along the frame
      const far = side < 0 ? u0 - 6 * size : u1 + 6 * size
      const edge = tear(side > 0 ? -seamOf(env) : 0)
      const corners = [...edge, linePoint(vertical, far, c1), linePoint(vertical, far, c0)]
      return { corners, dx, dy, rot: 5 * side * apart }
    }

    const color = mix(env.sc.fg, env.sc.bg, 0.35)
    const fibres = (_box: Extent, alpha: number) =>
      env.line(tear(), color, Math.max(1, 0.018 * size), 0.8 * alpha * (1 - smooth(0.7, 0.95, p)))
    const torn = isPrimary(it) ? fibres : undefined
    it.alpha *= clamp(5 * p)
    it[vertical ? 'x' : 'y'] += 0.035 * size * jolt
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
    const { w, h, cx, cy } = lBox(it)
    const distance = size * (glyphCount(it.text) > 1 ? 1.1 : 0.5) + 0.12 * Math.max(w, h)
    const dir = dirOf(env, 161)
    const away = [0, 1].map((turn) => 1 - outQuint(stg(p, turn, 0.2)))
    const quarter = (right: number, down: number): Part => {
      const off = away[right === down ? 0 : 1]
      const over = right < 0 && down < 0 ? 0 : seamOf(env)
      return {
        corners: rectPts(cx - right * over, cy - down * over, right * 30 * size, down * 30 * size),
        dx: right * distance * off,
        dy: down * distance * off,
        rot: 9 * dir * right * down * off,
      }
    }
    it.alpha *= clamp(5 * p)
    if (away[1] > 0.0005) inParts(env, it, [quarter(-1, -1), quarter(1, 1), quarter(1, -1), quarter(-1, 1)])
  },
})
