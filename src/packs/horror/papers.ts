/** The lyric on what was found afterwards: a poster, a file, a photograph. */
import type { Point } from '../../contract'
import { clamp, E, fitContrast, h, lerp, mix, noise1, r, rgba, rr, TAU } from '../../core'
import {
  boxAbout,
  clipped,
  darkOf,
  faded,
  fastRow,
  fitted,
  flat,
  furniture,
  glow,
  isPort,
  part,
  placed,
  pointAt,
  presence,
  type Rect,
  ROUND,
  ramp,
  remaining,
  type Segment,
  shortSide,
  styleFont,
  textOnPlate,
  turned,
  vgrad,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { measure } from '../../text'
import { fakeDate, fakeTime, handOf, inLines, paperOf } from './kit'

/** A poster for somebody missing, with a photograph that has no face. The lyric is the name. */
export const hrMissing = layout({
  name: '尋ね人',
  tags: ['horror', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fontH: rng.pick(fontsOf(style, ['display'])), // of the headline
    ang: rng.range(-3.5, 3.5), // degrees
    off: rng.range(-0.06, 0.06), // from the middle, × W
    torn: rng.int(1, 3), // of seven slips
    stains: rng.int(1, 3),
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt } = env
    const { font, fontH, ang, off, torn, stains } = cut.params
    const { seed } = cut
    const landed = E.outBack(lt / 0.3, 1.3)
    if (landed <= 0) return null
    const scale = 1.06 - 0.06 * landed
    const tall = isPort(env)
    const short = shortSide(env)
    const h0 = 0.9 * H
    const w = Math.min((tall ? 0.86 : 0.5) * W, 0.72 * h0)
    const [x, y] = [(0.5 + (tall ? 0.3 : 1) * off) * W, H / 2]
    const [left, top] = [-w / 2, -h0 / 2]

    const { sub, accent } = sc
    const paper = paperOf(sc)
    const ink = textOnPlate(paper, sc, 2.6)
    const ph = Math.min(0.6136 * w, 0.385 * h0) // a wide frame has less room below it
    const pw = ph / 1.18
    const py = top + 0.17 * h0
    const foot = py + ph
    const slips = top + 0.86 * h0

    const brush = furniture(env, { align: 'center', color: ink })
    brush.a = remaining(env)
    placed(ctx, x, y, ang, scale, () => {
      brush.rects([[left + 0.012 * short, top + 0.016 * short, w, h0]], '#000000', 0.25)
      brush.rects([[left, top, w, h0]], paper)
      for (let k = 0; k < stains; k++) {
        const at = [left + w * rr(0.22, 0.78, seed, k, 1), top + h0 * rr(0.2, 0.8, seed, k, 2)]
        const size = w * rr(0.05, 0.12, seed, k, 3)
        const stain = Array.from({ length: 12 }, (_, i): Point => {
          const [dx, dy] = pointAt(0, 0, 30 * i, size * (0.7 + 0.5 * r(seed, k, i, 4)))
          return [at[0] + dx, at[1] + 0.8 * dy]
        })
        env.blob(stain, mix(paper, sub, 0.35), 0.35 * brush.a, false)
      }
      const headline = fitted({ text: 'MISSING', font: fontH, sx: 0.92, track: 0.08 }, 0.88 * w, 0.15 * w)
      brush.label(headline.text, 0, top + 0.09 * h0, { ...headline, color: fitContrast(accent, paper, 2.4) })

      brush.rects([[-pw / 2, py, pw, ph]], mix(ink, paper, 0.25))
      const figure = mix(ink, paper, 0.05)
      brush.dots([[0, py + 0.42 * ph, 0.2 * pw]], figure)
      const shoulders = [-0.42, -0.36, -0.12, 0.12, 0.36, 0.42].map((at, i): Point => {
        return [at * pw, py + [1, 0.76, 0.66, 0.66, 0.76, 1][i] * ph]
      })
      env.blob(shoulders, figure, brush.a, false)
      const sheen = vgrad(ctx, py, foot, [
        [0, rgba(paper, 0.28)],
        [0.5, rgba(paper, 0)],
        [1, rgba(paper, 0.18)],
      ])
      env.rect(-pw / 2, py, pw, ph, sheen, brush.a, false)
      for (const side of [-1, 1]) {
        placed(ctx, side * 0.4 * w, top + 0.005 * h0, side * 28, 1, () =>
          brush.rects([[-0.1 * w, -0.03 * w, 0.2 * w, 0.06 * w]], mix(paper, sub, 0.25), 0.7),
        )
      }

      const small = 0.034 * w
      const known = foot + 0.24 * h0
      const seen = `LAST SEEN ${fakeDate(seed, '.')}  ${fakeTime(seed).slice(0, 5)}`
      brush.label(seen, 0, known, { size: small, track: 0.06, alpha: 0.85 })
      const words = [...flat(cut.lineText || cut.text)]
      const line = words.length > 22 ? `${words.slice(0, 21).join('')}…` : words.join('')
      const print = { font: styleFont(env.st, 'body'), size: 1.05 * small, track: 0.05, alpha: 0.7 }
      brush.label(line, 0, known + 1.7 * small, print)

      const [slipW, slipH] = [w / 7, 0.14 * h0]
      const cuts: Segment[] = [[left, slips, left + w, slips]]
      const call = `TEL 0${(h(seed, 7) % 90) + 10}-${(h(seed, 8) % 9000) + 1000}`
      for (let k = 0; k < 7; k++) {
        if (h(seed, k, 61) % 7 < torn) continue
        const at = left + k * slipW
        cuts.push([at, slips, at, slips + slipH])
        placed(ctx, at + slipW / 2, slips + slipH / 2, -90, 1, () =>
          brush.label(call, 0, 0, { size: Math.min(0.42 * slipW, 0.1 * slipH), alpha: 0.8 }),
        )
      }
      brush.segs(cuts, mix(paper, ink, 0.4), Math.max(1, 0.001 * short))
    })

    const set = { text: inLines(cut.text, tall ? 6 : 10), font, track: 0.04, lead: 1.1, color: ink }
    const name = fitted({ ...set, x, y, rot: ang }, 0.86 * w, 0.13 * h0, 0.16 * w)
    const [dx, dy] = turned(0, (foot + 0.1 * h0) * scale, ang)
    const shown = mainDraw(env, { ...name, size: name.size * scale, x: x + dx, y: y + dy })
    return shown ?? boxAbout(x, y, w, h0)
  },
})

