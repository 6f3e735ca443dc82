import type { Ctx } from '../contract'

/** A mitre limit that no drawing sets: it marks where the surface's own state lies. */
const MARK = 97.625

/**
 * Lets a recipe draw. A failing one is reported under `label` and costs its own marks only: the surface's
 * state is put back whatever it did, also when it failed between a save and its restore.
 */
export const guarded = <R>(ctx: Ctx, draw: () => R, ...label: string[]): R | null => {
  const { miterLimit } = ctx
  ctx.save()
  ctx.miterLimit = MARK
  ctx.save()
  ctx.miterLimit = miterLimit
  try {
    return draw()
  } catch (error) {
    console.warn(...label, error)
    return null
  } finally {
    for (let open = 0; open < 99 && ctx.miterLimit !== MARK; open++) ctx.restore()
    ctx.restore()
  }
}
