/** Numbers, dates and codes, stamped into a corner of the frame or about the lyric. */
import type { Point } from '../../contract'
import { clamp, E, h, lerp, padNumber, r, rgba, rs, saved } from '../../core'
import {
  type AccentEnv,
  type Brush,
  clipped,
  cornerSpot,
  hitBB,
  type Rect,
  type Segment,
  wrap,
} from '../../kit'
import { accent } from './kit'

/** The line's number in large, light figures that roll into place, and how many lines there are. */
export const indexNum = accent({
  name: '通し番号',
  tags: ['editorial', 'graphic', 'calm'],
  w: 1,
  layer: 'front',
  draw(env, given, P) {
    const { ctx, sc, lt, cut, plan, short, u, hair, small } = env
    // A cut with a negative `line` is numbered by its own index instead. The total is the larger
    // of this number and the count of lines, so the figure before the slash never passes the one
    // after it.
    const number = (cut.line >= 0 ? cut.line : cut.index) + 1
    const total = `/${padNumber(Math.max(number, plan.lines.length))}`
    const font = P.v % 2 ? 'mincho_light' : 'gothic_light'
    const size = 0.1 * short
    const figures = { font, size, track: 0.02, align: 'center', color: sc.fg } as const
    const after = { font, size: 0.3 * size, track: 0.06 }
    const w = given.widthOf(padNumber(number), figures) + given.widthOf(total, after) + 0.12 * size
    const place = cornerSpot(env, w, 1.25 * size, P, 1.1)
    const brush = given.faintUnless(place.ok).fainter(E.outCubic(lt / 0.2))
    const base = place.y + 0.8 * size

    let { x } = place
    for (const [i, figure] of [...padNumber(number)].entries()) {
      const own = brush.widthOf(figure, figures)
      // In `count` mode each further figure rolls through three more steps than the one before it:
      // 6, 9, 12. Otherwise each makes three.
      const rolls = P.mode === 'count' ? 6 + 3 * i : 3
      const toCome = rolls * (1 - E.outExpo((lt - 0.04 - 0.08 * i) / 0.55))
      // The roll counts up to the figure. For a 7 with toCome = 2.3, `next` is 5, drawn 0.3 of a
      // step above its place, and 4 is leaving 0.7 below; at toCome = 0 the 7 stands still on the
      // base line.
      const next = Number(figure) - Math.floor(toCome)
      const off = toCome % 1
      const show = (value: number, shift: number) => {
        const alpha = 1 - 0.6 * Math.abs(shift)
        // `wrap` is needed because the count can start below zero: a 1 with three steps to come
        // begins at -2, shown as 8.
        brush.label(String(wrap(value, 10)), x + own / 2, base + 1.25 * size * shift, { ...figures, alpha })
      }
      clipped(ctx, x - 2, base - 0.5 * size, own + 4, 0.98 * size, () => {
        show(next, -off)
        if (off > 0.001) show(next - 1, 1 - off)
      })
      x += own + 0.02 * size
    }

    const e = E.outExpo((lt - 0.25) / 0.4)
    const rule = base + 0.52 * size
    brush.label(total, x + 0.1 * size, base + 0.26 * size, { ...after, alpha: e })
    brush.segs([[place.x, rule, place.x + w * E.outExpo((lt - 0.1) / 0.5), rule]], sc.sub, hair(), 0.8)
    brush.rects([[place.x, rule - 1.5 * u, 0.22 * size * e, 3 * u]], sc.accent)
    const caption = cut.line >= 0 ? 'LYRIC' : 'INTRO'
    brush.label(caption, place.x, rule + 0.9 * small, { size: 0.72 * small, track: 0.3, alpha: e })
  },
})

/** The bars of a seven-segment display in a cell of 1 x 1, and which of them each figure lights. */
const BARS: Record<string, Segment> = {
  a: [0, 0, 1, 0],
  b: [1, 0, 1, 0.5],
  c: [1, 0.5, 1, 1],
  d: [0, 1, 1, 1],
  e: [0, 0.5, 0, 1],
  f: [0, 0, 0, 0.5],
  g: [0, 0.5, 1, 0.5],
}
const LIT = 'abcdef bc abged abgcd fgbc afgcd afgedc abc abcdefg abcdfg'.split(' ')

