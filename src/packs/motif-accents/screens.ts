/** What one sees on a computer's screen: a pointer, a window, loading bars and switches. */
import type { Point } from '../../contract'
import { clamp, E, h, lum, padNumber, r, saved } from '../../core'
import {
  type AccentEnv,
  type Brush,
  type Disc,
  hitBB,
  type LineStyle,
  lineNo,
  part,
  placedPts,
  pointAt,
  type Rect,
  ROUND,
  ray,
  rectPts,
  type Segment,
  spot,
  styleFont,
  wrap,
} from '../../kit'
import { bandSpot, inkOn, motif } from './kit'

/** An arrow pointer 1 high, from its tip. */
const POINTER: Point[] = [
  [0, 0],
  [0, 1],
  [0.27, 0.76],
  [0.45, 1.13],
  [0.6, 1.06],
  [0.42, 0.7],
  [0.74, 0.7],
]

/** The pointer drags a selection over the lyric, with handles and its size in pixels. */
const dragSelection = (env: AccentEnv, brush: Brush): Point => {
  const { W, H, sc, lt, ltb, u, hair, box, margin, small } = env
  const pad = 14 * u + 0.06 * box.h
  const m = 0.4 * margin
  // Both corners are held inside the frame, so that the selection and its handles stay in view
  // when the lyric reaches the edge.
  const from: Point = [clamp(box.x0 - pad, m, W), clamp(box.y0 - pad, m, H)]
  const to: Point = [clamp(box.x1 + pad, 0, W - m), clamp(box.y1 + pad, 0, H - m)]
  // The drag runs from 0.3 s to 0.9 s. Handles, size label and the pointer's last move are timed
  // to follow it, so these numbers have to change together.
  const dragged = E.inOutCubic((lt - 0.3) / 0.6)
  const [width, height] = [dragged * (to[0] - from[0]), dragged * (to[1] - from[1])]
  // The phase moves by 30u for each unit of `ltb`, which is three lengths of the 10u dash pattern.
  const ants: LineStyle = { dash: [6 * u, 4 * u], phase: 30 * u * ltb }
  const corners = rectPts(...from, width, height)
  const sides = corners.map((corner, i): Segment => [...corner, ...corners[(i + 1) % 4]])
  if (dragged > 0) brush.segs(sides, sc.fg, hair(1.2), 0.9, ants)
  // An exact comparison: nothing in here is drawn until the easing has come to its end value of 1.
  if (dragged === 1) {
    const half = 3.5 * u * E.outBack((lt - 0.9) / 0.25, 2)
    const handles = [0, 0.5, 1].flatMap((fx) =>
      [0, 0.5, 1].flatMap((fy): Rect[] => {
        // Of the 3 by 3 grid the centre is left out, which leaves the eight handles of corners and
        // sides.
        if (fx === 0.5 && fy === 0.5) return []
        return [[from[0] + fx * width - half, from[1] + fy * height - half, 2 * half, 2 * half]]
      }),
    )
    brush.rects(handles, sc.accent)
    const size = { size: 0.8 * small, align: 'right', color: sc.fg, alpha: clamp((lt - 1) / 0.3) } as const
    brush.label(`${Math.round(width)} × ${Math.round(height)}`, to[0], to[1] + 1.1 * small, size)
  }
  // `before` falls to 0 in the first 0.3 s, as the drag starts, and brings the pointer in from the
  // upper left. Between the two moves it sits on the dragged corner; `after` then takes it 18u
  // right and 12u down, off the last handle.
  const [before, after] = [1 - E.outCubic(lt / 0.3), E.outCubic((lt - 0.95) / 0.4)]
  return [
    from[0] + width - 60 * u * before + 18 * u * after,
    from[1] + height - 90 * u * before + 12 * u * after,
  ]
}

/**
 * Read by the rings in `clickCorner` and by the press in `cursorClick`, which keeps the two in
 * step. The first comes after 0.55 s, when the pointer has arrived.
 */
const CLICKS = [0.62, 0.84, 1.9]

