/**
 * What the packs' transitions stand on. They lead from one cut's picture to the next one's, in device pixels.
 */
import type { Ctx, NoParams, Params, Picture, RegistryEntry, Rng, TransInfo } from '../../contract'
import { contrast, saved } from '../../core'
import { trans } from '../../recipe'
import { firstOK } from '../tones'

/** What a transition draws with. The surface holds anything: cover all of it. */
export interface TransEnv<P = Params> extends TransInfo<P> {
  ctx: Ctx
  /** The last picture of the cut before, and this cut's as it is now. */
  A: Picture
  B: Picture
  /** Progress, between 0 and 1. */
  p: number
  /** The shorter side of the frame. */
  short: number
}

interface Transition<P> extends RegistryEntry {
  /** Preferred length, in seconds. */
  dur: number
  plan?(rng: Rng): P
  draw(env: TransEnv<P>): void
}

/** A transition: all of A at its beginning, all of B at its end, and `draw` for what lies between. */
export const transition = <P extends Params = NoParams>({ draw, ...entry }: Transition<P>) =>
  trans<P>({
    ...entry,
    draw: (ctx, A, B, p, info) =>
      saved(ctx, () => {
        if (p > 0 && p < 1) draw({ ...info, ctx, A, B, p, short: Math.min(info.cw, info.ch) })
        else ctx.drawImage(p >= 1 ? B : A, 0, 0)
      }),
  })

/** The accent, or rather the second one, for what runs between both pictures: it reads on both grounds. */
export const tAcc = ({ sc, scPrev }: Pick<TransInfo, 'sc' | 'scPrev'>, second = false): string => {
  const { bg, fg, accent, accent2 } = sc
  return firstOK(
    second ? [accent2, accent] : [accent, accent2],
    (c) => contrast(c, bg) >= 1.8 && contrast(c, scPrev.bg) >= 1.4,
    fg,
  )
}

/** The width of an accent line. */
export const lwOf = ({ short }: Pick<TransEnv, 'short'>, share = 0.006): number => Math.max(2, short * share)

/** Shows a part of the new picture in its place, in whole pixels. */
export const reveal = (
  { ctx, B }: Pick<TransEnv, 'ctx' | 'B'>,
  x: number,
  y: number,
  w: number,
  h: number,
) => {
  const [x0, y0] = [Math.floor(x), Math.floor(y)]
  const size = [Math.ceil(x + w) - x0, Math.ceil(y + h) - y0] as const
  ctx.drawImage(B, x0, y0, ...size, x0, y0, ...size)
}

/** Lays a colour over a part of the frame. */
export const tint = (
  { ctx }: Pick<TransEnv, 'ctx'>,
  colour: string,
  alpha: number,
  area: readonly [x: number, y: number, w: number, h: number],
): void => {
  if (alpha <= 0) return
  ctx.globalAlpha = alpha
  ctx.fillStyle = colour
  ctx.fillRect(...area)
  ctx.globalAlpha = 1
}
