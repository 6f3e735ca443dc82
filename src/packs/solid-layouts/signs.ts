/** Signs of the street that show the lyric: framed in light bulbs, in running LEDs, on a lit billboard. */
import type { DrawEnv, FontKey, Picture, Point, Scheme } from '../../contract'
import { clamp, contrast, E, fitContrast, fmtTime, lerp, lum, mix, r, rgba, sum, TAU } from '../../core'
import {
  type Brush,
  box,
  boxAbout,
  cached,
  clipped,
  type Disc,
  darkOf,
  firstOK,
  fitted,
  flat,
  furniture,
  gIn,
  isPort,
  lightOf,
  lineNo,
  type Print,
  painted,
  pathDisc,
  placedPts,
  plateCol,
  plateHold,
  pointAt,
  presence,
  type Rect,
  radial,
  ramp,
  remaining,
  restBox,
  type Segment,
  shortSide,
  standsAt,
  styleFont,
  textOnPlate,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount } from '../../text'
import {
  beforeLeaving,
  carriedFrom,
  copySize,
  cutAfter,
  endOf,
  fadingBrush,
  roundedRect,
  sideCopy,
  travel,
} from './kit'
import { blockOfRows } from './rows'

/** How bright bulb i of n burns while the ring is on, 0 to 1. */
const burning = (env: DrawEnv, pattern: string, dir: number, ring: number, i: number, n: number): number => {
  const { ltb, beat } = env
  if (beat && beat.since < 0.12) return 1 // all light up
  if (pattern === 'alt') return (i + Math.floor(3 * ltb) + ring) % 2 ? 1 : 0.2
  if (pattern === 'wave') {
    const crest = 0.5 + 0.5 * Math.sin((3 * TAU * i) / n - 5 * ltb * dir + ring)
    return 0.2 + 0.8 * crest * crest
  }
  const place = (n + i * dir) % n
  return (place + 1 - ring - Math.floor(9 * ltb)) % 3 ? 0.18 : 1
}

/** Draws a ring of bulbs along an outline. They are switched on one after another, and off again. */
const drawBulbs = (
  env: DrawEnv,
  outline: readonly Point[],
  ring: number,
  radius: number,
  { colour, board, chase, dir }: { colour: string; board: string; chase: string; dir: number },
) => {
  const path = travel([...outline, outline[0]])
  const n = clamp(Math.round(path.length / (3.3 * radius)), 4, 140)
  const on = E.inOutCubic((env.lt - 0.1 - 0.1 * ring) / 0.6)
  const off = E.inCubic(env.pOut)
  const brush = fadingBrush(env)
  for (let i = 0; i < n; i++) {
    const { x, y } = path.at((i * path.length) / n)
    const lit = i / n < on && i / n >= off ? burning(env, chase, dir, ring, i, n) : 0
    if (lit > 0.5) brush.dots([[x, y, 2.1 * radius]], colour, 0.16 * lit)
    brush.dots([[x, y, radius]], mix(board, colour, lit ? lerp(0.3, 1, lit) : 0.22))
    if (lit > 0.5) brush.dots([[x - 0.25 * radius, y - 0.3 * radius, 0.35 * radius]], '#FFFFFF', 0.7 * lit)
  }
}

/** A board of w x h about the origin, with a tip at its right end (1) or at its left. */
const arrowPts = (w: number, h: number, dir: number): Point[] => {
  const x = (dir * w) / 2
  return [
    [-x, -h / 2],
    [x, -h / 2],
    [x, -0.62 * h],
    [x + (dir * h) / 2, 0],
    [x, 0.62 * h],
    [x, h / 2],
    [-x, h / 2],
  ]
}

// From the lyric to the edge of its board, × its size.
const PAD_X = 0.75
const PAD_Y = 0.62

