/** The lyric on things that hang in the wind: paper lanterns, a shop curtain, strips with wishes. */
import type { BBox, DrawEnv, Point, Scheme, TextItem } from '../../contract'
import { clamp, contrast, E, lerp, mix, noise1, rgba, wordSpaced } from '../../core'
import {
  type Brush,
  boxAbout,
  charUnits,
  clipped,
  fitted,
  flat,
  furniture,
  hasLatin,
  isPort,
  linear,
  miAt,
  part,
  pivoted,
  placed,
  plateCol,
  plateHold,
  pointAt,
  presence,
  type Rect,
  radial,
  ramp,
  remaining,
  type Segment,
  shortSide,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import {
  columnCells,
  darkestOf,
  faintEdge,
  forcedChunks,
  layFlat,
  paperOf,
  piecesOr,
  uncoveredAt,
  wordwiseChunks,
  wordwiseLines,
} from './kit'

interface Lantern {
  /** Its middle. */
  x: number
  top: number
  w: number
  h: number
  colour: string
  /** Strength of its light. */
  light: number
}

/** How much of a lantern's height each of its caps takes. */
const CAP = 0.07

/** A paper lantern with its hoops and caps, and the light about it. */
const drawLantern = (env: DrawEnv, brush: Brush, { x, top, w, h, colour, light }: Lantern): void => {
  if (env.pass !== 'main') return
  const { ctx, sc } = env
  const cap = CAP * h
  const high = h - 2 * cap
  const y = (t: number) => top + cap + t * high
  const half = (t: number) => (w / 2) * (0.62 + 0.38 * Math.sin(Math.PI * t))

  const halo = radial(ctx, x, top + h / 2, 1.3 * w, [
    [0, rgba(colour, 0.35 * light)],
    [1, rgba(colour, 0)],
  ])
  env.rect(x - 1.4 * w, top - 0.4 * w, 2.8 * w, h + 0.8 * w, halo, brush.a, false)

  const edge = Array.from({ length: 25 }, (_, i) => i / 24)
  const side = (s: number): Point[] => edge.map((t) => [x + s * half(t), y(t)])
  brush.polys([[...side(1), ...side(-1).reverse()]], colour)
  const hoops = Array.from({ length: 12 }, (_hoop, k): Point[] => {
    const t = (k + 1) / 13
    // They sag a little: half as far as the point that pulls the curve.
    return Array.from({ length: 9 }, (_, i) => {
      const s = i / 4 - 1
      return [x + s * half(t), y(t) + (0.035 / 2) * high * (1 - s * s)]
    })
  })
  brush.strokes(hoops, textOnPlate(colour, sc), Math.max(1, 0.006 * w), 0.22)
  const caps = [top, y(1) - 0.05 * cap].map(
    (at) => [x - 0.33 * w, at, 0.66 * w, 1.05 * cap, 0.2 * cap] as const,
  )
  brush.rects(caps, plateCol([darkestOf(sc), sc.ink], sc, colour))
}

type Lanterns = { variant: string; units: string[]; font: string; body: string; ph: number }

/** In seconds: when lantern i of a string comes; from then, when it is at rest, and when its lyric begins. */
const lanternAt = (i: number): number => 0.08 + 0.07 * i
const [POPS, LETTERED_AFTER] = [0.35, 0.12]
/** The same for a large one. */
const [LOWERED, LETTERED_AT] = [0.5, 0.2]

/** What stands on each lantern of a string: words, single glyphs, or about two of them. */
const lanternTexts = (text: string, n: number): string[] => {
  if (hasLatin(text)) return wordwiseChunks(text, 6)
  if (n <= 6) return wordSpaced(text) ? wordwiseChunks(text, 6) : charUnits(text)
  const k = Math.min(6, Math.ceil(n / 2))
  return forcedChunks(text, k)
}

/** What the lanterns of a cut have in common. */
interface Festival {
  brush: Brush
  colour: string
  /** Strength of their light. */
  light: number
  print: Pick<TextItem, 'font' | 'color' | 'plate' | 'noHold'>
}

/** One large lantern is let down on its cord, with the lyric in one column or two. */
const hangSingle = (env: DrawEnv<Lanterns>, { brush, colour, light, print }: Festival): BBox | null => {
  const { ctx, W, H, cut, sc, lt, ltb } = env
  const away = 1 - E.outCubic(ramp(lt, 0, LOWERED))
  const w = isPort(env) ? 0.56 * W : Math.min(0.34 * W, 0.56 * H)
  const h = Math.min(1.45 * w, 0.8 * H)
  const [x, top] = [W / 2, (H - h) / 2 + 0.03 * H - 0.3 * H * away]
  brush.segs([[x, -5, x, top]], sc.sub, Math.max(2, 0.003 * shortSide(env)))

  const n = glyphCount(cut.text)
  const two = n > 5
  const text = two ? wordwiseLines(flat(cut.text), Math.ceil(n / 2)) : flat(cut.text)
  const per = Math.max(1, ...text.split('\n').map(columnCells))
  const size = Math.min((0.8 * (1 - 2 * CAP) * h) / per, (two ? 0.3 : 0.46) * w)
  const columns = {
    text,
    size,
    x,
    y: top + (h - per * size) / 2,
    lead: 1.15,
    vertical: true,
    align: 'left',
  } as const
  const shown = pivoted(ctx, [x, top], 2.2 * Math.sin(1.3 * ltb + cut.params.ph) + 6 * away, 1, () => {
    drawLantern(env, brush, { x, top, w, h, colour, light })
    return mainDraw(env, { ...print, ...columns, mi: miAt(env, LETTERED_AT) })
  })
  return shown && boxAbout(x, top + h / 2, w, h)
}

/** A text in the middle of a small lantern: in a column, but Latin letters in a row. */
const lettering = (text: string, font: string, { x, top, w, h }: Lantern): TextItem => {
  const paper = (1 - 2 * CAP) * h
  const y = top + h / 2
  if (hasLatin(text)) return fitted({ text, font, x, y }, 0.8 * w, 0.5 * paper, 0.4 * w)
  const cells = columnCells(text)
  const size = Math.min((0.78 * paper) / Math.max(1, cells), 0.5 * w)
  return { text, size, x, y: y - (cells * size) / 2, vertical: true, align: 'left' }
}

/** Small lanterns pop up along a sagging wire, in a tall frame along two. */
const hangString = (env: DrawEnv<Lanterns>, { brush, colour, light, print }: Festival): BBox | null => {
  const { ctx, W, H, cut, sc, lt, ltb } = env
  const { font, ph } = cut.params
  const units = piecesOr(cut.params.units, flat(cut.text))
  const short = shortSide(env)
  const heights = isPort(env) && units.length > 3 ? [0.14, 0.55] : [0.22] // of the wires, × H
  const per = Math.ceil(units.length / heights.length)
  const gap = (0.88 * W) / per
  const w = Math.min(0.78 * gap, (heights.length > 1 ? 0.2 : 0.3) * H)
  const wire = (row: number, x: number) => H * (heights[row] + 0.05 * (1 - ((2 * x) / W - 1) ** 2))
  for (const row of heights.keys()) {
    const points = Array.from({ length: 31 }, (_, i): Point => {
      const x = lerp(-10, W + 10, i / 30)
      return [x, wire(row, x)]
    })
    const strung = part(points, 0, presence(env, E.inOutCubic, 0.5))
    furniture(env).stroke(strung, sc.sub, Math.max(1.5, 0.0025 * short), 0.8)
  }
  const boxes = units.map((text, i) => {
    const e = E.outBack(ramp(lt, lanternAt(i), POPS), 1.4)
    if (!e) return null
    const row = Math.floor(i / per)
    const along = (i % per) - (Math.min(per, units.length - row * per) - 1) / 2
    const x = W / 2 + along * gap
    const y = wire(row, x)
    const turn = 3 * Math.sin(1.6 * ltb + 1.1 * i + ph) + 10 * (1 - e) * (i % 2 ? 1 : -1)
    const flicker = light * (0.85 + 0.15 * noise1(4 * ltb + i, 3))
    const lantern = { x, top: y + 0.1 * w, w, h: 1.4 * w, colour, light: flicker }
    const shown = pivoted(ctx, [x, y], turn, e, () => {
      brush.segs([[x, y, x, lantern.top]], sc.sub, Math.max(1.5, 0.002 * short))
      drawLantern(env, brush, lantern)
      const mi = miAt(env, lanternAt(i) + LETTERED_AFTER)
      return mainDraw(env, { ...lettering(text, font, lantern), ...print, mi })
    })
    return shown && boxAbout(x, lantern.top + lantern.h / 2, w, lantern.h)
  })
  return boxes.reduce(unionBB, null)
}

/**
 * One large paper lantern, or a string of them with a glyph or a few on each; they swing, and their light
 * flickers.
 */
export const chochin = layout<Lanterns>({
  name: '提灯',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 12,
  portrait: 1.1,
  treat: 'safe',
  enterBias: { blur: 1.4, flicker: 1.4, cut: 1.2, slice: 0.4 },

  plan(rng, { text, n }, style) {
    const variant = n <= 6 && !hasLatin(text) ? rng.pick(['single', 'single', 'row']) : 'row'
    return {
      variant,
      units: variant === 'single' ? [flat(text)] : lanternTexts(text, n), // a lantern each
      font: rng.pick(fontsOf(style, ['display', 'serif'])),
      body: rng.pick(['accent', 'accent', 'paper']),
      ph: rng.range(0, 6), // where the swing begins, radians
    }
  },

  buildUp: ({ cut: { params, inDur } }) =>
    params.variant === 'single'
      ? Math.max(LOWERED, LETTERED_AT + inDur)
      : lanternAt(params.units.length - 1) + LETTERED_AFTER + inDur,

  render(env) {
    const { cut, sc, lt, ltb, pOut } = env
    const { variant, font, body } = cut.params
    const { fill } = paperOf(sc)
    const white = body === 'paper' && contrast(fill, sc.bg) >= 1.5
    const plate = white ? fill : plateCol([sc.accent, sc.ink], sc, sc.bg, 1.3)
    const textColour = white ? plateCol([sc.accent, darkestOf(sc)], sc, fill, 2.2) : textOnPlate(plate, sc)
    const light = 0.8 + 0.2 * noise1(3 * ltb, cut.seed)
    const there = clamp(2 * E.outCubic(ramp(lt, 0, LOWERED))) * (1 - ramp(pOut, 0.4, 0.6))
    if (there <= 0.01) return null
    const print = { font, color: textColour, plate, noHold: plateHold(env) }
    const hang = variant === 'single' ? hangSingle : hangString
    return hang(env, { brush: furniture(env).fainter(there), colour: plate, light, print })
  },
})

/**
 * In seconds: when a curtain's panel i begins to unroll; from then, when it hangs, and when its lyric begins.
 */
const panelAt = (i: number): number => 0.04 + 0.06 * i
const [UNROLLS, DYED_AFTER] = [0.45, 0.15]

/** What stands on each panel: a single text hangs between two blank ones. */
const panelsOf = (units: string[], text: string): string[] => {
  const texts = piecesOr(units, text).map(flat)
  return texts.length === 1 ? ['', ...texts, ''] : texts
}

/** The measures of a curtain's panel, whose origin is the middle of its upper edge, and its colours. */
type Panel = Record<'w' | 'h' | 'rod' | 'hem', number> & { plate: string; textColour: string }

/** The cloth under its hem, darker towards its sides. */
const drawCloth = (env: DrawEnv, brush: Brush, { w, h, rod, hem, plate }: Panel) => {
  const dark = darkestOf(env.sc)
  const stops = [
    [0, rgba(dark, 0.18)],
    [0.5, rgba(dark, 0)],
    [1, rgba(dark, 0.12)],
  ] as const
  brush.rects([[-w / 2, -0.2 * rod, w, h]], plate)
  brush.rects([[-w / 2, -0.2 * rod, w, hem]], mix(plate, dark, 0.25))
  env.rect(-w / 2, hem, w, h - hem, linear(env.ctx, [-w / 2, 0], [w / 2, 0], stops), brush.a, false)
}

/** A bull's-eye under the hem. */
const drawCrest = (brush: Brush, { w, hem, plate, textColour }: Panel, x: number) => {
  const y = hem + 0.2 * w
  brush.dots([[x, y, 0.1 * w]], textColour)
  brush.dots([[x, y, 0.062 * w]], plate)
  brush.dots([[x, y, 0.03 * w]], textColour)
}

/** The column of each panel, all of one size, in the middle of the cloth or a little lower for a crest. */
const panelColumns = (
  texts: string[],
  font: string,
  { w, h, rod, hem, plate, textColour }: Panel,
  crest: boolean,
) => {
  // Lowered for a crest, a full column would hang over the cloth's foot, or begin in the crest.
  const foot = h - rod
  const ceilings = texts.map((_, i) => (crest && i === (texts.length - 1) / 2 ? hem + 0.3 * w : hem))
  const size = Math.min(
    (0.84 * (h - 1.6 * hem)) / Math.max(1.6, ...texts.map(glyphCount)),
    0.66 * w,
    ...texts.map((text, i) => (foot - ceilings[i]) / (1.04 * glyphCount(text))),
  )
  const middle = (hem + h) / 2 + (crest ? 0.12 * w : 0)
  return texts.map((text, i): TextItem => {
    const long = 1.04 * glyphCount(text) * size
    const y = clamp(middle - long / 2, ceilings[i], foot - long)
    return { text, font, size, x: 0, y, color: textColour, plate, track: 0.04, vertical: true, align: 'left' }
  })
}

/**
 * A shop curtain unrolls from its rod, panel by panel, with the lyric on them, and swings together as it
 * leaves.
 */
export const noren = layout({
  name: '暖簾',
  tags: ['calm', 'emotional', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 12,
  portrait: 1.1,
  treat: 'safe',
  enterBias: { wipe: 1.5, blur: 1.3, cut: 1.2, slice: 0.4 },

  plan(rng, { text, n }, style) {
    const spaced = wordSpaced(text)
    const k = Math.min(4, Math.ceil(n / 3))
    return {
      units: n <= 4 && !spaced ? charUnits(text) : forcedChunks(text, k), // a panel each
      font: rng.pick(fontsOf(style, ['display', 'serif'])),
      cloth: rng.pick(['ink', 'accent', 'ink']),
      mon: rng.chance(0.35), // a crest
      ph: rng.range(0, 6), // where the swing begins, radians
      wind: rng.pick([1, -1]),
    }
  },

  buildUp({ cut }) {
    const last = panelsOf(cut.params.units, cut.text).findLastIndex(Boolean)
    return Math.max(uncoveredAt(panelAt(last), UNROLLS), panelAt(last) + DYED_AFTER + cut.inDur)
  },

  render(env) {
    const { ctx, W, H, cut, sc, lt, ltb, pOut } = env
    const { font, cloth, mon, ph, wind } = cut.params
    const panels = panelsOf(cut.params.units, cut.text)
    const k = panels.length
    const port = isPort(env)
    const plate = plateCol(cloth === 'accent' ? [sc.accent, sc.ink] : [sc.ink, sc.accent], sc)

    const width = port ? 0.88 * W : Math.min(0.74 * W, 1.3 * H)
    const h = (port ? 0.56 : 0.7) * H
    const [left, y] = [(W - width) / 2, (port ? 0.18 : 0.12) * H]
    const slit = 0.012 * width
    const w = (width - slit * (k - 1)) / k
    const rod = Math.max(4, 0.012 * shortSide(env))
    const panel = { w, h, rod, hem: 0.08 * h, plate, textColour: textOnPlate(plate, sc) }

    const brush = furniture(env).fainter(1 - ramp(pOut, 0.55, 0.45))
    const grown = 1.12 * width * E.outCubic(ramp(lt, 0, 0.4))
    brush.rects([[left - 0.06 * width, y - rod / 2, grown, rod, rod / 2]], sc.sub)

    const boxes = panelColumns(panels, font, panel, mon).map((column, i) => {
      const drop = E.outCubic(ramp(lt, panelAt(i), UNROLLS))
      if (!drop) return null
      const x = left + i * (w + slit) + w / 2
      const side = (i + 0.5) / k - 0.5 // -0.5 to 0.5 from the left
      const away = E.inOutCubic(pOut) * 26 * (0.4 + 1.4 * Math.abs(side)) * (side < 0 ? -1 : 1)
      const turn = 1.1 * wind * Math.sin(1.2 * ltb + 0.8 * i + ph) + away
      const unrolled = () => {
        drawCloth(env, brush, panel)
        // With an even number of panels, each of the middle two has its half of the crest.
        const crestX = ((k - 1) / 2 - i) * (w + slit)
        if (mon && Math.abs(crestX) < w) drawCrest(brush, panel, crestX)
        return mainDraw(env, { ...column, mi: miAt(env, panelAt(i) + DYED_AFTER), noHold: plateHold(env) })
      }
      const shown = placed(ctx, x, y, turn, 1, () =>
        clipped(ctx, -w / 2 - 2, -rod, w + 4, h * drop + rod, unrolled),
      )
      return shown && boxAbout(x, y + h / 2, w, h)
    })
    return boxes.reduce(unionBB, null)
  },
})

/** A branch along a curve, with its nodes and leaves: it grows from the left. */
const drawBamboo = (env: DrawEnv, brush: Brush, heightAt: (x: number) => number): void => {
  const { W, sc, ltb } = env
  const short = shortSide(env)
  const grown = presence(env, E.inOutCubic, 0.5)
  const stem = mix(plateCol([sc.accent2, sc.sub], sc), sc.sub, 0.3)
  const points = Array.from({ length: 25 }, (_, i): Point => {
    const x = lerp(-20, W + 20, i / 24)
    return [x, heightAt(x)]
  })
  brush.stroke(part(points, 0, grown), stem, Math.max(5, 0.01 * short))
  const left = remaining(env)
  const nodes = [1, 2, 3, 4, 5, 6, 7]
    .filter((i) => grown > i / 8)
    .map((i): Segment => {
      const [x, half] = [(W * i) / 8, 0.009 * short]
      return [x, heightAt(x) - half, x, heightAt(x) + half]
    })
  brush.segs(nodes, mix(stem, darkestOf(sc), 0.4), Math.max(3, 0.005 * short), left)
  for (let i = 0; i < 9; i++) {
    const x = W * (0.05 + 0.115 * i)
    const y = heightAt(x)
    const angle = 35 * (i % 2 ? 1 : -1) + 6 * Math.sin(1.4 * ltb + i)
    const [half, tip] = [pointAt(x, y, angle, 0.035 * short), pointAt(x, y, angle, 0.07 * short)]
    const belly = [90, -90].map((side) => pointAt(...half, angle + side, 0.018 * short))
    env.blob([[x, y], belly[0], tip, belly[1]], stem, 0.85 * clamp(9 * grown - i) * left, false)
  }
}

/** The five colours of the strips; the lyric stands only on the first three. */
const stripColours = (sc: Scheme): string[] => [
  plateCol([sc.accent, sc.ink], sc),
  paperOf(sc).fill,
  plateCol([sc.accent2, sc.sub, sc.accent], sc),
  mix(sc.bg, sc.accent, 0.55),
  plateCol([sc.ink, sc.fg], sc),
]

/** A strip with its hole, on a string from the origin. */
const drawStrip = (env: DrawEnv, brush: Brush, paper: Rect, colour: string) => {
  const { sc } = env
  const [, top, w] = paper
  const short = shortSide(env)
  const edge = faintEdge(colour, sc, 1.3, 0.5)
  brush.segs([[0, 0, 0, top]], sc.sub, Math.max(1, 0.0016 * short))
  layFlat(env, brush, paper, colour, 0.008 * short)
  if (edge) brush.frames([paper], edge, 1.2)
  brush.dots([[0, top + 0.18 * w, 0.05 * w]], sc.bg)
}

/** How many strips hang there, and which is the first of the k that are written on. */
const stripsOf = (env: DrawEnv<{ extra: number }>, k: number) => {
  const slots = k + (isPort(env) ? 1 : env.cut.params.extra)
  return { slots, first: Math.floor((slots - k) / 2) }
}

/**
 * In seconds: when strip i falls, those in the middle first; from then, when it hangs, and when its lyric
 * begins.
 */
const stripAt = (i: number, slots: number): number => 0.05 + 0.07 * Math.abs(i - (slots - 1) / 2)
const [FALLS, WISHED_AFTER] = [0.5, 0.25]

/**
 * Strips of paper with wishes hang from a branch of bamboo that grows across the frame; the lyric is on some.
 */
export const tanzaku = layout({
  name: '短冊',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 16,
  portrait: 1.2,
  treat: 'safe',
  enterBias: { blur: 1.3, drop: 1.3, cut: 1.2, slice: 0.4, stretch: 0.4 },

  plan(rng, { text, n }, style) {
    const k = n <= 6 ? 1 : n <= 11 ? 2 : 3
    return {
      font: rng.chance(0.4) ? 'brush' : rng.pick(fontsOf(style, ['serif', 'display'])),
      chunks: hasLatin(text) ? wordwiseChunks(text, k) : forcedChunks(flat(text), k), // a strip each
      extra: rng.int(2, 3), // blank ones
      cols: Array.from({ length: 6 }, () => rng.int(0, 4)),
      ph: rng.range(0, 6), // where the swing begins, radians
      dir: rng.pick([1, -1]), // the branch falls or rises
    }
  },

  buildUp(env) {
    const { slots, first } = stripsOf(env, env.cut.params.chunks.length)
    const last = stripAt(first, slots) // no written one hangs farther out
    return last + WISHED_AFTER + env.cut.inDur
  },

  render(env) {
    const { ctx, W, H, cut, sc, lt, ltb, pOut } = env
    const { font, cols, ph, dir } = cut.params
    const texts = piecesOr(cut.params.chunks, cut.text).map(flat)
    const port = isPort(env)
    const short = shortSide(env)
    const palette = stripColours(sc)
    const branch = (x: number) => H * (0.1 + (0.06 * dir * x) / W + 0.012 * Math.sin((3 * x) / W))
    drawBamboo(env, furniture(env), branch)

    const { slots, first } = stripsOf(env, texts.length)
    const w = Math.min((W * (port ? 0.9 : 0.62)) / (1.3 * slots), short * (port ? 0.2 : 0.16))
    const gap = 1.3 * w * (port ? 1 : 1.1)
    const set = { font, vertical: true, align: 'left', track: 0.06 } as const
    const glyphs = Math.max(2.5, ...texts.map(glyphCount))
    const longest = (port ? 0.7 : 0.72) * H
    const size = Math.min(0.64 * w, (longest - 0.4 * w) / (1.08 * glyphs + 1.6))

    const boxes = Array.from({ length: slots }, (_, i) => {
      const along = i - (slots - 1) / 2
      const from = stripAt(i, slots)
      const e = ramp(lt, from, FALLS)
      if (!e) return null
      const text = texts[i - first]
      const x = W / 2 + along * gap
      const y = branch(x) + 0.012 * short
      const string = short * (0.03 + 0.022 * (i % 3))
      const h = text ? Math.max(2.6 * w, (1.08 * glyphCount(text) + 1.6) * size) : w * (2.4 + 0.5 * (i % 3))
      const fall = (1 - E.outBack(e, 1.6)) * 0.25 * H
      const turn = 2.5 * Math.sin(1.3 * ltb + 0.9 * i + ph) + 20 * E.inCubic(pOut) * (i % 2 ? 1 : -1)
      const tone = cols[i % 6]
      const colour = palette[text ? tone % 3 : (tone + 3) % 5]
      const brush = furniture(env).fainter(clamp(3 * e) * (1 - ramp(pOut, 0.4, 0.6)))
      placed(ctx, x, y, turn, 1, () => {
        ctx.translate(0, -fall)
        drawStrip(env, brush, [-w / 2, string, w, h], colour)
        if (!text) return
        const place = { x: 0, y: string + 0.9 * size, color: textOnPlate(colour, sc), plate: colour }
        mainDraw(env, {
          ...set,
          text,
          size,
          ...place,
          mi: miAt(env, from + WISHED_AFTER),
          noHold: plateHold(env),
        })
      })
      return text ? boxAbout(x, y + string + h / 2, w, h) : null
    })
    return boxes.reduce(unionBB, null)
  },
})
