/** Lettering that tells the words of a line apart. */
import type { BBox, DrawEnv, GlyphOp, LyricItem } from '../../contract'
import { contrast, isKanji, sum } from '../../core'
import { addPre, alive, boxAbout, byLine, glyphList, placed, readableOn, withClips } from '../../kit'
import { treat } from '../../recipe'
import { measured, unionBB } from '../../text'
import { wordNumbers } from './item-words'

/** For each glyph the number of its word, from 0 for the item's first; -1 for spaces. */
const numbersIn = ({ cut }: DrawEnv, it: LyricItem): number[] => {
  const numbers = wordNumbers(it.text, cut.words)
  const first = Math.min(...numbers.filter((number) => number >= 0))
  return numbers.map((number) => Math.max(-1, number - first))
}

/** The word with most glyphs, of which kanji count half as much again. */
const weightiest = (text: string, numbers: readonly number[]): number => {
  const weights: number[] = []
  for (const [i, ch] of [...text.replaceAll('\n', '')].entries()) {
    const word = numbers[i]
    if (word >= 0) weights[word] = (weights[word] ?? 0) + (isKanji(ch) ? 1.5 : 1)
  }
  return weights.indexOf(Math.max(...weights))
}

/**
 * Sets the key word larger and the others smaller, each on its line, which stays where it was and gets no
 * longer.
 */
const resized = (it: LyricItem, numbers: readonly number[], key: number, big: number, small: number) => {
  const { vertical, align, size, sx, sy } = it
  const { lay } = measured(it)
  const [u, length] = vertical ? (['y', 'h'] as const) : (['x', 'w'] as const)
  const wanted = ({ i }: { i: number }) => (numbers[i] === key ? big : small)
  const gap = it.track * size

  const ops: GlyphOp[] = []
  for (let li = 0; li <= lay[lay.length - 1].li; li++) {
    const line = lay.filter((g) => g.li === li)
    if (!line.length) continue
    const letters = line.filter(({ i }) => numbers[i] >= 0)
    // Line by line: one factor for all would lengthen the line that holds the key word.
    const room = sum(letters.map((g) => g[length])) / sum(letters.map((g) => g[length] * wanted(g)))
    const scales = line.map((g) => wanted(g) * (numbers[g.i] < 0 ? 1 : Math.min(1, room)))
    const [first, last] = [line[0], line[line.length - 1]]
    const [start, end] = [first[u] - first[length] / 2, last[u] + last[length] / 2]
    const long = sum(line.map((g, k) => g[length] * scales[k])) + gap * (line.length - 1)
    let pen = (start + end - long) / 2
    if (align === 'left') pen = start
    if (align === 'right' && !vertical) pen = end - long
    for (const [k, g] of line.entries()) {
      const s = scales[k]
      const along = (pen + (g[length] * s) / 2 - g[u]) * (vertical ? sy : sx)
      const below = vertical ? 0 : 0.36 * (1 - s) * size * sy // all stand on one line
      ops[g.i] = { ...byLine(vertical, g, { along, below }), s }
      pen += g[length] * s + gap
    }
  }
  return ops
}

/** One word is set large, and the others small around it. */
export const knWordScale = treat({
  name: '大小語',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.9,
  safe: true,
  plan: (rng) => ({
    big: rng.range(1.28, 1.42),
    small: rng.range(0.78, 0.86),
    pick: rng.pick(['long', 'long', 'last', 'first']),
  }),
  apply(env, it, { big, small, pick }) {
    const numbers = numbersIn(env, it)
    const last = Math.max(...numbers)
    if (!alive(it) || last < 1) return
    const key = { first: 0, last, long: weightiest(it.text, numbers) }[pick] ?? 0
    let ops: GlyphOp[] | undefined
    it.charFns.push((i) => {
      ops ??= resized(it, numbers, key, big, small) // not before it is drawn: until then its size may change
      return ops[i]
    })
  },
})

/** Every other word is knocked out of a solid plate, which moves with it. */
export const knWordPlate = treat({
  name: '語ごと反転',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  plan: (rng) => ({
    first: rng.chance(0.5),
    pad: rng.range(0.08, 0.14), // × size
    tilt: rng.chance(0.4) ? rng.range(1.5, 3) : 0, // degrees
  }),
  apply(env, it, { first, pad, tilt }) {
    const { sc } = env
    const numbers = numbersIn(env, it)
    if (!alive(it) || Math.max(...numbers) < 1) return
    const plate = contrast(sc.ink, sc.bg) >= 2 ? sc.ink : sc.fg
    const color = readableOn(plate, [sc.bg, sc.fg, sc.ink, sc.accent], 2.6)
    const plated = (i: number) => numbers[i] >= 0 && numbers[i] % 2 === (first ? 0 : 1)
    it.charFns.push((i) => (plated(i) ? { color, plate } : null))
    // Within the text's clips: a wipe or an iris would leave blank plates standing.
    addPre(it, () =>
      withClips(env, it, () => {
        // A word that is broken over two lines has two plates.
        const plates = new Map<string, { box: BBox; a: number }>()
        for (const { g, x, y, w, h, s, a } of glyphList(it)) {
          if (!plated(g.i)) continue
          const part = `${g.li} ${numbers[g.i]}`
          const known = plates.get(part)
          const box = unionBB(known?.box, boxAbout(x, y, w * s, h * s))!
          plates.set(part, { box, a: Math.min(a, known?.a ?? 1) })
        }
        for (const [i, { box, a }] of [...plates.values()].entries()) {
          const w = box.x1 - box.x0 + 2 * pad * it.size
          const h = box.y1 - box.y0 + 1.4 * pad * it.size
          placed(env.ctx, box.cx, box.cy, i % 2 ? tilt : -tilt, 1, () =>
            env.rect(-w / 2, -h / 2, w, h, plate, it.alpha * a),
          )
        }
      }),
    )
  },
})