/** The lyric and its height, the size of the `copy` under it, and the w x h of the board about both. */
const marqueeOf = (env: DrawEnv, font: FontKey, arrow: boolean, copy: string) => {
  const { W, H, cut } = env
  const port = isPort(env)
  const set = { text: blockOfRows(cut.text, port ? 5 : 8), font, track: 0.06, lead: 1.12, x: 0, y: 0 }
  const em = restBox({ ...set, size: 1 })
  const most = Math.min(
    0.24 * shortSide(env),
    ((arrow ? 0.8 : 0.9) * W) / (em.w + 2 * PAD_X),
    (0.8 * H) / (em.h + 2 * PAD_Y + (copy ? 0.3 : 0)),
  )
  const lyric = fitted(set, (arrow ? 0.62 : 0.72) * W, (port ? 0.36 : 0.42) * H, most)
  const { size } = lyric
  const high = em.h * size
  const small = Math.max(copySize(env), 0.16 * size)
  const [w, h] = [(em.w + 2 * PAD_X) * size, high + 2 * PAD_Y * size + (copy ? 1.8 * small : 0)]
  return { lyric, high, small, w, h }
}

/** The colours of a dark board, of its bulbs and their `second` ring, and of the lyric. */
const marqueeColours = (sc: Scheme) => {
  const board = lum(sc.bg) < 0.4 ? mix(sc.bg, sc.fg, 0.1) : darkOf(sc)
  const light = lightOf(sc)
  const bulbColour = firstOK([sc.accent, light, sc.accent2], (c) => contrast(c, board) >= 2, light)
  const second = contrast(sc.accent2 || bulbColour, board) > 2 ? sc.accent2 || bulbColour : bulbColour
  const reads = (c: string) => contrast(c, board) >= 3
  const textColour = firstOK([light, sc.fg, sc.accent], reads, textOnPlate(board, sc))
  return { board, bulbColour, second, textColour }
}

/** The lyric on a dark board, often an arrow, whose rim of light bulbs chases, blinks or waves. */
export const bulbs = layout({
  name: '電球サイン',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  emph: 1.3,
  treat: 'safe',
  enterBias: { cut: 1.8, flicker: 1.6, pop: 1.2, blur: 0.6, slice: 0.3, wipe: 0.4 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    shape: rng.pick(['board', 'board', 'arrow', 'double']),
    chase: rng.pick(['chase', 'chase', 'alt', 'wave']),
    dir: rng.pick([1, -1]), // which way the light runs, and the arrow points
    sub: rng.chance(0.6), // small print below the lyric
  }),

  render(env) {
    const { W, H, cut, sc, st, lt, pOut } = env
    const { font, shape, chase, dir, sub } = cut.params
    const short = shortSide(env)
    const arrow = shape === 'arrow' && !isPort(env)
    const copy = sub ? sideCopy(cut) : ''
    const { lyric, high, small, w, h } = marqueeOf(env, font, arrow, copy)
    const { size } = lyric
    const [cx, cy] = [W / 2 - (arrow ? (0.42 * h * dir) / 2 : 0), H / 2] // the tip needs room, too

    const left = remaining(env)
    const popped = E.outBack(lt / 0.35, 1.4) * (1 - 0.1 * E.inCubic(pOut))
    if (popped <= 0.01 || left <= 0) return null
    const { board, bulbColour, second, textColour } = marqueeColours(sc)

    const radius = clamp(0.075 * size, 4, 0.022 * short)
    const onBoard = (points: Point[], k = 1) => placedPts(points, cx, cy, 0, k * popped)
    const inside = (dx: number, dy: number, round: number) =>
      onBoard(roundedRect([dx - w / 2, dy - h / 2, w - 2 * dx, h - 2 * dy], round))
    const corner = 0.3 * size
    const outline = arrow ? onBoard(arrowPts(w, h, dir)) : inside(0, 0, corner)
    const brush = fadingBrush(env)
    brush.polys([placedPts(outline, 0.012 * short, 0.016 * short)], darkOf(sc), 0.3)
    brush.polys([outline], board, 1, { ghosts: gIn(env) })
    brush.stroke(outline, mix(board, bulbColour, 0.35), Math.max(1.5, 0.003 * short), 1, { close: true })
    if (env.pass === 'main') {
      const look = { board, chase, dir }
      const rim = 0.05 * corner
      const outer = arrow ? onBoard(arrowPts(w, h, dir), 0.93) : inside(rim, (rim * h) / w, corner - rim)
      drawBulbs(env, outer, 0, radius, { ...look, colour: bulbColour })
      const off = rim + 3.2 * radius // any nearer, and the two rings would lie on each other
      const inner = inside(off, off, corner - off / 2)
      if (shape === 'double') drawBulbs(env, inner, 1, radius, { ...look, colour: second })
    }

    const grown = Math.min(1, popped)
    const print = {
      size: size * grown,
      x: cx,
      y: cy - (copy ? 0.9 * small : 0),
      color: textColour,
      plate: board,
    }
    const shown = mainDraw(env, { ...lyric, ...print, noHold: plateHold(env) })
    if (copy) {
      const line = { font: styleFont(st, 'body'), track: 0.18, align: 'center', color: bulbColour } as const
      const text = cutAfter(copy, 28)
      const fitting = fitted({ ...line, text }, w - PAD_X * size, 1.2 * small, small * grown)
      const alpha = presence(env, E.outExpo, 0.3, 0.3)
      furniture(env).label(text, cx, cy + high / 2 + 0.1 * PAD_Y * size, { ...fitting, alpha })
    }
    return shown
  },
})

