/** The lyric in the dark. Something lights it for a while, or it comes out by itself. */
import type { BBox, Cut, DrawEnv, Point, TextItem } from '../../contract'
import { clamp, E, lerp, mix, noise1, r, rgba, rr, rs, saved, sum } from '../../core'
import {
  faded,
  fitted,
  flat,
  furniture,
  glow,
  glyphPts,
  hasLatin,
  isDark,
  isPort,
  lightOf,
  presence,
  radial,
  ramp,
  remaining,
  restBox,
  type Segment,
  shortSide,
  vgrad,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure, unionBB } from '../../text'
import { inLines, neverFlat, nightOf } from './kit'

/** Darkness all over the picture but for a soft oval about (x, y). */
const darkenAround = ({ ctx, W, H, sc }: DrawEnv, x: number, y: number, radius: number, a: number) =>
  saved(ctx, () => {
    const night = nightOf(sc)
    ctx.translate(x, y)
    ctx.scale(1, 0.86)
    const gloom = faded(a, [0, 0, night], [0.55, 0.3, night], [1, 1, night])
    ctx.fillStyle = radial(ctx, 0, 0, radius, gloom, 0.32 * radius)
    ctx.fillRect(-2 * W - x, -2 * H - y, 5 * W, 5 * H) // the camera may look beyond the frame
  })

/** When the torch leaves the first glyph, how long it takes to the last, and when it opens over all. */
const torchTimes = ({ dur }: Cut, searches: boolean) => {
  const begins = searches ? 0.22 * dur : 0.1
  const opens = 0.72 * dur
  return { begins, takes: Math.max(0.2, opens - begins), opens }
}

type Torch = { path: string; rk: number; sx: number; sy: number }

/** Where the torch shines, and how wide. Ask once the lyric is drawn: it goes by what its motion has left. */
const beamOf = (env: DrawEnv, lyric: TextItem, { path, rk, sx, sy }: Torch) => {
  const { W, H, cut, lt, ltb } = env
  const { seed } = cut
  const { size } = lyric
  const { w, h } = measure(lyric)
  const glyphs: { x: number; y: number }[] = glyphPts(lyric)
  if (!glyphs.length) glyphs.push({ x: W / 2, y: H / 2 })
  const searches = path === 'search'
  const { begins, takes, opens } = torchTimes(cut, searches)
  const read = ramp(lt, begins, takes) * (glyphs.length - 1)
  const at = glyphs[Math.floor(read)]
  const next = glyphs[Math.ceil(read)]
  const hop = E.inOutSine(read % 1)
  let [x, y] = [lerp(at.x, next.x, hop), lerp(at.y, next.y, hop)]

  const drift = (rate: number, salt: number, time = ltb) => noise1(rate * time, seed + salt)
  if (searches && lt < begins) {
    const found = E.inOutSine(lt / begins) ** 2
    x = lerp(W * (0.5 + sx + 0.25 * drift(1.3, 0, lt)), x, found)
    y = lerp(H * (0.5 + sy + 0.2 * drift(1.1, 3, lt)), y, found)
  }
  x += 0.18 * size * (0.7 * drift(2.2, 5) + 0.3 * drift(7, 6))
  y += 0.14 * size * (0.7 * drift(1.9, 7) + 0.3 * drift(6.3, 8))

  const open = E.inOutCubic((lt - opens) / 0.7)
  const narrow = Math.max(0.9 * size * rk, 0.1 * shortSide(env))
  const wide = Math.max(narrow, 0.55 * Math.hypot(w, h) + 0.5 * size)
  const radius = lerp(narrow, wide, open) * lerp(0.3, 1, E.outCubic(ramp(lt, 0, 0.35)))
  return { x: lerp(x, W / 2, open), y: lerp(y, H / 2, open), radius }
}

/** Dust floats and glints in a beam about (x, y). */
const drawMotes = (env: DrawEnv, x: number, y: number, radius: number, a: number) => {
  const { cut, sc, ltb } = env
  const { seed } = cut
  for (let k = 0; k < 14; k++) {
    const phase = 10 * r(seed, k, 41)
    const floating = (rate: number, off: number, salt: number) =>
      noise1(rate * ltb + phase + off, seed + k + salt)
    const glint = 0.35 * a * (0.5 + 0.5 * Math.sin(2 * ltb + phase))
    const mote = shortSide(env) * rr(0.0012, 0.003, seed, k, 42)
    const place = [x + 0.8 * radius * floating(0.3, 0, 0), y + 0.7 * radius * floating(0.25, 4, 50)] as const
    env.circle(...place, mote, sc.fg, null, 0, glint, false)
  }
}

