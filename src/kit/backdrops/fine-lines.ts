import type { DrawEnv } from '../../contract'
import { saved, TAU } from '../../core'

/**
 * Strokes a thin line out of lines one device pixel wide, laid side by side. It looks the same, and takes a
 * fifth of the time: the surface has a quick way for these, and a slow one for all that are wider.
 */
export const strokeFine = (env: DrawEnv, path: Path2D, width: number): void => {
  const { ctx, scale } = env
  const wide = width * scale
  if (wide <= 1 || wide > 4) {
    ctx.lineWidth = width
    ctx.stroke(path)
    return
  }
  const copies = Math.ceil(2 * wide) - 1
  const aside = (wide - 1) / 1.7 / scale
  // They lie over each other: each as strong as the whole, a line that fades in would be there too soon.
  const deep = (0.88 * copies) / wide // aslant, such a line is less than a pixel wide
  const alpha = 1 - (1 - ctx.globalAlpha) ** (1 / deep)
  ctx.lineWidth = 0.999 / scale
  for (let i = 0; i < copies; i++) {
    const angle = 0.3 + (i * TAU) / copies
    saved(ctx, () => {
      ctx.globalAlpha = alpha
      ctx.translate(aside * Math.cos(angle), aside * Math.sin(angle))
      ctx.stroke(path)
    })
  }
}
