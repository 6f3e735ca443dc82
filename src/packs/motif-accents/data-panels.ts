/** Panels of a machine that reads the lyric: cells, memory, an atom. */
import type { Point } from '../../contract'
import { DEG, E, h, padNumber, r } from '../../core'
import { arcPts, clipped, type Disc, ellipsePts, lineNo, ROUND, spot, strip } from '../../kit'
import { motif } from './kit'

/**
 * Six steps round a full circle put corners at 0, 60, 120 degrees and so on, so the cell has a
 * flat top, and `radius` runs from its centre to a corner.
 */
const hexagon = (x: number, y: number, radius: number) => arcPts(x, y, radius, 0, 360, 6)

/** A patch of honeycomb spreads from one cell; a scan line sweeps it, and cells light up in turns. */
export const hexGrid = motif({
  name: '六角格子',
  tags: ['glitch', 'graphic'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { sc, lt, ltb, cut, short, u, hair } = env
    const { seed } = P
    const radius = 0.021 * short
    const size = 0.72 * env.small
    const columns = 5 + P.n + (P.big ? 1 : 0)
    const rows = 3 + (P.v % 2)
    const cells = columns * rows
    const pitch = Math.sqrt(3) * radius
    // A cell is 2 radii wide but neighbouring columns interlock by half a radius, so 5 columns
    // span 1.5 * 5 + 0.5 = 8 radii. The extra half row in the height below makes room for the
    // lowered odd columns.
    const w = (1.5 * columns + 0.5) * radius
    const { x, y, ok } = spot(env, w, (rows + 0.5) * pitch + 1.8 * size, P, 24 * u)
    const brush = given.faintUnless(ok)

    const tick = Math.floor(2.5 * ltb)
    // The hash takes the tick, so a new set lights up 2.5 times a second. Equal draws merge in the
    // set, which is why the label prints `lit.size` and not P.n + 3.
    const lit = new Set(Array.from({ length: P.n + 3 }, (_, k) => h(seed, tick, k) % cells))
    const origin = [Math.floor(P.r * columns), Math.floor(r(seed, 2) * rows)]
    // The line starts 20 units left of the patch and is 20 units past its right side when the
    // remainder reaches 1. From there to 1.4 it runs on clear of the cells, a pause before the
    // next sweep.
    const scan = x + ((0.45 * ltb + P.r) % 1.4) * (w + 40 * u) - 20 * u
    const cool: Point[][] = []
    const hot: Point[][] = []
    const fills: Point[][][] = [[], []]
    for (let cell = 0; cell < cells; cell++) {
      // Cells are numbered down the columns: with 3 rows, cell 7 is column 2, row 1.
      const [i, j] = [Math.floor(cell / rows), cell % rows]
      const far = Math.hypot(i - origin[0], j - origin[1])
      // Distance is counted in grid steps, so a cell 4 steps from the origin starts to grow at
      // 0.18 s.
      const q = E.outBack((lt - 0.045 * far) / 0.3, 1.6)
      if (q <= 0) continue
      const cx = x + (1 + 1.5 * i) * radius
      const cy = y + 1.8 * size + (j + (i % 2 ? 1 : 0.5)) * pitch
      ;(Math.abs(cx - scan) < 1.2 * radius ? hot : cool).push(hexagon(cx, cy, 0.88 * radius * q))
      if (lit.has(cell) && lt > 0.5) {
        // The colour hangs on the cell and not on the tick, so a cell lights up in the same colour
        // every time.
        fills[r(seed, i, j, 4) < 0.5 ? 0 : 1].push(hexagon(cx, cy, 0.62 * 0.88 * radius * q))
      }
    }
    brush.strokes(cool, sc.sub, hair(), 0.6)
    brush.polys(fills[0], sc.fg, 0.5)
    brush.polys(fills[1], sc.accent, 0.9)
    brush.strokes(hot, sc.fg, 1.3 * hair(), 0.95)

    const e = E.outExpo((lt - 0.35) / 0.3)
    const print = { size, alpha: e }
    const top = y + size / 2
    brush.label(`SECTOR ${lineNo(cut)}`, x, top, { ...print, track: 0.2 })
    brush.label(`${padNumber(lit.size)}/${cells}`, x + w, top, { ...print, align: 'right', color: sc.fg })
    brush.segs([[x, y + 1.15 * size, x + w * e, y + 1.15 * size]], sc.sub, hair(), 0.5)
  },
})

/**
 * Padding and then slicing gives exactly `digits` characters: 255 in four is 00FF, while 0x1F600
 * loses its top digit and reads F600.
 */
const hexadecimal = (n: number, digits: number) =>
  n.toString(16).toUpperCase().padStart(digits, '0').slice(-digits)

