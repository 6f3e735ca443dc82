/*
 * Checks how a clock packet from the host becomes a song time in seconds that runs on between
 * packets. Each row changes a few fields of one basic packet, sampled 200 ms before it is
 * received, and gives the time at receipt and one second later.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createTessikClockAnchor } from '../../host/frames/clock-anchor'
import type { ClockPacket } from '../../host/protocol'
import { FakeDisplay } from './fake-display'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

// At double rate the 200 ms under way count as 0.4 s and the next second as 2. Results stay
// between 0 and 2 ** 53 ms, so even absurd input gives a finite time.
test.each<[string, Partial<ClockPacket>, number, number]>([
  ['a packet counts its way here', {}, 10.2, 11.2],
  ['at its own rate', { playbackRate: 2 }, 10.4, 12.4],
  ['a paused one stands', { playing: false }, 10, 10],
  ['the offset is added', { offsetMs: -4000 }, 6.2, 7.2],
  ['there is nothing before the song', { offsetMs: -40_000 }, 0, 0],
  ['a host whose clock runs ahead moves nothing', { sampledAtMs: Number.MAX_VALUE }, 10, 11],
  [
    'no time is beyond all drawing',
    { positionMs: 1e308, offsetMs: 1e308, playbackRate: 1e308 },
    2 ** 53 / 1000,
    2 ** 53 / 1000,
  ],
])('%s', (_what, packet, atReceipt, aSecondLater) => {
  const display = new FakeDisplay()
  const anchor = createTessikClockAnchor()
  const clock = anchor.receive({
    positionMs: 10_000,
    sampledAtMs: Date.now() - 200,
    offsetMs: 0,
    playbackRate: 1,
    playing: true,
    frameIntervalMs: 16,
    motion: true,
    ...packet,
  })
  expect(anchor.time(clock)).toBeCloseTo(atReceipt)
  // The wall clock may be read only on receipt, to judge the age of the packet. If `time` used it
  // as well, this jump would throw the song far off.
  vi.spyOn(Date, 'now').mockReturnValue(0) // somebody sets the wall clock
  display.run(1000)
  expect(anchor.time(clock)).toBeCloseTo(aSecondLater)
  expect(anchor.time(null)).toBe(0)
})
