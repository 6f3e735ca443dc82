/*
 * Draws filled and stroked shapes for whichever pass is under way. Each shape first asks `dip`,
 * which sets alpha, colours and line width or refuses; only then does it build a path and hand it
 * to `paint`. In a ghost pass every colour given is replaced by the pass colour, so callers draw
 * the same shapes in all passes. Alpha is 1 again after each shape that was drawn.
 */
import type { Ctx, DrawEnv, Paint, Point } from '../contract'
import { clamp, DEG, TAU } from '../core'
import { part } from '../core/polyline'

type Colour = Paint | null | undefined

const trace = (ctx: Ctx, pts: readonly Point[]) => {
  ctx.beginPath()
  // On an empty path the first `lineTo` only sets the starting point, so no `moveTo` is needed.
  for (const [x, y] of pts) ctx.lineTo(x, y)
}

/** What recipes draw shapes with; `DrawEnv` says how. */
export abstract class Shortcuts {
  abstract ctx: Ctx
  abstract pass: DrawEnv['pass']
  abstract passColor?: string | null

  rect(x: number, y: number, w: number, h: number, c: Paint, a = 1, ghosts = true): void {
    if (!this.dip(c, null, 1, a, ghosts)) return
    this.ctx.fillRect(x, y, w, h)
    this.ctx.globalAlpha = 1
  }

  line(pts: readonly Point[], c: string, lw = 1, a = 1, ghosts = true): void {
    if (pts.length < 2 || !this.dip(null, c, lw, a, ghosts)) return
    this.ctx.lineJoin = 'miter'
    this.ctx.lineCap = 'butt'
    trace(this.ctx, pts)
    this.paint(null, c)
  }

  polyPartial(pts: readonly Point[], e: number, c: string, lw = 1, a = 1, ghosts = true): void {
    // `e` is the share of the line to show: nothing at 0 or below, the whole line from 1 on.
    if (e > 0 && pts.length > 1) this.line(e < 1 ? part(pts, 0, e) : pts, c, lw, a, ghosts)
  }

  circle(
    cx: number,
    cy: number,
    r: number,
    fill?: Colour,
    stroke?: Colour,
    lw = 1,
    a = 1,
    ghosts = true,
  ): void {
    // Written as a negation so that NaN is turned away too; a negative radius would make `arc`
    // throw.
    if (!(r > 0) || !this.dip(fill, stroke, lw, a, ghosts)) return
    this.ctx.beginPath()
    this.ctx.arc(cx, cy, r, 0, TAU)
    this.paint(fill, stroke)
  }

  arc(
    cx: number,
    cy: number,
    r: number,
    a0: number,
    a1: number,
    c: string,
    lw = 1,
    a = 1,
    ghosts = true,
  ): void {
    if (!(r > 0) || !this.dip(null, c, lw, a, ghosts)) return
    this.ctx.beginPath()
    this.ctx.arc(cx, cy, r, a0 * DEG, a1 * DEG)
    this.paint(null, c)
  }

  rrect(
    x: number,
    y: number,
    w: number,
    h: number,
    r: number,
    fill?: Colour,
    a = 1,
    ghosts = true,
    stroke?: Colour,
    lw = 1,
  ): void {
    if (!(w > 0 && h > 0) || !this.dip(fill, stroke, lw, a, ghosts)) return
    this.ctx.beginPath()
    // The radius stops at half the shorter side: a box of 100 x 40 with `r` 30 gets 20, which
    // makes a capsule.
    this.ctx.roundRect(x, y, w, h, clamp(r, 0, Math.min(w, h) / 2))
    this.paint(fill, stroke)
  }

  poly(pts: readonly Point[], c: Paint, a = 1, ghosts = true): void {
    if (!this.dip(c, null, 1, a, ghosts)) return
    trace(this.ctx, pts)
    this.paint(c, null)
  }

  blob(pts: readonly Point[], c: Paint, a = 1, ghosts = true): void {
    const n = pts.length
    if (!n || !this.dip(c, null, 1, a, ghosts)) return
    const { ctx } = this
    ctx.beginPath()
    // The curve runs through the middles of the sides, with the points themselves as controls. For
    // the square (0,0), (10,0), (10,10), (0,10) it starts at (5,0) and bends by (10,0) to (10,5).
    // The extra round at `i === n` bends by the first point back to (5,0) and closes the shape.
    for (let i = 0; i <= n; i++) {
      const [x, y] = pts[i % n]
      const [nextX, nextY] = pts[(i + 1) % n]
      const midX = (x + nextX) / 2
      const midY = (y + nextY) / 2
      if (i === 0) ctx.moveTo(midX, midY)
      else ctx.quadraticCurveTo(x, y, midX, midY)
    }
    this.paint(c, null)
  }

  /** Sets the colours given, as this pass shows them. False when it shows nothing of them. */
  private dip(fill: Colour, stroke: Colour, lw: number, a: number, ghosts: boolean): boolean {
    const ghost = this.pass !== 'main'
    // Refusal comes before anything is set, so the context stays as it was. A ghost pass needs
    // both the caller's consent and a colour of its own.
    if (!(a > 0) || !(fill || stroke) || (ghost && !(ghosts && this.passColor))) return false
    const { ctx } = this
    ctx.globalAlpha = a
    if (fill) ctx.fillStyle = ghost ? this.passColor! : fill
    if (stroke) {
      ctx.strokeStyle = ghost ? this.passColor! : stroke
      ctx.lineWidth = lw
    }
    return true
  }

  /**
   * Takes the same fill and stroke as `dip` did, as they decide which of the two is painted. The
   * fill goes first, so the stroke lies whole on top of it.
   */
  private paint(fill: Colour, stroke: Colour): void {
    if (fill) this.ctx.fill()
    if (stroke) this.ctx.stroke()
    this.ctx.globalAlpha = 1
  }
}