const BOARD = 0.94 // wide, × W

const onDot = (x: number, pitch: number): number => Math.round(x / pitch) * pitch

/** A tile of an LED panel: a dot of a colour, or the colour all around a hole. */
const ledTile = (kind: 'dot' | 'mask', colour: string, side: number): Picture =>
  cached(`led ${kind}|${colour}|${side}`, () =>
    painted(side, side, (pen) => {
      pen.fillStyle = colour
      if (kind === 'mask') pen.rect(0, 0, side, side)
      pathDisc(pen, side / 2, side / 2, (kind === 'mask' ? 0.37 : 0.33) * side)
      pen.fill('evenodd')
    }),
  )

/** An LED panel that is switched on: `write` draws on it, and shows only in its dots, `pitch` apart. */
const ledPanel = <R>(
  env: DrawEnv,
  panel: Rect,
  pitch: number,
  ground: string,
  light: string,
  write: () => R,
): R => {
  const [x, y, w, h] = panel
  const { ctx, scale } = env
  const left = remaining(env)
  const side = Math.max(3, Math.round(pitch * scale))
  const cover = (kind: 'dot' | 'mask', colour: string) => {
    if (env.pass !== 'main') return
    const dots = ctx.createPattern(ledTile(kind, colour, side), 'repeat')!
    dots.setTransform({ a: pitch / side, d: pitch / side, e: x, f: y })
    env.rect(x, y, w, h, dots, left, false)
  }
  env.rect(x, y, w, h, ground, left, false)
  cover('dot', mix(ground, light, 0.13))
  const written = clipped(ctx, x, y, w, h, write)
  cover('mask', ground)
  return written
}

const RIM = 0.2 // of the board, × the lyric's size
const CROSSES = 1.5 // seconds, the least in which a letter can be read as it runs over the panel

