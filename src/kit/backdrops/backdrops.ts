/** What every backdrop stands on: graphics over the whole frame, in faint tones, behind the lyric. */
import type { BgEntry, DrawEnv, Params, RegistryEntry, Rng } from '../../contract'
import { saved } from '../../core'
import { bg } from '../../recipe'

interface Backdrop<P extends Params> extends RegistryEntry {
  plan(rng: Rng): P
  draw(env: DrawEnv, params: P & { seed: number }): void
  subtle?: boolean
}

/**
 * A backdrop. Its params begin with a seed, by which a run of cuts knows its backdrop again, and whatever
 * `draw` does to the surface ends with it.
 *
 * Motion goes by `t`, so that it never jumps; arriving goes by `fadeIn` or `bgT`, so that it happens once a
 * run.
 */
export const backdrop = <P extends Params>({ plan, draw, ...entry }: Backdrop<P>): BgEntry =>
  bg<P & { seed: number }>({
    ...entry,
    plan: (rng) => ({ seed: rng.int(1, 1e9), ...plan(rng) }),
    draw: (env, params) => saved(env.ctx, () => draw(env, params)),
  })

/** How many things to strew over this frame, when a full HD one has n. */
export const strewn = ({ W, H }: DrawEnv, n: number): number =>
  Math.round(n * Math.sqrt((W * H) / (1920 * 1080)))
