/** The text burns, glares, flickers out and is blown out. */

import type { DrawEnv, LyricItem, Point } from '../../contract'
import { clamp, DEG, E, lerp, mix, noise1, r, rgba, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  addPre,
  bell,
  copyDraw,
  cutAcross,
  cutUp,
  dBox,
  drawTwin,
  flatIn,
  isMain,
  isSingle,
  lBox,
  leaving,
  orderOf,
  pathPoly,
  scaleAbout,
  sizeAbout,
  sized,
  turned,
} from '../../kit'
import { resizeText, standingIn } from '../../motion'
import { exit } from '../../recipe'
import { measured } from '../../text'
import { darkGround, frameMarks, isFirst, reachOf, sideOf, uprightMarks } from './kit'

/** The glyph functions' own blur, reduced to a share: glow about a blurred glyph takes long. */
const sharpened = (it: LyricItem, share: number) => {
  it.charFns = it.charFns.map((fn) =>
    standingIn(fn, (i, g, n) => {
      const op = fn(i, g, n)
      return op?.blur ? { ...op, blur: op.blur * share } : op
    }),
  )
}

/** The ragged edge of a fire that crosses the text at a slant, and the band that it heats ahead of it. */
const fireOf = (env: DrawEnv, it: LyricItem, p: number) => {
  const { W, H, ltb: t, cut } = env
  const { size, vertical } = it
  const single = isSingle(env, it)
  // Single glyphs burn along one edge, which crosses the frame.
  const [unit, seed] = single ? [0.16 * Math.min(W, H), cut.seed] : [size, it.seed]
  const slant = Math.atan(0.22) / DEG
  const heading = (vertical ? 90 - slant : slant) + (sideOf(env, 31) > 0 ? 180 : 0)
  const own = reachOf(dBox(it, 0.2 * size), heading)
  const { u0, u1 } = single ? reachOf({ x0: 0, y0: 0, w: W, h: H }, heading) : own
  const [rough, band] = [0.2 * unit, 0.4 * unit]
  /** How far the fire has come at a place across its way. */
  const come = (q: number, c: number) =>
    lerp(u0 - 1.3 * rough, u1 + 1.3 * rough + band, E.inOutSine(q)) +
    rough * (0.75 * noise1((2.4 * c) / unit, seed) + 0.3 * noise1((8 * c) / unit + 6 * t, seed + 3))
  const edgeAt = (q: number, c: number, ahead: number) => turned(come(q, c) + ahead, c, heading)
  const n = clamp(Math.ceil((own.c1 - own.c0) / (0.07 * unit)), 6, 60)
  const across = Array.from({ length: n + 1 }, (_, k) => lerp(own.c0, own.c1, k / n))
  const burntUp = across.every((c) => come(p, c) > own.u1 + rough)
  const edge = (ahead: number) => across.map((c) => edgeAt(p, c, ahead))
  return { single, unit, seed, own, band, burntUp, edge, edgeAt }
}

type Fire = ReturnType<typeof fireOf>

/** A line of soot, and just ahead of it the bright edge in its glow. */
const drawBurningEdge = (env: DrawEnv, { unit, edge }: Fire, left: number) => {
  const { accent, bg } = env.sc
  const front = edge(0)
  const width = Math.max(1.5, 0.03 * unit)
  const soot = darkGround(env) ? mix(bg, accent, 0.25) : mix(bg, '#000000', 0.45)
  env.line(edge(-1.6 * width), soot, 2.2 * width, 0.8 * left)
  env.line(front, accent, 4 * width, 0.22 * left)
  env.line(front, accent, width, left)
}

/** Embers leave the edge where it was when each was born, and rise. */
const drawEmbers = (env: DrawEnv, { single, unit, seed, own, edgeAt }: Fire, p: number, alpha: number) => {
  for (let j = 0; j < (single ? 6 : 22); j++) {
    const born = 0.85 * r(seed, j, 341)
    const age = (p - born) / 0.28
    if (age <= 0 || age >= 1) continue
    const [x, y] = edgeAt(born, lerp(own.c0, own.c1, r(seed, j, 342)), -unit * (0.05 + 0.3 * age))
    const aside = 0.06 * unit * Math.sin(7 * age + j)
    const radius = Math.max(0.8, 0.028 * unit * (1 - age))
    env.circle(x + aside, y - 0.9 * unit * age, radius, env.sc.accent, null, 0, alpha * (1 - age))
  }
}

