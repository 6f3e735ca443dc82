/** The lyric measured as on a drawing board. */
import type { Point } from '../../contract'
import { clamp, contrast, E, lerp, padNumber } from '../../core'
import { firstOK, type Rect, type Segment, tipPts } from '../../kit'
import { accent, lineBeside } from './kit'

/** A ruler along an edge of the frame, on which markers show how far the lyric reaches. */
export const rulerEdge = accent({
  name: '端の定規',
  tags: ['editorial', 'graphic', 'calm'],
  w: 1,
  layer: 'front',
  // With `corner` set the ruler stands along a side of the frame, otherwise it lies along the top
  // or bottom. The sums below are in `along` and `off`, which `at` turns into x and y, so one body
  // serves the four edges.
  draw(env, brush, { corner: upright, right, low }) {
    const { W, H, sc, lt, u, hair, box, margin } = env
    const [length, depth] = upright ? [H, W] : [W, H]
    const far = upright ? right : low
    /** A point of the ruler, `off` it towards the middle of the frame. */
    const at = (along: number, off: number): Point => {
      const inward = 0.55 * margin + off
      const across = far ? depth - inward : inward
      return upright ? [across, along] : [along, across]
    }
    const size = 0.72 * env.small
    const print = (n: number, digits: number, along: number, off: number, color: string, alpha: number) => {
      const [x, y] = at(along, off)
      brush.label(padNumber(n, digits), x, y, {
        size,
        color,
        alpha,
        align: upright && far ? 'right' : 'left',
      })
    }
    const aside = (distance: number) => (upright ? 0 : distance * u) // of a number from its tick

    const [start, end] = [margin, length - margin]
    const head = lerp(start, end, E.outCubic(lt / 0.55))
    const ticks: Segment[] = []
    for (let i = 0; start + 10 * u * i <= head; i++) {
      const along = start + 10 * u * i
      // Every tenth tick is 14 * u long, the fifths between them 9 * u and the rest 4.5 * u. Ticks
      // within 60 * u of the head are still growing: one that is 30 * u behind it has half its
      // length.
      const tick = (i % 10 ? (i % 5 ? 4.5 : 9) : 14) * u * clamp((head - along) / (60 * u))
      ticks.push([...at(along, 0), ...at(along, tick)])
      // The number is the tick's index, so 10 stands 100 * u from the start. It waits until the
      // head is 20 * u past its tick.
      if (i % 10 === 0 && along <= head - 20 * u) {
        print(i, 3, along + aside(3), 20 * u + 0.4 * size, sc.sub, 0.7)
      }
    }
    brush.segs(ticks, sc.sub, hair(), 0.7)
    brush.segs([[...at(start, 0), ...at(head, 0)]], sc.sub, hair(), 0.5)

    const out = E.outCubic((lt - 0.2) / 0.5) // they come from the middle of the ruler, and go back there
    const [from, to] = upright ? [box.y0, box.y1] : [box.x0, box.x1]
    // Ends outside the ruler are clamped onto it, so the markers stay on the scale, while the
    // number printed below is still the unclamped `to - from`. At `out * brush.a` = 0 the three
    // points meet at half the length.
    const [lo, hi, middle] = [from, to, (from + to) / 2].map((x) =>
      lerp(length / 2, clamp(x, start, end), out * brush.a),
    )
    const ends = [lo, hi].map((x): Segment => [...at(x, 21 * u), ...at(x, 31 * u)])
    brush.segs([[...at(lo, 26 * u), ...at(hi, 26 * u)], ...ends], sc.accent, 2 * u, 0.9 * out)
    const pointer = [at(middle, 3 * u), at(middle - 5 * u, 11 * u), at(middle + 5 * u, 11 * u)]
    brush.polys([pointer], sc.fg, out)
    print(to - from, 4, middle + aside(6), 34 * u + size, sc.fg, out)
  },
})

