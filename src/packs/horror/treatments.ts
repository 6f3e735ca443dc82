/** Lettering that has suffered, or that somebody has tampered with. */
import { contrast, E, h, isPunct, mix, noise1, r, rgba, rr, rs } from '../../core'
import {
  addPre,
  alive,
  copyOf,
  cutN,
  type Disc,
  firstOK,
  flatIn,
  furniture,
  glyphList,
  isDark,
  isSingle,
  orderOf,
  postLocal,
  ramp,
  ray,
  type Segment,
} from '../../kit'
import { treat } from '../../recipe'
import { drawItem } from '../../text'

/** The ink bleeds into the paper, and from some letters it slowly runs down. */
export const hrInkBleed = treat({
  name: '滲み垂れ',
  tags: ['horror', 'emotional'],
  w: 0.8,
  plan: (rng) => ({ drips: rng.range(0.25, 0.45), red: rng.chance(0.4) }), // drips: of the letters
  apply(env, it, { drips, red }) {
    if (!alive(it)) return
    const { cut, sc, lt } = env
    const { color, size } = it
    const halo = red ? sc.accent : mix(color, sc.bg, isDark(sc.bg) ? 0.5 : 0.3)
    if (!it.shadow && !(isSingle(env, it) && cutN(env) > 4)) {
      it.shadow = { color: rgba(halo, 0.8), blur: 0.07 * size, dy: 0.02 * size }
    }

    const grown = E.outCubic(ramp(lt, 1.1 * cut.inDur, Math.max(0.8, 0.7 * cut.dur)))
    if (!grown) return
    const ink = red ? sc.accent : color
    const place = Math.round(it.x) // before a hold moves it, or the drips would jump with every step
    postLocal(env, it, (_box, alpha) => {
      const there = alpha * (1 - env.pOut)
      if (there < 0.05) return
      for (const { g, x, y, w, h: high, s, a } of glyphList(it)) {
        const own = h(cut.seed, g.i, place, 141)
        if (r(own, 1) > drips || isPunct(g.ch)) continue
        const top = [x + 0.25 * w * s * rs(own, 2), y + 0.36 * high * s] as const
        const end = [top[0] + 0.02 * size * rs(own, 5), top[1] + size * rr(0.2, 1.1, own, 3) * grown] as const
        const wide = Math.max(1, size * rr(0.018, 0.038, own, 4))
        const shown = 0.9 * there * a
        env.line([top, end], ink, wide, shown, false)
        env.circle(...end, 0.9 * wide, ink, null, 0, shown, false)
      }
    })
  },
})

const MOST_PITS = 420 // in an item

/** The letters are old: pitted all over, and some of them scratched. */
export const hrEroded = treat({
  name: '風化',
  tags: ['horror', 'editorial', 'graphic'],
  w: 0.8,
  plan: (rng) => ({ dens: rng.range(0.7, 1.2), scr: rng.chance(0.7) }),
  apply(env, it, { dens, scr }) {
    if (!alive(it)) return
    const { cut, sc } = env
    const { size } = it
    postLocal(env, it, (_box, alpha) => {
      if (alpha < 0.3) return
      const [pits, scratches]: [Disc[], Segment[]] = [[], []]
      for (const { g, x, y, w, h: high, s, a } of glyphList(it)) {
        if (a < 0.3) continue
        const own = h(cut.seed, g.i, 151)
        const count = Math.min(MOST_PITS - pits.length, Math.round(rr(16, 30, own, 1) * dens))
        for (let j = 0; j < count; j++) {
          const radius = size * (0.01 + 0.045 * r(own, j, 2) ** 2)
          pits.push([x + 0.45 * w * s * rs(own, j, 3), y + 0.45 * high * s * rs(own, j, 4), radius])
        }
        if (scr && r(own, 5) < 0.45) scratches.push(ray(x, y, 180 * r(own, 6), -0.3 * w * s, 0.3 * w * s))
      }
      const brush = furniture(env)
      brush.dots(pits, sc.bg)
      brush.segs(scratches, sc.bg, Math.max(1.5, 0.022 * size))
    })
  },
})

/** A part of the line is blacked out. After a while the bar is pulled off, and its outline stays. */
export const hrRedact = treat({
  name: '黒塗り',
  tags: ['horror', 'editorial', 'graphic'],
  w: 0.7,
  plan: (rng) => ({
    at: rng.range(0.25, 0.5), // when it is pulled off, × the time that the text rests
    frac: rng.range(0.3, 0.6), // how much of the text it covers
    from: rng.range(0, 1), // and where: at its beginning, or its end
  }),
  apply(env, it, { at, frac, from }) {
    if (!alive(it)) return
    const { dur, inDur, outDur } = env.cut
    const single = isSingle(env, it)
    const past = orderOf(env, it)(0, 1) - from * (1 - frac)
    if (single && (past < 0 || past > frac)) return
    const { color } = it
    const off = E.inOutCubic((env.lt - inDur - (dur - inDur - outDur) * at) / 0.35)
    postLocal(env, it, (_box, alpha) => {
      const glyphs = glyphList(it)
      const n = glyphs.length
      if (!n) return
      const covered = n > 2 ? Math.max(1, Math.round(n * frac)) : n
      const first = Math.min(n - covered, Math.floor(from * (n - covered + 1)))
      const run = glyphs.slice(first, first + covered)
      const pad = 0.06 * it.size
      const edge = (side: number, axis: 'x' | 'y', length: 'w' | 'h') =>
        side * Math.max(...run.map((glyph) => side * glyph[axis] + (glyph[length] * glyph.s) / 2))
      const [x0, y0] = [edge(-1, 'x', 'w') - pad, edge(-1, 'y', 'h') - pad / 2]
      const [w, high] = [edge(1, 'x', 'w') + pad - x0, edge(1, 'y', 'h') + pad / 2 - y0]
      if (off < 1) env.rect(x0 + w * off, y0, w * (1 - off), high, color, alpha, false)
      env.rrect(x0, y0, w, high, 0, null, 0.5 * alpha * off, false, env.sc.sub, Math.max(1, 0.01 * it.size))
    })
  },
})

/** The line has been exposed twice: a fainter, larger take of it drifts behind it. */
export const hrDoubleExp = treat({
  name: '二重露光',
  tags: ['horror', 'emotional', 'glitch'],
  w: 0.8,
  plan: (rng) => ({ amp: rng.range(0.18, 0.28), k: rng.range(1.03, 1.08) }), // × size
  apply(env, it, { amp, k }) {
    if (!alive(it)) return
    const { cut, sc, ltb } = env
    const faint = firstOK(
      [sc.sub, sc.ghostA, sc.fg],
      (c) => c !== it.color && contrast(c, sc.bg) > 1.3,
      sc.sub,
    )
    addPre(it, () => {
      if (env.pass !== 'main' || it.alpha < 0.05) return
      const { x, y, size, alpha } = it
      drawItem(
        env,
        copyOf(it, {
          ...flatIn(faint),
          strokeColor: it.strokeColor,
          strokeDash: undefined,
          strokeUnder: false,
          blend: undefined,
          x: x + noise1(0.6 * ltb, cut.seed + 3) * size * amp,
          y: y + noise1(0.5 * ltb, cut.seed + 4) * size * amp * 0.7,
          size: size * k,
          alpha: 0.4 * alpha,
        }),
      )
    })
  },
})