/**
 * A torch finds the lyric in the dark and reads it glyph by glyph, in a hand that trembles. At last it takes
 * in all.
 */
export const hrFlashlight = layout({
  name: '懐中電灯',
  tags: ['horror', 'emotional'],
  fits: (n) => n >= 1 && n <= 18,
  busy: true,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, rng.chance(0.6) ? ['serif', 'display'] : ['display'])),
    path: rng.pick(['read', 'read', 'search']), // or it hunts about first
    rk: rng.range(0.85, 1.1), // the beam, × its usual size
    dark: rng.range(0.9, 0.96),
    dust: rng.chance(0.7),
    // Where it hunts, from the middle, × W and × H.
    sx: rng.range(-0.3, 0.3),
    sy: rng.range(-0.3, 0.3),
  }),

  buildUp({ cut }) {
    const { begins, takes } = torchTimes(cut, cut.params.path === 'search')
    return Math.max(cut.inDur, begins + takes)
  },

  render(env) {
    const { W, H, cut, sc, lt, step } = env
    const { font, dark, dust } = cut.params
    const { seed } = cut
    const set = { text: inLines(cut.text, isPort(env) ? 5 : 10), font, track: 0.06, lead: 1.25 }
    const lyric = fitted({ ...set, x: W / 2, y: H / 2, color: sc.fg }, 0.8 * W, 0.42 * H, 0.24 * H)
    const shown = mainDraw(env, lyric)
    if (env.pass !== 'main') return shown

    const { x, y, radius } = beamOf(env, lyric, cut.params)
    const a = dark * E.outCubic(ramp(lt, 0, 0.25)) * (0.4 + 0.6 * remaining(env))
    const weak = r(seed, step, 31) < 0.05 // the battery
    if (a > 0.002) darkenAround(env, x, y, weak ? 0.55 * radius : radius, a)
    if (dust) drawMotes(env, x, y, radius, a)
    return shown
  },
})

/** The door's second swing: when it begins, and how many seconds it takes. */
const swingsAt = ({ dur }: Cut, pause: number) => Math.max(0.35, pause * dur)
const SWING = 0.6

/** The lyric behind a door, which creaks ajar, waits, opens and slams shut at the end. */
export const hrDoorGap = layout({
  name: '扉の隙間',
  tags: ['horror', 'editorial'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 16,
  busy: true,

  plan: (rng, { text, n }, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    vert: n <= 7 && !hasLatin(text) && rng.chance(0.75), // else the gap is level
    side: rng.pick([-1, 1]), // to which light falls on the floor
    pause: rng.range(0.16, 0.26), // × the cut
    wedge: rng.chance(0.8), // light on the floor
  }),

  // Two thirds into the swing, the gap is wider than the lyric.
  buildUp: ({ cut }) => Math.max(cut.inDur, swingsAt(cut, cut.params.pause) + (2 / 3) * SWING),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut, step } = env
    const { font, vert, side, pause, wedge } = cut.params
    const set = { font, track: 0.08, lead: 1.2, x: W / 2, y: H / 2, color: sc.fg }
    const lyric = vert
      ? fitted({ ...set, text: flat(cut.text), vertical: true }, 0.3 * W, 0.74 * H, 0.2 * Math.min(W, H))
      : fitted({ ...set, text: inLines(cut.text, isPort(env) ? 5 : 11) }, 0.78 * W, 0.36 * H, 0.2 * H)
    const { size } = lyric
    const { w, h } = measure(lyric)
    const shown = mainDraw(env, lyric)
    if (env.pass !== 'main') return shown

    const further = ramp(lt, swingsAt(cut, pause), SWING)
    const creak = further > 0 && further < 1 ? 0.015 * rs(cut.seed, step, 11) : 0
    const ajar = 0.18 * E.outCubic(lt / 0.5) + 0.82 * E.inOutCubic(further) + creak
    const gap = Math.max(0, ((vert ? w : h) + 0.9 * size) * ajar * (1 - E.inExpo(pOut)))
    const [gapW, gapH] = vert ? [gap, h + 1.6 * size] : [w + 1.6 * size, gap]
    const [x0, y0, x1, y1] = [(W - gapW) / 2, (H - gapH) / 2, (W + gapW) / 2, (H + gapH) / 2]

    saved(ctx, () => {
      ctx.globalAlpha = 0.97 * E.outCubic(ramp(lt, 0, 0.2))
      ctx.fillStyle = nightOf(sc)
      ctx.beginPath()
      ctx.rect(-W, -H, 3 * W, 3 * H)
      ctx.rect(x0, y0, gapW, gapH)
      ctx.fill('evenodd')
    })
    if (gap <= 1) return shown

    const light = lightOf(sc)
    const brush = furniture(env)
    const edge = Math.max(1, 0.02 * size)
    const shine = 0.55 * Math.min(1, gap / (0.3 * size))
    const bright: Segment = vert ? [x0, y0, x0, y1] : [x0, y1, x1, y1]
    const dim: Segment = vert ? [x1, y0, x1, y1] : [x0, y0, x1, y0]
    brush.segs([bright], light, edge, shine)
    brush.segs([dim], light, edge, 0.6 * shine)
    if (vert && wedge) {
      const foot = W / 2 + 0.08 * W * side
      const spill: Point[] = [
        [x0, y1],
        [x1, y1],
        [foot + 2.4 * gap, 1.05 * H],
        [foot - 1.6 * gap, 1.05 * H],
      ]
      brush.polys([spill], light, 0.07 * Math.min(1, gap / size))
    }
    return shown
  },
})

