/** The lyric in the pictures of a story: a speech balloon, comic panels, a strip of film. */
import type { DrawEnv, FontKey, Point } from '../../contract'
import { clamp, DEG, E, lerp, r, smooth, sum, wordSpaced } from '../../core'
import { clipHalf, type Polygon } from '../../glyphs'
import {
  accentOn,
  arcPts,
  arrivalOf,
  box,
  brk,
  clipped,
  clippedTo,
  cross,
  ellipsePts,
  fitted,
  flat,
  frameAxis,
  furniture,
  isPort,
  miAt,
  pivoted,
  placedPts,
  pointAt,
  ramp,
  ray,
  remaining,
  restBox,
  shortSide,
  splitK,
  textOnPlateTwoTone,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, textPattern, unionBB } from '../../text'

/**
 * A balloon about the origin, its tail below it at one side (1: right). The first point is the tail's tip.
 */
const balloonPts = (oval: boolean, w: number, h: number, em: number, side: number): Point[] => {
  const tip: Point = [0.36 * w * side, h / 2 + 0.75 * em]
  if (oval) {
    // The tail takes the place of three of the oval's 56 corners.
    const step = 360 / 56
    const foot = 90 - 4 * step * side // degrees
    return [tip, ...ellipsePts(0, 0, w / 2, h / 2, 0, foot + 2 * step, foot + 54 * step, 52)]
  }
  const radius = Math.min(0.42 * h, 0.9 * em)
  const corner = (sx: number, sy: number, from: number) =>
    arcPts(sx * (w / 2 - radius), sy * (h / 2 - radius), radius, from, from + 90, 6)
  const foot = 0.2 * w * side
  const half = Math.min(0.55 * em, 0.18 * w) / 2
  return [
    tip,
    [foot - half, h / 2],
    ...corner(-1, 1, 90),
    ...corner(-1, -1, 180),
    ...corner(1, -1, 270),
    ...corner(1, 1, 0),
    [foot + half, h / 2],
  ]
}

/** A balloon's middle and measures, the size of its lyric, and the side of its tail (1: right). */
interface Balloon {
  x: number
  y: number
  w: number
  h: number
  size: number
  tail: number
}

/** A cloud of thought, and three dots that trail off it where a tail would be. */
const drawCloud = (env: DrawEnv, { x, y, w, h, size, tail }: Balloon) => {
  const { sc } = env
  const cloud = Array.from({ length: 22 }, (_, i): Point => {
    const [dx, dy] = pointAt(0, 0, (i * 360) / 22, i % 2 ? 1.08 : 0.97)
    return [x + (dx * w) / 2, y + (dy * h) / 2]
  })
  const trail = [0.45, 0.85, 1.15].map((far, i) => {
    const [dx, dy] = [0.34 * w + 0.8 * far * size, h / 2 + 0.75 * far * size]
    return [x + tail * dx, y + dy, 1.4 * [0.2, 0.12, 0.07][i] * size] as const
  })
  env.blob(cloud, sc.ink, 1, false)
  furniture(env).dots(trail, sc.ink)
}

/** Three strokes shoot off the upper corner that lies opposite the tail. */
const drawCornerStrokes = (env: DrawEnv, { x, y, w, h, size, tail }: Balloon, width: number) => {
  const { sc, lt } = env
  const long = 0.45 * size * E.outExpo(ramp(lt, 0.2, 0.2) * remaining(env))
  const [cx, cy] = [x - tail * (w / 2 + 0.05 * size), y - h / 2 - 0.05 * size]
  const strokes = [-27, 0, 27].map((turn) => {
    const far = 0.25 * size + long * (turn ? 0.9 : 1.2)
    return ray(cx, cy, -90 - 45 * tail + turn, 0.25 * size, far)
  })
  if (long > 0) furniture(env).segs(strokes, sc.accent, width)
}

