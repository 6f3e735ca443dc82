/** The text is there before anyone saw it come, or it comes wrong and is put right. */
import type { Point } from '../../contract'
import { clamp, E, h, lerp, mix, noise1, r, rs, smooth, TAU } from '../../core'
import { HIDDEN } from '../../glyphs'
import { addPost, clipLocal, cutN, indexOf, isSingle, orderOf, pathPoly } from '../../kit'
import { resizeText } from '../../motion'
import { enter } from '../../recipe'
import { itemBox } from '../../text'
import { mirrored } from './kit'

const BLINKS = [0.26, 0.52, 0.78]

/** Whenever the viewer's eyes shut for a moment, the scattered glyphs have come a step closer. */
export const hrBlinkCreep = enter({
  name: '瞬きの間に',
  tags: ['horror', 'emotional'],
  w: 0.9,
  minDur: 1,
  inDur: (dur) => clamp(0.5 * dur, 0.6, 1.3),
  apply(env, it, p) {
    const { size } = it
    const away = BLINKS.filter((blink) => p < blink + 0.05).length / 3
    const shut = BLINKS.some((blink) => p >= blink && p < blink + 0.05)
    const order = orderOf(env, it)
    it.charFns.push((i, g, n) => {
      if (shut) return HIDDEN
      if (!away) return null
      const own = h(env.cut.seed, Math.round(97 * order(i, n, g)), 11)
      const angle = TAU * r(own, 1)
      const distance = size * (0.9 + 1.1 * r(own, 2)) * away
      return {
        dx: Math.cos(angle) * distance,
        dy: 0.6 * Math.sin(angle) * distance,
        rot: 25 * rs(own, 3) * away,
        s: 1 - 0.45 * away,
        a: 1 - 0.7 * away,
      }
    })
  },
})

/** The line waits, small and hardly to be seen, jumps at the viewer and shudders into place. */
export const hrJumpScare = enter({
  name: '飛び出し',
  tags: ['horror', 'glitch', 'pop'],
  w: 0.7,
  minDur: 0.9,
  inDur: (dur) => clamp(0.42 * dur, 0.45, 1),
  apply({ step }, it, p) {
    const { seed } = it
    const shake = (x: number, y: number, reach: number) => {
      it.x += rs(seed, step, x) * reach * it.size
      it.y += rs(seed, step, y) * reach * it.size
    }
    if (p < 0.62) {
      const q = p / 0.62
      resizeText(it, 0.42 + 0.08 * q)
      shake(1, 2, 0.02)
      it.alpha *= (0.1 + 0.12 * q) * (r(seed, step, 3) < 0.15 ? 0.3 : 1)
      return
    }
    const left = 1 - E.outExpo((p - 0.62) / 0.38)
    resizeText(it, 1 + 0.95 * left)
    shake(4, 5, 0.12 * left)
    it.rot += 7 * rs(seed, step, 6) * left
  },
})

/** When glyphs begin that come with pauses of the wrong length: the first at 0, all before `span`. */
const uneasyTimes = (seed: number, n: number, span: number): number[] => {
  const gaps = Array.from({ length: n }, (_, i) => {
    const chance = r(seed, i, 901)
    return 0.25 + (chance < 0.25 ? 2.2 : 1.1 * chance)
  })
  const all = gaps.reduce((sum, gap) => sum + gap)
  let passed = 0
  return gaps.map((gap) => (span * ((passed += gap) - gap)) / all)
}

/** The glyphs twitch into place one by one, too soon or too late, and some keep the viewer waiting. */
export const hrUneasy = enter({
  name: '間の悪い出現',
  tags: ['horror', 'editorial'],
  minDur: 0.9,
  inDur: (dur) => clamp(0.55 * dur, 0.5, 1.6),
  apply(env, it, p) {
    const { seed } = env.cut
    const { size } = it
    const times = uneasyTimes(seed, cutN(env), 0.86)
    const index = indexOf(env, it)
    it.charFns.push((i, _g, n) => {
      const place = index(i, n)
      const q = (p - times[Math.min(times.length - 1, place)]) / 0.1
      if (q < 0) return HIDDEN
      if (q >= 1) return null
      const own = h(seed, place, 21)
      return {
        dx: 0.18 * size * rs(own, 1) * (1 - q),
        dy: 0.1 * size * rs(own, 2) * (1 - q),
        rot: 18 * rs(own, 3) * (1 - q),
        color: q < 0.5 ? env.sc.accent : undefined,
      }
    })
  },
})

/**
 * The line rolls through its frame like the picture of a set that has lost its hold, slows down and locks.
 */
