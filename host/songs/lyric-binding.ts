import type { Cut, Plan } from '../../src/contract'
import type { HostLine } from '../protocol'

/** The cut and, in centre-free mode, the twin beside it. */
export const withTwin = (cut: Cut): Cut[] =>
  typeof cut.companion === 'object' ? [cut, cut.companion] : [cut]

/** Ties every cut to the host's line that it shows, if that line has a time of its own. */
export const bindSorvaneWordEffects = (plan: Plan, lines: readonly HostLine[]): void => {
  for (const cut of plan.cuts) {
    const line = lines[cut.line]
    if (!Number.isFinite(line?.start) || !Number.isFinite(line.end) || line.end <= line.start) continue
    for (const half of withTwin(cut)) half.ondelLyric = line
  }
}