/** The lyric in a speech or thought balloon that pops out of its tail. */
export const bubble = layout({
  name: '吹き出し',
  tags: ['pop', 'emotional'],
  w: 0.9,
  fits: (n) => n <= 20,
  enterBias: { pop: 2, drop: 1.4, spin: 0.5 },
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    shape: rng.pick(['round', 'ellipse', 'thought', 'round']),
    style: rng.pick(['fill', 'outline', 'fill']),
    tail: rng.pick([1, -1]), // right or left
    off: rng.range(-0.05, 0.05), // from the middle, × W
    tilt: rng.range(-3, 3), // degrees
    burst: rng.chance(0.6), // three strokes off the corner
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { font, shape, style, tail, off, tilt, burst } = cut.params
    const port = isPort(env)
    const oval = shape !== 'round'
    const thought = shape === 'thought'
    const filled = thought || style === 'fill'
    const n = glyphCount(cut.text)
    const text = brk(cut.text, oval && !port && n >= 5 ? Math.max(3, Math.ceil(n / 2)) : port ? 6 : 10)
    const color = filled ? textOnPlateTwoTone(sc.ink, sc) : sc.fg
    const set = { text, font, track: 0.02, lead: 1.2, x: 0, y: 0, color, plate: filled ? sc.ink : undefined }
    const lyric = fitted(set, (port ? 0.62 : oval ? 0.5 : 0.6) * W, 0.32 * H, 0.15 * shortSide(env))
    const { size } = lyric
    const block = restBox(lyric)
    const w = oval ? 1.34 * block.w + 1.1 * size : block.w + 1.2 * size
    const h = oval ? 1.3 * block.h + size : block.h + 0.95 * size
    const room = Math.max(0, 0.48 * W - 0.54 * w) // to either side: further off, it would leave the frame
    const [x, y] = [W / 2 + clamp(off * W, -room, room), H / 2 - 0.3 * size]
    Object.assign(lyric, { x, y: y + 0.02 * size })

    const balloon = { x, y, w, h, size, tail }
    const popped = E.outBack(ramp(lt, 0, 0.32), 1.7) * (1 - E.inCubic(1.2 * pOut))
    const outline = placedPts(balloonPts(oval, w, h, size, tail), x, y)
    const pivot: Point = thought ? [x, y] : outline[0]
    const width = Math.max(3, 0.05 * size)
    const brush = furniture(env)
    const shown = pivoted(ctx, pivot, 3 * tilt * (1 - popped), Math.max(0.001, popped), () => {
      if (thought) drawCloud(env, balloon)
      else if (filled) brush.polys([outline], sc.ink)
      else brush.stroke(outline, sc.fg, width, 1, { close: true })
      return mainDraw(env, lyric)
    })

    if (burst) drawCornerStrokes(env, balloon, width)
    return shown ?? box(x - w / 2, y - h / 2, x + w / 2, y + h / 2)
  },
})

interface Panel {
  corners: Polygon
  /** Its narrower end, in the direction in which the page is read. */
  along: number
}

/**
 * Panels on one page, as long as their shares say: from the top of a tall page, else from the right or the
 * left.
 */
const panelsOf = (env: DrawEnv, shares: number[], slant: number, fromRight: boolean): Panel[] => {
  const { W, H } = env
  const tall = isPort(env)
  const margin = 0.05 * shortSide(env)
  const gutter = 0.028 * shortSide(env)
  const page = frameAxis({ cw: W - 2 * margin, ch: H - 2 * margin }, tall ? 'y' : 'x', fromRight)
  const { length, breadth } = page
  const total = sum(shares)
  const lean = Math.min((Math.tan(slant * DEG) * breadth) / 2, (0.18 * length) / shares.length)
  const point = (along: number, across: number): [number, number] => {
    const [x, y] = page.point(along, across)
    return [margin + x, margin + y]
  }

  let end = 0
  const ends = [0, ...shares.map((share) => (end += (share / total) * length))]
  /** Where divider i begins and ends, moved by half a gutter. The page's own edges are straight. */
  const divider = (i: number, aside: number) => {
    if (!i || i === shares.length) return [ends[i], ends[i]]
    const leaning = i % 2 ? lean : -lean
    return [ends[i] + aside + leaning, ends[i] + aside - leaning]
  }
  return shares.map((_, i) => {
    const [a0, a1] = divider(i, gutter / 2)
    const [b0, b1] = divider(i + 1, -gutter / 2)
    const corners = [point(a0, 0), point(b0, 0), point(b1, breadth), point(a1, breadth)]
    return { corners, along: Math.min(b0 - a0, b1 - a1) }
  })
}

