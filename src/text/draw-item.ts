import type { BBox, DrawEnv, TextItem } from '../contract'
import { type Matrix, matrixOf, moved } from './matrix'
import { colourOf, fontNow, outlineWidth } from './paint-glyphs'
import { boxOf, type PlacedGlyph, placeGlyphs } from './place-glyphs'
import { type InParts, putItem } from './put-item'

/** Remembers the glyphs for the morph. */
const logGlyphs = (env: DrawEnv, it: TextItem, glyphs: PlacedGlyph[], space: Matrix) => {
  const { fillAlpha = 1, stroke = 0, color = '#fff', strokeColor = color } = it
  const font = fontNow(env, it)
  for (const { x, y, ch, op, a, rot, scaleX, scaleY } of glyphs) {
    const fill = it.fill !== false && fillAlpha > 0.002 && !op.outline
    env.glyphLog?.push({
      ch,
      m: moved(space, x, y, rot, 0, scaleX, scaleY),
      font,
      px: it.size,
      color: colourOf(op, color),
      a: fill ? a * fillAlpha : a,
      stroke: stroke > 0 || op.outline ? outlineWidth(it) : 0,
      strokeColor,
      fill,
    })
  }
}

const whole: InParts = (paint) => paint()

/**
 * Draws an item glyph by glyph, without treatment, motion or copies. Returns the box it covers, or null when
 * there is nothing to see. `inParts` has it painted in stripes or the like; soft text takes long to make, and
 * is then made only once.
 */
export const drawItem = (env: DrawEnv, it: TextItem, inParts = whole): BBox | null => {
  const { pass, glyphLog, hideText } = env
  const ghost = pass !== 'main'
  if ((ghost && it.ghost === false) || !it.text || !(it.size > 0.5)) return null
  const alpha = (it.alpha ?? 1) * (ghost ? (it.ghostAlpha ?? 1) : 1)
  if (!(alpha > 0.002)) return null

  const placed = placeGlyphs(it, alpha)
  const box = boxOf(it, placed)
  const glyphs = placed.filter(({ op }) => !op.spare)
  if (!glyphs.length) return box

  const space = moved(matrixOf(env.ctx), it.x, it.y, it.rot, it.skew)
  if (glyphLog && !ghost) logGlyphs(env, it, glyphs, space)
  if (!hideText) putItem(env, it, glyphs, space, inParts)
  return box
}
