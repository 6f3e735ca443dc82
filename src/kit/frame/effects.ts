/** What the packs' screen effects stand on. They flash over the finished frame, in device pixels. */
import type { Ctx, FxEntry, FxInfo, Picture } from '../../contract'
import { clamp, h } from '../../core'
import { fx } from '../../recipe'
import { blank, plain } from '../../render/pixels'
import { isDark } from '../tones'

/** What an effect draws with: the renderer's info, and what nearly every effect wants to know. */
export interface EffectEnv extends FxInfo {
  ctx: Ctx
  /** The event's progress, 0 to 1. */
  k: number
  /** The event's strength, 0.3 to 1.6. */
  amp: number
  /** Gives the event its own shape. What flickers is hashed with `step` as well. */
  seed: number
  dark: boolean
  /** How light falls on the ground: it brightens a dark one and tints a light one. */
  light: 'screen' | 'multiply'
  /** The shorter side of the frame. */
  short: number
}

type Effect = Omit<FxEntry, 'scratch' | 'draw'> &
  (
    | { scratch?: false; draw(env: EffectEnv): void }
    /** Redraws the frame from a copy of it. */
    | { scratch: true; draw(env: EffectEnv & { S: Picture }): void }
  )

/**
 * A pack's way to write effects. With salts of their own, those of two packs that meet don't look related.
 */
export const effectsOf =
  (salt: number) =>
  ({ draw, ...entry }: Effect): FxEntry =>
    fx({
      amp: 1,
      ...entry,
      draw(ctx, { t, amp = 1 }, k, info) {
        const { cw, ch, S, sc } = info
        if (entry.scratch && !S) return
        const dark = isDark(sc.bg)
        const env: EffectEnv = {
          ...info,
          ctx,
          k,
          amp: clamp(amp, 0.3, 1.6),
          seed: h(Math.round(1000 * t), salt),
          dark,
          light: dark ? 'screen' : 'multiply',
          short: Math.min(cw, ch),
        }
        draw(env as EffectEnv & { S: Picture })
      },
    })

/**
 * Soft light over the frame, painted at half size: what takes long about it is every pixel it covers. `paint`
 * works in the frame's own pixels.
 */
export const layLight = (
  { ctx, cw, ch, tmp2 }: EffectEnv,
  blend: GlobalCompositeOperation,
  paint: (pen: Ctx) => void,
): void => {
  const w = Math.ceil(cw / 2)
  const high = Math.ceil(ch / 2)
  const pen = blank(tmp2(w, high), w, high)
  pen.scale(w / cw, high / ch)
  paint(pen)
  plain(ctx).globalCompositeOperation = blend
  ctx.imageSmoothingEnabled = false
  ctx.drawImage(pen.canvas, 0, 0, cw, ch)
  plain(ctx)
}

/**
 * Draws a picture over the whole surface, scaled about a point of it: its middle, unless another is given.
 */
export const drawZoomed = (
  { ctx }: { ctx: Ctx },
  picture: Picture,
  s: number,
  x = ctx.canvas.width / 2,
  y = ctx.canvas.height / 2,
): void => {
  const { width, height } = ctx.canvas
  ctx.drawImage(picture, x * (1 - s), y * (1 - s), width * s, height * s)
}