/** The lyric on the board, and its times: it slides in and out, or where it doesn't fit it scrolls. */
const messageOf = (env: DrawEnv, font: FontKey) => {
  const { W, cut } = env
  const short = shortSide(env)
  const set = { text: flat(cut.text), font, track: 0.08 }
  const em = widthOf({ ...set, size: 100 }) / 100
  // By the open panel: by one that is still opening, it would begin to scroll and then jump.
  const panels = (glyphSize: number) => (em * glyphSize) / (BOARD * W - 2 * RIM * glyphSize)
  const fits = (glyphSize: number) => panels(glyphSize) <= 0.94
  const spanning = (0.9 * 0.9 * W) / Math.max(0.5, em)
  const wanted = clamp(spanning, 0.1 * short, 0.2 * short)
  // In a short cut a long lyric would rush through unread, and frozen only a part of it would show: there
  // it is set small enough to stand.
  const rushes = CROSSES * panels(wanted) > cut.dur - cut.outDur
  const size = !fits(wanted) && (rushes || cut.frozen) ? spanning : wanted
  const long = em * size
  const period = long + 2 * size
  return {
    lyric: { ...set, size },
    long,
    rim: RIM * size,
    fits: fits(size),
    arrives: clamp(0.28 * cut.dur, 0.35, 0.9),
    leaves: Math.max(0.2, cut.outDur || 0.3),
    period,
    speed: Math.max(0.35 * W, period / Math.max(0.8, 0.9 * cut.dur)),
  }
}

/** Where the lyric's middle is on a panel from `left` to `right`; of two copies the newer one comes first. */
const messageXs = (
  env: DrawEnv,
  message: ReturnType<typeof messageOf>,
  left: number,
  right: number,
): number[] => {
  const { W, cut, lt, ltb, pace } = env
  const { long, fits, arrives, leaves, period, speed } = message
  if (fits) {
    const takes = Math.max(leaves, cut.outDur * pace) // it goes with the exit, which is never hurried
    const gone = cut.frozen ? 0 : E.inCubic(1 + (lt - endOf(env)) / takes)
    return [lerp(right + long / 2, W / 2, E.outCubic(lt / arrives)) - gone * (W / 2 - left + long / 2)]
  }
  const run = ltb * speed
  const newest = right - (run % period) + long / 2
  const olderShows = run >= period && newest - period + long / 2 > left
  return olderShows ? [newest, newest - period] : [newest]
}

/** The frame opens sideways: so many modules with a seam between them and a bolt in each corner. */
const drawModules = (env: DrawEnv, frame: Rect, rim: number, mods: number) => {
  const { W, sc } = env
  const [left, top, wide, high] = frame
  const colour = mix(darkOf(sc), sc.sub, lum(sc.bg) < 0.4 ? 0.25 : 0.2)
  const within = (x: number) => Math.abs(x - W / 2) < wide / 2
  const edges = Array.from({ length: mods + 1 }, (_, i) => W / 2 + (i / mods - 0.5) * BOARD * W)
  const seams = edges.slice(1, -1).filter(within)
  const bolts = [...edges.slice(1).map((x) => x - 0.6 * rim), ...edges.slice(0, -1).map((x) => x + 0.6 * rim)]
    .filter(within)
    .flatMap((x) => [top + 0.5 * rim, top + high - 0.5 * rim].map((y): Disc => [x, y, 0.14 * rim]))
  const brush = fadingBrush(env)
  brush.rects([[left, top, wide, high, 0.6 * rim]], colour)
  brush.rects(
    seams.map((x) => [x - 1, top, 2, high]),
    mix(colour, '#000000', 0.35),
  )
  brush.dots(bolts, mix(colour, lightOf(sc), 0.3))
}

/** The line's number and time run along a strip, which has `run` so far, from dot to dot. */
const writeInfo = (env: DrawEnv, strip: Rect, pitch: number, run: number, print: Print) => {
  const { cut, lt } = env
  const [left, top, wide, high] = strip
  const copy = sideCopy(cut)
  const told = [`LINE ${lineNo(cut)}`, fmtTime(cut.start), ...(copy.startsWith('No.') ? [] : [copy])]
  const text = `${told.join('  ◆  ')}   ◆   `
  const brush = fadingBrush(env, { ...print, size: 0.72 * high, track: 0.1 })
  const period = brush.widthOf(text)
  const alpha = E.outExpo(ramp(lt, 0.2, 0.3))
  for (let k = 0; k < 4; k++) {
    const x = onDot(left - (run % period) + k * period, pitch)
    if (x <= left + wide) brush.label(text, x, top + high / 2, { alpha })
  }
}