/** The pointer comes along a bow to a corner of the lyric and clicks there; then a tooltip opens. */
const clickCorner = (env: AccentEnv, brush: Brush, s: number, right: boolean, low: boolean): Point => {
  const { W, H, sc, cut, lt, pOut, u, box, margin } = env
  const way = right ? 1 : -1
  const m = margin / 2
  // This is the tip, and the arrow's body hangs to the right of it and below. On the left it
  // therefore stands a further 0.7 of its size away from the lyric, and the upper limits leave
  // room for the body within the frame.
  const x = clamp(right ? box.x1 + 10 * u : box.x0 - 10 * u - 0.7 * s, m, W - m - s)
  const y = clamp(low ? box.y1 + 8 * u : box.y0 - 1.2 * s, m, H - m - 1.2 * s)
  for (const time of CLICKS) {
    // A ring lives for 0.5 s, growing from 6u to 32u while it thins out to nothing. The first two
    // clicks are 0.22 s apart, so their rings overlap in time.
    const q = (lt - time) / 0.5
    if (q <= 0 || q >= 1) continue
    brush.rings([[x, y, (6 + 26 * E.outCubic(q)) * u]], sc.accent, 2 * u * (1 - q), 1 - q)
  }

  const size = 0.85 * env.small
  const text = `LYRIC ${lineNo(cut)}`
  const print = { size, track: 0.1, color: sc.bg, align: 'center' } as const
  const [width, height] = [brush.widthOf(text, print) + 16 * u, 1.9 * size]
  const tx = clamp(x + 0.9 * s, 0.4 * margin, W - 0.4 * margin - width)
  const ty = clamp(y + 1.25 * s, 0.4 * margin, H - 0.4 * margin - height)
  // Keeping the tooltip in the frame can push it onto the lyric; in that case it is dropped, and
  // the pointer clicks without it.
  if (!hitBB(tx, ty, tx + width, ty + height, box, 2)) {
    const q = clamp((lt - 0.9) / 0.25)
    brush.rects([[tx, ty, width, height * E.outBack(q, 1.5), 4 * u]], sc.fg, 0.92)
    brush.label(text, tx + width / 2, ty + height / 2, { ...print, alpha: q })
  }
  const come = E.outCubic(lt / 0.55)
  const gone = E.inCubic(pOut)
  // The sine is 0 at both ends of the way and bends the path by 30u at its middle. For a
  // right-hand corner, come = 0.5 gives x + 0.11W + 30u, and come = 1 lands on x itself, where the
  // rings are centred. On the way out `gone` moves it outwards and down.
  return [
    x + way * (0.22 * W * (1 - come) + 60 * u * gone) + 30 * u * Math.sin(Math.PI * come),
    y + 0.18 * H * (1 - come) + 40 * u * gone,
  ]
}

/** A mouse pointer clicks beside the lyric, or selects it. */
export const cursorClick = motif({
  name: 'カーソル',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  layer: 'front',
  draw(env, brush, { right, low, v }) {
    const { sc, lt, short, u, hair } = env
    const s = 0.034 * short
    const selects = v % 2 === 1
    // Either helper draws its own scene and returns the tip, so the pointer is painted afterwards
    // and lies on top.
    const [x, y] = selects ? dragSelection(env, brush) : clickCorner(env, brush, s, right, low)
    const pressed = !selects && CLICKS.some((time) => lt >= time && lt < time + 0.1)
    // The points are measured from the tip, so a pressed pointer shrinks towards the spot it
    // clicks instead of shifting off it.
    const pointer = placedPts(POINTER, x, y, 0, pressed ? 0.86 * s : s)
    brush.polys([placedPts(pointer, 3 * u, 4 * u)], sc.sub, 0.3)
    brush.polys([pointer], sc.fg)
    brush.stroke(pointer, sc.bg, hair(1.4), 1, { join: 'round', close: true })
  },
})

/** In a title bar of the height `bar`: three `signs` at its right end, or else three lights at its left. */
const drawWindowButtons = (
  { sc, hair }: AccentEnv,
  brush: Brush,
  [x0, x1]: [number, number],
  middle: number,
  bar: number,
  e: number,
  signs: boolean,
) => {
  // Only the size follows e; the places depend on `bar` alone, so the buttons grow where they
  // stand.
  const s = 0.17 * bar * e
  if (signs) {
    const x = x1 - 0.6 * bar
    // Two diagonals form the cross, and the third segment is the dash 1.9 bars to its left. The
    // square goes halfway between them, at 0.95.
    const closeAndHide: Segment[] = [
      [x - s, middle - s, x + s, middle + s],
      [x - s, middle + s, x + s, middle - s],
      [x - 1.9 * bar - s, middle, x - 1.9 * bar + s, middle],
    ]
    brush.segs(closeAndHide, sc.fg, hair(1.4))
    brush.frames([[x - 0.95 * bar - s, middle - s, 2 * s, 2 * s]], sc.fg, hair(1.4))
  } else {
    for (const [k, color] of [sc.accent, sc.accent2, sc.sub].entries()) {
      // The centres are three radii apart, at 0.55, 1.06 and 1.57 bars, which leaves one radius of
      // space between lights.
      brush.dots([[x0 + (0.55 + 3 * 0.17 * k) * bar, middle, s]], color)
    }
  }
}

