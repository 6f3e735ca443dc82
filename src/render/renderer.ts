import type { Ctx, Cut, FrameOptions, FrameRenderer, Picture, Plan } from '../contract'
import { makeEnv } from './environment'
import { drawFrame, drawScenery } from './frame'
import { paperTexture } from './paper-and-grain'
import { Surfaces } from './surfaces'

/** Draws any moment of a plan. It keeps nothing of a song but what spares it work. */
export class Renderer extends Surfaces implements FrameRenderer {
  readonly makeEnv = makeEnv

  /** Replaces what is on the surface with the picture at `t` seconds. */
  frame(ctx: Ctx, plan: Plan, t: number, opt: FrameOptions = {}): void {
    drawFrame(this, ctx, plan, t, opt)
  }

  /** The same with nothing but a cut's ground and backdrop, which go on beyond its end. */
  scenery(ctx: Ctx, plan: Plan, cut: Cut, t: number, opt: FrameOptions = {}): void {
    drawScenery(this, ctx, plan, cut, t, opt)
  }

  /** The paper of a design size. */
  paper(W: number, H: number): Picture {
    return paperTexture(W, H)
  }
}
