/**
 * The lyric on pieces that are cut to shape: glyph by glyph on torn paper, or as a wish on a wooden plaque.
 */
import type { BBox, DrawEnv, Point, Scheme, TextItem } from '../../contract'
import { clamp, E, fmtTime, lerp, mix, r, rs, wordSpaced } from '../../core'
import { hasFont, metrics } from '../../fonts'
import {
  type Brush,
  bezierPts,
  box,
  boxAbout,
  furniture,
  hasLatin,
  isBlank,
  isPort,
  lineNo,
  miAt,
  placed,
  placedPts,
  plateCol,
  plateHold,
  presence,
  ramp,
  rectPts,
  remaining,
  shortSide,
  slotsOf,
  smallSize,
  styleFont,
  textOnPlate,
  tipPts,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { castShadow, darkestOf, faintEdge, fittedColumns, fittedLines, paperOf } from './kit'
import { greek } from './ornaments'

/** A scrap of paper about the origin, torn by hand. `size` is its glyph's. */
const scrapPts = (w: number, h: number, size: number, seed: number): Point[] =>
  rectPts(-w / 2, -h / 2, w, h).flatMap(([x, y], side, corners) => {
    const [nextX, nextY] = corners[(side + 1) % 4]
    return [0, 1, 2, 3].map((i): Point => {
      const torn = 0.045 * size * rs(seed, side, i)
      const [dx, dy] = side % 2 ? [torn, 0] : [0, torn]
      return [lerp(x, nextX, i / 4) + dx, lerp(y, nextY, i / 4) + dy]
    })
  })

/**
 * The slots in rows of about `per`, by their numbers. English breaks between words; a space leaves a place
 * free.
 */
const scrapRows = (slots: string[], per: number): number[][] => {
  const all = slots.map((_, i) => i)
  if (!wordSpaced(slots.join(''))) {
    return Array.from({ length: Math.ceil(slots.length / per) }, (_, row) =>
      all.slice(row * per, (row + 1) * per),
    )
  }
  const words: number[][] = [[]]
  for (const i of all) {
    if (isBlank(slots[i])) words.push([])
    else words[words.length - 1].push(i)
  }
  const most = Math.max(per, ...words.map(({ length }) => length))
  const rows: number[][] = []
  for (const word of words) {
    const row = rows.at(-1)
    if (row && row.length + 1 + word.length <= most) row.push(word[0] - 1, ...word)
    else rows.push([...word])
  }
  return rows
}

/** When the scrap of slot i of n begins to drop, and how long it takes: seconds. */
const dropsAt = (i: number, n: number): number => 0.03 + i * clamp(0.4 / n, 0.025, 0.07)
const DROP = 0.16

const MORE_FACES = ['mincho_black', 'gothic_black', 'pop', 'dot', 'brush']

/** A ransom note: every glyph on a torn scrap of its own colour and face, dropped in one after another. */
export const ransom = layout({
  name: '切り抜き文字',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  treat: false,
  enterBias: { cut: 2, pop: 1.5, drop: 1.3, blur: 0.4, wipe: 0.4, slice: 0.5 },

  plan(rng, { text }, style) {
    const own = [...fontsOf(style, ['display', 'serif', 'body']), ...fontsOf(style, ['mono'])]
    const fonts = [...new Set([...own, ...MORE_FACES.filter((key) => hasFont(key) && rng.chance(0.35))])]
    return {
      fonts,
      // For each slot: face, paper, tilt, size, height, × the usual size, and a seed.
      look: slotsOf(text).map(() => [
        rng.int(0, fonts.length - 1),
        rng.int(0, 5),
        rng.range(-9, 9),
        rng.range(0.84, 1.16),
        rng.range(-0.1, 0.1),
        rng.int(0, 999),
      ]),
      tilt: rng.range(-3, 3), // of the whole note
      shadow: rng.chance(0.7),
    }
  },

  buildUp({ cut }) {
    const n = slotsOf(cut.text).length
    return dropsAt(n - 1, n) + Math.max(cut.inDur, DROP)
  },

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { fonts, look, tilt, shadow } = cut.params
    const slots = slotsOf(cut.text)
    const n = slots.length
    if (!cut.text.trim()) return null
    const port = isPort(env)
    const per = n <= (port ? 4 : 8) ? n : Math.ceil(n / (port ? Math.ceil(n / 4) : 2))
    const rows = scrapRows(slots, per)
    const usual = Math.min(
      (0.84 * W) / (1.18 * Math.max(...rows.map(({ length }) => length))),
      (0.64 * H) / (1.35 * rows.length),
      0.26 * shortSide(env),
    )
    const papers = [
      plateCol([sc.ink, sc.fg], sc),
      paperOf(sc).fill,
      plateCol([sc.accent, sc.ink], sc),
      plateCol([sc.accent2, sc.sub, sc.accent], sc),
      darkestOf(sc),
      sc.bg, // with an edge in the lyric's colour
    ]

    const boxes = rows.flatMap((row, k) =>
      row.map((i, j): BBox | null => {
        const ch = slots[i]
        const landed = ramp(lt, dropsAt(i, n), DROP)
        if (isBlank(ch) || !landed) return null
        const [face = 0, paper = 0, turn = 0, scale = 1, up = 0, seed = i] = look[i] ?? []
        const font = fonts[face % fonts.length] ?? 'gothic_black'
        const size = usual * scale
        const x = W / 2 + (1.18 * (j - (row.length - 1) / 2) + 0.05 * rs(seed, 1)) * usual
        const y = H / 2 + (1.35 * (k - (rows.length - 1) / 2) + up) * usual
        const w = size * (Math.max(0.55, metrics.adv(font, ch)) + 0.26 + 0.14 * r(seed, 11))
        const h = size * (1.2 + 0.18 * r(seed, 12))
        const outline = scrapPts(w, h, size, seed)
        const colour = papers[paper % 6]
        const lined = paper % 6 === 5
        const edge = lined ? sc.fg : faintEdge(colour, sc, 1.25)
        const edgeWidth = lined ? Math.max(1.5, 0.02 * size) : Math.max(1, 0.012 * size)
        const drop = lerp(1.5, 1, E.outCubic(landed)) * (1 - 0.25 * E.inCubic(pOut))
        const brush = furniture(env).fainter(clamp(2.5 * landed) * (1 - E.outCubic(1.1 * pOut)))
        const shown = placed(ctx, x, y, turn + tilt, drop, () => {
          if (shadow) brush.polys([placedPts(outline, 0.05 * size, 0.07 * size)], darkestOf(sc), 0.45)
          brush.polys([outline], colour)
          if (edge) brush.stroke(outline, edge, edgeWidth, 1, { close: true })
          const color = lined ? sc.fg : textOnPlate(colour, sc)
          const glyph: TextItem = { text: ch, font, size, x: 0, y: 0.02 * size, color, plain: true }
          return mainDraw(env, { ...glyph, noHold: plateHold(env), mi: miAt(env, dropsAt(i, n)) })
        })
        return shown && boxAbout(x, y, w, h)
      }),
    )
    return boxes.reduce(unionBB, null)
  },
})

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

/** What is printed on the plaque, to the left of its roof: `unit` is about half as high. */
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
    const { ctx, W, H, cut, sc, lt, ltb, pOut } = env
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
      const loop: Point[] = [
        [0, 0],
        [-0.06 * w, hang],
        [0, hang + 0.1 * h],
        [0.06 * w, hang],
      ]
      brush.stroke(loop, woodOf(sc).cord, Math.max(2, 0.003 * shortSide(env)), 1, { close: true })
      ctx.translate(0, hang + h / 2)
      drawPlaque(env, brush, w, h)
      const wish = writeWish(env, w, h)
      signWish(env, brush, w, h)
      return wish
    })
    return shown && box((W - w) / 2, rackY + hang, (W + w) / 2, rackY + hang + h)
  },
})