/** A thumb goes down its track while the cut runs; left out where the lyric leaves it no room. */
const drawScrollBar = (env: AccentEnv, brush: Brush, x: number, from: number, to: number, e: number) => {
  const { sc, cut, lt, u, hair, box } = env
  const length = to - from
  if (length > 30 * u && x > box.x1 + 12 * u) {
    // The thumb takes 0.35 of the track and travels the other 0.65, so it ends flush with the
    // bottom. A cut shorter than 1 s is treated as 1 s, which avoids a division by zero; at 0.5 s
    // the thumb gets only halfway.
    const scrolled = 0.65 * length * clamp(lt / Math.max(1, cut.dur))
    brush.segs([[x, from, x, from + length * e]], sc.sub, hair(), 0.4)
    brush.rects([[x - 2 * u, from + scrolled, 4 * u, 0.35 * length * e, 2 * u]], sc.sub, 0.8)
  }
}

/** The lyric stands in the window of a text editor, with its buttons, scroll bar and status line. */
export const windowChrome = motif({
  name: 'ウィンドウ',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, { v }) {
    const { W, H, sc, cut, lt, pOut, short, u, hair, box, margin } = env
    const bar = 0.036 * short
    const m = 0.35 * margin
    const padX = 30 * u + 0.03 * box.w
    const padY = 20 * u + 0.08 * box.h
    const [left, right] = [Math.max(m, box.x0 - padX), Math.min(W - m, box.x1 + padX)]
    // The inner limit keeps the bar off the frame's edge, the outer one keeps it 4u above the
    // lyric. Where both cannot hold, the outer one wins and the bar goes nearer to the edge.
    const top = Math.min(Math.max(m, box.y0 - padY - bar), box.y0 - 4 * u - bar)
    const bottom = Math.min(H - m, box.y1 + padY + 0.6 * bar)

    const open = 0.94 + 0.06 * E.outExpo(lt / 0.45) * (1 - 0.06 * E.inCubic(pOut))
    const brush = given.fainter(clamp(lt / 0.15))
    const [width, height, head] = [open * (right - left), open * (bottom - top), open * bar]
    // Placed from the centre, so that the window opens evenly to all sides while `open` goes from
    // 0.94 to 1.
    const [x0, y0] = [(left + right - width) / 2, (top + bottom - height) / 2]
    const [x1, y1] = [x0 + width, y0 + height]
    const lw = hair(1.4)
    brush.frames([[x0, y0, width, height, 8 * u]], sc.fg, lw, 0.9)
    brush.rects([[x0, y0, width, head, 8 * u]], sc.fg, 0.1)
    brush.segs([[x0, y0 + head, x1, y0 + head]], sc.fg, lw, 0.8)

    const e = E.outExpo((lt - 0.2) / 0.3)
    const middle = y0 + head / 2
    drawWindowButtons(env, brush, [x0, x1], middle, bar, e, v % 2 === 1)
    const size = 0.92 * env.small
    const title = { size, align: 'center', color: sc.fg, alpha: e } as const
    brush.label(`lyric_${lineNo(cut)}.txt`, (x0 + x1) / 2, middle, title)

    drawScrollBar(env, brush, x1 - 9 * u, y0 + head + 8 * u, y1 - 8 * u, e)
    // Too little space under the lyric for the status line, which would run into it. As y1 moves
    // with `open`, this is decided anew at each draw.
    if (y1 - box.y1 <= 1.4 * size) return
    // Spreading the text counts code points, so a character made of a surrogate pair is one column
    // and not two.
    const status = `Ln ${lineNo(cut)}, Col ${[...cut.text].length}   UTF-8`
    brush.label(status, x1 - 14 * u, y1 - 0.8 * size, { size: 0.8 * size, align: 'right', alpha: 0.8 * e })
  },
})

/** What follows "Loading". */
const ellipsis = (time: number) => '.'.repeat(Math.floor(3 * time) % 4)

