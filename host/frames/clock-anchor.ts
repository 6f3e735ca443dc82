import { clamp } from '../../src/core'
import type { ClockPacket } from '../protocol'

/**
 * Turns the host's clock packets into a presentation time that runs on the page's own monotonic clock. The
 * wall clock is read at receipt only: a sleeping machine or a corrected clock cannot throw the time out.
 */
export interface ClockAnchor {
  /** The packet as it stands now: its position moved on by the time it was under way. */
  receive(packet: ClockPacket): ClockPacket
  /** Seconds into the song; 0 without a clock. */
  time(packet: ClockPacket | null): number
}

/** As far as whole ms can be told apart: beyond, frames have no number and cannot be drawn. */
export const LATEST_MS = Number.MAX_SAFE_INTEGER

export const createTessikClockAnchor = (): ClockAnchor => {
  let receivedAt = 0
  return {
    receive(packet) {
      receivedAt = performance.now()
      const transit = packet.playing ? Math.max(0, Date.now() - packet.sampledAtMs) : 0
      return { ...packet, positionMs: packet.positionMs + transit * packet.playbackRate }
    },
    time(packet) {
      if (!packet) return 0
      const since = packet.playing ? Math.max(0, performance.now() - receivedAt) : 0
      return clamp(packet.positionMs + since * packet.playbackRate + packet.offsetMs, 0, LATEST_MS) / 1000
    },
  }
}
