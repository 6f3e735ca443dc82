/** The lyric on a screen that everybody knows: typed into a search, sent as messages, as a notification. */
import type { BBox, DrawEnv, FontKey, Point } from '../../contract'
import { clamp, E, fmtTime, padNumber, sum } from '../../core'
import {
  accentOn,
  box,
  brk,
  fitted,
  furniture,
  isPort,
  lineNo,
  miAt,
  nonLatinReading,
  pivoted,
  presence,
  type Rect,
  ramp,
  remaining,
  restBox,
  shortSide,
  splitK,
  styleFont,
  textOnPlateTwoTone,
  wholeLine,
  widthOf,
} from '../../kit'
import { chunkText } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure, unionBB } from '../../text'

/** A magnifying glass about (x, y). */
const drawLens = (
  env: DrawEnv,
  x: number,
  y: number,
  radius: number,
  colour: string,
  width: number,
  a: number,
) => {
  const brush = furniture(env)
  brush.rings([[x - 0.15 * radius, y - 0.15 * radius, 0.62 * radius]], colour, width, a)
  brush.segs(
    [[x + 0.3 * radius, y + 0.3 * radius, x + 0.8 * radius, y + 0.8 * radius]],
    colour,
    1.2 * width,
    a,
  )
}

/** What others ask who began like this; the first three or four show. */
const suggestions = (env: DrawEnv, text: string): string[] => {
  const reading = nonLatinReading(text)?.toLowerCase()
  return [`${text} lyrics`, wholeLine(env.cut) ?? `${text} meaning`, reading ?? `${text} mv`, `${text} cover`]
}

/** A search field whose left end is at `edge`, and the lyric in it. */
interface SearchField {
  lyric: { text: string; font: FontKey; size: number; x: number; y: number; color: string }
  edge: number
  width: number
  high: number
  filled: boolean
}

/** The field or the list under it: filled, or only its outline. */
const drawBox = (env: DrawEnv, rect: Rect, filled: boolean, outline: string, lw: number, a: number) => {
  if (filled) furniture(env).rects([rect], env.sc.ink, a)
  else furniture(env).frames([rect], outline, lw, a)
}

/** The field opens from its middle, with a lens at one end and the mark that clears it at the other. */
const drawField = (env: DrawEnv, { lyric, width, high, filled }: SearchField, pill: boolean) => {
  const { W, sc } = env
  const { size, y, color } = lyric
  const open = presence(env, E.outExpo, 0.45)
  if (open <= 0) return
  const w = width * (0.3 + 0.7 * open)
  const x = (W - w) / 2
  const corner = (pill ? 0.5 : 0.16) * high
  drawBox(env, [x, y - high / 2, w, high, corner], filled, sc.fg, Math.max(2, 0.05 * size), open)
  drawLens(env, x + 0.5 * high, y, 0.55 * size, color, Math.max(2, 0.06 * size), open)
  const [cx, arm] = [x + w - 0.45 * high, 0.2 * size]
  const clear = [-arm, arm].map((rise) => [cx - arm, y - rise, cx + arm, y + rise] as const)
  furniture(env).segs(clear, color, Math.max(1.5, 0.04 * size), 0.6 * open)
}

