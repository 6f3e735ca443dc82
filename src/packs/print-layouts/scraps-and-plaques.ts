/**
 * The lyric on pieces that are cut to shape: glyph by glyph on torn paper, or as a wish on a wooden plaque.
 */
import type { BBox, Point, TextItem } from '../../contract'
import { clamp, E, fmtTime, lerp, mix, r, rs, wordSpaced } from '../../core'
import { hasFont, metrics } from '../../fonts'
import {
  type Brush,
  bezierPts,
  box,
  flat,
  furniture,
  isBlank,
  isPort,
  miAt,
  placed,
  plateCol,
  plateHold,
  presence,
  ramp,
  rectPts,
  remaining,
  restBox,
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
import { castShadow, darkestOf, edgeOf, fittedLines, lineNo, paperOf } from './kit'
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

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { fonts, look, tilt, shadow } = cut.params
    const slots = slotsOf(cut.text)
    const n = slots.length
    if (!cut.text.trim()) return null
    const port = isPort(env)
    const per = n <= (port ? 4 : 8) ? n : Math.ceil(n / (port ? Math.ceil(n / 4) : 2))
    const rows = scrapRows(slots, per)
    const scraps = slots.map((ch, i) => {
      const [face = 0, paper = 0, turn = 0, scale = 1, up = 0, seed = i] = look[i] ?? []
      const font = fonts[face % fonts.length] ?? 'gothic_black'
      const w = scale * (Math.max(0.55, metrics.adv(font, ch)) + 0.26 + 0.14 * r(seed, 11))
      return { ch, font, paper: paper % 6, turn, scale, up, seed, w }
    })
    // Each covers a little of the one before it, but not of its glyph.
    const widths = rows.map((row) => 0.93 * row.reduce((sum, i) => sum + scraps[i].w, 0))
    const usual = Math.min(
      (0.84 * W) / Math.max(...widths),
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
    const brush = furniture(env)
    const between = clamp(0.4 / n, 0.025, 0.07)

    const boxes = rows.flatMap((row, k) => {
      let end = -widths[k] / 2
      return row.map((i): BBox | null => {
        const { ch, font, paper, turn, scale, up, seed, w: wide } = scraps[i]
        end += 0.93 * wide
        const from = 0.03 + i * between
        const landed = ramp(lt, from, 0.16)
        if (isBlank(ch) || !landed) return null
        const size = usual * scale
        const x = W / 2 + (end - 0.465 * wide + 0.03 * rs(seed, 1)) * usual
        const y = H / 2 + (1.35 * (k - (rows.length - 1) / 2) + up) * usual
        const [w, h] = [usual * wide, size * (1.2 + 0.18 * r(seed, 12))]
        const outline = scrapPts(w, h, size, seed)
        const colour = papers[paper]
        const drop = lerp(1.5, 1, E.outCubic(landed)) * (1 - 0.25 * E.inCubic(pOut))
        brush.a = clamp(2.5 * landed) * (1 - E.outCubic(1.1 * pOut))
        const shown = placed(ctx, x, y, turn + tilt, drop, () => {
          const lined = paper === 5
          const edge = lined ? sc.fg : edgeOf(colour, sc)
          if (shadow) castShadow(env, 0.07 * size, (c, a) => brush.polys([outline], c, a))
          brush.polys([outline], colour)
          if (edge) brush.stroke(outline, edge, Math.max(1, 0.015 * size), 1, { close: true })
          const color = lined ? sc.fg : textOnPlate(colour, sc)
          const glyph: TextItem = { text: ch, font, size, x: 0, y: 0.02 * size, color, alpha: brush.a }
          return mainDraw(env, { ...glyph, plain: true, noHold: plateHold(env), mi: miAt(env, from) })
        })
        return shown && box(x - w / 2, y - h / 2, x + w / 2, y + h / 2)
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

/** A plaque about the origin, with a roof. */
const plaquePts = (w: number, h: number): Point[] => [
  [-w / 2, -0.24 * h],
  [0, -h / 2],
  [w / 2, -0.24 * h],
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

/** A wish on a wooden plaque, which drops from a shrine's rack and swings to rest in front of many others. */
export const ema = layout({
  name: '絵馬',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  enterBias: { blur: 1.3, cut: 1.3, type: 1.3, slice: 0.5, stretch: 0.5 },

  plan: (rng, { text }, style) => ({
    font: rng.chance(0.55) ? rng.pick(['klee', 'brush']) : rng.pick(fontsOf(style, ['serif', 'display'])),
    vert: !wordSpaced(text) && rng.chance(0.5),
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

  render(env) {
    const { ctx, W, H, cut, sc, lt, ltb, pOut } = env
    const { font, vert, emblem, swing, back } = cut.params
    const port = isPort(env)
    const short = shortSide(env)
    const paper = paperOf(sc).fill
    const wood = mix(paper, plateCol([sc.accent, sc.accent2, sc.sub], sc, paper, 1.3), 0.16)
    const darkWood = mix(wood, darkestOf(sc), 0.35)
    const color = textOnPlate(wood, sc)
    const cord = plateCol([sc.accent, sc.accent2, sc.fg], sc, wood)

    const w = port ? 0.8 * W : Math.min(0.52 * W, 0.9 * H)
    const h = 0.7 * w
    const hang = (port ? 0.06 : 0.08) * H
    const rackY = port ? H / 2 - hang - 0.55 * h : 0.13 * H

    const brush = furniture(env, { color })
    const thick = 0.024 * short
    const rack = 0.92 * W * presence(env, E.outCubic, 0.45)
    brush.rects([[0.04 * W, rackY - thick / 2, rack, thick]], darkWood)
    const count = port ? 4 : 7
    const others = env.pass === 'main' ? count : 0
    for (let i = 0; i < others; i++) {
      const [aside, tilt, scale, seed] = back[i % back.length]
      const hung = E.outBack(ramp(lt, 0.02 + 0.03 * i, 0.4), 1.2)
      const smallW = port ? 0.22 * W : Math.min(0.12 * W, 0.22 * H)
      const x = W * (0.08 + (0.84 * (i + 0.5)) / count) + 0.12 * aside * smallW
      const [ownW, ownH] = [smallW * scale, 0.72 * smallW * scale]
      brush.a = clamp(2 * hung) * remaining(env) * 0.8
      placed(ctx, x, rackY, tilt + 1.2 * Math.sin(1.1 * ltb + i), 1, () => {
        const down = 0.55 * ownH + 0.144 * smallW
        const knot: Point = [0, down - 0.3 * ownH]
        const string: Point[] = [[-0.08 * smallW, 2], knot, [0.08 * smallW, 2]]
        brush.stroke(string, cord, Math.max(1.5, 0.002 * short))
        ctx.translate(0, down)
        const shape = plaquePts(ownW, ownH)
        brush.polys([shape], mix(wood, sc.bg, 0.35))
        brush.stroke(shape, darkWood, Math.max(1, 0.0016 * short), 1, { close: true })
        const written = [-0.34 * ownW, -0.05 * ownH, 0.68 * ownW, 0.4 * ownH] as const
        greek(brush, written, color, 0.35, { pitch: 0.13 * ownH, seed })
      })
    }

    const t = Math.max(0, lt - 0.08)
    const drop = (E.outBack(ramp(t, 0, 0.45), 1.3) - 1) * 0.5 * H
    const damped = swing * Math.exp(-2.6 * t) * Math.cos(6 * t) * clamp(t / 0.1)
    const angle = damped + 0.8 * Math.sin(0.9 * ltb) + E.inCubic(pOut) * swing
    brush.a = clamp(lt / 0.12) * (1 - clamp((pOut - 0.5) / 0.5))
    if (brush.a < 0.01) return null

    const shown = placed(ctx, W / 2, rackY + drop, angle, 1, () => {
      const loop: Point[] = [
        [0, 0],
        [-0.06 * w, hang],
        [0, hang + 0.1 * h],
        [0.06 * w, hang],
      ]
      brush.stroke(loop, cord, Math.max(2, 0.003 * short), 1, { close: true })
      ctx.translate(0, hang + h / 2)

      const shape = plaquePts(w, h)
      castShadow(env, 0.014 * short, (c, a) => brush.polys([shape], c, a))
      brush.polys([shape], wood)
      const eaves = -0.24 * h
      const grain = Array.from({ length: 7 }, (_, i) => {
        const y = eaves + (0.74 * h * (i + 0.5)) / 7
        const [from, to] = [4 - w / 2, w / 2 - 4]
        const bow = 0.02 * h
        const bend: [Point, Point] = [
          [-0.2 * w, y + bow * Math.sin(i)],
          [0.2 * w, y - bow],
        ]
        return bezierPts([from, y], ...bend, [to, y + bow / 2])
      })
      brush.strokes(grain, darkWood, Math.max(1, 0.0015 * short), 0.12)
      brush.stroke(shape.slice(0, 3), darkWood, Math.max(4, 0.05 * h))
      brush.dots([[0, -0.4 * h, 0.035 * h]], sc.bg)
      brush.rings([[0, -0.4 * h, 0.035 * h]], darkWood, 1.5)
      const unit = 0.1 * h
      const headY = -0.2 * h // clear of the eaves
      const print = plateCol([sc.accent, sc.accent2, sc.ink], sc, wood, 1.8)
      drawEmblem(brush, emblem, w, headY, unit, print)
      const offered = {
        font: styleFont(env.st, 'serif'),
        size: 1.1 * unit,
        track: 0.3,
        align: 'center',
      } as const
      brush.label('奉納', 0.3 * w, headY, { ...offered, alpha: 0.8 })
      const signed = `No.${lineNo(cut)}  ${fmtTime(cut.start)}`
      const small = 0.8 * smallSize(env)
      brush.label(signed, 0.44 * w, 0.42 * h, { size: small, track: 0.15, align: 'right', alpha: 0.6 })

      const [top, room] = [-0.084 * h, 0.444 * h]
      const set = { text: flat(cut.text), font, color, track: vert ? 0.04 : 0.02, lead: vert ? 1.3 : 1.2 }
      const look = vert ? ({ vertical: true, align: 'left', rot: 1.5 } as const) : { rot: -1.5 }
      const wish = {
        ...fittedLines({ ...set, ...look }, 0.84 * w, room, 3, (vert ? 0.34 : 0.3) * h),
        x: 0,
        y: 0,
      }
      const y = top + (vert ? (room - restBox({ ...wish, rot: 0 }).h) / 2 : room / 2)
      return mainDraw(env, { ...wish, y, alpha: brush.a, plain: true, noHold: true, mi: miAt(env, 0.35) })
    })
    return shown && box((W - w) / 2, rackY + hang, (W + w) / 2, rackY + hang + h)
  },
})
