/** The lowest quality. What a tier leaves out of a frame stands in `draw-frame.ts`. */
const topTier = 4

const SETTLED = 24
const SETTLED_AFTER_STEP = 6
const CALM_FIRST = 1800
const CALM_MOST = 14400

/**
 * Lowers the quality soon after frames become too slow, and raises it after long calm only: each step back
 * needs twice as many calm frames as the one before.
 */
export class QualityLadder {
  tier = 0
  /** Moving average of the draw times, in ms; 0 before the first frame. */
  drawCost = 0
  /**
   * The same of how late frames were: drawing may go on after the call returns, and hold up the next frame.
   */
  private lateness = 0
  private slowFrames = 0
  private calmFrames = 0
  private calmNeeded = CALM_FIRST
  /** Frames that don't count yet: they fill the caches. */
  private warmUp = SETTLED
  private readonly onTier: (tier: number) => void

  constructor(onTier: (tier: number) => void) {
    this.onTier = onTier
  }

  /** Takes in a frame: what it cost, how late it was and how long it might take, all in ms. */
  judge(cost: number, late: number, interval: number, governed: boolean): void {
    late = Math.min(late, 3000)
    this.drawCost = this.drawCost ? 0.9 * this.drawCost + 0.1 * cost : cost
    this.lateness = this.lateness ? 0.85 * this.lateness + 0.15 * late : late

    if (!governed) {
      if (this.tier > 0) this.setTier(0)
    } else if (this.warmUp > 0) {
      this.warmUp -= cost > 200 ? 6 : 1
    } else {
      this.weigh(cost, late, interval)
    }
  }

  /** Lowers the quality to a tier that the host remembers; never raises it. */
  hint(level: unknown): void {
    if (Number.isInteger(level) && (level as number) > this.tier && (level as number) <= topTier) {
      this.setTier(level as number)
    }
  }

  /** Forgets the frames seen; `full` returns to the best quality as well. */
  reset(full: boolean): void {
    this.forget(SETTLED)
    if (!full) return
    this.calmFrames = 0
    this.calmNeeded = CALM_FIRST
    if (this.tier === 0) return
    this.tier = 0
    this.onTier(0)
  }

  private weigh(cost: number, late: number, interval: number): void {
    const lowered = this.tier > 0
    const budget = 0.8 * (lowered ? Math.max(interval, 40) : interval)
    if (this.drawCost > budget || this.lateness > (lowered ? 40 : 20)) {
      this.slowFrames += cost > 500 || late > 800 ? 5 : cost > 3 * interval || late > 200 ? 2 : 1
    } else {
      this.slowFrames = Math.max(0, this.slowFrames - 1)
    }
    const calm = this.drawCost < 0.3 * interval && this.lateness < 8
    this.calmFrames = calm ? this.calmFrames + 1 : 0

    if (this.slowFrames >= (lowered ? 5 : 8) && this.tier < topTier) {
      this.setTier(this.tier + 1)
    } else if (lowered && this.calmFrames >= this.calmNeeded) {
      this.calmNeeded = Math.min(2 * this.calmNeeded, CALM_MOST)
      this.setTier(this.tier - 1)
    }
  }

  private setTier(tier: number): void {
    this.tier = tier
    this.forget(SETTLED_AFTER_STEP)
    this.calmFrames = 0
    this.onTier(tier)
  }

  private forget(warmUp: number): void {
    this.drawCost = this.lateness = this.slowFrames = 0
    this.warmUp = warmUp
  }
}