/** A list of `count` suggestions unrolls under the field, `from` so many seconds on. */
const drawSuggestions = (env: DrawEnv, field: SearchField, from: number, count: number) => {
  const { H, sc, st, lt } = env
  const { lyric, edge, width, high, filled } = field
  const { text, font, size, y, color } = lyric
  const fine = filled ? color : sc.sub
  const left = remaining(env)
  const brush = furniture(env, { track: 0.02 })
  const below = 0.96 * H - y - high / 2 // larger suggestions would leave the frame
  const small = Math.min(0.52 * size, below / (2.4 * count + 1.4))
  const row = 2.4 * small
  const top = y + high / 2 + 0.8 * small
  const rolled = presence(env, E.outCubic, 0.3, from)
  const height = (count * row + 0.6 * small) * rolled
  if (rolled > 0) drawBox(env, [edge, top, width, height, 0.16 * high], filled, sc.sub, 1.2, 0.9 * rolled)
  for (const [i, copy] of suggestions(env, text).slice(0, count).entries()) {
    const a = ramp(lt, from + 0.05 + 0.07 * i, 0.2) * left
    if (a <= 0 || height < (i + 1) * row) continue
    const rowY = top + 0.3 * small + (i + 0.5) * row
    drawLens(env, edge + 0.5 * high, rowY, 0.7 * small, fine, 1.5, 0.7 * a)
    // What has been typed stands out from what is suggested.
    const known = copy.startsWith(text) ? text : ''
    const print = { font, size: small, color, alpha: a }
    const rest = { font: styleFont(st, 'body'), size: small, color: fine, alpha: (filled ? 0.65 : 1) * a }
    const after = lyric.x + (known ? brush.widthOf(known, print) + 0.02 * small : 0)
    brush.label(known, lyric.x, rowY, print)
    const room = edge + width - small - after
    brush.label(brush.shortened(copy.slice(known.length), room, rest), after, rowY, rest)
  }
}

/** The lyric is typed into a search field, and suggestions unroll below it. */
export const searchBar = layout({
  name: '検索窓',
  tags: ['pop', 'graphic'],
  w: 0.6,
  fits: (n) => n <= 18,
  portrait: 0.8,
  enterBias: { type: 3, scramble: 1.5, cut: 1.5 },
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['body', 'display'])),
    shape: rng.pick(['pill', 'rect']),
    fill: rng.pick(['outline', 'filled']),
    sugg: rng.int(3, 4),
    pos: rng.pick(['center', 'upper']),
  }),

  render(env) {
    const { W, H, cut, sc, lt, step } = env
    const { font, shape, fill, sugg, pos } = cut.params
    const short = shortSide(env)
    const filled = fill === 'filled'
    const color = filled ? textOnPlateTwoTone(sc.ink, sc) : sc.fg

    const width = (isPort(env) ? 0.9 : 0.7) * W
    const set = {
      text: cut.text.trim(),
      font,
      track: 0.02,
      color,
      plate: filled ? sc.ink : undefined,
      align: 'left',
    } as const
    const y = (pos === 'upper' ? 0.28 : 0.38) * H
    const em = widthOf({ ...set, size: 100 }) / 100
    const clearOfSigns = width / (em + 3.8) // a lyric that fills the field would run into the clear mark
    const size = Math.min(0.095 * short, (width - 0.22 * short) / em, clearOfSigns)
    const high = 2.1 * size
    const edge = (W - width) / 2
    const lyric = { ...set, size, x: edge + 0.95 * high, y }
    const { x1 } = restBox(lyric)

    const field = { lyric, edge, width, high, filled }
    drawField(env, field, shape === 'pill')

    const typing = cut.enter === 'cut' || cut.enter === 'type'
    const typed = cut.inDur + (typing ? 0.05 : 0)
    if (lt > typed && remaining(env) > 0.5 && step % 2 === 0) {
      const caret = [x1 + 0.12 * size, y - 0.55 * size, Math.max(2, 0.06 * size), 1.1 * size] as const
      furniture(env).rects([caret], accentOn({ ...sc, bg: filled ? sc.ink : sc.bg, fg: color }))
    }

    drawSuggestions(env, field, Math.max(0.3, typed), sugg)
    const shown = mainDraw(env, { ...lyric, enter: cut.enter === 'cut' ? 'type' : cut.enter })
    return shown ?? box(edge, y - high / 2, edge + width, y + high / 2)
  },
})

interface Message {
  text: string
  /** 1: sent, on the right; -1: received, on the left. */
  side: number
  /** When it comes, in seconds. */
  from: number
}

