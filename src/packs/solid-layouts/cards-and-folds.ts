/** A glyph on each flat piece: on cards that are turned over, on the panels of a folded strip. */
import type { Cut, DrawEnv, FontKey, Point, Scheme } from '../../contract'
import { clamp, contrast, DEG, E, h, mix, r } from '../../core'
import {
  boxAbout,
  darkOf,
  firstOK,
  furniture,
  gIn,
  isPort,
  lightOf,
  plateCol,
  ramp,
  shortSide,
  standsAt,
  textOnPlate,
} from '../../kit'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import {
  carriedFrom,
  type Face,
  fadingBrush,
  gridCells,
  longestOf,
  lyricOn,
  printed,
  settled,
  shade,
} from './kit'
import { rowsOf } from './rows'

const TALL = 1.38

interface Deck {
  /** A card's width; it is `TALL` times as high. */
  k: number
  face: string
  text: string
  back: string
  /** Of the small signs on a face. */
  accent: string
}

/** A card that shows its face: how much of its width is seen, and how much larger it is for being lifted. */
interface FaceUp {
  wide: number
  lift: number
}

/** Draws a card about (x, y), turned by `flip`: 0 shows its back, 1 its face. */
const drawCard = (env: DrawEnv, deck: Deck, x: number, y: number, flip: number, a: number): FaceUp | null => {
  const { k, face, text, back } = deck
  const [sin, cos] = [Math.sin(flip * Math.PI), Math.cos(flip * Math.PI)]
  const wide = Math.abs(cos)
  const lift = 1 + 0.1 * sin // it comes nearer as it turns
  const near = cos > 0 ? 0.1 * sin : -0.1 * sin // and so does one of its sides
  const half = (k * Math.max(0.02, wide) * lift) / 2
  const tall = (TALL / 2) * k * lift
  const outline: Point[] = [
    [x - half, y - tall * (1 + near)],
    [x + half, y - tall * (1 - near)],
    [x + half, y + tall * (1 - near)],
    [x - half, y + tall * (1 + near)],
  ]
  const fallen = k * (1 + 1.5 * sin)
  const shadow = outline.map(([px, py]): Point => [px + 0.05 * fallen, py + 0.07 * fallen])
  const brush = furniture(env).fainter(a)
  const line = Math.max(1, 0.012 * k)
  brush.polys([shadow], darkOf(env.sc), 0.25)
  if (flip >= 0.5) {
    brush.polys([outline], face, 1, { ghosts: gIn(env) })
    brush.stroke(outline, mix(face, text, 0.25), line, 1, { close: true })
    return { wide, lift }
  }

  brush.polys([outline], back, 1, { ghosts: gIn(env) })
  const inner = [2 * half - 0.18 * k * wide, 2 * tall - 0.18 * k] as const
  if (inner[0] <= 2) return null
  const ornament = mix(back, textOnPlate(back, env.sc), 0.35)
  const d = 0.28 * Math.min(...inner)
  const diamond: Point[] = [
    [x, y - 1.2 * d],
    [x + 0.9 * d * wide, y],
    [x, y + 1.2 * d],
    [x - 0.9 * d * wide, y],
  ]
  brush.frames([[x - inner[0] / 2, y - inner[1] / 2, ...inner, 0.048 * k]], ornament, line)
  brush.polys([diamond], ornament)
  return null
}

/** How far a decoy is turned up, 0 to 1, at f of its time. */
const peeking = (f: number): number => {
  if (f < 0.6) return E.inOutCubic(f / 0.25)
  return 1 - E.inOutCubic((f - 0.6) / 0.25)
}

/** Cards of a width k: light faces, and backs that stand out from those and from the ground. */
const deckOf = (sc: Scheme, k: number, back: string): Deck => {
  const [face, text] = [lightOf(sc), darkOf(sc)]
  const backs = [...(back === 'accent' ? [sc.accent, sc.ink] : [sc.ink, sc.accent]), sc.accent2, sc.sub, text]
  const shows = (c: string) => contrast(c, face) >= 1.6 && contrast(c, sc.bg) >= 1.25
  const accent = sc.accent === face ? text : sc.accent
  return { k, face, text, accent, back: firstOK(backs, shows, mix(face, text, 0.6)) }
}

