/** The glyphs take to the air, up or down and out of the frame. */
import type { DrawEnv, LyricItem } from '../../contract'
import { clamp, DEG, E, mix, noise1, r, rs, TAU } from '../../core'
import { HIDDEN } from '../../glyphs'
import { bell, dBox, drawnOut, frameMove, leaving, type Order, ordAny, pointAt, turned } from '../../kit'
import { exit } from '../../recipe'
import { uprightMarks } from './kit'

/** Flame and plume under a glyph of height h that has risen by `lift`, and smoke where it stood. */
const drawExhaust = (env: DrawEnv, it: LyricItem, h: number, u: number, lift: number) => {
  const { size } = it
  const { accent, sub } = env.sc
  const foot = h / 2 - lift
  const tail = Math.min(lift, 2.6 * size)
  const shown = 1 - 0.8 * u
  const plume = (length: number, width: number, a: number) =>
    env.line(
      [
        [0, foot],
        [0, foot + length],
      ],
      accent,
      width,
      a * shown,
    )
  plume(tail, Math.max(1.5, 0.2 * size * (1 - 0.5 * u)), 0.28)
  plume(0.75 * tail, Math.max(1, 0.08 * size), 0.95)
  env.poly(
    [
      [-0.1 * size, foot],
      [0.1 * size, foot],
      [0, foot + 0.45 * size],
    ],
    accent,
    shown,
  )
  for (const k of [-1, 0, 1]) {
    const smoke = size * (0.08 + 0.22 * u) * (1 - 0.3 * Math.abs(k))
    const [x, y] = turned(0.25 * k * size * (0.4 + u), 0, it.rot) // side by side along the text
    env.circle(x, y + h / 2 - 0.05 * size, smoke, sub, null, 0, 0.35 * (1 - u))
  }
}

/** Here and there, glyphs crouch and tremble, and shoot up on a flame. */
export const rocketOff = exit({
  name: '打ち上げ',
  tags: ['pop'],
  w: 0.9,
  minDur: 0.8,
  outDur: (dur) => clamp(0.44 * dur, 0.36, 0.9),
  apply(env, it, p) {
    const { size, seed, sy } = it
    const order: Order = (i) => 0.85 * r(seed, i, 111)
    const height = dBox(it).y1 + 1.6 * size
    const flight = (q: number) => {
      const u = (q - 0.3) / 0.7
      return { u, lift: height * clamp(u) ** 2.3 }
    }
    it.charFns.push(
      leaving(p, order, 0.55, (q, g) => {
        const { u, lift } = flight(q)
        if (u < 0) {
          const crouch = Math.sin((q / 0.3) * (Math.PI / 2))
          const shiver = 0.02 * size * rs(seed, g.i, env.step, 112) * (q / 0.3)
          const [dx, dy] = turned(0, 0.11 * crouch * g.h * sy, -it.rot)
          return { dx: dx + shiver, dy, ...drawnOut(g, 1 + 0.12 * crouch, 1 - 0.22 * crouch) }
        }
        const speed = Math.min(0.8, 3 * u * u)
        return { ...frameMove(it, 0, -lift), ...drawnOut(g, 1 - 0.12 * speed, 1 + speed) }
      }),
    )
    uprightMarks(env, it, p, order, 0.55, (q, { h }) => {
      const { u, lift } = flight(q)
      if (u >= 0) drawExhaust(env, it, h, u, lift)
    })
  },
})

/**
 * A glyph sways on its way through the air, in its own time: how far aside it is and how far it leans, -1 to
 * 1.
 */
const swaying = (seed: number, i: number, salt: number, q: number, lively: number) => {
  const phase = TAU * r(seed, i, salt)
  const at = (7 + lively * r(seed, i, salt + 1)) * q + phase
  const wide = clamp(lively * q)
  return { aside: wide * Math.sin(at), lean: wide * Math.cos(at), wide, phase }
}

