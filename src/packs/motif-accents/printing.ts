/** What printers leave on a sheet: a colour bar, a register mark. */
import type { Point } from '../../contract'
import { contrast, E, mix, padNumber, saved } from '../../core'
import { arcPts, cross, type Rect, spot } from '../../kit'
import { motif } from './kit'

/** A printer's colour bar: the scheme's colours as patches over their tints, with their names and values. */
export const swatches = motif({
  name: '色見本',
  tags: ['editorial', 'graphic'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { sc, scheme, lt, short, u, hair } = env
    const { accent, accent2, fg, sub, ink, dim } = scheme
    const named = Object.entries({ ACC: accent, AC2: accent2, FG: fg, SUB: sub, INK: ink, DIM: dim })
    // Keyed by the upper-case value, so that two roles of one colour share a patch under the first
    // role's name: with ACC and FG both #FFFFFF, only ACC is shown. A colour that is missing is
    // left out, and the Map keeps the order of `named`.
    const colors = new Map<string, string>()
    for (const [name, color] of named) {
      const value = color?.toUpperCase()
      if (value && !colors.has(value)) colors.set(value, name)
    }
    const side = 0.037 * short
    const gap = 2 * u
    const pitch = side + gap
    const size = 0.7 * env.small
    // The 1.4 sides after the last patch are for the register mark, whose centre stands 0.7 side
    // into them.
    const w = colors.size * pitch + 1.4 * side
    const place = spot(env, w, 1.7 * side + 3.4 * size, { ...P, low: P.low || P.corner }, 24 * u)
    const brush = given.faintUnless(place.ok)

    const title = { size, track: 0.2, alpha: E.outExpo(lt / 0.3) }
    brush.label(`COLOR BAR  ${padNumber(colors.size)}`, place.x, place.y + 0.6 * size, title)
    const y = place.y + 1.6 * size
    for (const [i, [value, name]] of [...colors].entries()) {
      const x = place.x + i * pitch
      // Patches open downwards, each 0.06 s after its neighbour: the sixth (i = 5) starts at 0.35
      // s and is full at 0.7 s. Its tint and labels follow 0.2 s later.
      const solid: Rect = [x, y, side, side * E.outExpo((lt - 0.05 - 0.06 * i) / 0.35)]
      const e = E.outExpo((lt - 0.25 - 0.06 * i) / 0.35)
      brush.rects([solid], value)
      brush.rects([[x, y + pitch, side, 0.7 * side * e]], mix(sc.bg, value, 0.5))
      // A patch this close to the background would not be seen, so it gets an outline.
      if (contrast(value, sc.bg) < 1.3) brush.frames([solid], sc.sub, hair(), 0.6)
      const foot = y + 1.7 * side + gap
      const print = { size, align: 'center', alpha: e } as const
      brush.label(name, x + side / 2, foot + 0.9 * size, { ...print, track: 0.05 })
      const figures = { ...print, size: 0.8 * size, color: sc.fg, track: 0, alpha: 0.8 * e }
      // Measured without the leading character and at the smaller size in which it is printed; a
      // value wider than the pitch would run into its neighbours.
      const fits = brush.widthOf(value.slice(1), figures) < pitch // not so on a narrow frame
      if (fits) brush.label(value.slice(1), x + side / 2, foot + 2.1 * size, figures)
    }
    const [cx, cy] = [place.x + colors.size * pitch + 0.7 * side, y + 0.85 * side]
    const e = E.outExpo((lt - 0.3) / 0.4)
    // The sweep is counted from the top: e = 0.5 ends at 90, half a circle, and e = 1 at 270, the
    // whole.
    brush.arcs([[cx, cy, 0.42 * side, -90, 360 * e - 90]], sc.fg, hair())
    brush.segs(cross(cx, cy, 0.63 * side * e), sc.fg, hair())
  },
})

/** A register mark in three inks that are out of place at first, and come to lie on each other. */
export const registration = motif({
  name: '見当合わせ',
  tags: ['editorial', 'graphic', 'glitch'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { ctx, sc, lt, ltb, short, u, hair, dark } = env
    const radius = 0.045 * short
    const size = 0.72 * env.small
    const place = spot(env, 3.2 * radius, 3.2 * radius + 2 * size, P, 22 * u)
    const brush = given.faintUnless(place.ok)
    const { cx } = place
    const cy = place.y + 1.6 * radius

    const locked = E.outExpo((lt - 0.05) / 0.9)
    // Once it has settled, the mark jumps out of place again for 0.08 of every 1.7 of `ltb`.
    const slips = lt > 1.2 && ltb % 1.7 < 0.08
    // One distance moves all three inks, each along its own dx and dy: 18u at the start, near 0
    // when locked, and 2.5u more during a slip.
    const off = 18 * u * (1 - locked) + (slips ? 2.5 * u : 0)
    const inks = [
      { color: sc.accent, dx: -1, dy: -0.6 },
      { color: sc.accent2, dx: 0.9, dy: -0.5 },
      { color: sc.fg, dx: 0.1, dy: 1 },
    ]
    const grown = radius * E.outBack(lt / 0.35, 1.4)
    saved(ctx, () => {
      // Overlapping inks add up to a lighter colour on a dark ground and to a darker one on a
      // light ground. The mode is set within `saved`, so that it does not reach the labels below.
      ctx.globalCompositeOperation = dark ? 'screen' : 'multiply'
      for (const { color, dx, dy } of inks) {
        const at: Point = [cx + dx * off, cy + dy * off]
        // The centre followed by an arc makes a filled wedge; the two from -90 and 90 lie opposite
        // each other.
        const quarter = (from: number) => [at, ...arcPts(...at, 0.32 * grown, from, from + 90, 8)]
        brush.rings(
          [0.98, 0.62].map((f) => [...at, f * grown] as const),
          color,
          hair(1.3),
          0.9,
        )
        brush.segs(cross(...at, 1.45 * grown), color, hair(1.3), 0.9)
        brush.polys([quarter(-90), quarter(90)], color, 0.9)
      }
    })

    // At 0.985 at most 0.27u of the first offset is left. A slip takes the OK back, and the drift
    // is shown again for as long as it lasts.
    const ok = locked > 0.985 && !slips
    const y = cy + 1.6 * radius + 0.5 * size
    const print = { size, alpha: E.outExpo((lt - 0.1) / 0.3) }
    brush.label(ok ? 'REG  OK' : 'REG', cx - 1.5 * radius, y, {
      ...print,
      color: ok ? sc.accent : sc.sub,
      track: 0.2,
    })
    // A tenth of the first ink's offset, hence -0.1 and -0.06 from its dx and dy. In a slip with u
    // = 1 and the mark locked, off = 2.5 gives ΔX -0.25 and ΔY -0.15.
    const drift = `ΔX ${(-0.1 * off).toFixed(2)}  ΔY ${(-0.06 * off).toFixed(2)}`
    brush.label(ok ? '±0.00mm' : drift, cx + 1.5 * radius, y, {
      ...print,
      align: 'right',
      color: sc.fg,
      track: 0.06,
    })
  },
})
