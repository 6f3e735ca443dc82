/*
 * Tests the pacing and quality control of frames without real waiting. `setUp` puts a FakeDisplay
 * in place of the page's clocks and timers, then makes a driver whose `draw` only notes the time
 * and spends `cost` ms. A test changes the clock or the cost, calls `refresh`, lets time pass with
 * `display.run`, and reads the frames, tiers and statistics gathered in the scene.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { createTessikFrameDriver, type FrameDriverOptions } from '../../host/frames/frame-driver'
import type { ClockPacket, FrameStats } from '../../host/protocol'
import { FakeDisplay } from './fake-display'

// The globals are stubs and `Date.now` is a spy, so it takes both calls to give the next test the
// real ones back.
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

/** A driver at work: its clock can be changed, `cost` is what a frame takes, in ms. */
const setUp = (packet: Partial<ClockPacket> = {}, options: Partial<FrameDriverOptions> = {}, hz = 60) => {
  const display = new FakeDisplay(hz)
  const clock: ClockPacket = {
    positionMs: 0,
    sampledAtMs: 0,
    offsetMs: 0,
    playbackRate: 1,
    playing: true,
    frameIntervalMs: 0,
    motion: true,
    ...packet,
  }
  const scene = {
    display,
    clock,
    cost: 1,
    frames: [] as number[],
    stats: [] as FrameStats[],
    tiers: [] as number[],
  }
  const driver = createTessikFrameDriver({
    getClock: () => clock,
    draw: () => {
      // Noted before the cost is spent, so `frames` holds the moments at which painting began.
      scene.frames.push(display.now)
      display.spend(scene.cost)
      return true
    },
    report: (stats) => scene.stats.push(stats),
    getIdleDelay: () => 0,
    onTier: (tier) => scene.tiers.push(tier),
    governed: () => true,
    ...options,
  })
  return Object.assign(scene, { driver })
}

describe('pacing', () => {
  // The slower of display and request sets the pace: 144 Hz with 1000/60 ms gives 60, 30 Hz with
  // the same gives 30. An interval of 0, or one next to nothing, means every refresh.
  test.each([
    { hz: 60, interval: 100, fps: 10 },
    { hz: 60, interval: 1000 / 24, fps: 24 },
    { hz: 144, interval: 1000 / 60, fps: 60 },
    { hz: 60, interval: 0, fps: 60 },
    { hz: 60, interval: Number.MIN_VALUE, fps: 60 },
    { hz: 30, interval: 1000 / 60, fps: 30 },
  ])('$interval ms on a $hz Hz display give $fps frames a second', ({ hz, interval, fps }) => {
    const { display, driver, frames } = setUp({ frameIntervalMs: interval }, {}, hz)
    driver.refresh()
    display.run(1000)
    // The first second is dropped, so that the start does not blur the average over the next ten.
    frames.length = 0
    display.run(10_000)
    expect(frames.length / 10).toBeCloseTo(fps, 0)
  })

  test('between distant frames the page sleeps', () => {
    const { display, driver } = setUp({ frameIntervalMs: 100 })
    driver.refresh()
    display.run(10_000)
    // Asking at every refresh would take 60 × 10 = 600 wakes; the limit is 300.
    expect(display.wakes).toBeLessThan(10 * 10 * 3) // a timer, a callback and sometimes one more a frame
  })

  test('a frame that comes late does not shift the ones after it', () => {
    const scene = setUp({ frameIntervalMs: 100 })
    scene.driver.refresh()
    scene.display.run(2000)
    const phase = scene.frames.at(-1)! % 100
    // One frame overruns its interval of 100 ms. If the next were timed from its end, the phase
    // would move by some 30 ms, more than the one refresh of 16.7 ms that is allowed below.
    scene.cost = 130
    scene.display.run(100)
    scene.cost = 1
    scene.display.run(2000)
    expect(Math.abs((scene.frames.at(-1)! % 100) - phase)).toBeLessThan(17)
  })

  test('a paused clock is painted once for each forced refresh, a silent or hidden one not at all', () => {
    const { clock, display, driver, frames } = setUp({ playing: false })
    driver.refresh()
    display.run(1000)
    // `refresh(false)` does not force a frame, so with the clock paused the count stays at one.
    driver.refresh(false)
    display.run(1000)
    expect(frames).toHaveLength(1)

    clock.playing = true
    clock.frameIntervalMs = null
    driver.refresh()
    display.run(1000)
    clock.frameIntervalMs = 0
    display.hidden = true
    driver.refresh()
    display.run(1000)
    expect(frames).toHaveLength(1)
    // Nothing may be left waiting either, or the page would go on waking for no picture.
    expect(display.pending).toBe(0)
  })

  test('with reduced motion it sleeps until the picture changes, however long that is', () => {
    let idle = 2000
    const scene = setUp({ motion: false }, { getIdleDelay: () => idle })
    scene.driver.refresh(false)
    expect(scene.frames).toHaveLength(1)
    scene.display.run(1950)
    expect(scene.frames).toHaveLength(1)
    // Changed before the second frame, which then finds no further change to wait for and sets no
    // timer that fires.
    idle = Number.POSITIVE_INFINITY
    scene.display.run(50)
    expect(scene.frames).toHaveLength(2)
    scene.display.run(100_000)
    expect(scene.frames).toHaveLength(2)
  })
})

