/** The text is printed: in halftone, in plates, as a negative. */
import { clamp, E, h, lerp, r, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  addPre,
  arriving,
  clipLocal,
  copyDraw,
  type Extent,
  flatIn,
  inOneColour,
  inOutQuart,
  ordLR,
  outQuart,
  passing,
  pointAt,
  postLocal,
} from '../../kit'
import { enter } from '../../recipe'
import { drawWithin } from './kit'

/** Each glyph is there as an outline filled with a pattern, and the solid ink follows. */
export const hatchFill = enter({
  name: 'ハッチ→ベタ',
  tags: ['graphic', 'editorial'],
  w: 0.9,
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.8),
  apply(env, it, p) {
    // Solid ink stays hidden for the first 35% of a glyph's own progress, then fades in and is
    // full at 0.9.
    const solid = arriving(p, ordLR, 0.45, (q) => (q > 0.35 ? { a: E.inOutSine((q - 0.35) / 0.55) } : HIDDEN))
    it.charFns.push(solid)
    // The solid timing is already pushed by now, so text without a fill, and passes other than the
    // main one, still get it and skip only the patterned copy.
    if (it.fill === false || env.pass !== 'main') return
    const print = passing(p, ordLR, 0.45, (q) => ({
      s: lerp(1.1, 1, E.outCubic(q / 0.4)),
      a: clamp(5 * q) * (1 - smooth(0.75, 1, q)),
    }))
    // Seeded by the cut, so the choice holds from frame to frame.
    const pattern = ['stripes', 'hatch', 'dots'][h(env.cut.seed, 131) % 3]
    addPre(it, () => {
      const { color, size } = it
      const outline = { stroke: Math.max(1, 0.014 * size), strokeUnder: false }
      copyDraw(env, it, solid, print, {
        ...flatIn(color),
        ...outline,
        pattern,
        patternColor: color,
        patternBg: undefined,
      })
    })
  },
})

/** Two colour plates stand out of line with the text, and jolt into register in four steps. */
export const printRegister = enter({
  name: '版ズレ',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.9,
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.8),
  apply(env, it, p) {
    const { accent, accent2 } = env.sc
    const step = Math.floor(p / 0.2)
    // Each step lasts 0.2 of p and moves in its first 30%, then holds: `off` rests at 0.75, 0.5,
    // 0.25 and finally 0.
    const off = step < 4 ? 1 - (step + E.outBack((p / 0.2 - step) / 0.3, 2.2)) / 4 : 0
    const angle = 360 * r(env.cut.seed, 171)
    // Text and plates sit 120 degrees apart on one circle, so shrinking its radius brings all
    // three together.
    const [key, ...plates] = [0, 120, 240].map((turn) => pointAt(0, 0, angle + turn, 0.42 * it.size * off))
    it.x += key[0]
    it.y += key[1]
    it.alpha *= clamp(4 * p)
    if (off <= 0 || env.pass !== 'main') return
    addPre(it, () => {
      for (const [k, [dx, dy]] of plates.entries()) {
        const color = k ? accent2 : accent
        // `it` already carries the key's shift, so that is taken off before the plate's own is
        // added.
        const place = { x: it.x - key[0] + dx, y: it.y - key[1] + dy }
        const screen = { pattern: k ? 'lines' : 'dots', patternColor: color, patternBg: undefined }
        copyDraw(env, it, null, undefined, { ...inOneColour(it, color), ...place, ...screen })
      }
    })
  },
})

/** A block runs over the line, with the text cut out of it, and sinks away; the text stays. */
export const invertBox = enter({
  name: '反転抜け',
  tags: ['graphic', 'editorial', 'pop'],
  w: 0.9,
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.8),
  apply(env, it, p) {
    const { size, color } = it
    const sunk = inOutQuart((p - 0.42) / 0.55)
    // The bottom edge stays put while the top drops to meet it, so the height shrinks to nothing.
    const block = ({ x0, y0, x1, y1 }: Extent) => {
      const m = 0.16 * size
      const top = lerp(y0 - m, y1 + m, sunk)
      return [x0 - m, top, (x1 - x0 + 2 * m) * outQuart(p / 0.34), y1 + m - top] as const
    }
    // The text shows only above the block's top edge; until the block starts to sink, no area is
    // added to the clip.
    clipLocal(it, (ctx, box) => {
      const [, edge] = block(box)
      const top = box.y0 - 20 * size
      if (sunk) ctx.rect(box.x0 - 20 * size, top, box.w + 40 * size, edge - top)
    })
    postLocal(env, it, (box, alpha) => env.rect(...block(box), color, alpha))
    // Background-coloured glyphs, kept within the same block, look like holes in it and line up
    // with the text revealed above.
    addPost(it, () => {
      if (env.pass === 'main')
        drawWithin(env, it, (ctx, box) => ctx.rect(...block(box)), inOneColour(it, env.sc.bg))
    })
  },
})