const PULL = 0.14 // seconds

/** When glyph i is pulled, `pulls` times within `span` × the cut. */
const pullTimes = ({ seed, dur }: Cut, i: number, pulls: number, span: number): number[] =>
  Array.from({ length: pulls }, (_, k) => {
    return clamp(0.8 * r(seed, i, k, 81) + (0.2 * k) / pulls) * span * dur * ((k + 1) / pulls)
  })

/** The black pool below `surface`, which swells by the size of the glyphs and may have a gleaming `rim`. */
const drawPool = (env: DrawEnv, surface: number, size: number, rim: boolean) => {
  const { ctx, W, H, cut, sc, ltb } = env
  const { seed } = cut
  const line = Array.from({ length: 49 }, (_, j): Point => {
    const swell = 0.6 * noise1(0.35 * j + 0.6 * ltb, seed) + 0.15 * Math.sin(0.9 * j + 1.4 * ltb)
    return [W * (1.2 * (j / 48) - 0.1), surface + 0.12 * size * swell]
  })
  const night = nightOf(sc)
  const depth = vgrad(ctx, surface - 0.1 * size, H, [
    [0, rgba(night, 0.96)],
    [1, mix(night, '#000000', 0.5)],
  ])
  const left = remaining(env)
  env.poly([[-0.2 * W, 1.2 * H], ...line, [1.2 * W, 1.2 * H]], depth, left, false)
  if (rim) furniture(env).stroke(line, sc.sub, Math.max(1, 0.012 * size), 0.35 * left)
}

/** The glyphs are dragged up out of a black pool, in a few sudden pulls, and tremble until they are out. */
export const hrRisingDark = layout({
  name: '闇から這い出る',
  tags: ['horror', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    pulls: rng.int(3, 5),
    span: rng.range(0.45, 0.6), // in which they fall, × the cut
    rim: rng.chance(0.8), // a gleam on the surface
  }),

  buildUp({ cut }) {
    const { pulls, span } = cut.params
    const times = Array.from({ length: glyphCount(cut.text) }, (_, i) => pullTimes(cut, i, pulls, span))
    return Math.max(cut.inDur, ...times.flat().map((time) => time + PULL))
  },

  render(env) {
    const { W, H, cut, sc, ltb, step } = env
    const { font, pulls, span, rim } = cut.params
    const { seed } = cut
    const text = inLines(cut.text, isPort(env) ? 5 : 9)
    const set = { text, font, track: 0.06, lead: 1.2, x: W / 2, y: 0.44 * H }
    const block = fitted(set, 0.82 * W, 0.34 * H, 0.2 * H)
    const { size } = block
    const surface = 0.44 * H + (0.6 * text.split('\n').length + 0.3) * size

    const boxes = glyphPts(block).map(({ ch, x, y, i }) => {
      const out = sum(pullTimes(cut, i, pulls, span).map((time) => E.outCubic((ltb - time) / PULL))) / pulls
      const shake = out < 1 ? 0.02 * size * rs(seed, i, step, 82) : 0
      return mainDraw(env, {
        text: ch,
        font,
        size,
        color: sc.fg,
        x: x + shake,
        y: y + (1 - out) * (surface - y + 0.62 * size),
        rot: (1 - out) * 16 * rs(seed, i, 83),
      })
    })

    if (env.pass === 'main') drawPool(env, surface, size, rim)
    const all = boxes.reduce<BBox | null>(unionBB, null)
    return all && { ...all, y1: Math.min(all.y1, surface) }
  },
})