/** The lyric's cards: how many in the longest row, how many rows, and the way from one to the next. */
type Spread = { per: number; rows: number; wide: number; high: number }

/** A row of cards face down above the lyric and one below. With `peek`, now and then one turns up a sign. */
const drawDecoys = (
  env: DrawEnv,
  deck: Deck,
  { per, rows, wide, high }: Spread,
  { font, peek }: { font: FontKey; peek: boolean },
) => {
  const { W, H, cut, lt, ltb, pOut } = env
  const { seed } = cut
  const { k, accent } = deck
  const brush = furniture(env, { font, align: 'center', track: 0 })
  const laid = E.outCubic(ramp(lt, 0, 0.4)) * (1 - E.inCubic((pOut - 0.4) / 0.6))
  for (let i = 0; i < 2 * per; i++) {
    const x = W / 2 + ((i % per) - (per - 1) / 2) * wide
    const y = H / 2 + (i < per ? -0.5 : 0.5) * (rows + 1) * high
    const time = ltb / 1.3
    const turn = Math.floor(time)
    const chosen = peek && turn > 0 && h(seed, turn, 5) % (2 * per) === i
    const shown = drawCard(env, deck, x, y, chosen ? peeking(time - turn) : 0, 0.8 * laid)
    if (!shown) continue
    const sign = h(seed, turn, 6) % 2 ? '？' : '★'
    const card: Face = [shown.wide * shown.lift, 0, 0, shown.lift, x, y]
    printed(env, card, () => brush.label(sign, 0, 0, { size: 0.46 * k, color: accent, alpha: 0.8 * laid }))
  }
}

/** When the card begins to turn up whose turn it is, and how long that takes. */
const flipsOf = ({ dur, text }: Cut) => ({
  from: (turn: number) => 0.12 + turn * clamp((0.34 * dur) / glyphCount(text), 0.04, 0.12),
  takes: clamp(0.12 * dur, 0.22, 0.36),
})

/**
 * Playing cards turn up one after another, a glyph on each; a row of others may lie face down above and
 * below.
 */
export const flipCards = layout({
  name: 'カードめくり',
  tags: ['pop', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  treat: 'safe',
  enterBias: { cut: 3, pop: 0.8, blur: 0.5, slice: 0.2, wipe: 0.2, stretch: 0.3, assemble: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    order: rng.pick(['ltr', 'ltr', 'random']),
    table: rng.chance(0.55), // with the others
    back: rng.pick(['accent', 'ink']),
    peek: rng.chance(0.6), // now and then one of the others turns up
    idx: rng.chance(0.7), // the glyph small in the corners
  }),

  buildUp(env) {
    const { from, takes } = flipsOf(env.cut)
    return standsAt(env, from(glyphCount(env.cut.text) - 1) + takes / 2, takes / 2)
  },

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, order, table, back, idx } = cut.params
    const { seed } = cut
    const rows = rowsOf(cut.text, isPort(env) ? 4 : 7)
    const cards = gridCells(rows)
    const n = cards.length
    if (!n) return null
    const per = longestOf(rows)
    const lines = rows.length + (table ? 2 : 0)
    const k = Math.min(
      (0.86 * W) / (1.16 * per - 0.16),
      ((table ? 0.86 : 0.7) * H) / (1.54 * lines - 0.16),
      0.26 * shortSide(env),
    )
    const [wide, high] = [1.16 * k, 1.54 * k]

    const deck = deckOf(sc, k, back)
    const { face, text, accent } = deck
    const brush = furniture(env, { font, align: 'center', track: 0 })

    if (table) drawDecoys(env, deck, { per, rows: rows.length, wide, high }, cut.params)

    const turns = cards.map(({ i }) => i)
    if (order === 'random') turns.sort((a, b) => r(seed, a, 31) - r(seed, b, 31))
    const { takes, ...flips } = flipsOf(cut)
    const boxes = cards.map(({ ch, i, across, down }) => {
      const turn = turns.indexOf(i)
      const from = flips.from(turn)
      const up = E.inOutCubic((lt - from) / takes)
      const backDown = E.inOutCubic(1.5 * pOut - (0.5 * turn) / n)
      const a = E.outCubic(ramp(lt, 0.02 * turn, 0.25)) * (1 - E.inCubic((pOut - 0.55) / 0.45))
      const [x, y] = [W / 2 + across * wide, H / 2 + down * high]
      const shown = drawCard(env, deck, x, y, Math.min(up, 1 - backDown), a)
      if (!shown) return null
      const card: Face = [shown.wide * shown.lift, 0, 0, shown.lift ** 2, x, y]
      if (idx && shown.wide > 0.3) {
        const corner = { size: 0.15 * k, color: accent, alpha: a }
        const [dx, dy] = [0.34 * k, 0.36 * TALL * k]
        printed(env, card, () => {
          brush.label(ch, -dx, -dy, corner)
          brush.label(ch, dx, dy, { ...corner, rot: 180 })
        })
      }
      const glyph = { text: ch, font, size: 0.6 * k, x: 0, y: 0, color: text, plate: face }
      return lyricOn(env, card, { ...glyph, ...carriedFrom(env, from + takes / 2) })
    })
    return boxes.reduce(unionBB, null) ?? boxAbout(W / 2, H / 2, per * wide, rows.length * high)
  },
})

