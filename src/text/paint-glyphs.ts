import type { Ctx, DrawEnv, GlyphOp, TextItem } from '../contract'
import { mix, saved } from '../core'
import { fontCSS, strokesCross } from '../fonts'
import { drawPieces } from '../glyphs/draw-pieces'
import { putPicture } from './layers'
import { enterSpace, type Matrix, moved } from './matrix'
import { onLayer, outOfFocus } from './out-of-focus'
import type { PlacedGlyph } from './place-glyphs'
import { textPattern } from './text-patterns'
import { varFontCSS, weightNow } from './weight-growth'

/** What is the same for all glyphs of an item in one pass. */
interface Ink {
  fill: string
  stroke: string
  /** A gradient or pattern, laid out anew in every glyph's own space. */
  paint: CanvasGradient | CanvasPattern | null
  /** The outline is being written, and the fill lies over it. */
  writing: boolean
  /** The ghost passes know one colour only. */
  ghost: boolean
}

export const fontNow = (env: DrawEnv, it: TextItem): string =>
  env.cut?.weightGrow && !it.noWeight
    ? varFontCSS(it.font, it.size, weightNow(env))
    : fontCSS(it.font, it.size)

/** The width of the item's outline, or of the one that a single glyph asks for. */
export const outlineWidth = ({ stroke = 0, size }: TextItem): number =>
  stroke > 0 ? stroke : Math.max(1, 0.02 * size)

const paintOf = (env: DrawEnv, it: TextItem): Ink['paint'] => {
  const { ctx, scale } = env
  const { gradient, pattern, patternBg, size } = it
  if (gradient) {
    const paint = ctx.createLinearGradient(0, -size / 2, 0, size / 2)
    for (const [i, stop] of gradient.entries()) {
      if (typeof stop === 'string') paint.addColorStop(i, stop)
      else paint.addColorStop(...stop)
    }
    return paint
  }
  if (!pattern) return null
  return textPattern(ctx, pattern, it.patternColor ?? it.color ?? '#fff', patternBg, size, scale)
}

const inkOf = (env: DrawEnv, it: TextItem): Ink => {
  const writing = it.dash !== undefined && it.dash < 1
  if (env.pass !== 'main') {
    const colour = env.passColor ?? '#fff'
    return { fill: colour, stroke: colour, paint: null, writing, ghost: true }
  }
  const fill = it.color ?? '#fff'
  const paint = it.fill === false ? null : paintOf(env, it)
  return { fill, stroke: it.strokeColor ?? fill, paint, writing, ghost: false }
}

/**
 * The stacked copies behind a glyph, the farthest first. Their offset turns with the glyph, but keeps its
 * length.
 */
const paintExtrusion = (ctx: Ctx, it: TextItem, { ch, a, scaleX, scaleY }: PlacedGlyph) => {
  if (!it.extrude) return
  const { n, dx, dy, color = '#000', a: strength = 1, fade } = it.extrude
  ctx.fillStyle = color
  for (let k = n; k > 0; k--) {
    ctx.globalAlpha = a * strength * (fade ? 1 - ((k - 1) / n) * 0.85 : 1)
    ctx.fillText(ch, (dx * k) / n / scaleX, (dy * k) / n / scaleY)
  }
}

const fills = (it: TextItem, { op }: PlacedGlyph) => it.fill !== false && !op.outline

/** The glyph's colour in place of the item's. */
export const colourOf = ({ color, tint }: GlyphOp, own: string): string =>
  tint ? mix(color ?? own, ...tint) : (color ?? own)

const fillOf = (it: TextItem, ink: Ink, { op }: PlacedGlyph) => {
  if (ink.paint || ink.ghost) return ink.paint ?? ink.fill
  return (!op.color && it.paint) || colourOf(op, ink.fill)
}

const strokeOf = (ink: Ink, { op }: PlacedGlyph) => (ink.ghost ? ink.stroke : colourOf(op, ink.stroke))

const fillGlyph = (ctx: Ctx, it: TextItem, ink: Ink, glyph: PlacedGlyph, alpha: number) => {
  const { ch, op } = glyph
  const fill = fillOf(it, ink, glyph)
  ctx.fillStyle = fill
  ctx.globalAlpha = alpha
  ctx.fillText(ch, 0, 0)
  if (!op.tint || fill !== it.paint) return // a colour is tinted already; a gradient or pattern takes none
  ctx.fillStyle = op.tint[0]
  ctx.globalAlpha = alpha * op.tint[1]
  ctx.fillText(ch, 0, 0)
}

/** Paints a glyph about the origin, but for its outline. */
const paintGlyph = (ctx: Ctx, it: TextItem, ink: Ink, glyph: PlacedGlyph) => {
  const { fillAlpha = 1 } = it
  if (!ink.ghost && !glyph.op.outline) paintExtrusion(ctx, it, glyph)
  if (!fills(it, glyph) || fillAlpha <= 0.002 || ink.writing) return
  fillGlyph(ctx, it, ink, glyph, glyph.a * fillAlpha)
}

/** Paints a glyph's outline about the origin, and over it the fill that is to cover its inner half. */
const paintOutline = (ctx: Ctx, it: TextItem, ink: Ink, glyph: PlacedGlyph) => {
  const { ch, a, scaleX, scaleY } = glyph
  const { fillAlpha = 1, strokeUnder, shadow } = it
  // The fill has cast the shadow already.
  const { shadowColor } = ctx
  if (shadow && it.fill !== false) ctx.shadowColor = 'transparent'
  ctx.globalAlpha = a
  ctx.strokeStyle = strokeOf(ink, glyph)
  ctx.lineWidth = outlineWidth(it) / Math.sqrt(Math.abs(scaleX * scaleY))
  ctx.strokeText(ch, 0, 0)
  if (fills(it, glyph) && (strokeUnder || (ink.writing && fillAlpha > 0.002))) {
    fillGlyph(ctx, it, ink, glyph, a * (ink.writing ? fillAlpha : 1))
  }
  ctx.shadowColor = shadowColor
}