/**
 * A lamp stutters on. The shadow that the lyric throws is far too large, moves by itself, and turns its back.
 */
export const hrWrongShadow = layout({
  name: '影が違う',
  tags: ['horror', 'emotional', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 12,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    k: rng.range(1.5, 1.9), // the shadow's size, × the lyric's
    turn: rng.range(0.45, 0.65), // when it turns, × the cut
    dir: rng.pick([1, -1]),
    lean: rng.range(4, 9), // degrees
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt, ltb, step } = env
    const { font, k, turn, dir, lean } = cut.params
    const { seed, dur } = cut
    const set = { text: inLines(cut.text, isPort(env) ? 4 : 7), font, track: 0.05, lead: 1.1 }
    const lyric = fitted({ ...set, x: W / 2, y: 0, color: sc.fg }, 0.66 * W, 0.26 * H, 0.16 * H)
    const { size } = lyric
    const { w, h } = measure(lyric)
    lyric.y = 0.66 * H - 0.2 * h

    const stutters = lt >= 0.16 && lt < 0.24
    const lamp = lt < 0.08 ? 0 : stutters ? 0.25 : 1
    const light = lamp * (r(seed, step, 101) < 0.04 ? 0.5 : 1) * remaining(env)
    if (env.pass === 'main' && light > 0) {
      const dark = isDark(sc.bg)
      const shadow = fitted({ ...set, x: 0, y: 0 }, 0.92 * W, 0.42 * H, k * size)
      const far = restBox(shadow)
      const y = Math.max(0.06 * H + far.h / 2, lyric.y - 0.5 * h - 0.42 * far.h)
      const pool = dark ? mix(sc.bg, sc.fg, 0.16) : mix(sc.bg, '#ffffff', 0.5)
      saved(ctx, () => {
        ctx.translate(W / 2, y)
        ctx.scale(1, 0.72)
        glow(ctx, 0, 0, 0.75 * Math.max(far.w, 2.2 * shadow.size), faded(light, [0, 1, pool], [1, 0, pool]))
      })

      const drift = (rate: number, salt: number, ahead = 0) => noise1(rate * ltb + ahead, seed + salt)
      const about = 1 - 2 * E.inOutCubic((lt - turn * dur) / 0.5)
      const twitch = r(seed, Math.floor(step / 2), 102) < 0.05 ? 8 * rs(seed, step, 103) : 0
      env.draw({
        ...shadow,
        x: W / 2 + 0.5 * size * drift(0.35, 0),
        y: y + 0.1 * size * drift(0.3, 2),
        sx: neverFlat(about),
        rot: dir * lean * drift(0.25, 4, 3) + twitch,
        skew: 10 * drift(0.2, 5),
        color: dark ? mix(sc.bg, '#000000', 0.55) : mix(sc.bg, sc.fg, 0.28),
        alpha: 0.85 * light,
        blur: 0.03 * shadow.size,
        ghost: false,
      })
    }

    const half = 0.8 * w * presence(env, E.outCubic, 0.5, 0.1)
    const floor = lyric.y + h / 2 + 0.2 * size
    const ends = [W / 2 - half, floor, W / 2 + half, floor] as const
    const shown = mainDraw(env, lyric)
    furniture(env).segs([ends], sc.sub, Math.max(1, 0.012 * size), 0.5)
    return shown
  },
})