/** What is there of a panel that is uncovered in reading direction. */
const uncovered = (corners: Polygon, e: number, tall: boolean, fromRight: boolean): Polygon => {
  if (e >= 1) return corners
  const places = corners.map(([x, y]) => (tall ? y : x))
  const [lo, hi] = [Math.min(...places), Math.max(...places)]
  const [nx, ny] = tall ? [0, 1] : [1, 0]
  return fromRight
    ? clipHalf(corners, nx, ny, lerp(hi, lo, e), 1)
    : clipHalf(corners, nx, ny, lerp(lo, hi, e), -1)
}

/** The text as it comes out largest: in columns where the room is high, and in two lines where that helps. */
const setInPanel = (chunk: string, font: FontKey, w: number, h: number, most: number) => {
  const vertical = h > 1.25 * w && !wordSpaced(chunk)
  const set = { font, vertical, lead: vertical ? 1.3 : 1.15 }
  const text = vertical ? flat(chunk) : chunk
  const n = glyphCount(text)
  const whole = fitted({ ...set, text }, w, h)
  const halves = n < 4 ? whole : fitted({ ...set, text: brk(text, Math.ceil(n / 2)) }, w, h)
  const better = halves.size > 1.15 * whole.size ? halves : whole
  return { ...better, size: Math.min(better.size, most) }
}

/** Lines from all around towards a point, as far as `near` from it. */
const drawFocus = (env: DrawEnv, x: number, y: number, near: number, far: number, colour: string) => {
  const { seed } = env.cut
  const brush = furniture(env)
  for (let i = 0; i < 48; i++) {
    const angle = (i / 48 + 0.01 * r(seed, i, 61)) * 360
    const line = ray(x, y, angle, near * (1 + 0.5 * r(seed, i, 62)), far)
    brush.segs([line], colour, 1 + 2.5 * r(seed, i, 63), 0.22 * remaining(env))
  }
}

const panelTexts = ({ cut }: DrawEnv<{ chunks: string[] }>): string[] =>
  cut.params.chunks.length ? cut.params.chunks : splitK(cut.text, 2, { atLeast: 2 })

const WIPE = 0.3 // seconds that uncover a panel

/** When panel i begins to show, and the `mi` of its text. */
const panelTimes = (env: DrawEnv, i: number) => {
  const from = 0.06 + 0.16 * i
  return { from, mi: miAt(env, from + 0.08) }
}

/** The lyric in two or three slanted comic panels, one of them dark, with focus lines or screen tone. */
export const panels = layout({
  name: 'コマ割り',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 18,
  emph: 1.4,
  enterBias: { pop: 1.4, zoom: 1.3, slice: 1.2 },
  busy: true,
  treat: 'safe',

  plan: (rng, { text, n }, style) => ({
    chunks: splitK(text, n >= 6 ? 3 : 2, { atLeast: 2 }),
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    acc: rng.int(0, 2), // the dark panel
    fx: rng.pick(['focus', 'tone', 'focus', 'none']),
    slant: rng.range(5, 11), // degrees
    widths: [rng.range(0.8, 1.25), rng.range(0.8, 1.25), rng.range(0.8, 1.25)], // × the panels' shares
  }),

  buildUp(env) {
    const { from, mi } = panelTimes(env, panelTexts(env).length - 1)
    return Math.max(from + WIPE, arrivalOf(env, mi))
  },

  render(env) {
    const { ctx, W, H, cut, sc, lt } = env
    const { font, acc, fx, slant, widths } = cut.params
    const texts = panelTexts(env)
    const k = texts.length
    const tall = isPort(env)
    const short = shortSide(env)
    const left = remaining(env)
    const brush = furniture(env).fainter(left)
    const margin = 0.05 * short

    const shares = texts.map((text, i) => Math.sqrt(glyphCount(text) + 2) * (widths[i % 3] ?? 1))
    // From the right, an English sentence would read backwards.
    const fromRight = !tall && !wordSpaced(cut.text)
    const boxes = panelsOf(env, shares, slant, fromRight).map(({ corners, along }, i) => {
      const [w, h] = tall ? [W - 2 * margin, along] : [along, H - 2 * margin]
      const lyric = setInPanel(texts[i], font, Math.max(10, 0.8 * w), Math.max(10, 0.8 * h), 0.24 * short)
      const { from, mi } = panelTimes(env, i)
      const shape = uncovered(corners, E.inOutCubic(ramp(lt, from, WIPE)), tall, fromRight)
      if (shape.length < 3) return null
      const [x, y] = [0, 1].map((axis) => sum(corners.map((corner) => corner[axis])) / 4)

      const dark = i === acc % k
      const color = dark ? textOnPlateTwoTone(sc.ink, sc) : sc.fg
      if (dark) brush.polys([shape], sc.ink)
      clippedTo(ctx, shape, () => {
        if (dark && fx === 'focus') {
          const { vertical, size } = lyric
          const long = vertical ? glyphCount(lyric.text) * size : widthOf(lyric)
          const near = (vertical ? 0.9 : 0.75) * size + 0.35 * long
          drawFocus(env, x, y, near, Math.hypot(w, h), color)
        }
        if (!dark && fx === 'tone' && i === (acc + 1) % k) {
          const tone = textPattern(ctx, 'dots', sc.sub, null, 0.12 * short, env.scale)
          env.poly(shape, tone, 0.3 * left, false)
        }
      })
      brush.stroke(shape, sc.fg, Math.max(3, 0.0065 * short), 1, { close: true })
      return clippedTo(ctx, shape, () =>
        mainDraw(env, { ...lyric, x, y, color, plate: dark ? sc.ink : undefined, mi }),
      )
    })
    return boxes.reduce(unionBB, null) ?? box(margin, margin, W - margin, H - margin)
  },
})