/**
 * Fire eats its way along the text: glowing ahead of its edge, sooty behind it, with embers that drift off.
 */
export const scorchOut = exit({
  name: '焦げて消える',
  tags: ['emotional', 'glitch'],
  w: 0.8,
  outDur: (dur) => clamp(0.4 * dur, 0.32, 0.8),
  apply(env, it, p) {
    const { W, H, sc } = env
    const { color } = it
    const fire = fireOf(env, it, p)
    if (fire.burntUp) {
      it.alpha = 0
      return
    }
    const { edge, band } = fire
    const front = edge(0)
    const heated = [...front, ...edge(band).reverse()]
    const unburnt = [...front, ...edge(2 * (W + H)).reverse()]

    it.clipFn = (ctx) => pathPoly(ctx, unburnt)
    addPost(it, () =>
      drawTwin(env, it, {
        color: mix(color, sc.accent, 0.85),
        gradient: undefined,
        pattern: undefined,
        paint: undefined,
        alpha: 0.9 * it.alpha,
        clipFn: (ctx) => pathPoly(ctx, heated),
      }),
    )
    frameMarks(env, it, () => {
      drawBurningEdge(env, fire, it.alpha * (1 - smooth(0.86, 1, p)))
      drawEmbers(env, fire, p, it.alpha)
    })
  },
})

/** A streak of light across the line, or across the middle of the frame for single glyphs. */
const drawStreak = (env: DrawEnv, it: LyricItem, color: string, grown: number, alpha: number) => {
  const { W } = env
  const { cx, cy, w } = isSingle(env, it) ? { cx: W / 2, cy: it.y, w: W / 2 } : dBox(it)
  for (const [long, high, a] of [
    [1, 0.18, 0.14],
    [1.5, 0.06, 0.35],
    [1.8, 0.018, 0.95],
  ]) {
    const [length, thick] = [long * w * (0.8 + 0.9 * grown), high * it.size]
    env.rect(cx - length / 2, cy - thick / 2, length, thick, color, a * alpha)
  }
}

/** The line is overexposed: it glares, with a streak of light across it, and bleaches out. */
export const overexposeOut = exit({
  name: '白飛び',
  tags: ['emotional', 'calm', 'pop'],
  apply(env, it, p) {
    const { sc, pass } = env
    const { size, color } = it
    const dark = darkGround(env)
    const bleached = E.inQuad(p / 0.5)
    const glare = dark ? mix(sc.accent, '#ffffff', 0.45) : sc.accent
    const glow = E.outCubic(p / 0.7)
    if (isMain(it, 0.9) && isFirst(env, it)) {
      frameMarks(env, it, () => drawStreak(env, it, glare, glow, bell((p - 0.12) / 0.88)))
    }
    it.color = mix(color, dark ? '#ffffff' : sc.bg, bleached)
    it.gradient = undefined
    it.pattern = undefined
    it.paint = undefined
    if (p > 0.08) sized(it, () => ({ extrude: null }))
    sharpened(it, 1 - smooth(0, 0.12, p))
    sizeAbout(it, 1 + 0.07 * glow)
    resizeText(it, 1, 0.06 * glow)
    it.alpha *= 1 - E.inOutSine((p - 0.38) / 0.62)
    if (pass !== 'main') return
    it.shadow = { color: rgba(glare, 0.95), blur: size * (0.05 + 0.4 * glow) }
    if (p <= 0.12) return
    const bloom = { ...flatIn(glare), stroke: 0, blur: 0, shadow: { color: glare, blur: 0.9 * size * glow } }
    addPre(it, () => copyDraw(env, it, null, undefined, { ...bloom, alpha: 0.8 * it.alpha }))
  },
})