/** Three dots that wave while somebody types. */
const drawTyping = (env: DrawEnv, x: number, y: number, em: number, colour: string) => {
  for (let i = 0; i < 3; i++) {
    const wave = 0.5 + 0.5 * Math.sin(9 * env.ltb - 0.9 * i)
    const dot = [x + (i - 1) * 0.62 * em, y - 0.12 * em * wave, 0.16 * em] as const
    furniture(env).dots([dot], colour, 0.45 + 0.5 * wave)
  }
}

const POP = 0.25 // seconds; a bubble is whole after half of them, and then settles

/** The messages in their order. Before a single one somebody types: that bubble has no text. */
const messagesOf = ({ cut }: DrawEnv<{ msgs: string[]; side0: number; alt: boolean }>): Message[] => {
  const { msgs, side0, alt } = cut.params
  if (msgs.length < 2) {
    return [
      { text: '', side: -side0, from: 0 },
      { text: msgs[0] ?? cut.text.trim(), side: side0, from: 0.35 },
    ]
  }
  const gap = clamp((0.45 * cut.dur) / msgs.length, 0.12, 0.3)
  return msgs.map((text, i) => ({ text, side: alt && i % 2 ? -side0 : side0, from: i * gap }))
}

/** The messages in lines, and the size at which all fit into `room`: a line for each, if it can be. */
const setMessages = (env: DrawEnv, sent: Message[], font: FontKey, room: number) => {
  const { H } = env
  const most = Math.min(0.088 * shortSide(env), (0.62 * H) / 2.2 / sent.length)
  const longest = Math.max(1, ...sent.map(({ text }) => glyphCount(text)))
  const alone = clamp((room - 1.4 * most) / 1.02 / longest, 0.62 * most, most)
  const per = Math.max(3, Math.floor(room / 1.02 / alone))
  const messages = sent.map((message) => ({ ...message, text: brk(message.text, per) }))
  const size = messages.reduce((soFar, { text }) => {
    return fitted({ text, font, lead: 1.25 }, room - 1.4 * soFar, 0.3 * H, soFar).size
  }, alone)
  return { messages, size }
}

