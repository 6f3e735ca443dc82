/** The resting text is not quite at rest. */
import { clamp, E, h, mix, noise1, r, rs } from '../../core'
import { cutN, indexOf, motionK } from '../../kit'
import { hold } from '../../recipe'

/** Now and then a glyph jerks, or the whole line. */
export const hrTwitch = hold({
  name: '痙攣',
  tags: ['horror', 'glitch'],
  apply(env, it, amount) {
    const k = amount * motionK(env)
    const { cut, step } = env
    const chance = (salt: number) => r(cut.seed, step, salt)
    if (chance(101) > 0.07 * k) return
    const all = chance(102) < 0.25
    const one = h(cut.seed, step, 103) % cutN(env)
    const jerk = (salt: number) => rs(cut.seed, step, salt) * k
    const op = {
      dx: 0.22 * it.size * jerk(104),
      dy: 0.14 * it.size * jerk(105),
      rot: 28 * jerk(106),
      s: 1 + 0.12 * k * chance(107),
    }
    const index = indexOf(env, it)
    it.charFns.push((i, _g, n) => (all || index(i, n) === one ? op : null))
  },
})

/** Every two seconds another glyph slowly leans over towards the viewer, stays so, and snaps back. */
export const hrStare = hold({
  name: '見つめる字',
  tags: ['horror', 'emotional'],
  w: 0.8,
  apply(env, it, amount) {
    const k = amount * motionK(env)
    const { seed } = env.cut
    const time = (env.ltb - 0.3) / 2
    if (time <= 0) return
    const turn = Math.floor(time)
    const starer = h(seed, turn, 111) % cutN(env)
    const side = h(seed, turn, 112) % 2 ? 1 : -1
    const u = time - turn
    const lean = k * (u < 0.85 ? E.inOutSine(u / 0.6) : 1 - E.outExpo((u - 0.85) / 0.15))
    const index = indexOf(env, it)
    it.charFns.push((i, g, n) =>
      index(i, n) === starer ? { rot: 22 * side * lean, s: 1 + 0.12 * lean, dy: -0.04 * g.h * lean } : null,
    )
  },
})

/** The line sways as one, but for a glyph that always comes too late. */
export const hrLagOne = hold({
  name: '遅れる一字',
  tags: ['horror', 'calm'],
  w: 0.8,
  apply(env, it, amount) {
    const k = amount * motionK(env)
    const { seed } = env.cut
    const sway = (time: number) => ({
      dx: noise1(0.9 * time, seed) * 0.1 * it.size * k,
      dy: noise1(0.7 * time + 5, seed + 1) * 0.06 * it.size * k,
      rot: noise1(0.5 * time + 9, seed + 2) * 4 * k,
    })
    const [all, late] = [sway(env.ltb), sway(env.ltb - 0.75)]
    const one = h(seed, 121) % cutN(env)
    const index = indexOf(env, it)
    it.charFns.push((i, _g, n) => (index(i, n) === one ? late : all))
  },
})

/** The light on the text is failing, also where nothing is to move. */
export const hrFlickerLight = hold({
  name: '切れかけの灯',
  tags: ['horror', 'glitch', 'emotional'],
  w: 0.9,
  apply(env, it, amount) {
    const { cut, sc, step } = env
    const k = amount * clamp(motionK(env), 0.4, 1.3)
    const chance = (salt: number, time = step) => r(cut.seed, time, salt)
    let light = 0.9 + 0.1 * chance(131)
    if (chance(132, Math.floor(step / 2)) < 0.09 * k) light = chance(133) < 0.5 ? 0.08 : 0.35
    else if (chance(134) < 0.05 * k) light = 0.5
    const left = 1 - (1 - light) * Math.min(1, k)
    it.alpha *= left
    if (left < 0.6) it.color = mix(it.color, sc.bg, 0.3)
  },
})