/** Whether outlines are seen to cross within the letter. A broad one leaves no room for that. */
const isOpen = (env: DrawEnv, it: TextItem, ink: Ink, glyph: PlacedGlyph): boolean => {
  const { strokeUnder, strokeCentred, fillAlpha = 1, size } = it
  if (strokeCentred || outlineWidth(it) > 0.06 * size || !strokesCross(fontNow(env, it))) return false
  if (!fills(it, glyph)) return true
  return ink.writing ? fillAlpha <= 0.002 : !strokeUnder && fillOf(it, ink, glyph) !== strokeOf(ink, glyph)
}

/**
 * The glyph function's mask, in the glyph's own space: fractions of its box, which a turned glyph lies in.
 */
const clipGlyph = (ctx: Ctx, { g, op }: PlacedGlyph) => {
  const [x0, x1] = op.clipX ?? [-0.7, 0.7]
  const [y0, y1] = op.clipY ?? [-0.7, 0.7]
  const w = (g.r90 ? g.h : g.w) / g.fs
  const h = (g.r90 ? g.w : g.h) / g.fs
  ctx.beginPath()
  ctx.rect(x0 * w, y0 * h, (x1 - x0) * w, (y1 - y0) * h)
  ctx.clip()
}

/** Lets `paint` work about the middle of a glyph, behind its mask. */
const atGlyph = (ctx: Ctx, space: Matrix, glyph: PlacedGlyph, paint: () => void) => {
  const { x, y, op, rot, scaleX, scaleY } = glyph
  const own = moved(space, x, y, rot, op.skew, scaleX, scaleY)
  if (!op.clipX && !op.clipY) {
    enterSpace(ctx, own)
    paint()
    return
  }
  saved(ctx, () => {
    enterSpace(ctx, own)
    clipGlyph(ctx, glyph)
    paint()
  })
}

const setPen = (env: DrawEnv, it: TextItem, ink: Ink) => {
  const { ctx } = env
  const { size, dash = 1, strokeDash = [] } = it
  ctx.font = fontNow(env, it)
  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
  ctx.lineJoin = 'round'
  ctx.miterLimit = 2
  ctx.lineDashOffset = 0
  ctx.setLineDash(ink.writing ? [Math.max(0.01, 3.2 * size * dash), 3.2 * size] : strokeDash)
}

/** Paints outlines twice as broad, and takes the letters out again: what is left has no lines inside. */
const paintOpenOutlines = (env: DrawEnv, it: TextItem, glyphs: PlacedGlyph[], space: Matrix): void => {
  const { ctx } = env
  const ink = inkOf(env, it)
  setPen(env, it, ink)
  for (const glyph of glyphs) atGlyph(ctx, space, glyph, () => paintOutline(ctx, it, ink, glyph))
  ctx.globalCompositeOperation = 'destination-out'
  ctx.globalAlpha = 1
  for (const glyph of glyphs) atGlyph(ctx, space, glyph, () => ctx.fillText(glyph.ch, 0, 0))
}

/**
 * Paints an item's glyphs, `space` being the item's own. Changes the surface's state: call it within `saved`.
 */
export const paintGlyphs = (env: DrawEnv, it: TextItem, glyphs: PlacedGlyph[], space: Matrix): void => {
  const { ctx, scale, allowFilter } = env
  const { size, sx, sy, stroke = 0 } = it
  const ink = inkOf(env, it)
  const inPieces = it.pieceFn && it.fill !== false && !it.gradient && !ink.writing
  const pixels = Math.sqrt(Math.abs(space[0] * space[3] - space[1] * space[2])) // per unit: a layer may be coarse
  const open: PlacedGlyph[] = []

  setPen(env, it, ink)
  for (const glyph of glyphs) {
    const { x, y, g, op, ch, a, rot, scaleX, scaleY } = glyph
    if (inPieces && !op.ch && !op.clipX && !op.clipY && !op.outline) {
      enterSpace(ctx, space)
      const colour = ink.ghost ? ink.fill : colourOf(op, ink.fill)
      const px = size * Math.max(sx || 1, sy || 1) * scale * (op.s ?? 1) * g.fs
      if (drawPieces(env, it, g, ch, x, y, rot, scaleX, scaleY, colour, a, px)) continue
    }
    if (allowFilter && op.blur && op.blur * pixels > 0.6) {
      const sharp = { ...glyph, op: { ...op, blur: undefined } }
      const picture = outOfFocus(env, it, [sharp], space, op.blur * pixels, paintGlyphs)
      if (picture) putPicture(ctx, picture)
      continue
    }
    const outlined = stroke > 0 || op.outline || ink.writing
    const later = outlined && isOpen(env, it, ink, glyph)
    if (later) open.push(glyph)
    atGlyph(ctx, space, glyph, () => {
      paintGlyph(ctx, it, ink, glyph)
      if (outlined && !later) paintOutline(ctx, it, ink, glyph)
    })
  }
  if (!open.length) return
  const broad = { ...it, fill: false, stroke: 2 * outlineWidth(it) }
  const picture = onLayer(env, broad, open, space, paintOpenOutlines)
  if (picture) putPicture(ctx, picture)
}
