import type { BBox, Ctx, DrawEnv, TextItem } from '../contract'
import { DEG, saved } from '../core'
import { itemBox, measured } from '../text'
import { drawItem } from '../text/draw-item'

/** Fields that a copy behind the item goes without. */
const PLAIN = { pieceFn: null, pre: null, post: null, shadow: null, extrude: null, streak: null, echo: null }

/** The trailing copies, the farthest first. */
const streakOf = (it: TextItem): TextItem[] => {
  if (!it.streak || it.streak.a <= 0.01) return []
  const { n, dx, dy = 0, a } = it.streak
  const copy = (k: number) => {
    const alpha = (it.alpha ?? 1) * a * (1 - k / (n + 1))
    return { ...it, ...PLAIN, x: it.x + dx * k, y: it.y + dy * k, alpha }
  }
  return Array.from({ length: n }, (_, i) => copy(n - i))
}

/** The stepped copies, the farthest first. */
const echoOf = (it: TextItem): TextItem[] => {
  if (!it.echo) return []
  const { n, dx = 0, dy = 0, scale, rot = 0, a = 0.5, decay = 0.7, outline } = it.echo
  const color = it.echo.color ?? it.color
  const lines = { fill: false, stroke: Math.max(1, 0.012 * it.size), strokeColor: color }
  const copy = (k: number) => ({
    ...it,
    ...PLAIN,
    ...(outline && lines),
    pattern: undefined,
    gradient: undefined,
    paint: undefined,
    _lay: null,
    _m: null,
    color,
    x: it.x + dx * k,
    y: it.y + dy * k,
    size: it.size * (scale || 1) ** k,
    rot: (it.rot ?? 0) + rot * k,
    alpha: (it.alpha ?? 1) * a * decay ** (k - 1),
  })
  return Array.from({ length: n }, (_, i) => copy(n - i))
}

type ClipRect = readonly [x: number, y: number, w: number, h: number]

const cut = (ctx: Ctx, ...areas: ClipRect[]) => {
  ctx.beginPath()
  for (const area of areas) ctx.rect(...area)
  ctx.clip()
}

/** Draws within the item's clips. */
export const withinClips = (env: DrawEnv, it: TextItem, draw: () => void): void => {
  const { ctx, W, H } = env
  saved(ctx, () => {
    if (it.clip) cut(ctx, [it.clip[0], -H, it.clip[1] - it.clip[0], 3 * H])
    if (it.clipY) cut(ctx, [-W, it.clipY[0], 3 * W, it.clipY[1] - it.clipY[0]])
    if (it.clipFn) {
      ctx.beginPath()
      it.clipFn(ctx, env, it)
      ctx.clip()
    }
    draw()
  })
}

/** Draws in the item's stripes, each moved, or once where it has none. */
export const inStripes = ({ ctx, W, H }: DrawEnv, it: TextItem, draw: () => void): void => {
  const stripe = (dx: number, dy: number, ...areas: ClipRect[]) =>
    saved(ctx, () => {
      cut(ctx, ...areas)
      ctx.translate(dx, dy)
      draw()
    })
  if (it.vbands) {
    for (const [x0, x1, dy] of it.vbands) stripe(0, dy, [x0, -2 * H, x1 - x0, 5 * H])
  } else if (it.bands?.length) {
    for (const [y0, y1, dx] of it.bands) stripe(dx, 0, [-2 * W, y0, 5 * W, y1 - y0])
    // Glyphs may stand out above and below.
    const top = it.bands[0][0]
    const bottom = it.bands[it.bands.length - 1][1]
    stripe(0, 0, [-2 * W, -3 * H, 5 * W, top + 3 * H], [-2 * W, bottom, 5 * W, 4 * H])
  } else draw()
}

/** A block after the last glyph shown, or where the first will stand; it blinks once all are there. */
const drawCursor = (env: DrawEnv, it: TextItem, box: BBox | null) => {
  const { ctx, sc, step } = env
  const { lay } = measured(it)
  const at = it.cursorAt ?? -1
  if (at < 0 || !lay.N || (at >= lay.N && step % 2)) return
  const { size, vertical } = it
  const gap = 0.08 * size
  const last = box?.boxes.at(-1)
  saved(ctx, () => {
    ctx.translate(it.x, it.y)
    ctx.rotate((it.rot ?? 0) * DEG)
    if (vertical) {
      const x = last?.x ?? lay[0].x * (it.sx || 1)
      const y = last ? last.y + last.h / 2 + gap : (lay[0].y - lay[0].h / 2) * (it.sy || 1)
      env.rect(x - 0.45 * size, y, 0.9 * size, 0.5 * size, sc.accent)
    } else {
      const x = last ? last.x + last.w / 2 + gap : (lay[0].x - lay[0].w / 2) * (it.sx || 1)
      const y = last?.y ?? lay[0].y * (it.sy || 1)
      env.rect(x, y - 0.45 * size, 0.5 * size, 0.9 * size, sc.accent)
    }
  })
}

const runHook = (hook: () => void) => {
  try {
    hook()
  } catch (error) {
    console.warn(error)
  }
}

/**
 * Draws an item whose functions are merged, with its hooks, clips, stripes, trailing copies, wipe bar and
 * cursor. The box is that of the item itself, unmoved.
 */
export const drawFx = (env: DrawEnv, it: TextItem): BBox | null => {
  runHook(() => it.pre?.(env, it))

  let box: BBox | null = null
  withinClips(env, it, () => {
    const inParts = (paint: () => void) => inStripes(env, it, paint)
    for (const copy of [...streakOf(it), ...echoOf(it)]) drawItem(env, copy, inParts)
    box = drawItem(env, it, inParts)
  })

  runHook(() => it.post?.(env, it, box))
  if (it.wipeBar) {
    const { x, h } = it.wipeBar
    const w = Math.max(8, 0.07 * it.size)
    env.rect(x - w / 2, itemBox(it).cy - h / 2, w, h, env.sc.accent, 1, false)
  }
  if (it.cursorAt !== undefined) drawCursor(env, it, box)
  return box
}