/** The panel's ground, and what its dots light up in: for the lyric, and a `second` colour for the strip. */
const ledColours = (sc: Scheme, col: string) => {
  const ground = mix(darkOf(sc), '#000000', 0.5)
  const light = lightOf(sc)
  const first = { fg: light, accent2: sc.accent2, accent: sc.accent }[col]
  const reads = (c: string) => contrast(c, ground) >= 3
  const picked = firstOK([first, sc.accent, light], reads, '#FFFFFF')
  // Dots show less than half of a letter: in a light scheme's dark accent it would sink into the panel.
  const color = fitContrast(picked, ground, 5)
  const second = firstOK([sc.accent2, sc.accent, light], (c) => c !== picked && reads(c), light)
  return { ground, color, second }
}

/**
 * The lyric runs in on an LED board of bolted modules; one that is too long for it runs through, if there is
 * time.
 */
export const ledScroll = layout({
  name: '電光掲示板',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 24,
  portrait: 1.1,
  treat: false,
  enterBias: {
    cut: 4,
    flicker: 0.8,
    type: 0.4,
    blur: 0.2,
    slice: 0.1,
    wipe: 0.2,
    assemble: 0.1,
    scramble: 0.3,
  },

  plan: (rng, _input, style) => ({
    font: rng.pick(['dot', 'dot', ...fontsOf(style, ['display', 'body'])]),
    col: rng.pick(['accent', 'accent', 'fg', 'accent2']),
    info: rng.pick(['top', 'bottom', 'none', 'bottom']), // a strip with the line's number and time
    mods: rng.int(3, 6), // modules across
    y: rng.pick([0.5, 0.5, 0.42, 0.58]), // × H
  }),

  buildUp(env) {
    const { fits, arrives, leaves, long, speed } = messageOf(env, env.cut.params.font)
    return fits ? beforeLeaving(env, arrives, leaves) : long / speed
  },

  render(env) {
    const { W, H, cut, sc, lt, ltb } = env
    const { font, col, info, mods, y } = cut.params
    if (!glyphCount(cut.text)) return null
    const message = messageOf(env, font)
    const { lyric, rim } = message
    const { size } = lyric
    const pitch = size / 9.5

    const [panelH, stripH] = [1.36 * size, info === 'none' ? 0 : 0.56 * size]
    const gap = stripH ? 0.6 * rim : 0
    const high = panelH + stripH + gap + 2 * rim
    const top = H * y - high / 2
    const open = E.outCubic(lt / 0.35)
    const wide = BOARD * W * open
    drawModules(env, [(W - wide) / 2, top, wide, high], rim, mods)
    const [left, inner] = [(W - wide) / 2 + rim, wide - 2 * rim]
    if (open < 0.05 || inner <= 2) return null

    const { ground, color, second } = ledColours(sc, col)
    const panelY = top + rim + (info === 'top' ? stripH + gap : 0)
    const look = { ...lyric, y: panelY + panelH / 2, color, plain: true, noHold: true }
    const shown = ledPanel(env, [left, panelY, inner, panelH], pitch, ground, color, () =>
      messageXs(env, message, left, left + inner)
        .map((x) => mainDraw(env, { ...look, x: onDot(x, pitch) }))
        .find(Boolean),
    )
    if (stripH && env.pass === 'main') {
      const strip: Rect = [left, info === 'top' ? top + rim : panelY + panelH + gap, inner, stripH]
      const write = () => writeInfo(env, strip, pitch, 2.2 * size * ltb, { font, color: second })
      ledPanel(env, strip, pitch, ground, second, write)
    }
    if (!shown) return boxAbout(W / 2, H * y, BOARD * W, high)
    return box(Math.max(left, shown.x0), panelY, Math.min(left + inner, shown.x1), panelY + panelH)
  },
})

