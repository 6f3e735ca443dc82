import type { Ctx, DrawEnv, Point, TextItem } from '../contract'
import { DEG, TAU } from '../core'
import { styleFont } from './layouts/captions'
import { shortened, widthOf } from './layouts/texts'

export type Segment = readonly [x0: number, y0: number, x1: number, y1: number]
export type Disc = readonly [x: number, y: number, r: number]
/** From a0 to a1 degrees, clockwise. */
export type Arc = readonly [x: number, y: number, r: number, a0: number, a1: number]
export type Rect = readonly [x: number, y: number, w: number, h: number, corner?: number]
export type Polyline = readonly Point[]

interface Shown {
  /** In the colour-ghost passes too. */
  ghosts?: boolean
}

export interface LineStyle extends Shown {
  cap?: CanvasLineCap
  join?: CanvasLineJoin
  close?: boolean
  dash?: [on: number, off: number]
  /** Moves the dashes back along the line. */
  phase?: number
}

export const ROUND: LineStyle = { cap: 'round', join: 'round' }

/** The small print of an accent: what a label leaves out. */
export type Print = Partial<TextItem>

/**
 * Paints for an accent, or for what a layout draws about its lyric: in the main pass only, unless `ghosts` is
 * asked for. The shapes of one call are one path: give it all that share a colour and an alpha, and where they
 * overlap nothing adds up. An alpha follows colour and line width, and is a part of the brush's own.
 */
export class Brush {
  /** How much of all that it paints is there, 0 to 1. */
  readonly a: number
  private readonly env: DrawEnv
  private readonly print: Print & Pick<TextItem, 'size'>

  constructor(env: DrawEnv, a: number, print: Print & Pick<TextItem, 'size'>) {
    this.env = env
    this.a = a
    this.print = { font: styleFont(env.st, 'mono'), color: env.sc.sub, align: 'left', ghost: false, ...print }
  }

  /** The same brush with `a` times its alpha. */
  fainter(a: number): Brush {
    return new Brush(this.env, this.a * a, this.print)
  }

  /** For an accent that found no place of its own: it draws there all the same, but faintly. */
  faintUnless(ok: boolean, a = 0.35): Brush {
    return ok ? this : this.fainter(a)
  }

  segs(list: readonly Segment[], c: string, lw: number, a = 1, style?: LineStyle): void {
    this.outline(c, lw, a, style, (ctx) => {
      for (const [x0, y0, x1, y1] of list) {
        ctx.moveTo(x0, y0)
        ctx.lineTo(x1, y1)
      }
    })
  }

  stroke(pts: Polyline, c: string, lw: number, a = 1, style?: LineStyle): void {
    this.strokes([pts], c, lw, a, style)
  }

  strokes(list: readonly Polyline[], c: string, lw: number, a = 1, style?: LineStyle): void {
    this.outline(c, lw, a, style, (ctx) => {
      for (const pts of list) if (pts.length > 1) trace(ctx, pts, style?.close)
    })
  }

  arcs(list: readonly Arc[], c: string, lw: number, a = 1, style?: LineStyle): void {
    this.outline(c, lw, a, style, (ctx) => {
      for (const [x, y, r, a0, a1] of list) {
        if (!(r > 0)) continue
        ctx.moveTo(x + r * Math.cos(a0 * DEG), y + r * Math.sin(a0 * DEG))
        ctx.arc(x, y, r, a0 * DEG, a1 * DEG)
      }
    })
  }

  rings(list: readonly Disc[], c: string, lw: number, a = 1, style?: LineStyle): void {
    this.outline(c, lw, a, style, (ctx) => circles(ctx, list))
  }

  frames(list: readonly Rect[], c: string, lw: number, a = 1, style?: LineStyle): void {
    this.outline(c, lw, a, style, (ctx) => rectangles(ctx, list))
  }

  dots(list: readonly Disc[], c: string, a = 1, shown?: Shown): void {
    this.fill(c, a, shown, (ctx) => circles(ctx, list))
  }

  rects(list: readonly Rect[], c: string, a = 1, shown?: Shown): void {
    this.fill(c, a, shown, (ctx) => rectangles(ctx, list))
  }

  polys(list: readonly Polyline[], c: string, a = 1, shown?: Shown): void {
    this.fill(c, a, shown, (ctx) => {
      for (const pts of list) if (pts.length > 2) trace(ctx, pts, true)
    })
  }

  /** A line of small print: its left end at x, or its middle or right end as `align` says. */
  label(text: string, x: number, y: number, print: Print = {}): void {
    this.env.draw({ ...this.print, ...print, text, x, y, alpha: this.a * (print.alpha ?? 1) })
  }

  /** How wide the label will be. */
  widthOf(text: string, print: Print = {}): number {
    return widthOf({ ...this.print, ...print, text })
  }

  /** What of the label fits into a width. */
  shortened(text: string, room: number, print: Print = {}): string {
    return shortened({ ...this.print, ...print, text }, room)
  }

  private outline(c: string, lw: number, a: number, style: LineStyle = {}, add: (ctx: Ctx) => void): void {
    const { ctx } = this.env
    const { cap = 'butt', join = 'miter', dash, phase = 0 } = style
    if (!this.dip(c, a, style)) return
    ctx.lineWidth = lw
    ctx.lineCap = cap
    ctx.lineJoin = join
    if (dash) ctx.setLineDash(dash)
    ctx.lineDashOffset = phase
    ctx.beginPath()
    add(ctx)
    ctx.stroke()
    ctx.globalAlpha = 1
    ctx.lineCap = 'butt'
    ctx.lineJoin = 'miter'
    ctx.lineDashOffset = 0
    if (dash) ctx.setLineDash([])
  }

  private fill(c: string, a: number, shown: Shown | undefined, add: (ctx: Ctx) => void): void {
    const { ctx } = this.env
    if (!this.dip(c, a, shown)) return
    ctx.beginPath()
    add(ctx)
    ctx.fill()
    ctx.globalAlpha = 1
  }

  /** False when this pass shows nothing of it. */
  private dip(c: string, a: number, { ghosts }: Shown = {}): boolean {
    const { ctx, pass, passColor } = this.env
    const alpha = Math.min(1, this.a * a)
    const shown = pass === 'main' ? c : ghosts && passColor
    if (!shown || !(alpha > 0.003)) return false
    ctx.globalAlpha = alpha
    ctx.fillStyle = shown
    ctx.strokeStyle = shown
    return true
  }
}

const trace = (ctx: Ctx, pts: Polyline, close = false): void => {
  ctx.moveTo(...pts[0])
  for (let i = 1; i < pts.length; i++) ctx.lineTo(...pts[i])
  if (close) ctx.closePath()
}

const circles = (ctx: Ctx, list: readonly Disc[]): void => {
  for (const [x, y, r] of list) {
    if (!(r > 0.05)) continue
    ctx.moveTo(x + r, y)
    ctx.arc(x, y, r, 0, TAU)
  }
}

const rectangles = (ctx: Ctx, list: readonly Rect[]): void => {
  for (const [x, y, w, h, corner = 0] of list) {
    if (w > 0 && h > 0) ctx.roundRect(x, y, w, h, Math.max(0, corner))
  }
}