/** The lyric comes in as messages of a chat, each pushing the older ones up. */
export const chat = layout({
  name: 'チャット',
  tags: ['pop', 'emotional'],
  w: 0.6,
  fits: (n) => n <= 22,
  enterBias: { pop: 2, cut: 1.5, type: 1.3 },
  treat: 'safe',

  plan: (rng, { text, n }, style) => ({
    msgs: n <= 4 ? [text.trim()] : splitK(text, clamp(chunkText(text).length, 2, n > 12 ? 4 : 3)),
    font: rng.pick(fontsOf(style, ['body', 'display'])),
    side0: rng.pick([1, -1]), // of the first message
    alt: rng.chance(0.55), // the sides take turns
  }),

  buildUp: (env) => messagesOf(env).at(-1)!.from + Math.max(POP / 2, env.cut.inDur),

  render(env) {
    const { ctx, W, H, cut, sc, lt } = env
    const { font } = cut.params
    const port = isPort(env)
    const column = (port ? 0.86 : W / H < 1.5 ? 0.66 : 0.52) * W
    const { messages, size } = setMessages(env, messagesOf(env), font, 0.8 * column)
    const pad = 0.62 * size

    const bottom = (port ? 0.78 : 0.8) * H
    const small = Math.max(11, 0.36 * size)
    const set = { font, size, lead: 1.25 }
    const bubbles = messages.map(({ text, side, from }) => {
      const block = measure({ ...set, text, x: 0, y: 0 })
      const w = text ? block.w + 2 * pad : 3 * size
      const h = text ? block.h + 1.45 * pad : 1.9 * size
      return { text, side, from, w, h, lifts: (h + 0.45 * size) * E.outExpo(ramp(lt, from, 0.28)) }
    })
    const boxes: (BBox | null)[] = []
    for (const [i, { text, side, from, w, h }] of bubbles.entries()) {
      const y1 = bottom - sum(bubbles.slice(i + 1).map(({ lifts }) => lifts))
      const edge = (W + side * column) / 2
      const left = side > 0 ? edge - w : edge
      const middle = { x: left + w / 2, y: y1 - h / 2 }

      const popped = E.outBack(ramp(lt, from, POP), 1.6) * remaining(env)
      const plate = side > 0 ? sc.accent : sc.ink === sc.accent ? sc.sub : sc.ink
      const color = textOnPlateTwoTone(plate, sc)
      const brush = furniture(env, { size: small, track: 0, align: side > 0 ? 'right' : 'left' })
      if (lt >= from) {
        const shown = pivoted(ctx, [edge, y1], 0, Math.max(0.001, popped), () => {
          const tail = [
            [-0.5, -0.3],
            [0.28, 0.05],
            [-0.1, -0.8],
          ].map(([x, y]): Point => [edge + side * x * size, y1 + y * size])
          brush.rects([[left, y1 - h, w, h, Math.min(h / 2, 0.9 * size)]], plate)
          brush.polys([tail], plate)
          if (text) return mainDraw(env, { ...set, text, ...middle, color, plate, mi: miAt(env, from) })
          drawTyping(env, middle.x, middle.y, size, color)
          return null
        })
        boxes.push(shown)
      }
      if (i === messages.length - 1 && popped > 0.9) {
        const time = `${side > 0 ? 'Read ' : ''}${fmtTime(cut.start).slice(0, 5)}`
        brush.label(time, edge, y1 + 1.4 * small, { alpha: remaining(env) })
      }
    }
    return boxes.reduce(unionBB, null) ?? box((W - column) / 2, bottom - 0.3 * H, (W + column) / 2, bottom)
  },
})

/** An eighth note, the sign of the app that shows the lyric. */
const drawEighthNote = (env: DrawEnv, x: number, y: number, s: number, colour: string) => {
  const brush = furniture(env)
  const flag: Point[] = [
    [x + 0.04 * s, y - 0.32 * s],
    [x + 0.3 * s, y - 0.18 * s],
    [x + 0.04 * s, y - 0.12 * s],
  ]
  brush.dots([[x - 0.18 * s, y + 0.2 * s, 0.17 * s]], colour)
  brush.rects([[x - 0.03 * s, y - 0.32 * s, 0.07 * s, 0.52 * s]], colour)
  brush.polys([flag], colour)
}

/** The clock of a locked phone, which shows the moment of the song as a time of day. */
const drawLockClock = (env: DrawEnv, y: number, size: number, small: number) => {
  const { W, cut, st } = env
  const minutes = Math.floor(cut.start / 60) % 24 || 12
  const alpha = 0.8 * presence(env, E.outCubic, 0.5)
  const brush = furniture(env, { align: 'center' })
  const font = styleFont(st, 'display')
  brush.label(`${padNumber(minutes)}:${padNumber(cut.start % 60)}`, W / 2, y, {
    font,
    size,
    track: 0.02,
    alpha,
  })
  const date = `LINE ${lineNo(cut)}  ·  ${fmtTime(cut.start)}`
  brush.label(date, W / 2, y - 0.62 * size, { size: small, track: 0.2, alpha })
}

/** A notification's card, its inner margin, and the size and colour of its small print. */
interface Card {
  left: number
  top: number
  width: number
  height: number
  margin: number
  small: number
  color: string
}

/** The bare card; when it is `stacked`, another one looks out from under it. */
const drawCard = (env: DrawEnv, { left, top, width, height, margin }: Card, stacked: boolean) => {
  const { W, sc } = env
  const brush = furniture(env)
  const under = [
    W / 2 - 0.46 * width,
    top + height - 0.4 * margin,
    0.92 * width,
    1.4 * margin,
    0.7 * margin,
  ] as const
  if (stacked) brush.rects([under], sc.ink, 0.45)
  brush.rects([[left, top, width, height, 0.9 * margin]], sc.ink, 0.96)
}

