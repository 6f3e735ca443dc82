/** Further copies of the text, which lie under it. Distances are shares of its size. */
import { contrast, h, mix, r, rgba, rs } from '../../core'
import {
  accentFor,
  addPre,
  alive,
  clipped,
  copyOf,
  type Direction,
  distinct,
  drawTwin,
  firstOK,
  flatIn,
  inOneColour,
  inPieces,
  isDark,
  lBox,
  markCol,
  sized,
  withFx,
} from '../../kit'
import { treat } from '../../recipe'
import { drawItem, itemBands } from '../../text'
import { addUnder, mayCopy, shifted, toldApart, UNDRESSED } from './kit'

/** Two tinted copies stand out to either side. Now and then they jump, and the text is torn into stripes. */
export const glitchSplit = treat({
  name: '色版ズレ',
  tags: ['glitch', 'pop'],
  w: 0.8,
  plan: (rng) => ({ d: rng.range(0.06, 0.08), up: rng.chance(0.3) }),
  apply(env, it, { d, up }) {
    if (!alive(it) || inPieces(env, it)) return
    const { cut, sc, lt, step } = env
    const { bg, ghostA, ghostB, accent, accent2 } = sc
    const text = it.color
    // Colours too near the text's own are dropped, as a copy in one would hardly show beside it.
    // The list may end up empty, hence the fallbacks below.
    const found = distinct([ghostA, ghostB, accent, accent2], bg, 1.4).filter(
      (c) => contrast(c, text) >= 1.15,
    )
    const first = found[0] ?? accentFor(sc, text, 1.4)
    // The first colour has a contrast of 1 with itself, so it can't be picked twice; if it is the
    // only one found, the second is mixed from it and the ground.
    const second = firstOK(found, (c) => contrast(c, first) >= 1.3, mix(first, bg, 0.4))
    const seed = h(cut.seed, Math.trunc(it.mi ?? 0) + 5, 43)
    // A jump lasts as long as its step. With mi in the seed, items of one cut can jump at
    // different times.
    const jumps = r(seed, step) < 0.2 && lt > 0.5 * cut.inDur
    addPre(it, () => {
      if (env.pass !== 'main') return
      const { x, y, size, alpha } = it
      // Stripes that are there already are kept. This comes before the test for copies, so the
      // text is torn even where it gets none.
      if (jumps && !it.bands && !it.vbands) {
        it.bands = itemBands(env, it, 4, (k) =>
          r(seed, step, k, 7) < 0.55 ? 0.16 * size * rs(seed, step, k, 8) : 0,
        )
      }
      if (!mayCopy(env, it)) return
      // At size 100 with d = 0.07 the copies stand 7 off; in a jump where r gives 0.5, it is 7 ×
      // 2.3 = 16.1.
      const off = d * size * (jumps ? 1.8 + r(seed, step, 2) : 1)
      const down = (up ? 0.45 * off : 0) + (jumps ? 0.02 * size * rs(seed, step, 3) : 0)
      // Screen can only lighten and multiply only darken, so each suits the ground it is chosen
      // for.
      const blend = isDark(bg) ? 'screen' : 'multiply'
      for (const [i, colour] of [first, second].entries()) {
        const side = i ? 1 : -1
        const place = { x: x + side * off, y: y + side * down }
        drawTwin(env, it, { ...flatIn(colour), ...place, stroke: 0, alpha: 0.95 * alpha, blend })
      }
    })
  },
})