/** A page out of a secret file, all blacked out but for the lyric: its bar is pulled off, and catches halfway. */
export const hrRedacted = layout({
  name: '黒塗り文書',
  tags: ['horror', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 20,
  busy: true,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'body', 'mono'])),
    row: rng.range(0.42, 0.58), // of the lyric, × H
    stamp: rng.chance(0.75),
    stampAng: rng.range(-14, -6), // degrees
    leak: rng.range(0.1, 0.25), // of the bars are missing
  }),

  render(env) {
    const { ctx, W, H, cut, sc, st, lt, ltb } = env
    const { font, row, stamp, stampAng, leak } = cut.params
    const { seed, dur } = cut
    const tall = isPort(env)
    const short = shortSide(env)
    const left = remaining(env)
    const arrived = E.outCubic(ramp(lt, 0, 0.25))
    const x0 = (tall ? 0.08 : 0.12) * W
    const w = W - 2 * x0
    const small = clamp(0.028 * short, 12, 34)
    const black = mix(sc.fg, sc.bg, 0.08)
    const brush = furniture(env, { track: 0.08 })
    brush.a = left

    const file = `FILE No. ${(h(seed, 1) % 9000) + 1000}   ${fakeDate(seed, '.')}`
    brush.label(file, x0, 0.08 * H, { size: 0.8 * small, alpha: arrived })
    const rule = 0.08 * H + small
    brush.segs([[x0, rule, x0 + w * arrived, rule]], sc.sub, Math.max(1, 0.0012 * short), 0.6)

    const text = inLines(cut.text, tall ? 7 : 16)
    const set = { text, font, track: 0.06, lead: 1.3, align: 'left', color: sc.fg } as const
    const lyric = fitted({ ...set, x: x0, y: row * H }, w, 0.24 * H, Math.min(0.1 * H, 3.4 * small))
    const { size, y } = lyric
    const block = measure(lyric)

    const pitch = 2.1 * small
    const band = 0.65 * size * text.split('\n').length + 0.7 * pitch // what the lyric keeps clear
    const words = `${flat(cut.lineText || cut.text)}　`
    const body = words.repeat(Math.ceil((2 * w) / small / words.length))
    const rows = Math.floor((0.7 * H) / pitch)
    for (let k = 0; env.pass === 'main' && k < rows; k++) {
      const at = 0.15 * H + k * pitch
      const there = clamp((ltb - 0.025 * k) / 0.2)
      if (there <= 0 || Math.abs(at - y) < band) continue
      const length = w * (k % 5 === 4 ? rr(0.3, 0.6, seed, k, 2) : rr(0.85, 1, seed, k, 2))
      const print = { font: styleFont(st, 'body'), size: small, track: 0.05, color: sc.sub }
      clipped(ctx, x0, at - pitch / 2, length, pitch, () =>
        fastRow(env, { ...print, text: body, x: x0, y: at, alpha: 0.6 * there * left }),
      )
      const bars: Rect[] = []
      for (let x = x0; x < x0 + length; ) {
        const chance = (salt: number) => r(seed, k, Math.round(x), salt)
        const bar = w * lerp(0.08, 0.35, chance(3))
        if (chance(5) > leak) {
          bars.push([x, at - 0.62 * small, Math.min(bar, x0 + length - x) * there, 1.24 * small])
        }
        x += bar + small * lerp(0.4, 2.4, chance(4))
      }
      brush.rects(bars, black)
    }

    const shown = mainDraw(env, lyric)
    const pulled = lt - 0.3 * cut.inDur
    const off = 0.35 * E.inOutCubic(pulled / 0.25) + 0.65 * E.inOutCubic((pulled - 0.25 - 0.08 * dur) / 0.3)
    const full = block.w + 0.4 * size
    const [barX, barY] = [x0 - 0.2 * size + full * off, y - block.h / 2 - 0.12 * size]
    brush.rects([[barX, barY, full * (1 - off), block.h + 0.24 * size]], black, arrived)

    const pressed = clamp((lt - 0.45 * dur) / 0.12)
    if (stamp && pressed) {
      const print = { size: 1.6 * small, track: 0.2, align: 'center', color: sc.accent } as const
      const long = brush.widthOf('CLASSIFIED', print)
      const alpha = 0.85 * Math.min(1, 2 * pressed)
      const under = 0.15 * H + (rows + 0.1) * pitch
      placed(
        ctx,
        W - x0 - 0.55 * long,
        Math.max(0.8 * H, under),
        stampAng,
        1.6 - 0.6 * E.outCubic(pressed),
        () => {
          const high = 1.8 * print.size
          const frame: Rect = [
            -long / 2 - 0.5 * print.size,
            -high / 2,
            long + print.size,
            high,
            0.2 * print.size,
          ]
          brush.frames([frame], sc.accent, Math.max(2, 0.1 * print.size), alpha)
          brush.label('CLASSIFIED', 0, 0, { ...print, alpha })
        },
      )
    }
    return shown
  },
})