/** What is loaded of a bar: a pill within its track, over which stripes slide to the right. */
const drawFill = (
  { ctx, sc, ltb, u }: AccentEnv,
  brush: Brush,
  [x, y, width, height]: Rect,
  loaded: number,
) => {
  // The fill keeps 2u clear of the track on each side, hence 4u off both width and height.
  const [filled, thick] = [(width - 4 * u) * loaded, height - 4 * u]
  if (filled <= 1) return
  const pill = [x + 2 * u, y + 2 * u, filled, thick, thick / 2] as const
  const stripes: Segment[] = []
  // The shift is taken modulo the spacing of 12u, so the pattern repeats without a jump: with u =
  // 1 and ltb = 1 it is 26 % 12 = 2. Stripes lean by the bar's height, and so the row starts that
  // much before the left end and runs past the right one.
  for (let at = x - height + ((26 * u * ltb) % (12 * u)); at < x + filled + height; at += 12 * u) {
    stripes.push([at, y + height, at + height, y])
  }
  brush.rects([pill], sc.accent)
  // The clip holds the stripes within the rounded ends. It has to be undone by `saved`, or it
  // would cut off all that is drawn later.
  saved(ctx, () => {
    ctx.beginPath()
    ctx.roundRect(...pill)
    ctx.clip()
    brush.segs(stripes, lum(sc.accent) > 0.5 ? '#000000' : '#FFFFFF', 4 * u, 0.16)
  })
}

/** The check mark of a bar that is full, in units from its left end. */
const BAR_TICK: Point[] = [
  [2, 0],
  [6, 4],
  [13, -5],
]

/** A loading bar under the lyric fills in jerks, as they do, and completes before the cut ends. */
export const progressBar = motif({
  name: '読み込みバー',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { W, sc, st, cut, lt, ltb, short, u, hair, box } = env
    const { seed } = P
    const size = 0.9 * env.small
    const height = 0.014 * short
    // About two thirds of the lyric's width but at least 260u, and the two caps prevail over that
    // minimum. With W = 1920, u = 1 and a lyric of 600, it is 390.
    const full = Math.min(0.4 * W, 460 * u, Math.max(0.65 * box.w, 260 * u))
    const place = bandSpot(env, full, height + 3.2 * size, P, 26 * u)
    const brush = given.faintUnless(place.ok)
    const w = full * E.outExpo(lt / 0.45)
    // Taken from the current width, so the bar widens from its centre and the labels ride on its
    // ends.
    const x = place.cx - w / 2
    const y = place.y + 1.5 * size

    // The span over which the steps are spread: 3.1 s for a cut of 4 s, and no less than 0.8 s for
    // a short one.
    const time = Math.max(0.8, 0.85 * cut.dur - 0.3)
    let loaded = 0
    for (let k = 0; k < 5; k++) {
      // Each of five steps adds a fifth. It starts a little late in its slot and moves for only a
      // part of it, and the rest is the pause that makes the jerk. The variation takes the seed
      // and k but not the time.
      const start = 0.25 + time * (k / 5 + 0.08 * r(seed, k, 1))
      loaded += 0.2 * E.inOutCubic((lt - start) / ((time / 5) * (0.35 + 0.4 * r(seed, k, 2))))
    }
    brush.frames([[x, y, w, height, height / 2]], sc.fg, hair(1.2), 0.8)
    drawFill(env, brush, [x, y, w, height], loaded)

    // A little under 1, since the sum of five eased fractions need not come to exactly 1.
    const done = loaded >= 0.999
    const alpha = E.outExpo((lt - 0.15) / 0.3)
    const over = place.y + 0.6 * size
    const status = { font: styleFont(st, 'body'), size, color: sc.fg, track: 0.04, alpha }
    brush.label(done ? 'Complete' : `Loading${ellipsis(ltb)}`, x, over, status)
    const percent = { size, align: 'right', color: done ? sc.accent : sc.fg, alpha } as const
    // Rounded down, so that 100% is not shown while `loaded` is below 1.
    brush.label(`${Math.floor(100 * loaded)}%`, x + w, over, percent)
    const under = y + height + 1.1 * size
    // The remainder is read as tenths: 120 gives a total of 20.0 MB, and half loaded reads 10.0 MB
    // / 20.0 MB.
    const total = 8 + (h(seed, 3) % 400) / 10
    const megabytes = `${(total * loaded).toFixed(1)} MB / ${total.toFixed(1)} MB`
    brush.label(megabytes, x + w, under, { size: 0.78 * size, align: 'right', alpha: 0.85 * alpha })
    if (!done) return
    const tick = placedPts(BAR_TICK, x, under, 0, u)
    brush.stroke(part(tick, 0, 4 * (lt - time - 0.3)), sc.accent, 2 * u, 1, ROUND)
  },
})