/** Like a neon sign that loses its supply, glyph after glyph flickers and goes dark. */
export const lampOff = exit({
  name: '消灯',
  tags: ['glitch', 'emotional'],
  w: 0.8,
  apply(env, it, p) {
    const { sc, step, pass } = env
    const { size, seed, color } = it
    const dark = darkGround(env)
    const dead = mix(color, sc.bg, 0.78)
    const lit = dark ? mix(color, '#ffffff', 0.5) : color
    const failing = (i: number) => (p - 0.46 * r(seed, i, 171)) / 0.36
    it.charFns.push((i) => {
      const q = failing(i)
      if (q <= 0) return null
      if (q >= 1) return HIDDEN
      if (q > 0.55) return { color: dead, a: 1 - (q - 0.55) / 0.45 }
      return { color: r(seed, i, step, 172) < 0.3 + (0.7 * q) / 0.55 ? dead : lit }
    })
    if (!dark || pass !== 'main' || it.shadow) return
    const { lay } = measured(it)
    const shining = (i: number) => (failing(i) <= 0 ? 1 : failing(i) < 0.5 ? 0.5 : 0)
    const left = lay.reduce((sum, { i }) => sum + shining(i), 0) / lay.N
    it.shadow = { color: rgba(mix(color, sc.accent, 0.4), 0.85), blur: 0.22 * size * left }
  },
})

/**
 * A breath runs along the line like over candles: the glyphs bend, flicker and go out, and wisps of smoke
 * rise.
 */
export const candleOut = exit({
  name: '吹き消す',
  tags: ['emotional', 'calm'],
  w: 0.9,
  outDur: (dur) => clamp(0.45 * dur, 0.38, 0.9),
  apply(env, it, p) {
    const { sc, step } = env
    const { size, seed } = it
    const side = sideOf(env, 321)
    const order = orderOf(env, it, side)
    const warm = mix(it.color, sc.accent, 0.5)
    // Each waits up to 0.42 of the time and takes half of it: the flame goes out at 0.45 of that half, the
    // smoke stays to its end.
    const whole = 0.92 // 0.42 + 0.5
    const [breath, spread] = [p / whole, 0.42 / whole]
    it.charFns.push(
      leaving(breath, order, spread, (q, { i }) => {
        if (q >= 0.45) return HIDDEN
        const lean = bell(q / 0.45)
        const flicker = r(seed, i, step, 322)
        return {
          skew: -22 * side * lean,
          dx: 0.06 * side * size * lean,
          s: 1 + 0.04 * lean,
          color: warm,
          a: q <= 0.3 ? 0.65 + 0.35 * flicker : (1 - (q - 0.3) / 0.15) * (flicker < 0.5 ? 1 : 0.6),
        }
      }),
    )
    uprightMarks(env, it, breath, order, spread, (q, { g, h }) => {
      const age = (q - 0.36) / 0.64
      if (age < 0) return
      const smoke = Array.from({ length: 10 }, (_, k): Point => {
        const f = k / 9
        const aside = 0.09 * f * Math.sin(5 * f + 7 * age + g.i) + 0.4 * side * age * f
        return [size * aside, -0.4 * h - size * (0.25 + 1.3 * age) * f]
      })
      env.line(smoke, sc.sub, Math.max(1.2, 0.03 * size * (1 - 0.5 * age)), 0.9 * (1 - age))
    })
  },
})

/** The line shimmers in hot air, rises and is gone. */
export const hazeOut = exit({
  name: '陽炎に消える',
  tags: ['emotional', 'calm'],
  w: 0.9,
  apply(env, it, p) {
    const { ltb: t, pass, sc } = env
    const { size, vertical } = it
    const heat = E.inQuad(p)
    const { cx, y1 } = lBox(it)
    scaleAbout(it, 1 - 0.05 * heat, 1 + 0.3 * heat, { cx, cy: y1 })
    it.y -= 0.3 * size * heat
    it.color = mix(it.color, sc.accent, 0.3 * smooth(0.1, 0.7, p))
    it.alpha *= 1 - smooth(0.3, 0.94, p)
    const wide = size * (0.02 + 0.26 * E.inOutSine(p))
    if (pass !== 'main' || wide < 0.4) return
    const area = dBox(it, 0.3 * size)
    const n = vertical
      ? clamp(Math.ceil(area.w / (0.08 * size)), 6, 16)
      : clamp(Math.ceil(area.h / (0.09 * size)), 6, isSingle(env, it) ? 7 : 14)
    const [cut, from, width] = vertical ? [cutUp, area.x0, area.w / n] : [cutAcross, area.y0, area.h / n]
    const waver = (k: number) => {
      const c = (from + (k + 0.5) * width) / size
      return wide * Math.sin(6.5 * c - 12 * t) * (0.6 + 0.4 * Math.sin(2.3 * c + 5 * t))
    }
    cut(it, area, n, waver, 0.4)
  },
})
