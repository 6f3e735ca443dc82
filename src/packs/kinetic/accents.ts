/** What goes along with the words around the lyric. */

import { clamp, contrast, E, lerp, padNumber, r } from '../../core'
import { accentOn, accentsOf, firstOK, linePoint, type Rect, spanned, wrap } from '../../kit'
import { centerBB } from '../../text'
import { curIdx, wordTimes } from './word-timing'

const accent = accentsOf({ boxOf: (env, given) => spanned(centerBB(env, given)), track: 0 })

/**
 * Speed lines stream off the lyric to where there is more room; where there is none, along both its sides.
 */
export const knSpeedTrail = accent({
  name: '追従スピード線',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  layer: 'front',
  draw(env, fading, { seed, n, right }) {
    const { W, H, sc, lt, ltb, box } = env
    const short = Math.min(W, H)
    const vertical = box.h > 1.3 * box.w
    // linePoint turns x and y into along and across the lyric's longer direction; the same call
    // turns the results back below, so the arithmetic between serves both directions.
    const [from, near] = linePoint(vertical, box.x0, box.y0)
    const [to, far] = linePoint(vertical, box.x1, box.y1)
    const [before, after] = [from, (vertical ? H : W) - to]
    // Margins that differ by less than 5% of the short side count as equal, and the plan's right
    // decides. With margins of 300 and 720 in a 1920 by 1080 frame, the lines go to the side with
    // 720.
    const alike = Math.abs(after - before) < 0.05 * short
    const behind = alike ? right : after > before
    const side = behind ? 1 : -1
    const tight = Math.max(before, after) < 0.14 * short
    const colour = firstOK([sc.sub], (c) => contrast(c, sc.bg) >= 1.4, sc.fg)
    const brush = fading.fainter(E.outCubic(lt / 0.3))

    const count = 8 + 3 * n
    for (let i = 0; i < count; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      const place = (i + 0.5) / count
      const flown = wrap(ltb * (1.3 + 1.5 * chance(4)) + chance(5), 1)
      const length = short * (0.18 + 0.3 * chance(2)) * brush.a
      // A positive value starts the line within the lyric's extent, for lines that run beside it;
      // a negative one leaves a small gap outside its edge.
      const inside = tight ? (to - from) * (0.2 + 0.3 * chance(3)) : -short * (0.015 + 0.02 * chance(3))
      const start = 0.6 * flown * length - inside
      // The tail catches up while the tip almost stands: a line of length 300 reaches from 0 to
      // 300 at flown = 0 and from 180 to 285 near flown = 1, before the gap is added.
      const end = start + length * (1 - 0.65 * flown)
      const beyond = (far - near) * (0.05 + 0.3 * place)
      // Odd lines go past the far edge and even ones before the near edge, so both sides are
      // served and none crosses the lyric.
      const beside = i % 2 ? far + beyond : near - beyond
      const across = lerp(near, far, 0.08 + 0.84 * place + 0.04 * (chance(7) - 0.5))
      const [x0, y0] = linePoint(vertical, (behind ? to : from) + side * start, tight ? beside : across)
      const [x1, y1] = linePoint(vertical, (behind ? to : from) + side * end, tight ? beside : across)
      const width = Math.max(1.5, short * (0.003 + 0.006 * chance(1)))
      brush.segs([[x0, y0, x1, y1]], colour, width, (0.35 + 0.35 * chance(6)) * (1 - 0.5 * flown))
    }
  },
})

/** A bar under the lyric fills up by a segment with every word, and counts them. */
export const knWordTicks = accent({
  name: '語カウンター',
  tags: ['graphic', 'editorial', 'pop'],
  w: 0.8,
  layer: 'front',
  subtle: true,
  draw(env, fading) {
    const { W, H, sc, lt, box } = env
    const short = Math.min(W, H)
    const times = wordTimes(env)
    const n = times.length
    const last = curIdx(times, lt)
    const [w, h, gap] = [0.06 * short, Math.max(4, 0.011 * short), 0.014 * short]
    const total = n * w + (n - 1) * gap
    // The bar must not lie on the lines that a layout writes about the lyric.
    const { y0, y1 } = box.around ?? box
    // The bar goes below the lyric only if that leaves room at the bottom. In a 1920 by 1080 frame
    // it moves above once y1 reaches 918.
    const y = y1 + 0.08 * short < 0.93 * H ? y1 + 0.06 * short : y0 - 0.06 * short
    // The count starts at 1 even while no word has begun and last is -1; the slice below is then
    // empty, so no segment is filled.
    const count = `${padNumber(Math.max(1, last + 1))} / ${padNumber(n)}`
    const size = clamp(0.028 * short, 14, 32)
    const wide = total + 0.02 * short + fading.widthOf(count, { size }) // the count must not leave the frame
    const x0 = clamp(box.mx - total / 2, 0.06 * W, 0.94 * W - wide)
    const brush = fading.fainter(E.outCubic(lt / 0.35))

    const segments = times.map((_, i): Rect => [x0 + i * (w + gap), y, w, h])
    brush.rects(segments, sc.sub, 0.35)
    const filled = segments.slice(0, last + 1).map(([x], i): Rect => {
      const f = E.outExpo((lt - times[i]) / 0.18)
      const up = i === last ? 1 - f : 0 // the newest one jumps
      // At up = 1 the segment is 2.2 h high and starts 0.6 h higher, so it swells equally above
      // and below its resting place while its width grows from the left.
      return [x, y - 0.6 * h * up, w * f, h * (1 + 1.2 * up)]
    })
    brush.rects(filled, accentOn(sc, 1.6))
    brush.label(count, x0 + total + 0.02 * short, y, { size })
  },
})
