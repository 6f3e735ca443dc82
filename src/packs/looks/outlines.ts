/*
 * Gives text items contours: hollow, bordered, dashed or echoed letters. In each treatment plan
 * draws the random numbers and apply writes the result onto the item, after guards that may leave
 * it untouched. Measures that depend on the text's size are handed to sized as functions of it,
 * with lower limits that keep strokes visible on small text. The colours are chosen against the
 * item's own colour, which stays as it is.
 */
import { contrast, E } from '../../core'
import {
  accentFor,
  addPre,
  alive,
  best,
  drawTwin,
  firstOK,
  flatIn,
  inPieces,
  ramp,
  remaining,
  sized,
  wrap,
} from '../../kit'
import { treat } from '../../recipe'

// Widths and distances are shares of the text's size.

/** Hollow letters. */
export const outline = treat({
  name: '袋文字',
  tags: ['graphic', 'pop', 'glitch', 'emotional'],
  w: 1.2,
  plan: (rng) => ({ k: rng.range(0.022, 0.038) }),
  apply(env, it, { k }) {
    if (!alive(it, 0.5) || inPieces(env, it)) return
    it.fill = false
    it.strokeColor = it.color
    // At size 50 the thinnest share gives 1.1, which is raised to 1.4.
    sized(it, (size) => ({ stroke: Math.max(1.4, size * k) }))
  },
})

/** Letters with a broad border in an accent. */
export const outlineFill = treat({
  name: '縁取り',
  tags: ['pop', 'graphic'],
  plan: (rng) => ({ k: rng.range(0.075, 0.12), c: rng.int(0, 2) }),
  apply({ sc }, it, { k, c }) {
    if (!alive(it)) return
    const text = it.color
    const accent = accentFor(sc, text, 1.8)
    // When neither tone stands out enough from the text, this falls back on the accent, and c
    // makes no difference.
    const second = firstOK([sc.accent2, sc.accent], (colour) => contrast(colour, text) >= 1.8, accent)
    it.strokeColor = c === 2 ? second : accent
    it.strokeUnder = true
    sized(it, (size) => ({ stroke: Math.max(2, size * k) }))
  },
})

/** Letters with a border in an accent, set off by a rim of the ground. */
export const doubleOutline = treat({
  name: '二重縁',
  tags: ['pop', 'graphic'],
  w: 0.7,
  plan: (rng) => ({ a: rng.range(0.07, 0.09), b: rng.range(0.08, 0.11) }),
  apply(env, it, { a, b }) {
    if (!alive(it)) return
    const { bg, fg, ink } = env.sc
    const text = it.color
    const ring = accentFor(env.sc, text)
    // The ground can serve as the rim only if it differs from both the letters and the ring;
    // otherwise the tone that suits the ring best takes its place.
    const groundSetsOff = contrast(bg, text) >= 1.5 && contrast(bg, ring) >= 1.3
    it.strokeColor = groundSetsOff ? bg : best([ink, fg, '#000000', '#FFFFFF'], ring)
    it.strokeUnder = true
    sized(it, (size) => ({ stroke: Math.max(2, size * a) }))
    addPre(it, () => {
      // The ring is a wider stroke drawn before the letters, and the rim covers its inner part. At
      // size 100 with a 0.08 and b 0.1 the strokes are 8 and 18 wide, which reach 4 and 9
      // outwards, so 5 of the ring show.
      const stroke = Math.max(4, it.size * (a + b))
      drawTwin(env, it, { ...flatIn(ring), fill: false, strokeUnder: false, stroke })
    })
  },
})

/** Hollow letters in dashes, which mostly crawl along the outline. */
export const dotted = treat({
  name: '点線輪郭',
  tags: ['calm', 'editorial', 'graphic'],
  w: 0.5,
  plan: (rng) => ({ k: rng.range(0.03, 0.04), spd: rng.pick([0, 1, 1]) }),
  apply(env, it, { k, spd }) {
    if (!alive(it, 0.5) || inPieces(env, it)) return
    it.fill = false
    it.strokeColor = it.color
    sized(it, (size) => {
      const dash = 0.05 * size
      const gap = 0.036 * size
      const off = spd ? wrap(0.22 * size * env.ltb, dash + gap) : 0 // how far into the pattern it starts
      // The crawl is built into the pattern by cutting it at off and moving the front part to the
      // end. At size 100 the dash is 5 and the gap 3.6: off 2 gives 3, 3.6, 2, 0, and off 6 gives
      // 0, 2.6, 5, 1. The sum stays 8.6 and no entry is negative, which a canvas would reject.
      return {
        stroke: Math.max(1.6, size * k),
        strokeDash: off < dash ? [dash - off, gap, off, 0] : [0, gap - (off - dash), dash, off - dash],
      }
    })
  },
})

/** Outlines of the letters ring out behind them, breathing. */
export const echoOutline = treat({
  name: '輪郭の残響',
  tags: ['glitch', 'emotional', 'graphic'],
  w: 0.7,
  plan: (rng) => ({
    v: rng.pick(['diag', 'diag', 'zoom', 'rise', 'side']),
    n: rng.int(3, 4),
    d: rng.range(0.045, 0.07),
  }),
  apply(env, it, { v, n, d }) {
    if (!alive(it)) return
    const color = accentFor(env.sc, it.color, 1.4)
    sized(it, (size) => {
      const shown = E.outCubic(ramp(env.lt, it.delay + 0.05, 0.45)) * remaining(env)
      // The breath moves between 0.7 and 1 of what is shown, so the echoes don't close up
      // completely while the text stands.
      const amount = shown * (0.85 + 0.15 * Math.sin(3.4 * env.ltb))
      if (amount <= 0.01) return { echo: null }
      // At size 100, d 0.06 and full amount this is 6, so rise lifts by 7.2 and side moves by 7.8.
      // Only zoom does without it and grows by 3.5% at most.
      const off = size * d * amount
      const way = {
        diag: { dx: off, dy: off },
        zoom: { scale: 1 + 0.035 * amount },
        rise: { dy: -1.2 * off },
        side: { dx: 1.3 * off },
      }[v]
      return { echo: { n, a: 0.8, decay: 0.72, outline: true, color, ...way } }
    })
  },
})