/** The lit bars of a figure, pointed at both ends and leaning to the right. */
const segDigit = (
  x: number,
  y: number,
  width: number,
  height: number,
  thick: number,
  figure: string,
): Point[][] =>
  [...LIT[Number(figure)]].map((bar) => {
    const [ax, ay, bx, by] = BARS[bar]
    const k = thick / 2
    // (dx, dy) is half the thickness along the bar, and (dy, -dx) the same across it. Tips are
    // drawn in by k and shoulders by 2k, which leaves a slanting gap where two bars meet at a
    // corner.
    const [dx, dy] = ay === by ? [k, 0] : [0, k]
    const [x0, y0, x1, y1] = [x + ax * width, y + ay * height, x + bx * width, y + by * height]
    const outline: Point[] = [
      [x0 + dx, y0 + dy],
      [x0 + 2 * dx + dy, y0 + 2 * dy - dx],
      [x1 - 2 * dx + dy, y1 - 2 * dy - dx],
      [x1 - dx, y1 - dy],
      [x1 - 2 * dx - dy, y1 - 2 * dy + dx],
      [x0 + 2 * dx - dy, y0 + 2 * dy + dx],
    ]
    // The shear turns about half the height: the top moves right by 0.05 of the height and the
    // bottom left by as much, so the figure keeps its place.
    return outline.map(([px, py]): Point => [px + 0.1 * (y + height / 2 - py), py])
  })

const PITCH = 1.42 // from figure to figure of a date, × their width

/** The apostrophe before a date, and the lit bars of its figures, each `wide` x `height`. */
const datePieces = (date: string[], left: number, y: number, wide: number, height: number): Point[][] => {
  const thick = 0.12 * height
  let x = left
  const apostrophe: Point[] = [
    [x - 0.1 * wide, y - 0.2 * thick],
    [x + 0.9 * thick, y - 0.2 * thick],
    [x + 0.2 * thick, y + 0.32 * height],
    [x - 0.1 * wide - 0.6 * thick, y + 0.32 * height],
  ]
  const pieces = [apostrophe]
  x += 0.35 * wide
  for (const group of date) {
    for (const figure of group) {
      pieces.push(...segDigit(x, y, wide, height, thick, figure))
      x += PITCH * wide
    }
    x += 0.93 * wide
  }
  return pieces
}

/** A glowing date in a lower corner, as a film camera prints it on the picture. */
export const dateStamp = accent({
  name: '日付写真',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.7,
  layer: 'front',
  draw(env, brush, { seed, right, v }) {
    const { ctx, sc, lt, step, short, u, scale, allowFilter } = env
    const year = h(seed, 1) % 2 ? 90 + (h(seed, 2) % 10) : h(seed, 3) % 27
    // Days stop at 28, so the date exists in any month. The month is not padded, so the date has
    // five or six figures, and the width below is counted from the text.
    const date = [padNumber(year), String(1 + (h(seed, 4) % 12)), padNumber(1 + (h(seed, 5) % 28))]
    const height = 0.034 * short
    const wide = 0.52 * height
    // PITCH has to be the one `datePieces` steps by. The 3.2 covers the rest: 0.5 before the
    // apostrophe, 0.35 after it and two gaps of 0.93 make 2.71, and what is left over is air.
    const w = date.join('').length * (PITCH * wide) + 3.2 * wide
    const corner = { right: v % 3 === 2 ? !right : true, low: true }
    const place = cornerSpot(env, w, 1.4 * height, corner, 1.2)

    const pieces = datePieces(date, place.x + 0.5 * wide, place.y + 0.2 * height, wide, height)

    const lit: Point[][] = []
    const dim: Point[][] = []
    for (const [i, piece] of pieces.entries()) {
      // Each bar comes on at its own moment between 0.05 and 0.4. For its first 0.12 it may be
      // dim, by a new draw at each `step`.
      const since = lt - 0.05 - 0.35 * r(seed, i, 7)
      if (since < 0) continue
      const flickers = since < 0.12 && r(seed, i, step) < 0.5
      ;(flickers ? dim : lit).push(piece)
    }
    saved(ctx, () => {
      // Canvas shadows ignore the current transform, so the blur is multiplied by `scale` here.
      // They are set inside `saved` because a shadow left on the context would glow round whatever
      // is drawn next.
      if (allowFilter) {
        ctx.shadowColor = rgba(sc.accent, 0.8)
        ctx.shadowBlur = 10 * u * scale
      }
      brush.faintUnless(place.ok, 0.4).polys(lit, sc.accent, 0.92)
      brush.polys(dim, sc.accent, 0.3)
    })
  },
})