/** What an empty frame of a film shows before the picture begins: a cross, a circle and a number. */
const drawLeader = (
  env: DrawEnv,
  x: number,
  y: number,
  radius: number,
  font: FontKey,
  digit: string,
  a: number,
) => {
  const { sc } = env
  const brush = furniture(env, { font, size: 1.1 * radius, align: 'center' }).fainter(a)
  brush.rings([[x, y, radius]], sc.sub, 1.5, 0.5)
  brush.segs(cross(x, y, 1.4 * radius), sc.sub, 1.2, 0.4)
  brush.label(digit, x, y, { track: 0, alpha: 0.6 })
}

/** What the strip's three pictures show: a single piece stands in the middle one. */
const picturesOf = ({ cut }: DrawEnv<{ chunks: string[] }>): string[] => {
  const chunks = cut.params.chunks.length ? cut.params.chunks : [cut.text]
  return chunks.length === 1 ? ['', chunks[0], ''] : [...chunks, ''].slice(0, 3)
}

const SLIDE = 0.6 // seconds
const PICTURE_WAIT = 0.15

/** The strip along the frame's long side: its measures, and where its middle picture is by now. */
const filmOf = (env: DrawEnv<{ dir: number }>) => {
  const { W, H, cut, lt, ltb, pOut } = env
  const { length, breadth, point, rect } = frameAxis({ cw: W, ch: H }, isPort(env) ? 'y' : 'x')
  const along = Math.min((0.88 * length) / 3.2, 0.62 * 1.3 * breadth) // a picture's length on the strip
  const across = along / 1.3
  const band = across / 0.72
  const margin = (band - across) / 4 // from the strip's edge to the middle of its holes
  const pitch = 1.08 * along

  const arrived = E.outExpo(ramp(lt, 0, SLIDE))
  const slid = (1 - arrived) * 0.9 * length - E.inExpo(pOut) * 1.4 * length
  const creep = (ltb / env.pace - cut.dur / 2) * 0.03 * shortSide(env)
  const middle = length / 2 + cut.params.dir * (slid + creep)
  const alpha = 1 - smooth(0.55, 1, pOut)
  const printed = clamp(2 * arrived - 1) // the alpha of what is printed on it
  /** A rectangle `l` long and `b` broad, whose middle is `off` the strip's middle line. */
  const centred = (at: number, off: number, l: number, b: number) =>
    rect(at - l / 2, breadth / 2 + off - b / 2, l, b)
  return { length, breadth, point, centred, along, across, band, margin, pitch, middle, alpha, printed }
}

type Film = ReturnType<typeof filmOf>

/** The bare strip, with a row of holes along either edge. */
const drawStock = (env: DrawEnv, film: Film, colour: string) => {
  const { length, band, margin, middle, alpha, centred } = film
  const hole = 0.11 * band
  const start = middle - 0.8 * length
  const holes = Array.from({ length: 120 }, (_, i) => start + (i + 0.5) * hole)
    .filter((at) => at > -hole && at < length + hole && at < middle + 0.8 * length)
    .flatMap((at) =>
      [-1, 1].map((side) => {
        const off = side * (band / 2 - margin)
        return [...centred(at, off, 0.55 * hole, 0.72 * hole), 0.25 * 0.55 * hole] as const
      }),
    )
  const brush = furniture(env).fainter(alpha)
  brush.rects([centred(middle, 0, 1.6 * length, band)], colour)
  brush.rects(holes, env.sc.bg)
}

