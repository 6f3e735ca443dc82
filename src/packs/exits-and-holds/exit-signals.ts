/** The text decays into signs and blocks. */
import { h, r, rr, rs, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import { glyphMarksUnskewed, leaving, ordAny, signFor } from '../../kit'
import { exit } from '../../recipe'
import { roughly } from './kit'

const RATTLE = '※◆◇■□▲△▼●○◎＃＊＋×÷＝≠∞§†01／＼＜＞'

/** Glyph after glyph turns into a rattle of signs, some of them bright, and blinks out. */
export const scrambleOut = exit({
  name: '記号化',
  tags: ['glitch'],
  w: 0.9,
  apply(env, it, p) {
    const { step, sc } = env
    const { seed, size } = it
    it.charFns.push(
      leaving(p, roughly(env, it, 0.35, 701), 0.55, (q, g) => {
        const { i } = g
        // The chance to be hidden is nil up to q 0.55, 0.6 at q 0.8, and certain from about q
        // 0.97. It is drawn anew with each `step`, so a hidden glyph can come back before the end.
        if (r(seed, i, step, 703) < 2.4 * (q - 0.55)) return HIDDEN
        return {
          ...signFor(g, size, RATTLE[h(seed, i, step, 702) % RATTLE.length]),
          color: r(seed, i, step, 704) < 0.3 ? sc.accent : undefined,
          s: 1 - 0.35 * smooth(0.4, 1, q),
        }
      }),
    )
  },
})

/** Glyphs tear, show only in part, and break into flickering blocks of colour that thin out. */
export const glitchDissolve = exit({
  name: 'ブロック化',
  tags: ['glitch'],
  w: 0.8,
  apply(env, it, p) {
    const { step, sc } = env
    const { seed, size } = it
    // Shared by the glyphs and their blocks, along with the 0.55 below, so that both run on the
    // same timing.
    const order = ordAny(it, 801)
    it.charFns.push(
      leaving(p, order, 0.55, (q, { i }) => {
        // From here on only the blocks stand for the glyph.
        if (q >= 0.3) return HIDDEN
        const kind = r(seed, i, step, 802)
        const cut = 0.35 * rs(seed, i, step, 804)
        // Below 0.5 the part above the cut stays, otherwise the part below it; only upper parts
        // can turn bright.
        return {
          dx: 0.12 * size * rs(seed, i, step, 803),
          clipY: kind < 0.5 ? [-1.2, cut] : [cut, 1.2],
          color: kind < 0.25 ? sc.accent : undefined,
        }
      }),
    )
    const colours = [it.color, sc.accent, sc.ghostA, sc.ghostB]
    glyphMarksUnskewed(env, it, p, order, 0.55, (q, { g, x, y }) => {
      // Five blocks at q 0, three at q 0.5, one at q 1.
      for (let b = 0; b < Math.ceil(5 * (1 - 0.8 * q)); b++) {
        // With `b` at most 4, steps of 8 keep the glyphs' random draws apart: 0 to 4, then 8 to
        // 12.
        const block = 8 * g.i + b
        if (r(seed, block, step, 805) < 0.55 * q) continue
        const w = size * rr(0.12, 0.6, seed, block, step, 806) * (1 - 0.5 * q)
        const high = size * rr(0.06, 0.3, seed, block, step, 807)
        const cx = x + 0.34 * size * rs(seed, block, step, 808)
        const cy = y + 0.34 * size * rs(seed, block, step, 809)
        env.rect(cx - w / 2, cy - high / 2, w, high, colours[h(seed, block, step, 810) % 4])
      }
    })
  },
})