describe('quality', () => {
  test('eight slow frames after the warm-up lower it', () => {
    const scene = setUp({ frameIntervalMs: 20 })
    scene.cost = 17
    scene.driver.refresh()
    // Steps of 1 ms end the loop right after the frame that lowers the tier, so no later one is
    // counted.
    while (scene.tiers.length === 0) scene.display.run(1)
    expect(scene.frames).toHaveLength(24 + 8)
  })

  test.each([
    // 4 frames pass the warm-up, then 5 + 5 points
    { cost: 600, frames: 6 },
    // over 200 ms: 4 frames, then 2 points each
    { cost: 300, frames: 8 },
  ])('frames of $cost ms lower it after $frames', ({ cost, frames }) => {
    const scene = setUp({ playing: false, frameIntervalMs: 50 })
    scene.cost = cost
    // Time is not run here, so no timer or callback fires: each forced refresh must paint at once.
    // For 300 ms the four frames of 2 points make 8, as many as the eight slow frames above; for
    // 600 ms one frame of 5 is not enough, two are.
    while (scene.tiers.length === 0) scene.driver.refresh()
    expect(scene.frames).toHaveLength(frames)
  })

  test('each step back needs twice as many calm frames', () => {
    const scene = setUp({ playing: false, frameIntervalMs: 20 })
    const framesUntil = (tier: number) => {
      const before = scene.frames.length
      while (scene.driver.tier() !== tier) scene.driver.refresh()
      return scene.frames.length - before
    }
    scene.driver.hint(2)
    // Each step takes 6 frames before the calm ones count, and the second step needs 3600 of them
    // instead of 1800.
    expect(framesUntil(1)).toBe(6 + 1800)
    expect(framesUntil(0)).toBe(6 + 3600)
    // A full reset also forgets the doubling: the next way back takes 1800 again.
    scene.driver.reset(true)
    scene.driver.hint(1)
    expect(framesUntil(0)).toBe(6 + 1800)
  })

  test.each([0, 5])(
    'it comes back from the lowest while frames are asked for every %i ms',
    (frameIntervalMs) => {
      const { display, driver, tiers } = setUp({ frameIntervalMs })
      driver.hint(4)
      driver.refresh()
      // Four steps need 1800 + 3600 + 7200 + 14,400 = 27,000 calm frames, or 450 s at 60 Hz, so
      // 500 s are enough.
      display.run(500_000)
      expect(tiers).toEqual([4, 3, 2, 1, 0])
    },
  )

  test('a hint lowers it only, and to a tier that exists', () => {
    const { driver, tiers } = setUp()
    // Only the first hint counts. The others would raise the quality, change nothing, or are not
    // whole numbers from 0 to 4.
    for (const hint of [2, 1, 2, 2.5, '3', 5, -1, Number.NaN, undefined, null]) driver.hint(hint)
    expect(tiers).toEqual([2])
    driver.reset()
    expect(driver.tier()).toBe(2)
    driver.reset(true)
    expect(tiers).toEqual([2, 0])
  })

  test('ungoverned it returns to the best with the next frame, and takes no hint', () => {
    let governed = true
    const { driver, tiers } = setUp({}, { governed: () => governed })
    driver.hint(3)
    governed = false
    // Comes after governing has ended, so it leaves no 4 in the list; the refresh then brings the
    // 0.
    driver.hint(4)
    driver.refresh()
    expect(tiers).toEqual([3, 0])
  })

  test('low quality leaves a third of the time to the host', () => {
    const scene = setUp({ frameIntervalMs: 20 })
    scene.cost = 100
    scene.driver.hint(4)
    scene.driver.refresh()
    scene.display.run(2000)
    scene.frames.length = 0
    scene.display.run(15_000)
    // After 100 ms of painting come 50 ms for the host, so 15,000 ms hold at most 100 frames. The
    // lower bound keeps the pauses from growing much longer.
    expect(scene.frames.length).toBeLessThanOrEqual(100)
    expect(scene.frames.length).toBeGreaterThan(80)
  })
})

test('statistics come once a second of painting', () => {
  const scene = setUp({ frameIntervalMs: 40 })
  scene.cost = 3
  scene.driver.refresh()
  scene.display.run(999)
  expect(scene.stats).toEqual([])
  scene.display.run(9200)
  expect(scene.stats).toHaveLength(10)
  expect(scene.stats[4]).toEqual({ fps: 25, drawMs: 3, fast: false, tier: 0 })
})

test('a frame with nothing to paint counts for nothing', () => {
  const { display, driver, stats, tiers } = setUp({}, { draw: () => false })
  driver.refresh()
  // Five seconds of real painting would have brought several reports.
  display.run(5000)
  expect(stats.length + tiers.length).toBe(0)
})
