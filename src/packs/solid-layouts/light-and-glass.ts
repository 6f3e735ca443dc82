/**
 * The lyric in light and through glass: it casts a shadow, shatters in a kaleidoscope, swells under a lens.
 */
import type { BBox, DrawEnv, FontKey, Point, Scheme, TextItem } from '../../contract'
import { clamp, DEG, E, lerp, mix, r, rgba, sum } from '../../core'
import {
  arrivalOf,
  clipped,
  clippedTo,
  darkOf,
  drawLow,
  fitted,
  flat,
  furniture,
  glow,
  isDark,
  isPort,
  layC,
  lightOf,
  placed,
  pointAt,
  presence,
  ramp,
  ray,
  remaining,
  restBox,
  shortSide,
  vgrad,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { fadingBrush, glyphAdvance, lastMi, lyricOn } from './kit'
import { blockOfRows, chunksK, rowsOf } from './rows'

type UnsizedText = Pick<TextItem, 'text' | 'font' | 'track' | 'lead'>

const shadowColour = ({ sc }: DrawEnv): string =>
  isDark(sc.bg) ? mix(sc.bg, '#000000', 0.55) : mix(darkOf(sc), sc.bg, 0.25)

/** The sun, at an angle from upright in radians. It keeps above the `top` of a lyric that is w wide. */
const drawSun = (env: DrawEnv, angle: number, floorY: number, { w, top }: { w: number; top: number }) => {
  const { W, H, sc, lt, ltb } = env
  const full = 0.045 * shortSide(env)
  const radius = full * E.outBack(ramp(lt, 0.1, 0.5))
  if (radius <= 0) return
  const x = W / 2 - 0.4 * W * Math.sin(angle)
  const y = floorY - 1.6 * full - 1.1 * (floorY - 0.1 * H) * Math.cos(angle)
  const behind = Math.abs(x - W / 2) < w / 2 + 2.2 * full
  const at = [x, behind ? Math.min(y, top - 2.4 * full) : y] as const
  const rays = Array.from({ length: 10 }, (_, i) => {
    return ray(...at, 36 * i + (0.4 * ltb) / DEG, 1.35 * radius, 1.75 * radius)
  })
  const sky = fadingBrush(env)
  sky.dots([[...at, 1.9 * radius]], sc.accent, 0.12)
  sky.dots([[...at, radius]], sc.accent)
  sky.segs(rays, sc.accent, Math.max(1.5, 0.1 * radius), 0.8)
}

/**
 * The lyric stands on a floor, and its shadow turns and shortens while the sun climbs; 1 has the sun on the
 * left.
 */
const inTheSun = (env: DrawEnv, set: UnsizedText, side: number, sweep: number, sun: boolean): BBox | null => {
  const { ctx, W, H, cut, sc, lt } = env
  const port = isPort(env)
  const short = shortSide(env)
  const block = fitted(set, 0.8 * W, (port ? 0.22 : 0.3) * H, 0.22 * short)
  const { size } = block
  const { w, h } = restBox({ ...block, x: 0, y: 0 })
  const floorY = (port ? 0.56 : 0.6) * H
  const middle = floorY - h / 2 - 0.04 * size
  const brush = furniture(env)

  const there = presence(env, E.outCubic, 0.5)
  const floor = layC(sc, isDark(sc.bg) ? 0.13 : 0.07)
  const half = (W / 2) * there
  brush.rects([[0, floorY, W, (H - floorY) * there + 2]], floor, there)
  brush.segs([[W / 2 - half, floorY, W / 2 + half, floorY]], sc.sub, Math.max(1, 0.002 * short), 0.6)

  const climbed = clamp(lt / Math.max(0.5, cut.dur))
  const angle = lerp(74, 38, E.inOutSine(climbed)) * (0.85 + 0.15 * sweep) * side * DEG // from upright
  if (sun) drawSun(env, angle, floorY, { w, top: middle - h / 2 })

  if (env.pass === 'main') {
    const lean = clamp(0.75 * Math.tan(angle), -1.9, 1.9)
    const length = 0.3 + 0.3 * Math.abs(Math.sin(angle))
    clipped(ctx, 0, floorY, W, H - floorY, () => {
      const shadow = { ...block, color: shadowColour(env), alpha: 0.85, plain: true }
      lyricOn(env, [1, 0, lean, -length, W / 2, floorY], { ...shadow, x: 0, y: middle - floorY })
      // It loses itself in the floor, under a veil that comes with the floor: alone, it shows as a band.
      const end = 1.15 * h * length + 0.1 * size
      const stops = [
        [0, rgba(floor, 0)],
        [1, rgba(floor, 0.7 * there)],
      ] as const
      env.rect(0, floorY + 0.35 * end, W, 0.65 * end, vgrad(ctx, floorY + 0.35 * end, floorY + end, stops))
    })
  }
  return mainDraw(env, { ...block, x: W / 2, y: middle, color: sc.fg })
}

/** A stump of candle, whose flame at x, y is as tall and bright as it flickers. */
const drawCandle = (env: DrawEnv, [x, y]: Point, flicker: number, a: number) => {
  const { sc } = env
  const wick = 0.02 * shortSide(env)
  const flame: Point[] = [
    [x, y - 2.2 * wick * flicker],
    [x + 0.8 * wick, y - 0.2 * wick],
    [x, y + 0.6 * wick],
    [x - 0.8 * wick, y - 0.2 * wick],
  ]
  const brush = furniture(env).fainter(a)
  brush.dots([[x, y, 3.5 * wick]], sc.accent, 0.15 * flicker)
  brush.polys([flame], sc.accent)
  brush.rects([[x - 0.9 * wick, y + 0.6 * wick, 1.8 * wick, 1.6 * wick]], sc.sub)
}

/** A small lamp before the lyric throws its shadow on the wall behind, large and soft. */
const byLamplight = (env: DrawEnv, set: UnsizedText, side: number): BBox | null => {
  const { W, H, cut, sc, ltb, step } = env
  const short = shortSide(env)
  const lyric = { ...fitted(set, 0.6 * W, (isPort(env) ? 0.2 : 0.26) * H, 0.17 * short), x: W / 2, y: H / 2 }
  if (env.pass === 'main') {
    const dark = isDark(sc.bg)
    const x = W / 2 + 0.16 * W * Math.sin(0.45 * ltb + (side > 0 ? 0 : 2))
    const y = 0.86 * H + 0.006 * H * Math.sin(1.7 * ltb)
    const flicker = 0.92 + 0.08 * r(cut.seed, step, 3)
    const there = presence(env, E.outCubic, 0.5)
    const light = dark ? sc.accent : lightOf(sc)
    drawLow(env, 8, (pen) =>
      glow(pen, x, y, 0.75 * Math.max(W, H), [
        [0, rgba(light, (dark ? 0.2 : 0.35) * flicker * there)],
        [0.5, rgba(light, (dark ? 0.07 : 0.12) * there)],
        [1, rgba(sc.bg, 0)],
      ]),
    )

    const grown = 1.42 + 0.1 * Math.sin(0.6 * ltb)
    const wall = [grown, 0, 0, grown, lerp(x, W / 2, grown), lerp(y, H / 2, grown)] as const
    const shadow = { color: shadowColour(env), alpha: (dark ? 0.9 : 0.55) * there, blur: 0.04 * lyric.size }
    lyricOn(env, wall, { ...lyric, ...shadow, x: 0, y: 0, plain: true })

    drawCandle(env, [x, y], flicker, there)
  }
  return mainDraw(env, { ...lyric, color: sc.fg })
}

/**
 * The lyric casts its shadow: over a floor, as the sun climbs, or on the wall behind, by a flickering lamp.
 */
export const shadowPlay = layout({
  name: '影絵',
  tags: ['emotional', 'calm', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 14,
  enterBias: { cut: 1.2, blur: 1.3, drop: 1.2, pop: 0.6, slice: 0.4 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
    mode: rng.pick(['floor', 'floor', 'wall']),
    dir: rng.pick([1, -1]), // the side of the sun, or where the lamp begins
    sweep: rng.range(0.7, 1), // how low the sun stands
    sun: rng.chance(0.8), // it is in the picture
  }),

  render(env) {
    const { font, mode, dir, sweep, sun } = env.cut.params
    const text = blockOfRows(env.cut.text, isPort(env) ? 5 : 9)
    const set = { text, font, track: 0.04, lead: 1.08 }
    return mode === 'wall' ? byLamplight(env, set, dir) : inTheSun(env, set, dir, sweep, sun)
  },
})

interface Mirrors {
  /** What the rings are made of. */
  unit: string
  font: FontKey
  /** How many mirrors, and how far they are turned. */
  N: number
  turn: number
  /** How far the rings have come, × the radius. */
  flown: number
  colours: string[]
  a: number
}

/** The colours that the rings take in turn. */
const ringColours = ({ bg, sub, accent, accent2 }: Scheme, tint: string): string[] => {
  if (tint === 'accent') return [accent, sub, sub]
  return tint === 'mixed' ? [sub, accent, sub, accent2 || sub] : [sub, mix(sub, bg, 0.4)]
}

/** Fills the frame with rings of text, as they are seen in mirrors that meet in its middle. */
const drawMirrors = (env: DrawEnv, { unit, font, N, turn, flown, colours, a }: Mirrors) => {
  const { ctx, W, H, sc } = env
  const wide = 360 / N
  const reach = 0.56 * Math.hypot(W, H)
  const wedge: Point[] = [[0, 0], pointAt(0, 0, -wide / 2, reach), pointAt(0, 0, wide / 2, reach)]
  const rings = [0, 1, 2, 3, 4].map((j) => {
    const f = 0.25 * j + wrap(flown, 0.25)
    const x = reach * (0.12 + 0.95 * f)
    const size = Math.min(1.2 * x * Math.tan((wide / 2) * DEG), 0.5 * x)
    return { j, x, size, shown: a * Math.min(1, 4 * f) * (1 - 0.55 * f) }
  })
  const brush = furniture(env)
  for (let w = 0; w < N; w++) {
    placed(ctx, W / 2, H / 2, turn + (w + 0.5) * wide, 1, () => {
      if (w % 2) ctx.scale(1, -1)
      clippedTo(ctx, wedge, () => {
        for (const { j, x, size, shown } of rings) {
          if (shown <= 0.02 || size < 4) continue
          // Scaled, so that one face serves all rings.
          const glyphs = { text: unit, font, size: 100, sx: size / 100, sy: size / 100 }
          env.draw({
            ...glyphs,
            x,
            y: 0,
            rot: 90,
            color: colours[(j + w) % colours.length],
            alpha: 0.5 * shown,
          })
        }
        brush.segs([[0.1 * reach, 0, reach, 0]], sc.dim, 1, 0.5 * a)
      })
    })
  }
}

/**
 * Rings of the lyric's first words stream outward in turning mirrors, about a disc or a band with the lyric.
 */
export const kaleido = layout({
  name: '万華鏡',
  tags: ['glitch', 'emotional', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  busy: true,
  enterBias: { cut: 1.4, zoom: 1.4, spin: 1.3, blur: 1.2, slice: 0.3, wipe: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    N: rng.pick([6, 8, 8, 10, 12]), // mirrors
    speed: rng.range(4, 10) * rng.pick([1, -1]), // degrees a second
    flow: rng.range(0.15, 0.3), // outward, × the radius a second
    center: rng.pick(['disc', 'disc', 'band']),
    tint: rng.pick(['sub', 'accent', 'mixed']),
  }),

  render(env) {
    const { W, H, cut, sc, lt, ltb, pOut } = env
    const { font, N, speed, flow, center, tint } = cut.params
    const port = isPort(env)
    const short = shortSide(env)
    const lyric = flat(cut.text)
    const n = glyphCount(lyric)
    const [cx, cy] = [W / 2, H / 2]
    const left = remaining(env)

    const come = E.outCubic(lt / 0.6)
    if (env.pass === 'main' && come > 0) {
      const unit = n > 5 ? chunksK(lyric, Math.ceil(n / 4))[0] : lyric
      const colours = ringColours(sc, tint)
      drawMirrors(env, {
        unit,
        font,
        N,
        turn: ltb * speed + (1 - come) * 60,
        flown: ltb * flow,
        colours,
        a: left * come,
      })
    }

    const disc = center === 'disc' && n <= (port ? 8 : 9)
    const most = disc ? (n <= 4 ? 4 : Math.ceil(n / 2)) : port ? 5 : 8
    const set = { text: blockOfRows(lyric, most), font, track: 0.03, lead: 1.1, x: cx, y: cy }
    const print = { ...set, color: sc.fg }
    const brush = fadingBrush(env)
    if (disc) {
      const radius = short * (n > 5 ? 0.36 : 0.3)
      const shown = radius * E.outBack(lt / 0.4, 1.5) * (1 - 0.3 * E.inCubic(pOut))
      brush.dots([[cx, cy, shown]], sc.bg)
      brush.rings([[cx, cy, shown]], sc.accent, Math.max(2, 0.004 * short))
      brush.rings([[cx, cy, 1.06 * shown]], sc.sub, 1, 0.6)
      return mainDraw(env, fitted(print, 1.55 * radius, 1.2 * radius, 0.16 * short))
    }
    const block = fitted(print, 0.84 * W, 0.26 * H, 0.18 * short)
    const high = (restBox(block).h + 0.6 * block.size) * E.outExpo(lt / 0.4) * left
    const edges = [cy - high / 2, cy + high / 2]
    env.rect(0, edges[0], W, high, sc.bg, 1, false)
    brush.segs(
      edges.map((y) => [0, y, W, y]),
      sc.accent,
      Math.max(2, 0.003 * short),
    )
    return mainDraw(env, block)
  },
})

/** A lens over a row: where it is, how far it reaches, and how much it magnifies there. */
interface Lens {
  x: number
  y: number
  reach: number
  k: number
}

/** A row's glyphs amid a frame W wide, each k times its width by how near the lens it rests. */
const underLens = (text: string, widths: readonly number[], W: number, lens: Lens | null) => {
  let rest = (W - sum(widths)) / 2
  const zooms = widths.map((w) => {
    rest += w
    return 1 + (lens ? lens.k * Math.exp(-(((rest - w / 2 - lens.x) / lens.reach) ** 2)) : 0)
  })
  let pen = (W - sum(widths.map((w, i) => w * zooms[i]))) / 2
  return [...text].map((ch, i) => {
    const w = widths[i] * zooms[i]
    pen += w
    return { ch, i, k: zooms[i], x: pen - w / 2 }
  })
}

/** A grid that bulges out under a lens. */
const bulging = ({ x, y, reach, k }: Lens, step: number): Point[][] => {
  const pushed = (dx: number, dy: number): Point => {
    const out = 1 + 0.9 * k * Math.exp(-((Math.hypot(dx, dy) / (1.4 * reach)) ** 2))
    return [x + dx * out, y + dy * out]
  }
  const along = (count: number, at: (q: number) => Point) =>
    Array.from({ length: 2 * count + 1 }, (_, i) => at(i - count))
  return [
    ...[-3, -2, -1, 0, 1, 2, 3].map((j) => along(12, (q) => pushed((q * step) / 2, j * step))),
    ...Array.from({ length: 13 }, (_, i) => along(6, (q) => pushed((i - 6) * step, (q * step) / 2))),
  ]
}

/** A magnifying glass about a lens. */
const drawMagnifier = (env: DrawEnv, { x, y, reach }: Lens, size: number, a: number) => {
  const { sc } = env
  const radius = Math.max(1.25 * reach, 1.05 * size)
  const rim = Math.max(2, 0.005 * shortSide(env))
  const brush = furniture(env).fainter(a)
  brush.dots([[x, y, radius]], lightOf(sc), 0.06)
  brush.rings([[x, y, radius]], sc.sub, rim)
  brush.arcs([[x, y, 0.8 * radius, 200, 250]], lightOf(sc), 0.8 * rim, 0.7)
  brush.segs([ray(x, y, 50, radius, 1.75 * radius)], sc.sub, 2.6 * rim)
}

const lensRows = (env: DrawEnv): string[] =>
  isPort(env) ? rowsOf(env.cut.text, 6) : rowsOf(env.cut.text, 10, 2)
const lensMi = (row: number, i: number): number => 3 * row + 0.5 * i

/** A magnifying glass runs along the lyric. The glyphs under it swell, and push their neighbours aside. */
export const fisheye = layout({
  name: '魚眼レンズ',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  fits: (n) => n >= 3 && n <= 16,
  portrait: 0.7,
  enterBias: { cut: 1.4, blur: 1.2, pop: 1, slice: 0.4, wipe: 0.6, type: 0.8 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    mode: rng.pick(['sweep', 'sweep', 'pingpong']),
    glass: rng.pick(['lens', 'lens', 'grid', 'none']),
    amp: rng.range(0.7, 1.1), // how much it magnifies
  }),

  buildUp: (env) => arrivalOf(env, lastMi(lensRows(env), lensMi)),

  render(env) {
    const { W, H, cut, sc, lt, ltb, pOut } = env
    const { font, mode, glass, amp } = cut.params
    const short = shortSide(env)
    const rows = lensRows(env)
    const count = rows.length
    const widths = rows.map((row) => [...row].map((ch) => glyphAdvance(font, ch)))
    const size = Math.min(
      0.16 * short,
      (0.84 * W) / (Math.max(...widths.map(sum)) + 1.6 * amp),
      (0.6 * H) / (count * (1.4 + 0.5 * amp)),
    )
    const reach = 1.25 * size
    const through = ramp(lt / env.pace, 0.2, Math.max(0.4, cut.dur - 0.5)) * count
    const strength = E.outCubic(ramp(lt, 0.1, 0.4)) * (1 - E.inCubic(pOut))

    const brush = furniture(env).fainter(strength)
    let held: Lens | null = null
    const boxes = rows.flatMap((text, row) => {
      const own = widths[row].map((w) => w * size)
      const length = sum(own)
      const y = H / 2 + (row - (count - 1) / 2) * size * (1.35 + 0.55 * amp)
      const start = (W - length) / 2
      const sweep = through - row
      const lensX =
        mode === 'pingpong'
          ? start + length * (0.5 - 0.5 * Math.cos(1.6 * ltb + 1.3 * row))
          : start - reach + (length + 2 * reach) * E.inOutSine(sweep)
      const seen = mode === 'pingpong' || (sweep >= 0 && sweep <= 1)
      const lens = { x: lensX, y, reach, k: amp * strength }
      const glyphs = underLens(text, own, W, seen ? lens : null)
      if (seen && glyphs.length) {
        const most = glyphs.reduce((a, b) => (b.k > a.k ? b : a))
        held = { x: most.x, y, reach: 0.95 * size * (0.5 + 0.5 * most.k), k: most.k }
      }
      const drawn = glyphs
        .filter(({ ch }) => ch !== ' ')
        .map(({ ch, i, k, x }) => {
          const color = k > 1.35 ? sc.accent : sc.fg
          return mainDraw(env, { text: ch, font, size: size * k, x, y, color, mi: lensMi(row, i) })
        })
      if (seen && glass === 'grid') {
        const grid = bulging(lens, 0.5 * size)
        brush.strokes(grid, sc.sub, Math.max(1, 0.0012 * short), 0.35 * remaining(env))
      }
      return drawn
    })
    if (held && glass === 'lens' && strength > 0.01) drawMagnifier(env, held, size, strength)
    return boxes.reduce(unionBB, null)
  },
})
