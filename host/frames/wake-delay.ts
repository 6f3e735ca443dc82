import type { Plan } from '../../src/contract'
import { cutAt } from '../../src/render'
import type { ClockPacket } from '../protocol'

/**
 * For how many ms the picture stands still: with reduced motion a cut does not change until it ends or the
 * next one begins. `time` is the presentation time in seconds.
 */
export const tessikFrameWakeDelay = (plan: Plan | null, clock: ClockPacket | null, time: number): number => {
  if (!plan || !clock || clock.motion) return 0
  const cut = cutAt(plan, time)
  if (!cut) return 0
  const next = plan.cuts[cut.index + 1]
  const boundary = Math.min(cut.end, next?.start ?? cut.end)
  const delay = Math.max(0, ((boundary - time) * 1000) / clock.playbackRate)
  return cut.ondelLyric ? Math.min(delay, 1000 / 30) : delay
}
