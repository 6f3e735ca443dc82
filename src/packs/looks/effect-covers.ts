/** Something covers the frame just as the cut changes, and gives the new one free. */
import type { MoodTag, Scheme } from '../../contract'
import { clamp, contrast, E, h, r, rs } from '../../core'
import { best, firstOK, frameAxis, isDark, pathDisc, pathPoly, swell } from '../../kit'
import { flood } from '../../render/pixels'
import { effect } from './effect-kit'

/** Closed halfway through. */
const closed = (k: number, close = E.inCubic) => swell(k, 0.5, 0.5, close, E.outCubic)

const plateInk = ({ bg, fg, ink }: Scheme) => firstOK([ink, fg], (c) => contrast(c, bg) >= 1.6, fg)

/**
 * A slanted panel sweeps over the frame, a stripe on its front edge, and leaves with the stripe behind it.
 */
export const panelWipe = effect({
  name: 'パネルワイプ',
  tags: ['pop', 'graphic'],
  w: 1,
  dur: 5,
  pre: 2,
  draw(env) {
    const { ctx, sc, k, seed } = env
    const { length, breadth, point } = frameAxis(env, r(seed, 2) < 0.28 ? 'y' : 'x', r(seed, 1) >= 0.5)
    const slant = 0.3 * breadth
    const front = E.outCubic(k / 0.4)
    const back = E.inCubic((k - 0.4) / 0.6)
    const band = (from: number, to: number, colour: string) => {
      if (to - from <= 0.0005) return
      const [x0, x1] = [from * (length + slant), to * (length + slant)]
      ctx.fillStyle = colour
      ctx.beginPath()
      pathPoly(ctx, [point(x0, 0), point(x1, 0), point(x1 - slant, breadth), point(x0 - slant, breadth)])
      ctx.fill()
    }
    const stripe = best([sc.ink, sc.fg, sc.bg], sc.accent)
    if (k < 0.4) band(front, Math.min(1, front + 0.06), stripe)
    else band(Math.max(0, back - 0.06), back, stripe)
    band(back, front, sc.accent)
  },
})

/** A round opening closes on the picture and opens again. */
export const irisTrans = effect({
  name: 'アイリス',
  tags: ['pop', 'editorial'],
  w: 0.7,
  dur: 8,
  pre: 4,
  draw({ ctx, cw, ch, sc, k, seed, dark }) {
    const a = closed(k)
    const x = cw * (0.5 + 0.08 * rs(seed, 1))
    const y = ch * (0.5 + 0.06 * rs(seed, 2))
    const radius = Math.hypot(Math.max(x, cw - x), Math.max(y, ch - y)) * (1 - a)
    ctx.fillStyle = dark ? '#000000' : isDark(sc.ink) ? sc.ink : '#111111'
    ctx.beginPath()
    ctx.rect(0, 0, cw, ch)
    if (radius > 0.5) pathDisc(ctx, x, y, radius)
    ctx.fill('evenodd')
    if (radius <= 1 || a <= 0.02) return
    ctx.strokeStyle = sc.accent
    ctx.lineWidth = Math.max(2, 0.008 * ch)
    ctx.beginPath()
    pathDisc(ctx, x, y, radius)
    ctx.stroke()
  },
})

/** Two doors with bright edges slide shut, and open again. */
export const doors = effect({
  name: '扉',
  tags: ['graphic', 'pop'],
  w: 0.7,
  dur: 8,
  pre: 4,
  draw(env) {
    const { ctx, sc, k, seed, short } = env
    const a = closed(k, E.inQuad)
    if (a <= 0.001) return
    const line = Math.max(2, 0.008 * short)
    for (const other of [false, true]) {
      const { length, breadth, rect } = frameAxis(env, r(seed, 3) < 0.3 ? 'y' : 'x', other)
      const edge = (a * length) / 2 + 1
      ctx.fillStyle = plateInk(sc)
      ctx.fillRect(...rect(0, 0, edge, breadth))
      ctx.fillStyle = sc.accent
      ctx.fillRect(...rect(edge - line, 0, line, breadth))
      ctx.globalAlpha = 0.35
      ctx.fillRect(...rect(edge - 4 * line, 0, line / 2, breadth))
      ctx.globalAlpha = 1
    }
  },
})

/** The slats of a blind close one after the other, and open again. */
export const blindsTrans = effect({
  name: 'ブラインド',
  tags: ['graphic', 'editorial'],
  w: 0.7,
  dur: 6,
  pre: 3,
  draw(env) {
    const { ctx, sc, k, seed } = env
    const a = closed(k)
    if (a <= 0.001) return
    const { length, breadth, rect } = frameAxis(env, r(seed, 5) < 0.35 ? 'x' : 'y')
    const n = 7 + (h(seed, 4) % 6)
    const pitch = length / n
    ctx.fillStyle = r(seed, 6) < 0.5 ? sc.accent : plateInk(sc)
    ctx.beginPath()
    for (let i = 0; i < n; i++) {
      const shut = clamp(1.35 * a - (0.35 * i) / n)
      const thick = pitch * shut + (shut < 1 ? 0 : 1) // closed slats overlap, or seams would show
      if (thick > 0.2) ctx.rect(...rect(i * pitch, 0, thick, breadth))
    }
    ctx.fill()
  },
})

/** One or two frames of a plain colour: the last before the cut, and often the first after it. */
const plainFrame = (name: string, w: number, tags: MoodTag[], colour: string) =>
  effect({
    name,
    tags,
    w,
    dur: 2,
    pre: 1,
    draw({ ctx, k, seed }) {
      if (k < 0.5 || r(seed, 9) >= 0.5) flood(ctx, colour)
    },
  })

export const blackFrame = plainFrame('黒コマ', 0.6, ['editorial', 'emotional', 'glitch'], '#000000')
export const whiteFrame = plainFrame('白コマ', 0.5, ['emotional', 'pop'], '#ffffff')