/** Draws what turns in a spinner, which has `grown` to so much of its radius. */
type Wheel = (
  env: AccentEnv,
  brush: Brush,
  wheel: { cx: number; cy: number; radius: number; grown: number; lw: number; a: number },
) => void

/** Twelve spokes light up in turn, and fade. */
const spokes: Wheel = ({ sc, ltb }, brush, { cx, cy, grown, lw, a }) => {
  const ages: Segment[][] = [[], [], []]
  for (let i = 0; i < 12; i++) {
    // Steps since spoke i was lit, with one turn to each unit of `ltb`. At ltb = 0.5 the count is
    // 6: spoke 6 has age 0, spoke 5 age 1, and spoke 7 wraps round to 11, the oldest.
    const age = wrap(Math.floor(12 * ltb) - i, 12)
    // Sorted into three groups by age, so that three strokes of different alpha are enough for the
    // twelve spokes.
    ages[age < 2 ? 0 : age < 6 ? 1 : 2].push(ray(cx, cy, 30 * i, grown / 2, grown))
  }
  for (const [i, shown] of [1, 0.5, 0.18].entries()) brush.segs(ages[i], sc.fg, lw, shown * a, ROUND)
}

/** Two arcs turn against each other, and stretch and shrink. */
const twoArcs: Wheel = ({ sc, ltb, hair }, brush, { cx, cy, grown, lw, a }) => {
  // Swings between 30 and 150 degrees, so neither arc closes up or vanishes.
  const sweep = 90 + 60 * Math.sin(4 * ltb)
  const back = -200 * ltb
  brush.rings([[cx, cy, grown]], sc.sub, hair(0.8), 0.25 * a)
  brush.arcs([[cx, cy, grown, 300 * ltb, 300 * ltb + sweep]], sc.fg, lw, a)
  brush.arcs([[cx, cy, 0.62 * grown, back, back + 0.8 * sweep]], sc.accent, lw, a)
}

/** A chain of ever smaller dots follows the first one round. */
const chainOfDots: Wheel = ({ sc, ltb, u }, brush, { cx, cy, radius, grown, a }) => {
  const chain = Array.from({ length: 8 }, (_, i): Disc => {
    // From 3.4u for the leading dot down to 0.95u for the eighth; grown / radius lets the dots
    // swell together with their circle.
    const size = ((3.4 - 0.35 * i) * u * grown) / radius
    return [...pointAt(cx, cy, 280 * ltb - 26 * i, 0.8 * grown), size]
  })
  brush.dots(chain.slice(1), sc.fg, 0.7 * a)
  brush.dots(chain.slice(0, 1), sc.accent, a)
}

const WHEELS = [spokes, twoArcs, chainOfDots]

/** The check mark in a spinner of radius 1. */
const TICK: Point[] = [
  [-0.42, 0.02],
  [-0.1, 0.32],
  [0.45, -0.3],
]

