import type { DrawEnv, GlyphLogEntry, Point, Scheme } from '../contract'
import { clamp, contrast, E, fitContrast, lerp, padNumber, r, rr, rs, TAU } from '../core'
import { fade, firstOK, placed, presence, ramp, styleFont } from '../kit'
import { decor } from '../recipe'

/**
 * An accent that the lyric can be read on: the wanted colour if it can be, else another, else a tone of it.
 */
const behindLyric = ({ fg, accent, accent2 }: Scheme, wanted: string) => {
  const colour = contrast(wanted, fg) < 1.2 ? accent : wanted
  return firstOK([colour, accent, accent2], (c) => contrast(c, fg) >= 2.2, fitContrast(colour, fg, 2.2))
}

/**
 * The colour of a shape in the top or bottom band. Tickers, corners and columns set their lyric there too,
 * and a letter would vanish on a shape of its own tone: then, and only then, the shape takes another.
 */
const underLetters = (
  sc: Scheme,
  wanted: string,
  letters: GlyphLogEntry[] | undefined,
  covers: (x: number, y: number, em: number) => boolean,
) => {
  const lost = letters?.find(({ m, px, color }) => covers(m[4], m[5], px) && contrast(color, wanted) < 1.5)
  return lost ? behindLyric({ ...sc, fg: lost.color }, wanted) : wanted
}

/** Hairlines across the whole frame, one of them always through its centre. */
export const grid = decor({
  name: 'グリッド',
  layer: 'back',
  draw(env, _bb, { n }) {
    const { W, H, sc } = env
    const gap = H / (n || 8)
    const a = 0.12 * fade(env)
    for (let x = (W / 2) % gap; x < W; x += gap)
      env.line(
        [
          [x, 0],
          [x, H],
        ],
        sc.sub,
        1,
        a,
        false,
      )
    for (let y = (H / 2) % gap; y < H; y += gap)
      env.line(
        [
          [0, y],
          [W, y],
        ],
        sc.sub,
        1,
        a,
        false,
      )
  },
})

/** A block of slanting bars in one corner, which scrolls sideways. */
export const stripes = decor({
  name: 'ストライプ',
  layer: 'back',
  draw(env, _bb, { corner, accent }) {
    const { ctx, W, H, sc, ltb } = env
    const e = fade(env)
    const w = 0.04 * H
    const scroll = (40 * ltb) % (2 * w)
    const color = accent ? sc.accent : sc.dim
    placed(ctx, (corner ? 0.85 : 0.15) * W, (corner ? 0.15 : 0.85) * H, -35, 1, () => {
      for (let i = -6; i <= 6; i++) {
        const x = 2 * w * i - w / 2 + scroll
        env.rect(x, -0.18 * H * e, w, 0.36 * H * e, color, 0.9, false)
      }
    })
  },
})

/** Blots of ink that spread, a little too far at first, and go on wobbling. */
export const blobs = decor({
  name: 'インクの染み',
  layer: 'back',
  draw(env, _bb, { seed, n }) {
    const { W, H, sc, ltb } = env
    const e = presence(env, (x) => E.outBack(x, 1.2), 0.35)
    if (e <= 0) return
    for (let k = 0; k < (n || 2); k++) {
      const cx = rr(0.12 * W, 0.88 * W, seed, k, 1)
      const cy = rr(0.15 * H, 0.85 * H, seed, k, 2)
      const full = rr(0.06 * H, 0.16 * H, seed, k, 3)
      const radius = full * e
      const pts = Array.from({ length: 14 }, (_, i): Point => {
        const distance = radius * (0.72 + 0.5 * r(seed, k, i, 4) + 0.08 * Math.sin(3 * ltb + i))
        return [cx + Math.cos((TAU * i) / 14) * distance, cy + Math.sin((TAU * i) / 14) * distance]
      })
      const color = k % 2 ? sc.accent : sc.accent2 || sc.accent
      // Letters vanish on a blot of their own tone; the lyric mostly runs across the frame's middle fifth.
      const underLyric = Math.abs(cy - H / 2) < 0.1 * H + full
      env.blob(pts, underLyric ? behindLyric(sc, color) : color, 0.95)
    }
  },
})