/** How bright lamp i burns: switched on in turn, it flickers first. */
const lampAt = ({ cut, lt, step, pOut }: DrawEnv, i: number): number => {
  const since = lt - 0.15 - 0.12 * i
  if (since < 0) return 0
  const flickers = since < 0.25 && r(cut.seed, i, step, 7) >= 0.55
  return (flickers ? 0.1 : 1) * (1 - E.inCubic(1.6 * pOut - 0.12 * i))
}

/** The posts, the brace between them and the railed catwalk that a billboard stands on. */
const drawScaffold = (env: DrawEnv, [x, y, w, h]: Rect, ground: number, steel: string, a: number) => {
  const brush = furniture(env).fainter(a)
  const line = Math.max(1.2, 0.0025 * shortSide(env))
  const [left, right] = [x + 0.22 * w, x + 0.78 * w]
  const below = ground - y - h
  const [high, low] = [y + h + 0.25 * below, ground - 0.1 * below]
  const deck = y + 1.1 * h
  const rail = deck - 0.07 * h
  const posts = [left, right].map((at): Rect => [at - (0.035 * w) / 2, y + h, 0.035 * w, below])
  const brace: Segment[] = [
    [left, high, right, low],
    [right, high, left, low],
  ]
  const railing = Array.from({ length: 11 }, (_, i): Segment => {
    const at = x + w * (0.04 + (0.92 * i) / 10)
    return [at, rail, at, deck]
  })
  brush.rects([...posts, [x + 0.04 * w, deck, 0.92 * w, 0.025 * h]], steel)
  brush.segs(brace, steel, line)
  brush.segs([...railing, [x + 0.04 * w, rail, x + 0.96 * w, rail]], steel, line, 0.8)
  brush.segs([[0.03 * env.W, ground, 0.97 * env.W, ground]], env.sc.sub, line, 0.5)
}

/** Where lamp i of so many stands, under the board. */
const lampPlace = ([x, y, w, h]: Rect, i: number, lamps: number): Point => [
  x + (w * (i + 0.5)) / lamps,
  y + 1.06 * h,
]

/** Cones of light swing over the board, each as bright as its lamp is `lit`, and brighten all of it. */
const drawCones = (env: DrawEnv, brush: Brush, board: Rect, lit: number[], sweep: number, colour: string) => {
  const { ctx, ltb } = env
  const [x, y, w, h] = board
  const lamps = lit.length
  clipped(ctx, x, y, w, h, () => {
    for (const [i, level] of lit.entries()) {
      if (level <= 0.01) continue
      const [lampX, lampY] = lampPlace(board, i, lamps)
      const [ex, ey] = pointAt(lampX, lampY, -90 + sweep * Math.sin(0.8 * ltb + 1.7 * i), 1.25 * h)
      const half = (0.75 * w) / lamps
      const cone: Point[] = [
        [lampX - 0.02 * w, lampY],
        [ex - half, ey],
        [ex + half, ey],
        [lampX + 0.02 * w, lampY],
      ]
      const light = radial(ctx, lampX, lampY, 1.2 * h, [
        [0, rgba(colour, 0.95 * level)],
        [0.6, rgba(colour, 0.6 * level)],
        [1, rgba(colour, 0)],
      ])
      env.poly(cone, light, 1, false)
    }
    const mean = sum(lit) / lamps
    brush.rects([board], colour, 0.55 * mean)
  })
}