/** A memory dump of the lyric scrolls up row by row: address, bytes, code point. */
export const dataColumns = motif({
  name: 'データ列',
  tags: ['glitch', 'editorial', 'graphic'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { ctx, sc, lt, ltb, cut, u, hair } = env
    const { seed } = P
    const size = 0.9 * env.small
    const print = { size, track: 0.06 }
    const rows = 6 + P.n
    const pitch = 1.55 * size
    const w = given.widthOf('0x0000  00 00 00 00  U+0000', print) + 22 * u
    const { x, y, ok } = spot(env, w, rows * pitch + 2.2 * size, P, 24 * u)
    const brush = given.faintUnless(ok)
    const e = E.outExpo(lt / 0.5)
    const top = y + 2.2 * size
    const height = rows * pitch * e

    const head = { size, alpha: e }
    const title = y + 0.6 * size
    brush.label('MEM', x, title, { ...head, color: sc.accent, track: 0.2 })
    brush.label(`LYRIC_${lineNo(cut)}`, x + w, title, { ...head, align: 'right', track: 0.1 })
    brush.segs([[x, y + 1.4 * size, x + w * e, y + 1.4 * size]], sc.sub, hair(), 0.7)
    brush.segs([[x, top, x, top + height]], sc.sub, hair(), 0.5)

    // Spreading splits by code point, so a surrogate pair stays whole. The fallback keeps the list
    // from being empty, which would make the index below NaN.
    const characters = [...(strip(cut.text) || 'A')]
    const first = Math.floor(2.6 * ltb)
    // The scroll takes the first 0.4 of a row's time, and then the rows rest until `first` goes
    // up.
    const moved = E.inOutCubic((2.6 * ltb - first) * 2.5)
    clipped(ctx, x - 2 * u, top, w + 4 * u, height, () => {
      // One row more than fits is drawn: it waits below the clip and slides in as the top row
      // slides out. When `moved` falls back to 0, `first` has gone up by one, so no row jumps.
      for (let k = 0; k <= rows; k++) {
        const row = first + k
        const middle = top + (k + 0.5 - moved) * pitch
        // The base has a zero low byte and a row adds 16, so from 4A00 row 3 reads 4A30.
        const address = hexadecimal((h(seed, 7) % 256) * 256 + 16 * row, 4)
        const bytes = [0, 1, 2, 3].map((j) => hexadecimal(h(seed, row, j), 2)).join(' ')
        const code = hexadecimal(characters[row % characters.length].codePointAt(0)!, 4)
        const newest = k === rows
        const look = newest ? { color: sc.fg } : { alpha: 0.3 + (0.6 * k) / rows }
        brush.label(`0x${address}  ${bytes}  U+${code}`, x + 14 * u, middle, { ...print, ...look })
        if (!newest) continue
        const flag: Point[] = [
          [x + 3 * u, middle - 4 * u],
          [x + 9 * u, middle],
          [x + 3 * u, middle + 4 * u],
        ]
        brush.polys([flag], sc.accent)
      }
    })
  },
})

/** Electrons circle a small nucleus on three tilted orbits, in front of it and behind. */
export const atomOrbit = motif({
  name: '原子軌道',
  tags: ['graphic', 'glitch', 'calm'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { sc, lt, ltb, short, u, hair } = env
    const radius = 0.072 * short
    const size = 0.75 * env.small
    const place = spot(env, 2.3 * radius, 2.3 * radius + 1.6 * size, P, 22 * u)
    const brush = given.faintUnless(place.ok)
    const { cx } = place
    const cy = place.y + 1.15 * radius

    const orbits = [0, 1, 2].map((k) => {
      // The ellipses lie 60 degrees apart and turn together, so they keep an even star.
      const tilt = 180 * P.r + (P.right ? 5 : -5) * ltb + 60 * k
      const drawn = E.inOutCubic((lt - 0.07 * k) / 0.45)
      const orbit = (from: number, to: number, steps: number) =>
        ellipsePts(cx, cy, radius, 0.34 * radius, tilt, from, to, steps)
      // This gives 126, -157.5 and 189: the middle electron runs the other way round.
      const speed = 90 * (1.4 + 0.35 * k) * (k === 1 ? -1 : 1) // degrees a second
      return { k, drawn, orbit, speed, angle: 360 * r(P.seed, k) + speed * ltb }
    })
    const paths = orbits.map(({ drawn, orbit }) => orbit(0, 360 * drawn, 80))
    brush.strokes(paths, sc.fg, hair(1.1), 0.55)

    const electrons = (behind: boolean) => {
      for (const { k, drawn, orbit, speed, angle } of orbits) {
        // The angle is taken before the tilt, so the same half of the ellipse counts as behind
        // however the orbits have turned.
        const isBehind = Math.sin(angle * DEG) < 0
        if (drawn < 0.9 || isBehind !== behind) continue
        const color = k ? sc.fg : sc.accent
        const a = behind ? 0.45 : 1
        // The tail covers the last 0.28 s of travel, about 35 degrees for the first electron. The
        // sign of `speed` keeps it behind the electron that runs backwards too.
        const trail = orbit(angle, angle - 8 * 0.035 * speed, 8)
        for (let j = 0; j < 8; j++) {
          const left = 1 - j / 8
          brush.stroke(trail.slice(j, j + 2), color, 2.2 * u * left, 0.5 * left * a, ROUND)
        }
        brush.dots([[...trail[0], (behind ? 2.6 : 3.8) * u]], color, a)
      }
    }
    // The electrons are drawn in two passes with the nucleus between them, so those behind are
    // covered by it and the others pass over it.
    electrons(true)
    const q = E.outBack((lt - 0.1) / 0.35, 2)
    const core = 5 * u * q * (1 + 0.06 * Math.sin(6 * ltb))
    const nucleons = (...at: Point[]) => at.map(([x, y]): Disc => [cx + x * core, cy + y * core, core])
    brush.dots(nucleons([-0.6, -0.3], [0.6, 0.35]), sc.accent)
    brush.dots(nucleons([0.5, -0.55], [-0.5, 0.5]), sc.fg)
    brush.rings([[cx, cy, 2.6 * core]], sc.sub, hair(0.8), 0.5 * q)
    electrons(false)

    const caption = { size, align: 'center', track: 0.2, alpha: E.outExpo((lt - 0.5) / 0.3) } as const
    brush.label('ORB-3  e⁻3', cx, cy + 1.15 * radius + 0.4 * size, caption)
  },
})
