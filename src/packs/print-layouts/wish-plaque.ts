import type { BBox, DrawEnv, Point, Scheme } from '../../contract'
import { clamp, E, fmtTime, lerp, mix } from '../../core'
import {
  type Brush,
  bezierPts,
  box,
  furniture,
  hasLatin,
  isPort,
  lineNo,
  miAt,
  placed,
  plateCol,
  presence,
  ramp,
  remaining,
  shortSide,
  smallSize,
  styleFont,
  textOnPlate,
  tipPts,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { castShadow, darkestOf, fittedColumns, fittedLines, paperOf } from './kit'
import { greek } from './ornaments'

/** How much of a plaque's height its roof takes. */
const ROOF = 0.26

/** A plaque about the origin, with a roof. */
const plaquePts = (w: number, h: number): Point[] => [
  [-w / 2, (ROOF - 0.5) * h],
  [0, -h / 2],
  [w / 2, (ROOF - 0.5) * h],
  [w / 2, h / 2],
  [-w / 2, h / 2],
]

/** What is printed on the plaque, at the left under its roof: `unit` is about half as high. */
const drawEmblem = (brush: Brush, kind: string, w: number, y: number, unit: number, colour: string) => {
  if (kind === 'sun') brush.dots([[-0.3 * w, y, unit]], colour)
  else if (kind === 'mount') {
    brush.polys([tipPts(-0.3 * w, y - 0.8 * unit, -90, 1.5 * unit, 0.2 * w)], colour)
  } else if (kind === 'wave') {
    const waves = [0, 0.7].map((down) =>
      Array.from({ length: 13 }, (_, i): Point => {
        return [(-0.38 + (0.16 * i) / 12) * w, y + (down + 0.25 * Math.sin((Math.PI * i) / 6)) * unit]
      }),
    )
    brush.strokes(waves, colour, Math.max(2, 0.18 * unit))
  } else {
    const rings = [-0.32, -0.26].map((x) => [x * w, y, 0.6 * unit] as const)
    brush.rings(rings, colour, Math.max(2, 0.2 * unit))
  }
}

type Wish = { font: string; vert: boolean; emblem: string; swing: number; back: number[][] }

/** In seconds: when the lyric's plaque is let go, how long it falls, and when the wish begins. */
const [FALLS_AT, FALLS, WISH_AT] = [0.08, 0.45, 0.35]

/** The colours of the wood, of the cords, and of the writing. */
const woodOf = (sc: Scheme) => {
  const paper = paperOf(sc).fill
  const wood = mix(paper, plateCol([sc.accent, sc.accent2, sc.sub], sc, paper, 1.3), 0.16)
  return {
    wood,
    darkWood: mix(wood, darkestOf(sc), 0.35),
    cord: plateCol([sc.accent, sc.accent2, sc.fg], sc, wood),
    color: textOnPlate(wood, sc),
  }
}

/** The beam grows across the frame, and other people's plaques sway on it. */
const drawRack = (env: DrawEnv<Wish>, y: number) => {
  const { ctx, W, H, cut, sc, lt, ltb } = env
  const { back } = cut.params
  const { wood, darkWood, cord, color } = woodOf(sc)
  const short = shortSide(env)
  const thick = 0.024 * short
  furniture(env).rects(
    [[0.04 * W, y - thick / 2, 0.92 * W * presence(env, E.outCubic, 0.45), thick]],
    darkWood,
  )

  const [count, usualW] = isPort(env) ? [4, 0.22 * W] : [7, Math.min(0.12 * W, 0.22 * H)]
  const usualH = 0.72 * usualW
  for (let i = 0; i < count; i++) {
    const [aside, tilt, scale, seed] = back[i % back.length]
    const hung = E.outBack(ramp(lt, 0.02 + 0.03 * i, 0.4), 1.2)
    const x = W * (0.08 + (0.84 * (i + 0.5)) / count) + 0.12 * aside * usualW
    const [w, h] = [usualW * scale, usualH * scale]
    const brush = furniture(env).fainter(clamp(2 * hung) * remaining(env) * 0.8)
    placed(ctx, x, y, tilt + 1.2 * Math.sin(1.1 * ltb + i), 1, () => {
      const down = 0.55 * h + 0.2 * usualH
      const knot: Point = [0, down - 0.3 * h]
      brush.stroke([[-0.08 * usualW, 2], knot, [0.08 * usualW, 2]], cord, Math.max(1.5, 0.002 * short))
      ctx.translate(0, down)
      const shape = plaquePts(w, h)
      brush.polys([shape], mix(wood, sc.bg, 0.35))
      brush.stroke(shape, darkWood, Math.max(1, 0.0016 * short), 1, { close: true })
      greek(brush, [-0.34 * w, -0.05 * h, 0.68 * w, 0.4 * h], color, 0.35, { pitch: 0.13 * h, seed })
    })
  }
}

/** The loop of cord from the origin to a plaque of w x h, whose roof begins `hang` lower. */
const drawCord = (env: DrawEnv, brush: Brush, w: number, h: number, hang: number) => {
  const loop: Point[] = [
    [0, 0],
    [-0.06 * w, hang],
    [0, hang + 0.1 * h],
    [0.06 * w, hang],
  ]
  brush.stroke(loop, woodOf(env.sc).cord, Math.max(2, 0.003 * shortSide(env)), 1, { close: true })
}

/**
 * The lyric's plaque about the origin: its roof, its grain, the hole for its cord and what is printed on it.
 */
const drawPlaque = (env: DrawEnv<Wish>, brush: Brush, w: number, h: number) => {
  const { cut, sc, st } = env
  const { wood, darkWood, color } = woodOf(sc)
  const short = shortSide(env)
  const shape = plaquePts(w, h)
  const roof = ROOF * h
  castShadow(env, [0.01 * short, 0.014 * short], (c, a) => brush.polys([shape], c, a))
  brush.polys([shape], wood)
  brush.stroke(shape.slice(0, 3), darkWood, Math.max(4, 0.05 * h))
  const grain = Array.from({ length: 7 }, (_, i) => {
    const y = lerp(roof - h / 2, h / 2, (i + 0.5) / 7)
    const bow = 0.02 * h
    return bezierPts(
      [4 - w / 2, y],
      [-0.2 * w, y + bow * Math.sin(i)],
      [0.2 * w, y - bow],
      [w / 2 - 4, y + bow / 2],
    )
  })
  brush.strokes(grain, darkWood, Math.max(1, 0.0015 * short), 0.12)
  brush.dots([[0, -0.4 * h, 0.035 * h]], sc.bg)
  brush.rings([[0, -0.4 * h, 0.035 * h]], darkWood, 1.5)

  const unit = 0.1 * h
  const headY = 1.05 * roof - h / 2
  drawEmblem(
    brush,
    cut.params.emblem,
    w,
    headY,
    unit,
    plateCol([sc.accent, sc.accent2, sc.ink], sc, wood, 1.8),
  )
  const offered = { font: styleFont(st, 'serif'), size: 1.1 * unit, track: 0.3, color, alpha: 0.8 }
  brush.label('奉納', 0.3 * w, headY, { ...offered, align: 'center' })
}

/** The lyric under the plaque's roof, a little askew. */
const writeWish = (env: DrawEnv<Wish>, w: number, h: number): BBox | null => {
  const { cut, sc } = env
  const { font, vert } = cut.params
  const [top, bottom] = [(1.6 * ROOF - 0.5) * h, (0.5 - 0.14) * h]
  const [middle, room] = [(top + bottom) / 2, bottom - top]
  const set = {
    text: cut.text,
    font,
    color: woodOf(sc).color,
    plain: true,
    noHold: true,
    mi: miAt(env, WISH_AT),
  }
  if (vert) {
    const wish = fittedColumns({ ...set, lead: 1.3, track: 0.04 }, 0.84 * w, room, 3, 0.34 * h)
    return mainDraw(env, { ...wish.block, x: 0, y: middle - wish.h / 2, rot: 1.5 })
  }
  const wish = fittedLines({ ...set, lead: 1.2, track: 0.02 }, 0.84 * w, room, 3, 0.3 * h)
  return mainDraw(env, { ...wish, x: 0, y: middle, rot: -1.5 })
}

/** The line's number and its time, in the plaque's lower right corner. */
const signWish = (env: DrawEnv, brush: Brush, w: number, h: number) => {
  const { cut, sc } = env
  const { color } = woodOf(sc)
  const signed = { size: 0.8 * smallSize(env), track: 0.15, align: 'right', color, alpha: 0.6 } as const
  brush.label(`No.${lineNo(cut)}  ${fmtTime(cut.start)}`, 0.44 * w, 0.42 * h, signed)
}

/** A wish on a wooden plaque, which drops from a shrine's rack and swings to rest in front of many others. */
export const ema = layout<Wish>({
  name: '絵馬',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  enterBias: { blur: 1.3, cut: 1.3, type: 1.3, slice: 0.5, stretch: 0.5 },

  plan: (rng, { text }, style) => ({
    font: rng.chance(0.55) ? rng.pick(['klee', 'brush']) : rng.pick(fontsOf(style, ['serif', 'display'])),
    vert: !hasLatin(text) && rng.chance(0.5),
    emblem: rng.pick(['sun', 'wave', 'mount', 'knot']),
    swing: rng.range(12, 20) * rng.pick([1, -1]), // degrees
    // The other plaques: how far aside, their tilt, their size and what is written on them.
    back: Array.from({ length: 7 }, () => [
      rng.range(-1, 1),
      rng.range(-8, 8),
      rng.range(0.8, 1.05),
      rng.int(0, 99),
    ]),
  }),

  buildUp: ({ cut }) => WISH_AT + cut.inDur,

  render(env) {
    const { ctx, W, H, cut, lt, ltb, pOut } = env
    const { swing } = cut.params
    const port = isPort(env)
    const w = port ? 0.8 * W : Math.min(0.52 * W, 0.9 * H)
    const h = 0.7 * w
    const hang = (port ? 0.06 : 0.08) * H
    const rackY = port ? H / 2 - hang - 0.55 * h : 0.13 * H
    if (env.pass === 'main') drawRack(env, rackY)

    const t = Math.max(0, lt - FALLS_AT)
    const drop = (E.outBack(ramp(t, 0, FALLS), 1.3) - 1) * 0.5 * H
    const damped = swing * Math.exp(-2.6 * t) * Math.cos(6 * t) * clamp(t / 0.1)
    const angle = damped + 0.8 * Math.sin(0.9 * ltb) + E.inCubic(pOut) * swing
    const brush = furniture(env).fainter(ramp(lt, 0, 0.12) * (1 - ramp(pOut, 0.5, 0.5)))
    if (brush.a < 0.01) return null

    const shown = placed(ctx, W / 2, rackY + drop, angle, 1, () => {
      drawCord(env, brush, w, h, hang)
      ctx.translate(0, hang + h / 2)
      drawPlaque(env, brush, w, h)
      const wish = writeWish(env, w, h)
      signWish(env, brush, w, h)
      return wish
    })
    return shown && box((W - w) / 2, rackY + hang, (W + w) / 2, rackY + hang + h)
  },
})