/**
 * The finder centres, the lines at 6 and the divisor 40 in `qrBlock`, which is the largest i + j,
 * go with this size; change them together.
 */
const MODULES = 21 // of the code's side

/** The middle modules of the three squares that a reader looks for. */
const FINDERS = [
  [3, 3],
  [17, 3],
  [3, 17],
]

/** What a module shows: nothing, ink, or the core of a finder. */
const moduleAt = (i: number, j: number, seed: number): 'light' | 'dark' | 'core' => {
  for (const [x, y] of FINDERS) {
    // Rings are square, since the larger of the two distances counts. For the finder at (3, 3),
    // module (4, 4) is core, (5, 3) lies in the light ring and (6, 3) in the dark one.
    const ring = Math.max(Math.abs(i - x), Math.abs(j - y))
    if (ring <= 1) return 'core'
    if (ring <= 3) return ring === 3 ? 'dark' : 'light'
    if (ring === 4 && (i === 7 || j === 7)) return 'light'
  }
  const dark = i === 6 || j === 6 ? (i + j) % 2 === 0 : r(seed, i, j, 3) < 0.48
  return dark ? 'dark' : 'light'
}

/** A block of square modules is scanned in like a two-dimensional code, and crumbles when it leaves. */
export const qrBlock = accent({
  name: 'QR風ブロック',
  tags: ['graphic', 'glitch', 'pop'],
  w: 0.7,
  layer: 'front',
  draw(env, given, P) {
    const { sc, lt, pOut, short, u } = env
    const { seed } = P
    const side = 0.1 * short
    const size = 0.72 * env.small
    const { x, y, ok } = cornerSpot(env, side, side + 2 * size, P, 1.1)
    const brush = given.faintUnless(ok)

    const cell = side / MODULES
    const e = clamp(lt / 0.55)
    const ink: Rect[] = []
    const cores: Rect[] = []
    for (let j = 0; j < MODULES; j++) {
      for (let i = 0; i < MODULES; i++) {
        const kind = moduleAt(i, j, seed)
        if (kind === 'light') continue
        // The block fills along the diagonal from its upper left. Jitter aside, e = 0.5 lets in
        // modules up to an i + j of about 21, and e = 1 gives a limit of 1.15, past the last
        // module's 1.
        if ((i + j) / 40 > 1.25 * e - 0.1 + 0.05 * rs(seed, i, j, 9)) continue
        // The same draw is compared as `pOut` grows, so a module that has gone stays gone: about
        // 55% are missing at 0.5.
        if (pOut > 0 && r(seed, i, j, 11) < 1.1 * pOut) continue
        const group = kind === 'core' && P.accent ? cores : ink
        group.push([x + cell * i, y + cell * j, cell + 0.35, cell + 0.35]) // so that no seam shows
      }
    }
    brush.rects(ink, sc.fg)
    brush.rects(cores, sc.accent)

    const scan = y + 1.1 * side * e
    if (scan < y + side) brush.segs([[x - 6 * u, scan, x + side + 6 * u, scan]], sc.accent, 1.5 * u)
    const id = (h(seed, 12) % 0xffffff).toString(16).toUpperCase().padStart(6, '0')
    const a = E.outExpo((lt - 0.4) / 0.3)
    brush.label(`ID ${id}`, x, y + side + 1.2 * size, { size, track: 0.14, alpha: a })
  },
})