/** Three or four shadows lie behind each other, each in another of the scheme's colours. */
export const shadowStack = treat({
  name: '多重影',
  tags: ['pop', 'graphic'],
  w: 0.8,
  plan: (rng) => ({
    d: rng.range(0.04, 0.055),
    dir: rng.pick<Direction>([
      [1, 1],
      [1, 1],
      [-1, 1],
      [1, 0.5],
      [0, 1],
    ]),
    n: rng.pick([3, 3, 4]),
  }),
  apply(env, it, { d, dir, n }) {
    if (!alive(it) || inPieces(env, it)) return
    const { sc } = env
    const { bg, fg, ink, sub, accent, accent2, ghostA, ghostB } = sc
    const text = it.color
    const colours = toldApart([accent, accent2, ghostB, ghostA, ink, sub, fg], bg, 1.4, 1.12, [text])
    // The drawing loop reads n colours, so a short list is filled up, each new colour being the
    // last one taken further towards the ground.
    while (colours.length < n) colours.push(mix(colours.at(-1) ?? accentFor(sc, text), bg, 0.35))

    const rim = { strokeColor: bg, strokeUnder: true } // parts each from the one behind it
    Object.assign(it, rim)
    sized(it, (size) => ({ stroke: Math.max(1.5, 0.028 * size) }))
    addUnder(env, it, () => {
      const off = d * it.size
      // Farthest first, so that nearer shadows cover those behind. With n = 3, d = 0.05 and size
      // 100 they lie at 15, 10 and 5 times dir.
      for (let k = n; k > 0; k--) {
        // With its shadows in its colour, a recoloured letter would be a blot.
        drawTwin(env, it, { ...inOneColour(it, colours[k - 1]), ...rim, ...shifted(it, dir, k * off) })
      }
    })
  },
})

/** The text throws a shadow that is printed as a screen tone. */
export const toneShadow = treat({
  name: 'トーン影',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.7,
  plan: (rng) => ({
    v: rng.pick(['dots', 'dots', 'hatch', 'stripes']),
    d: rng.range(0.09, 0.12),
    dir: rng.pick<Direction>([
      [1, 1],
      [1, 1],
      [-1, 1],
      [1, 0.6],
    ]),
  }),
  apply(env, it, { v, d, dir }) {
    if (!alive(it)) return
    const { sc } = env
    const text = it.color
    // The ground shows between dots or lines, so the tone needs a stronger contrast with it than
    // with the text.
    const shows = (c: string) => contrast(c, sc.bg) >= 2.2 && contrast(c, text) >= 1.3
    const tone = firstOK([sc.accent, sc.accent2, sc.fg, sc.ink], shows, markCol(sc, text))
    addUnder(env, it, () => {
      const printed = { pattern: v, patternColor: tone, patternBg: undefined, stroke: 0 }
      drawTwin(env, it, { ...flatIn(tone), ...printed, ...shifted(it, dir, d * it.size) })
    })
  },
})

/** The text stands on a glossy floor: its last line is mirrored there, and fades away. */
export const reflection = treat({
  name: '映り込み',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.6,
  plan: (rng) => ({
    k: rng.range(0.6, 0.78), // its height, × the text's
    a: rng.range(0.34, 0.46),
    gap: rng.range(0.04, 0.09),
  }),
  apply(env, it, { k, a, gap }) {
    if (!alive(it)) return
    const { W } = env
    addUnder(env, it, () => {
      const { size, sy, color, alpha, charFn } = it
      const floor = lBox(it).y1
      const below = gap * size * sy
      // The negative sy flips the copy about its own origin, so y must make up for that. With
      // floor 50, below 6 and k 0.7, y is 91, and the text's foot lands at 91 - 35 = 56, just 6
      // under the floor.
      const mirrored = copyOf(it, {
        ...UNDRESSED,
        x: 0,
        y: floor + below + k * floor,
        rot: 0,
        skew: 0,
        blur: 0,
        sy: -k * sy,
        alpha: a * alpha,
        gradient: [
          [0, rgba(color, 0)],
          [0.42, rgba(color, 0.12)],
          [1, color],
        ],
        // The letters' own motion is mirrored too: with k = 0.7 a dy of -10 becomes 7, and turns
        // go the other way. Their own colours are dropped in favour of the fading gradient.
        charFn: (i, g, n) => {
          const op = charFn?.(i, g, n)
          return (
            op && { ...op, dy: -k * (op.dy ?? 0), rot: -(op.rot ?? 0), color: undefined, tint: undefined }
          )
        },
      })
      // The clip starts halfway down the gap and is little more than one mirrored line high, which
      // cuts off the lines above the last.
      withFx(
        env,
        it,
        (layer) =>
          clipped(layer.ctx, -3 * W, floor + below / 2, 6 * W, below / 2 + 1.05 * k * size * sy, () =>
            drawItem(layer, mirrored),
          ),
        gap + k,
      )
    })
  },
})