const SPRINGS = 0.7 // open, seconds

const panelFills = (i: number): number => 0.12 + 0.035 * i

/** A strip folded in zigzag. */
interface Zigzag {
  /** A point of the frame, given along the strip and across it. */
  at: (along: number, across: number) => Point
  /** Where it lies across, and the height of a panel that lies flat. */
  middle: number
  tall: number
  /** Its folds, from end to end: where each lies along it, and half its height. */
  edges: { at: number; half: number }[]
}

/** The strip's shadow, and its panels, in turn in the light and in the shade; they fade in one by one. */
const drawPanels = (env: DrawEnv, { at, middle, tall, edges }: Zigzag, panel: string) => {
  const { sc, lt } = env
  const [lit, dim] = [shade(sc, panel, 0.1), shade(sc, panel, -0.32)]
  const brush = fadingBrush(env)
  const ghosts = gIn(env)
  const shadow = (off: number) => edges.map((e) => at(e.at + 0.06 * tall, middle + e.half + off * tall))
  brush.polys([[...shadow(0.07), ...shadow(0.02).reverse()]], darkOf(sc), 0.3)

  for (let j = 0; j < edges.length - 1; j++) {
    const [a, b] = [edges[j], edges[j + 1]]
    const there = ramp(lt, 0.03 * j, 0.2)
    const colour = b.half > a.half ? dim : lit
    const corners = [
      at(a.at, middle - a.half),
      at(b.at, middle - b.half),
      at(b.at, middle + b.half),
      at(a.at, middle + a.half),
    ]
    brush.polys([corners], colour, there, { ghosts })
    const crease = [corners[0], corners[3]]
    brush.stroke(crease, mix(colour, darkOf(sc), 0.4), Math.max(1, 0.0016 * shortSide(env)), there)
  }
}

/** A board on either end of the strip, in another colour than its panels. */
const drawCovers = (env: DrawEnv, { at, middle, tall, edges }: Zigzag, panel: string) => {
  const { sc, lt } = env
  const coloured = plateCol([sc.accent, sc.ink, sc.fg], sc)
  const cover = coloured === panel ? shade(sc, panel, -0.45) : coloured
  const thick = 0.09 * tall
  const boards = [edges[0], edges[edges.length - 1]].map(({ at: edge, half }, end) => {
    const reach = 1.16 * half
    return [...at(end ? edge : edge - thick, middle - reach), ...at(thick, 2 * reach)] as const
  })
  fadingBrush(env).rects(boards, cover, E.outCubic(ramp(lt, 0, 0.3)), { ghosts: gIn(env) })
}