/** What stands over the message: the app's icon and name, "now", and a title. */
const drawCardHead = (env: DrawEnv, { left, top, width, margin, small, color }: Card, app: string) => {
  const { W, cut, sc, st } = env
  const brush = furniture(env, { size: small, color })
  const right = (W + width) / 2
  const room = width - 2 * margin
  const headY = top + margin + 0.9 * small
  const icon = 1.7 * small
  const [x, y] = [left + margin, headY - icon / 2]
  brush.rects([[x, y, icon, icon, 0.24 * icon]], sc.accent)
  drawEighthNote(env, x + icon / 2, headY, 0.8 * icon, textOnPlateTwoTone(sc.accent, sc))
  brush.label(app, x + icon + 0.7 * small, headY, { track: 0.15, alpha: 0.6 })
  brush.label('now', right - margin, headY, { align: 'right', alpha: 0.5 })
  const title = nonLatinReading(cut.text) ?? `No.${lineNo(cut)}`
  const print = { font: styleFont(st, 'body'), size: 1.15 * small, track: 0.06, alpha: 0.9 }
  brush.label(brush.shortened(title, room, print), x, top + margin + 3.15 * small, print)
}

const DROP = 0.45 // seconds; the card is down after half of them, and then settles

/** The lyric is the message of a notification that drops in from above. */
export const notification = layout({
  name: '通知',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.5,
  fits: (n) => n <= 24,
  enterBias: { cut: 1.6, type: 1.3, blur: 1.2 },
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['body', 'display'])),
    pos: rng.pick(['banner', 'lock', 'center']),
    stack: rng.chance(0.5), // a second one shows under the first
    app: rng.pick(['MUSIC', 'LYRICS', 'MESSAGE']),
  }),

  buildUp: ({ cut }) => Math.max(DROP / 2, cut.inDur),

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, pos, stack, app } = cut.params
    const port = isPort(env)
    const short = shortSide(env)
    const width = Math.min((port ? 0.9 : W / H < 1.5 ? 0.66 : 0.54) * W, 1.26 * H)
    const margin = 0.05 * width
    const small = Math.max(12, 0.032 * width)
    const left = (W - width) / 2
    const color = textOnPlateTwoTone(sc.ink, sc)

    const n = glyphCount(cut.text)
    const room = width - 2 * margin
    const set = {
      font,
      track: 0.02,
      lead: 1.3,
      align: 'left' as const,
      x: left + margin,
      y: 0,
      color,
      plate: sc.ink,
    }
    let lyric = fitted({ ...set, text: cut.text.trim() }, room, 0.11 * short, 0.095 * short)
    if (lyric.size < 0.07 * short && n > 5) {
      lyric = fitted({ ...set, text: brk(cut.text, Math.ceil(n / 2)) }, room, 0.2 * short, 0.085 * short)
    }
    const { h } = restBox(lyric)
    const height = 2.1 * margin + 4.1 * small + h

    const clockY = (port ? 0.2 : 0.22) * H
    const clock = 0.2 * short
    const rest = pos === 'lock' ? clockY + 0.75 * clock : pos === 'banner' ? 0.06 * H : (H - height) / 2
    const away = 1 - E.outBack(ramp(lt, 0, DROP), 1.1) + E.inCubic(pOut)
    const top = rest - away * (rest + height + 30)
    lyric.y = top + margin + 4.1 * small + h / 2

    if (env.pass === 'main') {
      if (pos === 'lock') drawLockClock(env, clockY, clock, small)
      const card = { left, top, width, height, margin, small, color }
      drawCard(env, card, stack)
      drawCardHead(env, card, app)
    }
    const block = restBox(lyric)
    return mainDraw(env, lyric) ?? block
  },
})