/** A hexadecimal word, `gap` beside the lyric: another one in another place at every step. */
const drawAddress = ({ sc, step, u, box, small }: AccentEnv, brush: Brush, seed: number, gap: number) => {
  // The draws hang on `step`, so the word holds still within a step, and its side, height and text
  // change together at the next.
  const right = r(seed, step, 99, 1) < 0.5
  const word = (h(seed, step, 5) % 0xffff).toString(16).toUpperCase().padStart(4, '0')
  const y = lerp(box.y0, box.y1, r(seed, step, 99, 2)) - 10 * u
  brush.label(`0x${word}`, right ? box.x1 + gap : box.x0 - gap, y, {
    size: 0.75 * small,
    align: right ? 'left' : 'right',
    color: sc.accent,
  })
}

/** Slivers of broken data flicker about the lyric, most of them as it comes and as it goes. */
export const glitchRects = accent({
  name: 'グリッチ片',
  tags: ['glitch'],
  w: 0.9,
  layer: 'front',
  ghosts: true,
  draw(env, brush, { seed, n }) {
    const { W, sc, lt, pOut, step, u, hair, box } = env
    // The burst falls from 1 to 0 in the first 0.45, then jumps to nearly 1 as the exit starts and
    // sinks to 0.4 by its end.
    const burst = Math.max(1 - clamp(lt / 0.45), pOut > 0 ? 1 - 0.6 * pOut : 0)
    const flickers = h(seed, step, 1) % 5 === 0
    const usual = burst > 0 ? 7 + 6 * burst : flickers ? 3 : 1
    // With n = 2 a full burst makes 13 * 1.1, rounded to 14 slivers, and a quiet step one.
    const count = Math.round(usual * (0.7 + 0.2 * n))
    const gap = 10 * u + 0.06 * box.h

    const solid: Rect[][] = [[], [], [], []]
    const hollow: Rect[] = []
    for (let i = 0; i < count; i++) {
      const chance = (salt: number) => r(seed, step, i, salt)
      const right = chance(1) < 0.5
      const height = (1.5 + 9 * chance(3)) * u
      let w = (18 + 220 * chance(4) ** 2) * u
      const room = (right ? W - box.x1 : box.x0) - gap
      let x: number
      let y: number
      if (room > 60 * u && chance(8) < 0.75) {
        w = Math.min(w, room - 8 * u)
        const off = gap + 0.5 * chance(5) * (room - w - 8 * u)
        x = right ? box.x1 + off : box.x0 - off - w
        y = lerp(box.y0, box.y1, chance(2))
      } else {
        x = lerp(box.x0, box.x1 - w, chance(5))
        const off = gap + 40 * u * chance(2)
        y = chance(9) < 0.5 ? box.y0 - off : box.y1 + off
      }
      // Clamping to the frame can push a sliver back over the lyric, so the overlap test has to
      // come after it. Those that hit are dropped, which makes `count` an upper limit.
      x = clamp(x, 4 * u, W - w - 4 * u)
      if (hitBB(x, y, x + w, y + height, box, 2)) continue
      if (chance(6) < 0.25) hollow.push([x, y - 1.5 * height, 0.7 * w, 3.5 * height])
      else solid[Math.floor(4 * chance(7))].push([x, y, w, height])
    }
    brush.rects(solid[0], sc.fg, 0.9, { ghosts: true })
    brush.rects(solid[1], sc.accent, 0.9, { ghosts: true })
    brush.rects(solid[2], sc.ghostA, 0.9)
    brush.rects(solid[3], sc.ghostB, 0.9)
    brush.frames(hollow, sc.fg, hair(), 0.8)

    if (burst > 0.2 || flickers) drawAddress(env, brush, seed, gap)
  },
})