/** A strip folded in zigzag springs open, a glyph on each panel, breathes, and folds shut as it leaves. */
export const accordion = layout({
  name: '蛇腹',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 2 && n <= 16,
  treat: 'safe',
  enterBias: { cut: 2, blur: 1, pop: 0.8, slice: 0.3, wipe: 0.4 },

  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fold: rng.range(26, 38), // of the panels at rest, degrees
    orient: isPort(input) && input.n <= 10 && rng.chance(0.7) ? 'v' : 'h',
    covers: rng.chance(0.7),
    plate: rng.pick(['ink', 'fg', 'accent']),
    breathe: rng.range(3, 7), // degrees
    start: rng.pick([1, -1]), // which of the folds come forward
  }),

  buildUp: (env) => Math.max(settled(SPRINGS), standsAt(env, panelFills(glyphCount(env.cut.text) - 1))),

  render(env) {
    const { W, H, cut, sc, fx, lt, ltb, pOut } = env
    const { font, fold, orient, covers, plate, breathe, start } = cut.params
    const port = isPort(env)
    const n = glyphCount(cut.text)
    if (!n) return null
    const vertical = orient === 'v' && port && n <= 10
    const rows = rowsOf(cut.text, vertical ? 10 : port ? 5 : 9)
    const per = longestOf(rows)

    const open = E.outBack((lt - 0.02) / SPRINGS, 1.25)
    const breath = breathe * fx.motion * clamp(lt / 0.8) * Math.sin(2.1 * ltb)
    const folded = fold + (1 - open) * (86 - fold) + breath + E.inCubic(pOut) * (88 - fold)
    const angle = clamp(folded, 2, 88.5) * DEG
    const [length, breadth] = vertical ? [0.82 * H, 0.5 * W] : [0.86 * W, (0.62 * H) / rows.length]
    const side = Math.min(length / (per * Math.cos(fold * DEG) + 0.5), breadth / 1.25, 0.3 * shortSide(env))
    const tall = 1.2 * side
    const wide = side * Math.cos(angle)
    /** Half a fold's height: every other one comes forward. */
    const halfOf = (edge: number) => {
      const forward = edge % 2 === (start > 0 ? 0 : 1)
      return (tall / 2) * (1 + (forward ? 0.13 : -0.13) * Math.sin(angle))
    }

    const wanted = { accent: [sc.accent, sc.ink], fg: [sc.fg, sc.ink], ink: [sc.ink, sc.fg] }[plate] ?? []
    const panel = plateCol(wanted, sc)
    const color = textOnPlate(panel, sc)

    const at = (along: number, across: number): Point => (vertical ? [across, along] : [along, across])
    const cells = gridCells(rows)
    const boxes = rows.flatMap((text, row) => {
      const count = [...text].length
      const middle = (vertical ? W : H) / 2 + (row - (rows.length - 1) / 2) * 1.3 * tall
      const first = (vertical ? H : W) / 2 - (count * wide) / 2
      const edges = Array.from({ length: count + 1 }, (_, e) => ({ at: first + e * wide, half: halfOf(e) }))
      const strip = { at, middle, tall, edges }
      drawPanels(env, strip, panel)
      if (covers) drawCovers(env, strip, panel)

      return cells
        .filter((cell) => cell.row === row && lt > 0.03 * cell.j)
        .map(({ ch, i, j }) => {
          const squeezed = Math.cos(angle)
          const nearer = (edges[j].half + edges[j + 1].half) / tall
          const [sx, sy] = at(squeezed, nearer)
          const face = [sx, 0, 0, sy, ...at(first + (j + 0.5) * wide, middle)] as const
          const glyph = {
            text: ch,
            font,
            size: Math.min(0.66 * side, 0.62 * tall),
            x: 0,
            y: 0,
            color,
            plate: panel,
          }
          return lyricOn(env, face, { ...glyph, ...carriedFrom(env, panelFills(i)) })
        })
    })
    return boxes.reduce(unionBB, null)
  },
})
