import type { DrawEnv, GlyphFn, LyricItem, Point } from '../../contract'
import { SPARED } from '../../glyphs'
import { pathPoly } from '../paths'
import { glyphPos } from './glyph-lists'
import { drawTwin, instead, offPlates } from './item-copies'
import { addPost, addPre } from './item-hooks'
import { drawMarks, type Marks } from './item-marks'
import { clipLocal, clipUnskewed } from './item-space'
import { moveLocal } from './item-transforms'

/** A part of the text that goes its own way. */
export interface Part {
  /** Its outline, in the item's space. */
  corners: readonly Point[]
  /** How far it has moved along the item's axes, and turned about the item's origin: as `hinged` has it. */
  dx: number
  dy: number
  rot: number
  /** How much of it is left to see. Without this it is as strong as the first part. */
  a?: number
}

/** Spares the surface the glyphs that lie beside a part. */
const glyphsOf = ({ size, sx, sy }: LyricItem, { corners }: Part): GlyphFn => {
  const xs = corners.map(([x]) => x)
  const ys = corners.map(([, y]) => y)
  const [x0, x1, y0, y1] = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)]
  const [reachX, reachY] = [0.8 * size * sx, 0.8 * size * sy]
  return (_i, g) => {
    const [x, y] = glyphPos(g, { sx, sy })
    const beside = x + reachX < x0 || x - reachX > x1 || y + reachY < y0 || y - reachY > y1
    return beside ? SPARED : null
  }
}

/** Makes the item the first part. Returns what draws the others, for a hook, and tells where they lie. */
const parted = (env: DrawEnv, it: LyricItem, parts: readonly Part[], clip: typeof clipLocal) => {
  const { x, y, rot, alpha } = it
  const [first, ...others] = parts.map((part) => {
    const place = { x, y, rot }
    moveLocal(place, part.dx, part.dy)
    place.rot += part.rot
    return { place, glyphs: glyphsOf(it, part), corners: part.corners, a: part.a }
  })
  Object.assign(it, first.place)
  it.alpha *= first.a ?? 1
  it.charFns.push(first.glyphs)
  clip(it, (ctx) => pathPoly(ctx, first.corners))

  return (): LyricItem[] =>
    others.map(({ place, glyphs, corners, a }) => {
      // Whatever has moved the item since then moves all its parts.
      const copy: LyricItem = {
        ...it,
        x: it.x + place.x - first.place.x,
        y: it.y + place.y - first.place.y,
        rot: it.rot + place.rot - first.place.rot,
        alpha: a === undefined ? it.alpha : alpha * a,
      }
      clip(copy, (ctx) => pathPoly(ctx, corners))
      drawTwin(env, copy, { charFn: offPlates(env, instead(it, first.glyphs, glyphs)) })
      return copy
    })
}

/**
 * Draws the text in parts that have yet to meet; their edges lean with it. The item itself becomes the first
 * and lies on top, also of the `marks` that are drawn for each.
 */
export const inParts = (env: DrawEnv, it: LyricItem, parts: readonly Part[], marks?: Marks): void => {
  const drawOthers = parted(env, it, parts, clipLocal)
  addPre(it, () => {
    const others = drawOthers()
    if (marks) for (const part of [it, ...others]) drawMarks(env, part, marks)
  })
}

/** Breaks the text into parts along edges that do not lean. The item itself becomes the first and lies lowest. */
export const breakUp = (env: DrawEnv, it: LyricItem, parts: readonly Part[]): void =>
  addPost(it, parted(env, it, parts, clipUnskewed))