/** The lamps under a board, and the cones of light that they swing over its face. */
const drawLamps = (
  env: DrawEnv,
  board: Rect,
  { lamps, sweep }: { lamps: number; sweep: number },
  { colour, steel }: { colour: string; steel: string },
  a: number,
) => {
  const [, y, , h] = board
  const brush = furniture(env).fainter(a)
  const lit = Array.from({ length: lamps }, (_, i) => lampAt(env, i))
  if (env.pass === 'main') drawCones(env, brush, board, lit, sweep, colour)
  const places = lit.map((_, i) => lampPlace(board, i, lamps))
  const arms = places.map(([lampX, lampY]): Segment => [lampX, y + 1.1 * h, lampX, lampY + 0.02 * h])
  const heads = places.map(([lampX, lampY]): Point[] => [
    [lampX - 0.05 * h, lampY + 0.03 * h],
    [lampX + 0.05 * h, lampY + 0.03 * h],
    [lampX + 0.035 * h, lampY - 0.03 * h],
    [lampX - 0.035 * h, lampY - 0.03 * h],
  ])
  const lenses = places
    .filter((_, i) => lit[i] > 0.5)
    .map(([lampX, lampY]): Disc => [lampX, lampY - 0.03 * h, 0.025 * h])
  brush.segs(arms, steel, 1.5 * Math.max(1.2, 0.0025 * shortSide(env)))
  brush.polys(heads, steel)
  brush.dots(lenses, lightOf(env.sc))
}

/** The colour of the board's face. On a light ground, it is whatever stands out. */
const posterColour = (sc: Scheme, face: string): string => {
  const shows = (c: string) => contrast(c, sc.bg) >= 1.8
  const white = mix(lightOf(sc), sc.accent, 0.06)
  const atNight = face === 'accent' ? plateCol([sc.accent, sc.ink], sc) : white
  return lum(sc.bg) > 0.55 ? firstOK([sc.accent, sc.ink, sc.fg], shows, sc.fg) : atNight
}

const POSTED = 0.3 // seconds into the cut

/** The lyric on a roadside billboard; its lamps flicker on and throw swinging cones of light up the face. */
export const billboard = layout({
  name: '看板',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  enterBias: { cut: 1.6, flicker: 1.5, blur: 1, pop: 0.8, slice: 0.4, wipe: 0.6 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    face: rng.pick(['light', 'light', 'accent']),
    lamps: rng.int(3, 4),
    sweep: rng.range(8, 16), // of the light, degrees to either side
    tag: rng.chance(0.7), // the line's number and time
  }),

  buildUp: (env) => standsAt(env, POSTED),

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, face, tag } = cut.params
    const port = isPort(env)
    const w = (port ? 0.86 : 0.72) * W
    const h = Math.min((port ? 0.3 : 0.42) * H, w / 2)
    const x = (W - w) / 2
    const y = ((port ? 0.3 : 0.16) + 0.08 * (1 - E.outCubic(lt / 0.55)) + 0.05 * E.inCubic(pOut)) * H
    const there = presence(env, E.outCubic, 0.35)
    const steel = mix(darkOf(sc), sc.sub, 0.35)
    const plate = posterColour(sc, face)
    const textColour = textOnPlate(plate, sc)

    const board: Rect = [x, y, w, h]
    const brush = furniture(env).fainter(there)
    drawScaffold(env, board, 0.94 * H, steel, there)
    brush.rects([[x - 0.015 * w, y - 0.015 * w, 1.03 * w, h + 0.03 * w]], steel)
    brush.rects([board], mix(plate, darkOf(sc), 0.28), 1, { ghosts: gIn(env) })

    drawLamps(env, board, cut.params, { colour: plate, steel }, there)

    if (tag) {
      const small = Math.max(0.8 * copySize(env), 0.05 * h)
      const print = { size: small, track: 0.2, color: textColour, alpha: 0.7 }
      brush.label(`No.${lineNo(cut)}`, x + 0.025 * w, y + 1.1 * small, print)
      brush.label(fmtTime(cut.start), x + 0.975 * w, y + 1.1 * small, { ...print, align: 'right' })
    }
    const text = blockOfRows(cut.text, port ? 5 : 9)
    const set = {
      text,
      font,
      track: 0.04,
      lead: 1.1,
      x: W / 2,
      y: y + (tag ? 0.53 : 0.5) * h,
      color: textColour,
      plate,
    }
    const lyric = fitted(set, 0.84 * w, 0.66 * h, 0.6 * h)
    return mainDraw(env, { ...lyric, ...carriedFrom(env, POSTED) }) ?? box(x, y, x + w, y + h)
  },
})
