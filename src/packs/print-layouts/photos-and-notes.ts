/** The lyric in pieces, on small squares of paper that are put down one after another. */
import type { BBox, DrawEnv, Point, Scheme } from '../../contract'
import { clamp, contrast, DEG, E, fmtTime, lerp, lum, mix } from '../../core'
import {
  type Brush,
  bezierPts,
  boxAbout,
  furniture,
  isPort,
  lineNo,
  miAt,
  nonLatinReading,
  placed,
  plateCol,
  plateHold,
  ramp,
  shortSide,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import {
  darkestOf,
  drawPaper,
  dropShadow,
  faintEdge,
  firstOf,
  fittedLines,
  forcedChunks,
  lightestOf,
  paperOf,
  piecesOr,
} from './kit'

/** When photo i drops in; from then, when it begins to develop, for how long, and when its lyric begins. */
const photoAt = (i: number): number => 0.02 + 0.16 * i
const [DEVELOPS_AFTER, DEVELOPS, SHOWS_AFTER] = [0.1, 0.9, 0.15]

type Photos = { font: string; pen: string; chunks: string[]; tilts: number[]; img: string; tape: boolean }

/** Each of k photos, about its middle: its square picture has the `side` and begins at `top`. */
const photoOf = (env: DrawEnv, k: number) => {
  const { W, H } = env
  const w = isPort(env)
    ? Math.min((k > 1 ? 0.62 : 0.78) * W, (0.78 * H) / (k > 1 ? 1 + 0.72 * (k - 1) : 1.2) / 1.2)
    : Math.min((0.8 * H) / 1.2, (0.86 * W) / (k > 1 ? 0.92 * k : 1))
  const h = 1.2 * w
  return { w, h, side: 0.88 * w, top: 0.06 * w - h / 2 }
}
type Photo = ReturnType<typeof photoOf>

/** Where photo i of k rests, from the middle of the frame: they zigzag across it, or down a tall one. */
const restOf = (env: DrawEnv, { w, h }: Photo, i: number, k: number): Point => {
  if (k < 2) return [0, 0]
  const [aside, along] = [i % 2 ? 1 : -1, i - (k - 1) / 2]
  return isPort(env) ? [0.07 * env.W * aside, 0.72 * h * along] : [0.92 * w * along, 0.025 * env.H * aside]
}

/** Photo i about the origin, maybe taped on: its picture develops, with the text and a leak of light. */
const drawPhoto = (
  env: DrawEnv<Photos>,
  brush: Brush,
  photo: Photo,
  text: string,
  i: number,
): BBox | null => {
  const { cut, sc, lt } = env
  const { font, img, tape } = cut.params
  const { w, h, side, top } = photo
  const { fill } = paperOf(sc)
  const shine = lightestOf(sc)
  const pictures: Record<string, string> = {
    accent: plateCol([sc.accent, sc.ink], sc, fill, 1.8),
    dusk: mix(darkestOf(sc), sc.accent, 0.35),
    dark: darkestOf(sc),
  }
  const picture = pictures[img]
  const developed = E.inOutCubic(ramp(lt, photoAt(i) + DEVELOPS_AFTER, DEVELOPS))

  dropShadow(env, brush, [-w / 2, -h / 2, w, h, 0.01 * w], 0.014 * shortSide(env))
  drawPaper(sc, brush, [-w / 2, -h / 2, w, h])
  brush.rects([[-side / 2, top, side, side]], mix(mix(fill, sc.sub, 0.35), picture, developed))
  const leak = [0.22 * side, top + 0.26 * side] as const
  brush.dots([[...leak, 0.3 * side]], shine, 0.07 * developed)
  brush.dots([[...leak, 0.16 * side]], shine, 0.08 * developed)
  if (tape) brush.rects([[-0.16 * w, -h / 2 - 0.05 * w, 0.32 * w, 0.1 * w]], shine, 0.55)

  const lyric = fittedLines({ text, font, lead: 1.1 }, 0.84 * side, 0.7 * side, 3, 0.34 * side)
  const look = { color: textOnPlate(picture, sc), plate: picture, alpha: 0.25 + 0.75 * developed }
  const motion = { mi: miAt(env, photoAt(i) + SHOWS_AFTER), noHold: plateHold(env) }
  return mainDraw(env, { ...lyric, ...look, x: 0, y: top + side / 2, ...motion })
}

/** Under picture i of k its number is written by hand; under the last how the lyric reads, or its time. */
const writeCaption = (
  { cut, sc, lt }: DrawEnv,
  brush: Brush,
  { w, h, side, top }: Photo,
  i: number,
  k: number,
) => {
  const told = i === k - 1 ? (nonLatinReading(cut.text) ?? fmtTime(cut.start)) : `No.${lineNo(cut)}-${i + 1}`
  const size = Math.min(0.07 * w, (0.84 * w) / Math.max(6, 0.62 * told.length))
  const alpha = 0.85 * ramp(lt, photoAt(i) + 0.5, 0.4)
  const written = { size, track: 0, rot: -2, color: paperOf(sc).text, alpha }
  brush.label(firstOf(told, 20), 0, (top + side + h / 2) / 2, written)
}

/** Up to three instant photos drop in and develop, with the lyric in the pictures. */
export const polaroid = layout<Photos>({
  name: 'ポラロイド',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  enterBias: { blur: 1.6, cut: 1.2, drop: 1.2, slice: 0.5 },

  plan(rng, { text, n }, style) {
    const k = n <= 5 ? 1 : n <= 10 ? 2 : 3
    return {
      font: rng.pick(fontsOf(style, ['display', 'serif'])),
      pen: rng.chance(0.6) ? 'klee' : rng.pick(fontsOf(style, ['body'])), // of the captions
      chunks: forcedChunks(text, k),
      tilts: [rng.range(-7, 7), rng.range(-7, 7), rng.range(-7, 7)], // degrees
      img: rng.pick(['dark', 'accent', 'dusk']),
      tape: rng.chance(0.5),
    }
  },

  // A picture can be read once two thirds of its development are over.
  buildUp: ({ cut }) =>
    photoAt(cut.params.chunks.length - 1) +
    Math.max(SHOWS_AFTER + cut.inDur, DEVELOPS_AFTER + (2 / 3) * DEVELOPS),

  render(env) {
    const { ctx, W, H, cut, lt, pOut } = env
    const { pen, tilts } = cut.params
    const chunks = piecesOr(cut.params.chunks, cut.text)
    const k = chunks.length
    const photo = photoOf(env, k)
    const gone = E.inCubic(pOut)

    const boxes = chunks.map((text, i) => {
      const e = E.outCubic(ramp(lt, photoAt(i), 0.4))
      if (!e) return null
      const [restX, restY] = restOf(env, photo, i, k)
      const x = W / 2 + restX
      const y = H / 2 + restY - 0.15 * H * (1 - e) + 0.1 * H * gone * (i + 1)
      const brush = furniture(env, { font: pen, align: 'center' }).fainter(clamp(2.5 * e) * (1 - gone))
      const shown = placed(ctx, x, y, tilts[i % 3] * (k > 1 ? 1 : 0.6) + 14 * (1 - e), 1, () => {
        const drawn = drawPhoto(env, brush, photo, text, i)
        writeCaption(env, brush, photo, i, k)
        return drawn
      })
      return shown && boxAbout(x, y, photo.w, photo.h)
    })
    return boxes.reduce(unionBB, null)
  },
})

/** When note i is slapped on; from then, when it lies flat, and when its lyric begins. */
const noteAt = (i: number): number => 0.03 + 0.13 * i
const [LANDS_AFTER, WRITTEN_AFTER] = [0.22, 0.08]

/** A note about the origin, whose lower right corner curls up over its shadow. */
const drawStickyNote = (sc: Scheme, brush: Brush, side: number, colour: string) => {
  const dark = darkestOf(sc)
  /** From the upper left corner, in sides. */
  const at = (right: number, down: number): Point => [(right - 0.5) * side, (down - 0.5) * side]
  /** A point of the shadow's lower edge, drawn so far towards where it bulges. */
  const pulled = (right: number, down: number, by: number) => at(lerp(right, 0.9, by), lerp(down, 1.05, by))
  const under = bezierPts(
    at(1.02, 0.98),
    pulled(1.02, 0.98, 2 / 3),
    pulled(0.04, 1.03, 2 / 3),
    at(0.04, 1.03),
  )
  brush.polys([[at(0.02, 0.04), at(1.025, 0.04), ...under]], dark, lum(sc.bg) > 0.5 ? 0.22 : 0.55)
  const fold = [at(1, 0.94), at(0.9, 1)]
  const note = [at(0, 0), at(1, 0), ...fold, at(0, 1)]
  const edge = faintEdge(colour, sc, 1.3)
  brush.polys([note], colour)
  brush.polys([[...fold, at(0.915, 0.925)]], mix(colour, dark, 0.25))
  if (edge) brush.stroke(note, edge, 1.2, 1, { close: true })
}

/** What holds a note: a darker strip of glue along its upper edge, or a piece of tape across that. */
const drawPin = (sc: Scheme, brush: Brush, side: number, colour: string, pin: string) => {
  const half = side / 2
  if (pin === 'glue') brush.rects([[-half, -half, side, 0.1 * side]], mix(colour, darkestOf(sc), 0.08))
  else brush.rects([[-0.18 * side, -half - 0.05 * side, 0.36 * side, 0.11 * side]], lightestOf(sc), 0.55)
}

/** The four colours of a pad of notes: the accent, a tint of it, the second accent if it is bright, white. */
const noteColours = (sc: Scheme): string[] => {
  const { fill } = paperOf(sc)
  const main = plateCol([sc.accent, sc.ink], sc)
  const bright = sc.accent2 && lum(sc.accent2) > 0.3 && contrast(sc.accent2, sc.bg) > 1.3
  return [main, mix(fill, main, 0.45), bright ? sc.accent2 : mix(fill, main, 0.2), fill]
}

/**
 * How wide a row may be on a note, in sides, when the next lies `step` to its right: where the two lean
 * towards each other, that one would hide the last letter. It may touch it, by 0.03. The row lies 0.54 under
 * its own note's upper edge, about which that turns, and 0.24 under the next one's.
 */
const uncoveredWidth = (step: number, turn: number, nextTurn: number): number =>
  2 * (step - 0.5 + 0.03 + (0.54 * turn - 0.24 * nextTurn) * DEG)

/** Up to four sticky notes are slapped on, in a row or a staircase, and peel off one after another. */
export const stickyNotes = layout({
  name: '付箋',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 18,
  treat: 'safe',
  enterBias: { cut: 1.5, pop: 1.4, type: 1.2, slice: 0.5, stretch: 0.5 },

  plan(rng, { text, n }, style) {
    const k = n <= 4 ? 1 : n <= 9 ? 2 : n <= 14 ? 3 : 4
    const four = <V>(draw: () => V): V[] => [draw(), draw(), draw(), draw()]
    return {
      font: rng.chance(0.6) ? 'klee' : rng.pick(fontsOf(style, ['display', 'body'])),
      chunks: forcedChunks(text, k),
      layout: rng.pick(['scatter', 'cascade']),
      rots: four(() => rng.range(-7, 7)), // degrees
      offs: four(() => rng.range(-1, 1)), // up or down, of a row
      cols: four(() => rng.int(0, 3)),
      pin: rng.pick(['glue', 'tape']),
    }
  },

  buildUp: ({ cut }) =>
    noteAt(cut.params.chunks.length - 1) + Math.max(LANDS_AFTER, WRITTEN_AFTER + cut.inDur),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { font, rots, offs, cols, pin } = cut.params
    const chunks = piecesOr(cut.params.chunks, cut.text)
    const k = chunks.length
    const port = isPort(env)
    const short = shortSide(env)
    const palette = noteColours(sc)

    const stairs = port || cut.params.layout === 'cascade'
    const [dx, dy] = stairs ? (port ? [0.14, 0.86] : [0.88, 0.3]) : [1.02, 0]
    const room = stairs
      ? Math.min((0.86 * W) / (1 + (k - 1) * dx), (0.84 * H) / (1 + (k - 1) * dy))
      : (0.84 * W) / (dx * k)
    const side = Math.min(0.62 * short, room)
    const half = side / 2

    const boxes = chunks.map((text, i) => {
      const from = noteAt(i)
      const e = ramp(lt, from, LANDS_AFTER)
      const peel = E.inCubic(clamp(1.3 * pOut - 0.1 * i))
      const brush = furniture(env).fainter(clamp(3 * e) * (1 - ramp(peel, 0.6, 0.4)))
      if (brush.a <= 0.01) return null
      const along = i - (k - 1) / 2
      const x = W / 2 + along * side * dx
      const y = H / 2 + along * side * dy + (stairs || k === 1 ? 0 : 0.06 * H * offs[i % 4])
      const colour = palette[cols[i % 4] % 4]
      const turn = rots[i % 4] + 25 * peel * (i % 2 ? 1 : -1)
      const shown = placed(ctx, x, y - half + 0.3 * H * peel, turn, lerp(1.18, 1, E.outCubic(e)), () => {
        ctx.scale(1, 1 - 0.3 * peel) // it hangs from its upper edge, which peels off last
        ctx.translate(0, half)
        drawStickyNote(sc, brush, side, colour)
        drawPin(sc, brush, side, colour, pin)

        const overlapped = stairs && !port && i < k - 1
        const wide = overlapped ? Math.min(0.8, uncoveredWidth(dx, rots[i % 4], rots[(i + 1) % 4])) : 0.8
        const lyric = fittedLines({ text, font, lead: 1.12 }, wide * side, 0.64 * side, 3, 0.36 * side)
        const place = { x: 0, y: 0.04 * side, rot: -1.5, color: textOnPlate(colour, sc), plate: colour }
        return mainDraw(env, {
          ...lyric,
          ...place,
          mi: miAt(env, from + WRITTEN_AFTER),
          noHold: plateHold(env),
        })
      })
      return shown && boxAbout(x, y, side, side)
    })
    return boxes.reduce(unionBB, null)
  },
})
