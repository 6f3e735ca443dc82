import type { Ctx, Cut, GlyphLogEntry, Plan } from '../contract'
import { E, ensure, lerp, mix, saved, TessikLruMap } from '../core'
import { textMetrics } from '../fonts'
import { type Area, blurWithin, SPREAD, wider } from '../text/area'
import { joinedTo, type Moment } from './moment'
import { penOf } from './pixels'
import type { Stage } from './surfaces'

interface MorphLogs {
  /** Glyphs that only the old line has. */
  leaving: GlyphLogEntry[]
  /** The new line's, each with the glyph of the old line that it was. */
  arriving: { glyph: GlyphLogEntry; from: GlyphLogEntry | undefined }[]
}

interface Morph {
  from: Cut
  to: Cut
  /** Eased progress. */
  e: number
}

/** The morph that goes on now. */
export const morphAt = ({ plan, opt, cut, tq }: Moment): Morph | null => {
  if (opt.noTrans || opt.glyphLog || !cut?.morph) return null
  const from = joinedTo(plan, cut)
  const time = tq - cut.start
  return from && time < cut.morph.dur ? { from, to: cut, e: E.inOutCubic(time / cut.morph.dur) } : null
}

/** Each new glyph takes the first glyph of the same character that is still free. */
export const pairGlyphs = (before: GlyphLogEntry[], after: GlyphLogEntry[]): MorphLogs => {
  const leaving = [...before]
  const arriving = after.map((glyph) => {
    const at = leaving.findIndex(({ ch }) => ch === glyph.ch)
    return { glyph, from: at < 0 ? undefined : leaving.splice(at, 1)[0] }
  })
  return { leaving, arriving }
}

const known = new WeakMap<Plan, TessikLruMap<string, MorphLogs>>()

/** Where the old line's glyphs rest at its end, and where the new line's land: read off two frames. */
export const morphLogs = (
  stage: Stage,
  { plan, cw, ch, scale, opt }: Moment,
  { from, to }: Morph,
): MorphLogs => {
  let logs = known.get(plan)
  if (!logs) known.set(plan, (logs = new TessikLruMap(24)))
  return logs.getOrMake([from.index, to.index, cw, ch, scale, opt.bare].join(), () => {
    const glyphsAt = (t: number) => {
      const glyphLog: GlyphLogEntry[] = []
      const ctx = penOf(ensure(stage.morphCv, cw, ch))
      const only = { noPost: true, noHud: true, noTrans: true, noGhost: true, fast: true, transparent: true }
      stage.frame(ctx, plan, t, { ...only, scale, bare: opt.bare, glyphLog })
      return glyphLog
    }
    return pairGlyphs(
      glyphsAt(Math.max(from.start, from.end - 0.001)),
      glyphsAt(to.start + to.morph!.dur + 0.001),
    )
  })
}

/** How much a glyph's own space is scaled on the surface. */
const sizeOf = ([a, b, c, d]: GlyphLogEntry['m']) => Math.sqrt(Math.abs(a * d - b * c)) || 1

const put = (ctx: Ctx, glyph: GlyphLogEntry, color: string, a: number) => {
  if (!(a > 0.01)) return
  ctx.globalAlpha = Math.min(1, a)
  ctx.font = glyph.font
  if (glyph.fill) {
    ctx.fillStyle = color
    ctx.fillText(glyph.ch, 0, 0)
  }
  if (glyph.stroke > 0) {
    ctx.strokeStyle = glyph.strokeColor ?? color
    ctx.lineWidth = glyph.stroke
    ctx.strokeText(glyph.ch, 0, 0)
  }
}

/** What a glyph inks on the surface. Measured, not guessed: a blur's time goes by its area. */
const inkedOn = (ctx: Ctx, { ch, font, stroke }: GlyphLogEntry): Area => {
  const ink = textMetrics(font, ch)
  const { a, b, c, d, e, f } = ctx.getTransform()
  const rim = stroke / 2 + 1 // the measure is good to a pixel of the font
  const across = [-ink.actualBoundingBoxLeft - rim, ink.actualBoundingBoxRight + rim]
  const down = [-ink.actualBoundingBoxAscent - rim, ink.actualBoundingBoxDescent + rim]
  const xs = across.flatMap((x) => down.map((y) => a * x + c * y + e))
  const ys = across.flatMap((x) => down.map((y) => b * x + d * y + f))
  return { x0: Math.min(...xs), y0: Math.min(...ys), x1: Math.max(...xs), y1: Math.max(...ys) }
}

/** As `put`, blurred by so many device pixels. */
const putSoft = (ctx: Ctx, glyph: GlyphLogEntry, a: number, blur: number) => {
  if (!(blur > 0.4 && a > 0.01)) {
    put(ctx, glyph, glyph.color, a)
    return
  }
  saved(ctx, () => {
    const space = ctx.getTransform()
    blurWithin(ctx, blur, wider(inkedOn(ctx, glyph), SPREAD * blur + 1))
    ctx.setTransform(space)
    put(ctx, glyph, glyph.color, a)
  })
}

const HEX = /^#[0-9a-f]{3,8}$/i

const between = (from: string, to: string, e: number) => {
  if (HEX.test(from) && HEX.test(to)) return mix(from, to, e)
  return e < 0.5 ? from : to
}

/**
 * The old line melts: it sags, swells and fades. What both lines have moves to its new place, and new glyphs
 * drop in out of a tall blur.
 */
export const drawMorph = (
  ctx: Ctx,
  { leaving, arriving }: MorphLogs,
  e: number,
  allowFilter: boolean,
): void =>
  saved(ctx, () => {
    ctx.textAlign = 'center'
    ctx.textBaseline = 'middle'
    ctx.lineJoin = 'round'
    const soft = allowFilter ? 0.14 : 0

    for (const glyph of leaving) {
      ctx.setTransform(...glyph.m)
      ctx.translate(0, e * glyph.px * 0.45)
      ctx.scale(1 + 0.12 * e, 1 + 0.6 * e)
      putSoft(ctx, glyph, glyph.a * (1 - e) ** 1.4, e * glyph.px * soft * sizeOf(glyph.m))
    }
    for (const { glyph, from } of arriving) {
      if (from) {
        const [a, b, c, d, x, y] = from.m.map((value, i) => lerp(value, glyph.m[i], e))
        const size = lerp(from.px / glyph.px, 1, e)
        ctx.setTransform(a, b, c, d, x, y)
        ctx.scale(size, size)
        put(ctx, glyph, between(from.color, glyph.color, e), lerp(from.a, glyph.a, e))
      } else {
        const k = 1 - e
        ctx.setTransform(...glyph.m)
        ctx.translate(0, -k * glyph.px * 0.3)
        ctx.scale(1 + 0.1 * k, 1 + 0.4 * k)
        putSoft(ctx, glyph, glyph.a * e, k * glyph.px * soft * sizeOf(glyph.m))
      }
    }
  })