/** Rough strips of paper shoot in from the sides, above and below the lyric. */
export const bars = decor({
  name: '荒い帯',
  layer: 'back',
  draw(env, _bb, { seed, n }, letters) {
    const { W, H, sc, lt, pOut } = env
    for (let k = 0; k < (n || 3); k++) {
      const e = E.outExpo(ramp(lt, 0.05 * k, 0.3)) * (1 - E.inExpo(pOut))
      if (e <= 0) continue
      const [top, bottom] = r(seed, k, 11) < 0.5 ? [0.1, 0.27] : [0.73, 0.9]
      const y = H * rr(top, bottom, seed, k, 1)
      const height = H * rr(0.03, 0.08, seed, k, 2)
      const full = W * rr(0.35, 0.75, seed, k, 4)
      const w = full * e
      const fromLeft = r(seed, k, 3) < 0.5
      const x0 = fromLeft ? -10 : W + 10 - w
      const edge = (side: number, salt: number) =>
        Array.from({ length: 11 }, (_, i): Point => {
          return [x0 + (w * i) / 10, y + (side * height) / 2 + rs(seed, k, i, salt) * 0.08 * height]
        })
      const tip: Point = [x0 + w + rs(seed, k, 6) * 0.4 * height, y + 0.1 * height]
      const onStrip = (cx: number, cy: number, em: number) =>
        Math.abs(cy - y) < height / 2 + 0.25 * em && (fromLeft ? cx : W - cx) < full
      const colour = underLetters(sc, k ? sc.ink : sc.accent, letters?.(), onStrip)
      env.poly([...edge(-1, 5), tip, ...edge(1, 7).reverse()], colour, 0.92)
    }
  },
})

type DrawShape = (env: DrawEnv, size: number, color: string) => void

const disc: DrawShape = (env, size, color) => env.circle(0, 0, size, color)
const ring: DrawShape = (env, size, color) => env.circle(0, 0, size, null, color, Math.max(2, 0.12 * size))
const square: DrawShape = (env, size, color) => env.rect(-size, -size, 2 * size, 2 * size, color)
const triangle: DrawShape = (env, size, color) =>
  env.poly(
    [
      [0, -size],
      [0.9 * size, 0.6 * size],
      [-0.9 * size, 0.6 * size],
    ],
    color,
  )
const dotGrid: DrawShape = (env, size, color) => {
  const gap = size / 3.2
  for (let i = -3; i <= 3; i++) {
    for (let j = -3; j <= 3; j++) {
      const radius = 0.45 * gap * (1 - (Math.abs(i) + Math.abs(j)) / 8)
      if (radius > 0.5) env.circle(i * gap, j * gap, radius, color)
    }
  }
}
const SHAPES = [disc, square, triangle, dotGrid, dotGrid, ring, ring]

/** Small shapes pop up above and below the lyric, drifting and turning. */
export const shapes = decor({
  name: '図形',
  layer: 'back',
  draw(env, _bb, { seed, n }, letters) {
    const { ctx, W, H, cut, sc, ltb } = env
    const colors = [sc.accent, sc.accent2 || sc.fg, sc.ink, sc.fg]
    for (let k = 0; k < (n || 5); k++) {
      const q = presence(env, (x) => E.outBack(x, 1.8), 0.25, 0.3 * r(seed, k, 9))
      if (q <= 0) continue
      const [top, bottom] = r(seed, k, 4) < 0.5 ? [0.06, 0.24] : [0.76, 0.94]
      const placeAt = (t: number): Point => [
        rr(0.05 * W, 0.95 * W, seed, k, 2) + t * rs(seed, k, 3) * 30,
        rr(top * H, bottom * H, seed, k, 10) + t * rs(seed, k, 5) * 20,
      ]
      const full = rr(0.018 * H, 0.06 * H, seed, k, 6)
      const [midX, midY] = placeAt(cut.dur / 2)
      const onShape = (cx: number, cy: number) => Math.hypot(cx - midX, cy - midY) < 1.2 * full
      const colour = underLetters(sc, colors[k % 4], letters?.(), onShape)
      placed(ctx, ...placeAt(ltb), 360 * r(seed, k, 7) + ltb * rs(seed, k, 8) * 60, 1, () => {
        SHAPES[Math.floor(7 * r(seed, k, 1))](env, full * q, colour)
      })
    }
  },
})

/** A number half as high as the frame: it counts up, or numbers the cuts. */
export const counter = decor({
  name: '大きな数字',
  layer: 'back',
  draw(env, _bb, { mode, from, to, right, low, accent }) {
    const { W, H, sc, st, lt, cut } = env
    const counted = E.outCubic(clamp(lt / (0.8 * cut.dur)))
    const a = fade(env)
    env.draw({
      text: mode === 'index' ? padNumber(cut.index + 1) : String(Math.floor(lerp(from, to, counted))),
      font: styleFont(st, 'display'),
      size: 0.5 * H,
      x: (right ? 0.86 : 0.14) * W,
      y: (low ? 0.72 : 0.3) * H,
      color: accent ? sc.accent : sc.dim,
      alpha: accent ? 0.9 * a : a,
      ghost: false,
    })
  },
})