/** Dimension lines of a technical drawing give the lyric's width, and at times its height, in pixels. */
export const dimension = accent({
  name: '寸法線',
  tags: ['editorial', 'graphic'],
  w: 1,
  layer: 'front',
  draw(env, brush, P) {
    const { W, H, sc, lt, u, hair, box, margin } = env
    const size = 0.85 * env.small
    const e = E.outExpo(lt / 0.55)
    const extended = E.outExpo((lt - 0.05) / 0.35)

    const line = (upright: boolean, after: boolean, gap: number, free: number, color: string) => {
      const [from, to] = upright ? [box.y0, box.y1] : [box.x0, box.x1]
      const sides: Point = upright ? [box.x0, box.x1] : [box.y0, box.y1]
      // `lineBeside` settles the side and the level. From here on `place.after` counts, not the
      // `after` that was asked for.
      const place = lineBeside(sides, upright ? W : H, after, gap, free)
      const at = (along: number, across: number): Point => (upright ? [across, along] : [along, across])
      // `side` holds both the unit and the direction away from the lyric, so the same sums serve
      // either side: extension lines start 6 units off the lyric and run 8 past the line's level.
      const [near, side] = place.after ? [sides[1], u] : [sides[0], -u]
      const level = place.at
      const [start, end] = [near + 6 * side, lerp(near + 6 * side, level + 8 * side, extended)]
      const extensions = [from, to].map((x): Segment => [...at(x, start), ...at(x, end)])
      brush.segs(extensions, sc.sub, hair(), 0.7)

      const value = String(Math.round(to - from))
      // Half the gap left for the number: half its width and 7 * u of air. A number 40 * u wide
      // gives 27 * u, and no line is drawn until its growing half is longer than that.
      const room = (brush.widthOf(value, { size }) + 14 * u) / 2
      const middle = (from + to) / 2
      const half = (e * (to - from)) / 2
      if (half > room) {
        const halves = [-1, 1].map((way): Segment => {
          return [...at(middle + way * room, level), ...at(middle + way * half, level)]
        })
        brush.segs(halves, sc.fg, hair(), 0.9)
      }
      brush.label(value, ...at(middle, level), {
        size,
        align: 'center',
        color,
        rot: upright ? -90 : 0,
        alpha: extended,
      })

      // Arrowheads or slashes wait until the line is nearly out: at e = 0.7 they are still unseen,
      // at 0.85 half there.
      const ended = clamp((e - 0.7) / 0.3)
      const ends = [at(from, level), at(to, level)]
      if (P.v % 2) {
        const slashes = ends.map(([x, y]): Segment => [x - 5 * u, y + 5 * u, x + 5 * u, y - 5 * u])
        brush.segs(slashes, sc.fg, 1.6 * u, ended)
      } else {
        const outwards = upright ? [-90, 90] : [180, 0]
        const heads = ends.map(([x, y], i) => tipPts(x, y, outwards[i], 10 * u, 7 * u))
        brush.polys(heads, sc.fg, ended)
      }
    }
    line(false, P.low, 20 * u + 0.1 * box.h, 0.6 * margin, P.accent ? sc.accent : sc.fg)
    if (P.big || P.v % 3 === 0) line(true, P.right, 20 * u + 0.02 * box.w, margin, sc.fg)
  },
})

/** Dashed guides of a drawing program run along the lyric's edges, with handles at its corners. */
export const guides = accent({
  name: 'ガイド線',
  tags: ['editorial', 'graphic', 'calm'],
  w: 1,
  layer: 'front',
  draw(env, brush, P) {
    const { W, H, sc, lt, u, hair, box, margin } = env
    const pad = 10 * u + 0.05 * box.h
    const [x0, x1] = [box.x0 - pad, box.x1 + pad]
    const [y0, y1] = [box.y0 - pad, box.y1 + pad]
    // The second accent is used only where its contrast with the background passes 2; otherwise
    // the guides fall back to the accent.
    const color = P.accent ? sc.accent : firstOK([sc.accent2], (c) => contrast(c, sc.bg) > 2, sc.accent)
    const upright = P.big || P.v % 2 === 1 || box.h > box.w

    // Measured from the lyric's middle, each half grows to 0.55 of the frame, so around a centred
    // lyric the lines end 5% outside it on both sides.
    const half = 0.55 * E.outExpo(lt / 0.6)
    const lines = [y0, y1]
      .filter((y) => y > 0 && y < H)
      .map((y): Segment => [box.mx - half * W, y, box.mx + half * W, y])
    if (upright) {
      for (const x of [x0, x1]) {
        if (x > 0 && x < W) lines.push([x, box.my - half * H, x, box.my + half * H])
      }
    }
    brush.segs(lines, color, hair(1.1), 0.75, { dash: [7 * u, 5 * u] })

    const a = E.outExpo((lt - 0.3) / 0.3)
    const handles = [x0, x1].flatMap((x) =>
      [y0, y1].map((y): Rect => [x - 3.5 * u, y - 3.5 * u, 7 * u, 7 * u]),
    )
    brush.frames(handles, sc.fg, hair(1.1), a)
    const size = 0.75 * env.small
    const print = { size, color, alpha: a }
    brush.label(`Y ${padNumber(y0, 4)}`, margin / 2, y0 - 0.8 * size, print)
    brush.label(`Y ${padNumber(y1, 4)}`, margin / 2, y1 + 0.9 * size, print)
    if (!upright) return
    const text = `X ${padNumber(x1, 4)}`
    // The label flips to the inner side of the guide when it would run out of the frame. With u =
    // 1, W = 1920, x1 = 1850 and a text 80 wide, 1942 is too far, so the text ends at 1844.
    const fits = x1 + 12 * u + brush.widthOf(text, print) < W
    const [labelX, align] = fits ? [x1 + 6 * u, 'left' as const] : [x1 - 6 * u, 'right' as const]
    brush.label(text, labelX, margin / 2 + 0.6 * size, { ...print, align })
  },
})