/** A loading spinner turns, in one of three styles, and ends in a check mark. */
export const spinner = motif({
  name: '読み込み',
  tags: ['glitch', 'pop', 'graphic'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { W, sc, lt, ltb, cut, short, u, hair } = env
    const radius = 0.036 * short
    const status = { size: 0.95 * env.small, track: 0.16, alpha: E.outExpo((lt - 0.1) / 0.3) }
    // Measured with all three dots, the longest that LOADING gets, so that the layout holds still
    // as they come and go.
    const text = given.widthOf('LOADING...', status)
    const place = spot(env, 2 * radius + 14 * u + text, 2 * radius + 4 * u, P, 22 * u)
    const brush = given.faintUnless(place.ok)
    // The wheel goes on the outer side: left of the text in the left half of the frame, right of
    // it in the other. Without a good place it stays on the left.
    const left = place.cx < W / 2 || !place.ok
    const cx = left ? place.x + radius : place.x + radius + 14 * u + text
    const { cy } = place
    const textX = left ? cx + radius + 12 * u : place.x + 2 * u

    // When loading ends: 1.1 s for a cut of 2 s, while one of 6 s would give 3.3 and is held to
    // 2.4.
    const full = clamp(0.55 * cut.dur, 0.9, 2.4)
    const done = clamp((lt - full) / 0.35)
    const grown = radius * E.outBack(lt / 0.35, 1.6)
    const lw = hair(2.2, 1.4)
    // The wheel fades by 1 - done while the accent ring below closes, so that one passes into the
    // other.
    WHEELS[P.v % 3](env, brush, { cx, cy, radius, grown, lw, a: 1 - done })

    if (done > 0) {
      brush.arcs([[cx, cy, radius, -90, 360 * E.outCubic(done) - 90]], sc.accent, lw)
      const ticked = E.inOutCubic((lt - full - 0.15) / 0.3)
      brush.stroke(part(placedPts(TICK, cx, cy, 0, radius), 0, ticked), sc.accent, lw, 1, ROUND)
    }
    // The word changes halfway through the closing of the ring, about 0.18 s after `full`; the
    // figure below goes to 100 as soon as it begins to close.
    const [word, color] = done > 0.5 ? ['COMPLETE', sc.accent] : [`LOADING${ellipsis(ltb)}`, sc.fg]
    brush.label(word, textX, cy - 0.35 * status.size, { ...status, color })
    // Rises fast and then ever more slowly: at lt = full it is 100 * (1 - exp(-2.2)), about 89,
    // and from there it jumps to 100.
    const percent = done > 0 ? 100 : Math.min(99, 100 * (1 - Math.exp((-2.2 * lt) / full)))
    brush.label(`${padNumber(percent, 3)}%  ${padNumber(1000 * lt, 5)}ms`, textX, cy + 0.75 * status.size, {
      size: 0.72 * status.size,
      track: 0.1,
      alpha: 0.8 * E.outExpo((lt - 0.2) / 0.3),
    })
  },
})

/**
 * `draw` picks a row by P.v % 4 and takes its first two or three words, so it relies on four rows
 * of three.
 */
const SWITCHES = [
  ['SHUFFLE', 'REPEAT', 'LYRICS'],
  ['想い', '記憶', '未練'],
  ['LOVE', 'MEMORY', 'REPLAY'],
  ['声', '光', '夜'],
]

/** Two or three switches are flicked on, one after another. */
export const toggleSwitch = motif({
  name: 'トグル',
  tags: ['pop', 'graphic'],
  w: 0.7,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { sc, st, lt, short, u, hair } = env
    const height = 0.034 * short
    const pitch = 1.7 * height
    const labels = SWITCHES[P.v % 4].slice(0, 2 + (P.n % 2))
    const print = { font: styleFont(st, 'body'), size: 0.58 * height, color: sc.fg, track: 0.12 }
    // The widest label sets the column, which lines up the switches on the right.
    const column = Math.max(...labels.map((label) => given.widthOf(label, print)))
    const w = column + 16 * u + 1.8 * height
    const { x, y, ok } = spot(env, w, pitch * labels.length, P, 24 * u)
    const brush = given.faintUnless(ok)

    for (const [i, label] of labels.entries()) {
      const shown = E.outCubic((lt - 0.08 * i) / 0.3)
      // Switch i flips at 0.45 + 0.32 i seconds, the third at 1.09. The easing overshoots 1: the
      // knob swings a little too far and back, while the alpha of the track has to be clamped.
      const moved = E.outBack((lt - 0.45 - 0.32 * i) / 0.25, 1.6)
      const on = moved > 0.5
      const middle = y + (i + 0.5) * pitch
      const left = x + w - 1.8 * height
      const track: Rect = [left, middle - height / 2, 1.8 * height, height, height / 2]
      brush.label(label, x, middle, { ...print, alpha: shown })
      brush.rects([track], sc.accent, clamp(moved) * shown)
      brush.frames([track], on ? sc.accent : sc.sub, hair(1.2), shown)
      // The centre goes from 0.5 to 1.3 heights along a track of 1.8, so it rests half a height
      // from either end.
      const knob: Disc = [left + (0.5 + 0.8 * moved) * height, middle, 0.38 * height * shown]
      // The colour changes at the halfway point, because the knob then lies on the accent colour
      // and must stand out from it.
      brush.dots([knob], on ? inkOn(sc.accent, sc, 0.6) : sc.fg)
      const rule = y + (i + 1) * pitch
      if (i < labels.length - 1) brush.segs([[x, rule, x + w * shown, rule]], sc.sub, hair(0.8), 0.3)
    }
  },
})