export const hrVhold = enter({
  name: '垂直同期',
  tags: ['horror', 'glitch'],
  w: 0.8,
  inDur: (dur) => clamp(0.4 * dur, 0.35, 0.8),
  apply(env, it, p) {
    const { sc, step } = env
    const { size, seed } = it
    const pad = 0.25 * size
    const { x0, y0, w, h: high } = itemBox(it)
    const [top, frame] = [y0 - pad, high + 2 * pad]
    if (frame <= 1) return
    const left = 1 - E.outCubic(p)
    const rolled = (left * 2.6 * frame) % frame
    it.clipY = [top, top + frame]
    it.y += rolled
    it.x += 0.05 * size * rs(seed, step, 1) * left
    it.alpha *= Math.min(1, 0.4 + 2 * p)
    it.echo = { n: 1, dy: -frame, a: 1, decay: 1 } // what leaves below comes in again above

    if (rolled < 1 || isSingle(env, it)) return
    const shown = 1 - smooth(0.75, 1, p)
    addPost(it, () => {
      const [x, wide] = [x0 - 2 * pad, w + 4 * pad]
      const night = mix(sc.bg, '#000000', 0.6)
      env.rect(x, top + rolled - 0.05 * frame, wide, 0.07 * frame, night, 0.85 * shown, false)
      env.rect(x, top + rolled + 0.03 * frame, wide, Math.max(1, 0.008 * frame), sc.fg, 0.35 * shown, false)
    })
  },
})

/** The line stands there as in a mirror, shudders, and snaps the right way round. */
export const hrMirrorSnap = enter({
  name: '鏡文字',
  tags: ['horror', 'glitch'],
  w: 0.8,
  minDur: 0.8,
  inDur: (dur) => clamp(0.45 * dur, 0.5, 1.1),
  apply({ step }, it, p) {
    let wide = -1
    if (p >= 0.72) wide = lerp(-0.2, 1, E.outBack((p - 0.72) / 0.28, 2.2))
    else if (p >= 0.55 && r(it.seed, step, 7) >= 0.5) wide = 0.25
    if (p < 0.55) it.rot += 1.5 * Math.sin(30 * p)
    it.alpha *= Math.min(1, p / 0.18)
    const mirror = mirrored(it, wide)
    it.charFns.push((_i, g) => mirror(g))
  },
})

/** Here and there, glyphs surface out of nothing and sink back, until all of them stay. */
export const hrManifest = enter({
  name: '浮かび上がる',
  tags: ['horror', 'emotional', 'calm'],
  minDur: 0.8,
  inDur: (dur) => clamp(0.5 * dur, 0.5, 1.4),
  apply(env, it, p) {
    const { size } = it
    const index = indexOf(env, it)
    const settled = smooth(0.72, 1, p)
    it.charFns.push((i, _g, n) => {
      const own = h(env.cut.seed, index(i, n), 31)
      const phase = TAU * r(own, 1)
      const wave = Math.max(0, Math.sin(p * (7 + 6 * r(own, 2)) + phase))
      return {
        a: lerp(clamp(1.3 * p) * (0.45 + 0.55 * wave), 1, settled),
        dx: noise1(4 * p + phase, own) * 0.12 * size * (1 - settled),
        dy: noise1(3 * p + phase, own + 1) * 0.08 * size * (1 - settled),
      }
    })
  },
})

/** Claws rake the dark open from one side, and the text shows through the tears. */
export const hrClawReveal = enter({
  name: '爪痕から',
  tags: ['horror', 'graphic'],
  w: 0.8,
  inDur: (dur) => clamp(0.36 * dur, 0.3, 0.7),
  apply(_env, it, p) {
    if (p > 0.97) return
    const { seed, size } = it
    // The tears turn with the text: level ones never reach the ends of a slanted line.
    clipLocal(it, (ctx, box) => {
      const pad = 0.3 * size
      const [top, high] = [box.y0 - pad, box.h + 2 * pad]
      const pitch = (box.w + 2 * pad) / 4
      const slant = Math.min(0.55 * high, 1.4 * pitch)
      const down = h(seed, 3) % 2 === 1
      for (let k = -2; k <= 5; k++) {
        const outer = k < 0 || k > 3 // these open the corners that the slant leaves shut
        const q = clamp((p - 0.08 * clamp(k, 0, 3)) / 0.7) * (outer ? smooth(0.5, 0.9, p) : 1)
        if (q <= 0) continue
        const wide = pitch * (0.08 + 1.1 * E.inOutCubic(q) ** 2)
        const far = E.outCubic(3 * q)
        /** A point of the tear: `at` is how far down its way, `side` how far from its middle, in widths. */
        const corner = (at: number, side: number, ...salt: number[]): Point => {
          const y = down ? at : 1 - at
          const ragged = salt.length ? 0.06 * pitch * rs(seed, k, salt[0], salt[1]) : 0
          return [box.x0 - pad + (k + 0.5) * pitch + (y - 0.5) * slant + side * wide + ragged, top + y * high]
        }
        const tear = [
          corner(0, -0.5, 1, 1),
          corner(0, 0.5, 1, 2),
          corner(far / 2, 0.5, 2, 1),
          corner(far, 0.15),
          corner(far, -0.15),
          corner(far / 2, -0.5, 2, 2),
        ]
        pathPoly(ctx, tear)
      }
    })
  },
})