/** The pictures' numbers, turned into the gaps: along the edge the pictures would cover them. */
const drawEdgeCodes = (env: DrawEnv, film: Film, ground: string) => {
  const { cut, sc } = env
  const { breadth, across, margin, pitch, middle, alpha, printed, point } = film
  const tall = isPort(env)
  const color = accentOn({ ...sc, bg: ground, fg: textOnPlateTwoTone(ground, sc) }, 2)
  const size = Math.max(10, 0.9 * margin)
  const brush = furniture(env, { size, align: 'center', track: 0 }).fainter(alpha)
  const edge = 0.38 * across
  for (let i = -2; i <= 2; i++) {
    const [x, y] = point(middle + (i - 0.5) * pitch, breadth / 2 + (tall ? edge : -edge))
    const text = `▸${12 + i + cut.index}${i % 2 ? 'A' : ''}`
    brush.label(text, x, y, { rot: tall ? 0 : 90, color, alpha: 0.9 * printed })
  }
}

/** Three pictures, each with its piece of the lyric, all in one size, or else with a leader. */
const drawPictures = (env: DrawEnv, film: Film, pieces: string[], font: FontKey) => {
  const { ctx, sc } = env
  const { along, across, pitch, middle, alpha, printed, centred } = film
  const tall = isPort(env)
  const short = shortSide(env)
  const [w, h] = tall ? [across, along] : [along, across]
  const texts = pieces.map((piece) => piece && brk(piece, tall ? 6 : 4))
  const set = { font, lead: 1.1, color: textOnPlateTwoTone(sc.bg, sc) }
  const sizes = texts.map((text) => (text ? fitted({ ...set, text }, 0.8 * w, 0.7 * h).size : short))
  const size = Math.min(0.2 * short, ...sizes)
  const brush = furniture(env).fainter(alpha)
  return texts.map((text, i) => {
    const [left, top] = centred(middle + (i - 1) * pitch, 0, along, across)
    const [x, y] = [left + w / 2, top + h / 2]
    brush.rects([[left, top, w, h, 0.04 * across]], sc.bg)
    return clipped(ctx, left, top, w, h, () => {
      if (text) return mainDraw(env, { ...set, text, size, x, y, mi: miAt(env, PICTURE_WAIT * i) })
      drawLeader(env, x, y, 0.3 * Math.min(w, h), font, i ? '1' : '3', printed * alpha)
      return null
    })
  })
}

/** A strip of film slides through the frame, with the lyric in its pictures. */
export const filmstrip = layout({
  name: 'フィルム',
  tags: ['emotional', 'calm', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 18,
  portrait: 0.8,
  busy: true,
  treat: 'safe',

  plan: (rng, { text, n }, style) => ({
    chunks: splitK(text, Math.min(3, n), { atLeast: n <= 4 ? 3 : 2 }),
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    dir: rng.pick([1, -1]), // where it comes from: the right or the lower end, or the other one
    tone: rng.pick(['ink', 'fg']),
    codes: rng.chance(0.75), // numbers along the edge
    tilt: rng.pick([0, 0, -3, 3]),
  }),

  buildUp(env) {
    const last = picturesOf(env).findLastIndex(Boolean)
    // The rest of the slide is a creep.
    return Math.max(0.6 * SLIDE, arrivalOf(env, miAt(env, PICTURE_WAIT * last)))
  },

  render(env) {
    const { ctx, W, H, cut } = env
    const { font, tone, codes, tilt } = cut.params
    const film = filmOf(env)
    const shown = pivoted(ctx, [W / 2, H / 2], tilt, 1, () => {
      if (env.pass === 'main') {
        drawStock(env, film, env.sc[tone])
        if (codes) drawEdgeCodes(env, film, env.sc[tone])
      }
      return drawPictures(env, film, picturesOf(env), font)
    })
    const { length, along, across, centred } = film
    const [x, y, w, h] = centred(length / 2, 0, 1.6 * along, across)
    return shown.reduce(unionBB, null) ?? box(x, y, x + w, y + h)
  },
})