/** Glyph by glyph the text floats up, each a balloon on a string. */
export const balloonOff = exit({
  name: '風船で飛ぶ',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.9,
  minDur: 0.9,
  outDur: (dur) => clamp(0.48 * dur, 0.42, 1),
  apply(env, it, p) {
    const { size, seed } = it
    const order = ordAny(it, 141)
    const height = dBox(it).y1 + 1.8 * size
    const float = (q: number, i: number) => {
      const { aside, lean, phase } = swaying(seed, i, 142, q, 3)
      return {
        aside: 0.22 * size * aside,
        up: height * q ** 1.7,
        rot: -11 * lean,
        s: 1 + 0.07 * bell(2.5 * q),
        phase,
      }
    }
    it.charFns.push(
      leaving(p, order, 0.45, (q, { i }) => {
        const { aside, up, rot, s } = float(q, i)
        return { ...frameMove(it, aside, -up), rot, s }
      }),
    )
    uprightMarks(env, it, p, order, 0.45, (q, { g, h }) => {
      const { aside, up, rot, s, phase } = float(q, g.i)
      const [x, y] = turned(0, (h * s) / 2, it.rot + rot)
      const string = Array.from({ length: 7 }, (_, k) => {
        const u = k / 6
        const lag = 0.1 * size * u * Math.sin(8 * q + phase - 1.6 * u)
        return [aside + x + lag, y - up + 0.95 * size * u] as const
      })
      env.line(string, env.sc.sub, Math.max(1, 0.014 * size), 0.85 * clamp(8 * q))
    })
  },
})

/** Each glyph is blown up a little more, and darts about like a balloon let go, until it is empty. */
export const deflateOut = exit({
  name: 'しぼんで飛ぶ',
  tags: ['pop'],
  w: 0.8,
  outDur: (dur) => clamp(0.42 * dur, 0.36, 0.85),
  apply(_env, it, p) {
    const { size, seed } = it
    it.charFns.push(
      leaving(
        p,
        (i) => 0.8 * r(seed, i, 151),
        0.4,
        (q, { i }) => {
          if (q >= 0.97) return HIDDEN
          const u = (q - 0.16) / 0.81
          if (u < 0) {
            const blown = q / 0.16
            const strain = 0.05 * Math.sin(25 * blown)
            return {
              s: 1 + 0.16 * E.outCubic(blown),
              sx: 1 + strain,
              sy: 1 - strain,
              rot: 4 * blown * rs(seed, i, 152),
            }
          }
          // Its way so far, in steps: it keeps turning, and gets faster.
          let [dx, dy, heading] = [0, 0, 0]
          for (let k = 0.5; k < 14; k++) {
            const t = (k / 14) * u
            heading = (7 * noise1(5 * t, seed + 7 * i) + 3 * t) / DEG
            ;[dx, dy] = pointAt(dx, dy, 360 * r(seed, i, 153) + heading, (7.5 * size * (0.5 + t) * u) / 14)
          }
          const flutter = 0.14 * (1 - u) * Math.sin(70 * u)
          return { dx, dy, rot: heading / 2, s: 1.16 * (1 - u ** 1.3), sx: 1 + flutter, sy: 1 - flutter }
        },
      ),
    )
  },
})

/** Glyph by glyph the text comes loose and sinks like a scrap of paper, rocking and turning over. */
export const flutterOut = exit({
  name: 'ひらひら落ちる',
  tags: ['emotional', 'calm'],
  minDur: 0.8,
  outDur: (dur) => clamp(0.48 * dur, 0.42, 1),
  apply({ H, sc }, it, p) {
    const { size, seed, color } = it
    const back = mix(color, sc.bg, 0.45)
    const depth = H - dBox(it).y0 + 1.2 * size
    it.charFns.push(
      leaving(p, ordAny(it, 241), 0.5, (q, { i }) => {
        const { aside, lean, wide, phase } = swaying(seed, i, 242, q, 4)
        const flip = Math.cos(q * (9 + 5 * r(seed, i, 244)) + phase / 2)
        const shiver = 6 * Math.sin(300 * q) * (1 - clamp(q / 0.08))
        return {
          ...frameMove(it, 0.55 * size * aside, depth * (0.25 * q + 0.75 * q ** 1.6)),
          rot: 28 * lean + shiver,
          sx: 1 + (flip - 1) * wide,
          color: flip < 0 && wide > 0.5 ? back : undefined,
        }
      }),
    )
  },
})
