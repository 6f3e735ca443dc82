/** Patches and bands of a pattern. */
import type { Point } from '../../contract'
import { clamp, E, rr } from '../../core'
import { clipped, cornerSpot, type Disc, part, type Rect, type Segment } from '../../kit'
import { accent } from './kit'

/** A printer's screen of dots or lines spreads from a corner of the frame, behind the lyric. */
export const halftonePatch = accent({
  name: '網点',
  tags: ['graphic', 'pop', 'editorial'],
  w: 1,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, short, dark }, brush, P) {
    const { seed, right, low, v } = P
    const w = W * rr(0.38, 0.58, seed, 1)
    const h = H * rr(0.38, 0.6, seed, 2)
    let cell = 0.018 * short
    // The cell grows until the patch holds at most 1100, which bounds the work. A patch of 2000
    // cells takes three steps: about 1512, 1143, 864.
    while ((w / cell) * (h / cell) > 1100) cell *= 1.15
    // The front goes on to 1.3, past the patch's rim at 1, because ink is full only a third behind
    // it.
    const front = 1.3 * clamp(lt / 0.7)
    /** How much ink there is, so far from the corner. */
    const ink = (x: number, y: number) => {
      // The distance is 0 in the corner and 1 on an ellipse that reaches w across and h down. At d
      // = 0.5 with the front at 0.7 the ink is 0.5 * 0.6 = 0.3.
      const d = Math.hypot(x / w, y / h)
      return clamp(1 - d) * clamp(3 * (front - d))
    }
    // Sums are made as if for the upper left corner and mirrored only here.
    const at = (x: number, y: number): Point => [right ? W - x : x, low ? H - y : y]

    const dots: Disc[] = []
    const lines: Point[][] = []
    for (let row = 0; (row + 0.5) * cell <= h; row++) {
      const y = (row + 0.5) * cell
      if (v % 2) {
        const edges: Point[][] = [[], []]
        for (let x = 0; x <= w; x += cell / 2) {
          // At most 0.46 of a cell either way, so neighbouring lines never touch.
          const half = 0.46 * cell * ink(x, y) ** 1.1
          edges[0].push(at(x, y - half))
          edges[1].push(at(x, y + half))
        }
        lines.push([...edges[0], ...edges[1].reverse()])
      } else {
        for (let x = row % 2 ? cell : cell / 2; x <= w; x += cell) {
          const radius = (cell / 2) * ink(x, y) ** 1.2
          if (radius > 0.4) dots.push([...at(x, y), radius])
        }
      }
    }
    const color = P.accent ? sc.accent : sc.sub
    const a = (P.accent ? 0.3 : 0.2) * (dark ? 1 : 0.8)
    brush.dots(dots, color, a)
    brush.polys(lines, color, a)
  },
})

/** A chequered strip opens in a corner and runs along itself: plain, tapering or between two rules. */
export const checkerStrip = accent({
  name: '市松の帯',
  tags: ['pop', 'graphic'],
  w: 0.8,
  layer: 'front',
  draw(env, given, P) {
    const { ctx, W, sc, lt, ltb, short, u, hair } = env
    const [tapers, framed] = [P.v % 3 === 1, P.v % 3 === 2]
    const rows = tapers ? 3 : framed ? 1 : 2
    const cell = 0.016 * short
    const length = Math.min(0.32 * W, 400 * u)
    const rule = framed ? 5 * u : 0
    const place = cornerSpot(env, length, rows * cell + 2 * rule, P)
    const brush = given.faintUnless(place.ok)

    const open = length * E.outExpo(lt / 0.55)
    const top = place.y + rule
    const bottom = top + rows * cell
    // The pattern repeats after two cells, so the jump back is not seen. The remainder keeps the
    // sign of the motion, which is why the cells below run from two before the strip to two past
    // its end.
    const run = ((P.right ? -1.6 : 1.6) * cell * ltb) % (2 * cell)
    const cells: Rect[] = []
    for (let i = -2; i * cell < length + 2 * cell; i++) {
      const along = i * cell + run
      // A tapering square shrinks from the full cell at the start to 0.05 of it at the end; the
      // inset keeps it centred in its cell.
      const side = cell * (tapers ? clamp(1 - (0.95 * along) / length) : 1)
      const inset = (cell - side) / 2
      for (let j = 0; j < rows; j++) {
        if ((i + j) % 2 === 0) cells.push([place.x + along + inset, top + j * cell + inset, side, side])
      }
    }
    clipped(ctx, place.x, top, open, bottom - top, () => {
      brush.rects(cells, P.accent ? sc.accent : sc.fg, 0.9)
    })
    if (!framed) return
    const rules = [top - rule, bottom + rule].map((y): Segment => [place.x, y, place.x + open, y])
    brush.segs(rules, sc.fg, hair(), 0.8)
  },
})

/** Two fine waves, or a dotted one, drift through the free band above or below the lyric. */
export const waveLine = accent({
  name: '波線',
  tags: ['calm', 'emotional', 'graphic'],
  w: 1,
  layer: 'front',
  draw(env, brush, P) {
    const { W, H, sc, lt, ltb, pOut, short, u, hair, box, margin } = env
    const above = box.y0 - margin / 2
    const below = H - margin / 2 - box.y1
    const [wanted, other] = P.low ? [below, above] : [above, below]
    // The wave changes sides only if the wanted band is under 60 * u and the other is larger. If
    // the chosen one is below 30 * u, nothing is drawn.
    const low = wanted < 60 * u && other > wanted ? !P.low : P.low
    const room = low ? below : above
    if (room < 30 * u) return
    const off = Math.min(0.5 * room, 40 * u + 0.22 * room)
    const middle = low ? box.y1 + off : box.y0 - off

    const height = clamp(0.1 * room, 5 * u, 14 * u)
    const length = 0.07 * short
    const wave = (swing: number, ahead: number) => {
      const pts: Point[] = []
      for (let x = margin; x <= W - margin; x += 6 * u) {
        // The swing rises from zero at each end over one and a half wavelengths, so the line
        // starts and ends flat on its middle.
        const ends = Math.min(1, (x - margin) / (1.5 * length), (W - margin - x) / (1.5 * length))
        const phase = (2 * Math.PI * (x - margin)) / length + (P.right ? 2.4 : -2.4) * ltb + ahead
        pts.push([x, middle + swing * ends * Math.sin(phase)])
      }
      return pts
    }
    const gone = E.inCubic(pOut) // from the left, as it came
    const drawn = (delay: number) => E.inOutCubic((lt - delay) / 0.7)
    const main = wave(height, 0)
    if (P.v % 3 === 2) {
      const dots = main.flatMap(([x, y], k): Disc[] => {
        // f is the place along the line, shown between `gone` and `drawn`. Only even points are
        // used, so dots stand 12 * u apart.
        const f = k / main.length
        return k % 2 === 0 && f >= gone && f <= drawn(0) ? [[x, y, 1.8 * u]] : []
      })
      brush.dots(dots, sc.fg, 0.85)
      return
    }
    brush.stroke(part(main, gone, drawn(0)), sc.fg, 1.4 * u, 0.85)
    // Lower, shifted by 0.6π and 0.12 later, so the two waves cross instead of running side by
    // side.
    const second = part(wave(0.55 * height, 0.6 * Math.PI), gone, drawn(0.12))
    brush.stroke(second, P.accent ? sc.accent : sc.sub, hair(), 0.6)
  },
})