/** An old photograph develops, with somebody pale in it. A marker rings them, and the lyric is the note beside it. */
export const hrSpiritPhoto = layout({
  name: '心霊写真',
  tags: ['horror', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,

  plan: (rng, _input, style) => ({
    hand: handOf(rng, style),
    ang: rng.range(-5, 5), // degrees
    spot: [rng.range(0.25, 0.75), rng.range(0.3, 0.6)], // where they stand, × the picture's width and height
    win: rng.chance(0.6), // a window
    side: rng.pick([1, -1]), // the picture on the left, or on the right
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt } = env
    const { hand, ang, spot, win, side } = cut.params
    const { seed, dur } = cut
    const tall = isPort(env)
    const short = shortSide(env)
    const left = remaining(env)
    const developed = E.inOutSine(lt / Math.max(0.6, 0.35 * dur))
    const border = paperOf(sc)
    const image = mix(darkOf(sc), '#000000', 0.35)
    const brush = furniture(env)
    brush.a = presence(env, E.outCubic, 0.3)

    const w = tall ? 0.78 * W : Math.min(0.46 * W, 0.78 * 1.25 * H)
    const h0 = w / 1.25
    const [x, y] = tall ? [W / 2, 0.33 * H] : [(0.5 - 0.2 * side) * W, H / 2]
    const [x0, y0] = [-w / 2, -h0 / 2]
    const figure: Point = [x0 + spot[0] * w, y0 + spot[1] * h0]
    const size = 0.09 * w
    placed(ctx, x, y, ang, 1, () => {
      const rim = 0.018 * short
      const print: Rect = [x0 - rim, y0 - rim, w + 2 * rim, h0 + 3.2 * rim]
      brush.rects([[print[0] + 0.01 * short, print[1] + 0.012 * short, print[2], print[3]]], '#000000', 0.25)
      brush.rects([print], border)
      brush.rects([[x0, y0, w, h0]], image)
      if (win) {
        const [wx, wy, ww, wh] = [-0.3 * w, -0.32 * h0, 0.3 * w, 0.45 * h0]
        const bars: Segment[] = [
          [wx + ww / 2, wy, wx + ww / 2, wy + wh],
          [wx, wy + wh / 2, wx + ww, wy + wh / 2],
        ]
        brush.rects([[wx, wy, ww, wh]], mix(image, border, 0.12 * developed))
        brush.segs(bars, image, Math.max(1, 0.004 * short))
      }
      brush.rects([[x0, 0.18 * h0, w, 0.32 * h0]], mix(image, border, 0.22 * developed), 0.6)
      if (env.pass === 'main') {
        placed(ctx, ...figure, 0, 1, () => {
          ctx.scale(0.75, 1.25)
          const pale = 0.55 * developed * brush.a
          glow(ctx, 0, 0, 1.6 * size, faded(pale, [0, 1, border], [1, 0, border]))
        })
      }
      const date = `'${fakeDate(seed, ' ').slice(2)}`
      const stamped = { size: 0.055 * h0, color: fitContrast(sc.accent, image, 3), align: 'right' } as const
      const at = [w / 2 - 0.05 * h0, h0 / 2 - 0.06 * h0] as const
      brush.label(date, ...at, { ...stamped, alpha: 0.9 * developed })

      const ring = Array.from({ length: 47 }, (_, i): Point => {
        const far = 1.5 * size * (1 + 0.12 * noise1(0.3 * i, seed) + (0.08 * i) / 40)
        const angle = (i / 40) * TAU - 1.2
        return [figure[0] + 0.8 * far * Math.cos(angle), figure[1] + far * Math.sin(angle)]
      })
      const drawn = E.outCubic((lt - 0.3 * dur) / 0.5) * left
      brush.stroke(part(ring, 0, drawn), sc.accent, Math.max(2, 0.005 * short), 0.95, ROUND)
    })

    const set = { text: inLines(cut.text, tall ? 7 : 6), font: hand, track: 0.02, lead: 1.2 }
    const place = tall ? { x: W / 2, y: 0.75 * H } : { x: (0.5 + 0.26 * side) * W, y: H / 2 }
    const look = { ...set, ...place, rot: -0.4 * ang, color: sc.fg }
    const note = fitted(look, (tall ? 0.84 : 0.35) * W, (tall ? 0.26 : 0.46) * H, 0.14 * H)
    const block = measure(note)

    const reach = E.outCubic((lt - 0.3 * dur - 0.35) / 0.35) * left
    if (reach > 0) {
      const off: Point = tall ? [0.42, 1.6] : [1.4 * side, 0.3]
      const [dx, dy] = turned(figure[0] + off[0] * size, figure[1] + off[1] * size, ang)
      const [ax, ay] = [x + dx, y + dy]
      const [bx, by] = tall
        ? [note.x, note.y - block.h / 2 - 0.35 * note.size]
        : [note.x - side * (block.w / 2 + 0.35 * note.size), note.y]
      const [cx, cy] = [(ax + bx) / 2 + (tall ? 0.1 * W : 0), (ay + by) / 2 - (tall ? 0 : 0.1 * H)]
      const arrow = Array.from({ length: 17 }, (_, i): Point => {
        const t = 1 - i / 16
        return [lerp(lerp(ax, cx, t), lerp(cx, bx, t), t), lerp(lerp(ay, cy, t), lerp(cy, by, t), t)]
      })
      const strokes: Point[][] = [part(arrow, 0, reach)]
      const [tx, ty] = arrow[14]
      const way = (Math.atan2(ay - ty, ax - tx) * 360) / TAU
      for (const turn of reach > 0.95 ? [-149, 149] : []) {
        strokes.push([[ax, ay], pointAt(ax, ay, way + turn, 0.03 * short)])
      }
      brush.strokes(strokes, sc.accent, Math.max(2, 0.004 * short), 0.9, ROUND)
    }
    return mainDraw(env, note)
  },
})
