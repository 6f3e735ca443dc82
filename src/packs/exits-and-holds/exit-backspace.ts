import type { DrawEnv, Glyph, LyricItem } from '../../contract'
import { clamp, E, h } from '../../core'
import { HIDDEN } from '../../glyphs'
import { addPre, cutN, indexOf, inItem, isBlank, isSingle, lineRect, postUnskewed, unskewed } from '../../kit'
import { exit } from '../../recipe'
import { measured } from '../../text'

/** Where a glyph's cell begins and ends along its line, and its middle across it. */
const spanOnLine = ({ vertical, sx, sy }: LyricItem, { x, y, w, h: high }: Glyph) =>
  vertical
    ? { u0: (y - high / 2) * sy, u1: (y + high / 2) * sy, c: x * sx }
    : { u0: (x - w / 2) * sx, u1: (x + w / 2) * sx, c: y * sy }

/** Puts the cursor behind a glyph, or in front of it. It blinks while nothing is typed. */
const putCursor = (env: DrawEnv, it: LyricItem, g: Glyph, inFront: boolean, blinks: boolean) => {
  if (blinks && Math.floor(5 * env.ltb) % 2) return
  const { vertical, size, sx, sy } = it
  const { u0, u1, c } = spanOnLine(it, g)
  const thick = Math.max(2, 0.07 * size)
  const at = inFront ? u0 - 0.05 * size - thick : u1 + 0.05 * size
  const half = vertical ? 0.48 * size * sx : 0.5 * size * sy
  postUnskewed(env, it, () =>
    env.rect(...lineRect(vertical, at, at + thick, c - half, c + half), env.sc.accent),
  )
}

/** Marks the last letters as selected: on bars of accent, in the colour of the ground. */
const markSelected = (env: DrawEnv, it: LyricItem, selected: Glyph[]) => {
  const { vertical, size, sx, sy, track } = it
  it.charFns.push((i) => (i >= selected[0].i ? { color: env.sc.bg } : null))
  addPre(it, () =>
    inItem(env, unskewed(it), () => {
      const half = 0.6 * size * (vertical ? sx : sy)
      const gap = size * track * (vertical ? sy : sx)
      for (const g of selected) {
        const { u0, u1, c } = spanOnLine(it, g)
        // Each reaches a little under its neighbours, so that no seam shows.
        env.rect(...lineRect(vertical, u0 - 0.5, u1 + gap + 0.5, c - half, c + half), env.sc.accent)
      }
    }),
  )
}

/**
 * The text is deleted from its end, as if the key were held down; or it is selected first, and gone at once.
 */
export const backspace = exit({
  name: 'バックスペース',
  tags: ['editorial', 'glitch'],
  w: 0.8,
  minDur: 0.9,
  outDur: (dur, n) => clamp(0.2 + 0.035 * n, 0.3, clamp(0.45 * dur, 0.3, 0.9)),
  apply(env, it, p) {
    const letters = measured(it).lay.filter(({ ch }) => !isBlank(ch))
    const n = letters.length
    if (!n) return
    const cursor = (g: Glyph, inFront: boolean, blinks: boolean) => {
      if (p < 0.94) putCursor(env, it, g, inFront, blinks)
    }
    const keep = (count: number) => {
      const last = count ? letters[count - 1].i : -1
      it.charFns.push((i) => (i > last ? HIDDEN : null))
    }
    const deleted = clamp((p - 0.1) / 0.8) ** 1.3
    const selectsFirst = h(env.cut.seed, 601) & 1

    if (isSingle(env, it)) {
      const behind = cutN(env) - 1 - indexOf(env, it)(0, 1) // glyphs that go before this one
      const gone = cutN(env) * deleted - behind
      if (gone > 0) keep(0)
      if (gone > 0 && gone <= 1) cursor(letters[0], true, deleted === 1)
      if (!deleted && !behind) cursor(letters[0], false, true)
    } else if (selectsFirst) {
      const selected = letters.slice(-Math.ceil(n * E.outQuad(p / 0.42)))
      if (p < 0.55) markSelected(env, it, selected)
      else keep(0)
      cursor(selected[0], true, p >= 0.55)
    } else {
      const left = n - Math.min(n, Math.floor(deleted * (n + 0.999)))
      keep(left)
      cursor(letters[Math.max(0, left - 1)], !left, !deleted || !left)
    }
  },
})
