import type { ClockPacket, FrameStats } from '../protocol'
import { QualityLadder } from './quality-ladder'

export interface FrameDriverOptions {
  getClock(): ClockPacket | null
  /** Paints a frame; false when there was nothing to paint. */
  draw(): boolean
  report(stats: FrameStats): void
  /** For how many ms nothing can change. */
  getIdleDelay(): number
  onTier(tier: number): void
  /** Whether the quality may move. */
  governed(): boolean
}

export type FrameDriver = ReturnType<typeof createTessikFrameDriver>

/** A timer takes no more; a longer one would go off at once. */
const LONGEST_SLEEP = 0x7fffffff

/**
 * Paints frames at the interval that the clock asks for. They are due on a grid of deadlines, so the mean
 * rate holds on any display; between them the page sleeps. All times in ms.
 */
export const createTessikFrameDriver = ({
  getClock,
  draw,
  report,
  getIdleDelay,
  onTier,
  governed,
}: FrameDriverOptions) => {
  const ladder = new QualityLadder(onTier)
  let callback: number | null = null
  let timer: ReturnType<typeof setTimeout> | null = null
  /** The deadline of the last frame. */
  let anchor: number | null = null
  let previousTick: number | null = null
  /** How often the display refreshes, as far as callbacks tell. */
  let period = 1000 / 60
  let counted = { since: performance.now(), frames: 0, draw: 0 }

  /** The clock, if it wants frames at all. */
  const liveClock = () => {
    const clock = getClock()
    return clock && !document.hidden && clock.frameIntervalMs !== null ? clock : null
  }
  const runningClock = () => {
    const clock = liveClock()
    return clock?.playing ? clock : null
  }

  /** From tier 2 on, at least a third of the time is left to the rest of the host. */
  const cadence = (clock: ClockPacket) =>
    Math.max(clock.frameIntervalMs!, ladder.tier >= 2 ? Math.min(600, 1.5 * ladder.drawCost) : 0)

  const schedule = () => {
    const clock = runningClock()
    if (!clock || callback !== null || timer !== null) return
    const grid = anchor === null ? 0 : cadence(clock) - (performance.now() - anchor)
    const untilDue = Math.max(getIdleDelay(), grid)
    if (untilDue <= 2 * period) {
      callback = requestAnimationFrame(tick)
      return
    }
    timer = setTimeout(
      () => {
        timer = null
        previousTick = null // the sleep says nothing about the display
        callback = requestAnimationFrame(tick)
      },
      Math.min(LONGEST_SLEEP, Math.max(1, untilDue - period)),
    )
  }

  const tick = (now: number) => {
    callback = null
    const clock = runningClock()
    if (!clock) return stop()

    const gap = previousTick === null ? 0 : Math.max(2, now - previousTick)
    if (gap) period = refreshed(period, gap)
    previousTick = now

    const interval = cadence(clock)
    if (anchor === null || interval <= 0) {
      const late = anchor === null ? 0 : Math.max(0, gap - period)
      anchor = now
      paint(late)
    } else {
      const elapsed = Math.max(0, now - anchor)
      const reached = elapsed + Math.min(0.4 * interval, 0.5 * period)
      if (reached >= interval) {
        // By whole intervals, not to now: a callback that comes a little early is held to the grid.
        anchor += reached - (reached % interval)
        // No frame can come sooner than the display refreshes, however short the interval.
        paint(Math.max(0, elapsed - Math.max(interval, period)))
      }
    }
    schedule()
  }

  const paint = (late = 0) => {
    const from = performance.now()
    if (!draw()) return
    const now = performance.now()
    counted.frames++
    counted.draw += now - from
    ladder.judge(now - from, late, Math.max(period, getClock()?.frameIntervalMs ?? 0), governed())

    const elapsed = now - counted.since
    if (elapsed < 1000) return
    report({
      fps: Math.round((counted.frames * 1000) / elapsed),
      drawMs: Math.round((10 * counted.draw) / counted.frames) / 10,
      fast: ladder.tier > 0,
      tier: ladder.tier,
    })
    countAfresh()
  }

  const countAfresh = () => {
    counted = { since: performance.now(), frames: 0, draw: 0 }
  }

  const stop = () => {
    if (callback !== null) cancelAnimationFrame(callback)
    if (timer !== null) clearTimeout(timer)
    callback = timer = anchor = previousTick = null
  }

  return {
    /** Looks at the clock again. A forced refresh paints at once: while paused, that shows a seek. */
    refresh(force = true) {
      const clock = liveClock()
      if (!clock) return stop()
      if (force || !clock.motion) {
        stop()
        if (force && clock.playing) countAfresh()
        paint()
      }
      schedule()
    },
    /** Cancels what is pending and forgets the grid. */
    stop,
    /** Starts the averages anew; `full` returns to the best quality as well. */
    reset(full = false) {
      countAfresh()
      ladder.reset(full)
    },
    hint(level: unknown) {
      if (governed()) ladder.hint(level)
    },
    tier: () => ladder.tier,
  }
}

/** A longer gap than the period is a slower display when it is a little longer, a missed frame when much. */
const refreshed = (period: number, gap: number): number => {
  if (gap < 0.75 * period) return gap
  return gap <= 1.5 * period ? period + 0.1 * (gap - period) : period
}
