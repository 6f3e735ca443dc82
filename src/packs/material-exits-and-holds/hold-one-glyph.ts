/** Now and then one glyph of the line has its moment. `k` is the strength: 1 at the usual motion. */
import type { DrawEnv, Glyph, LyricItem } from '../../contract'
import { clamp, E, fitContrast, h } from '../../core'
import { pool } from '../../fonts'
import { addPre, beatOf, cutN, drawnOut, glyphPos, inItem, isBlank, isSingle, unskewed } from '../../kit'
import { hold } from '../../recipe'
import { measured } from '../../text'

/** Whose turn it is, out of all glyphs of the cut: nobody's, if that one is in another item. */
const glyphInTurn = (env: DrawEnv, it: LyricItem, turn: number, salt: number): Glyph | undefined => {
  const k = h(env.cut.seed, turn, salt) % cutN(env)
  if (isSingle(env, it) && Math.round(it.mi ?? 0) !== k) return undefined
  const letters = measured(it).lay.filter(({ ch }) => !isBlank(ch))
  return letters[k % letters.length]
}

/** With each beat, one glyph flashes as its own negative on a block of accent. */
export const flashBox = hold({
  name: '拍で反転',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.4,
  apply(env, it, k) {
    const { since, len, index } = beatOf(env, 0.62)
    const u = since / (0.6 * len)
    const glyph = k >= 0.35 && u < 1 && glyphInTurn(env, it, index, 621)
    if (!glyph) return
    const { bg, accent } = env.sc
    const negative = fitContrast(bg, accent, 2.5)
    it.charFns.push((i) => (i === glyph.i ? { color: negative, plate: accent, s: 1 + 0.05 * (1 - u) } : null))
    if (env.pass !== 'main') return
    addPre(it, () =>
      inItem(env, unskewed(it), () => {
        const [x, y] = glyphPos(glyph, it)
        const pop = 1.06 * E.outBack(u / 0.18, 2.2)
        const w = (it.vertical ? it.size : glyph.w) * it.sx * pop
        const high = (it.vertical ? glyph.h : it.size) * it.sy * pop
        env.rect(x - w / 2, y - high / 2, w, high, accent)
      }),
    )
  },
})

/** Now and then one glyph turns over like a card, shows another character on its back, and turns again. */
export const flipSwap = hold({
  name: '時々裏返る',
  tags: ['glitch', 'pop'],
  w: 0.4,
  apply(env, it, k) {
    const cycle = Math.floor((env.ltb - 0.45) / 1.6)
    const u = (env.ltb - 0.45 - 1.6 * cycle) / 0.95
    const glyph = k >= 0.5 && u < 1 && glyphInTurn(env, it, cycle, 631)
    if (!glyph) return
    const characters = pool('kana')
    const back = { ch: characters[h(env.cut.seed, cycle, 632) % characters.length], color: env.sc.accent }
    // Edge-on at 0.18 and 0.82 of the time, and the back in full view between.
    const turn = clamp(u / 0.36) + clamp((u - 0.64) / 0.36)
    const wide = Math.max(0.02, Math.abs(Math.cos(Math.PI * turn)))
    it.charFns.push((i, g) => {
      if (i !== glyph.i) return null
      return { ...drawnOut(g, wide, 1), ...(u >= 0.18 && u < 0.82 && back) }
    })
  },
})
