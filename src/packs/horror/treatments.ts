/** Lettering that has suffered, or that somebody has tampered with. */
import type { Ctx, Point } from '../../contract'
import { contrast, E, h, isPunct, mix, noise1, r, rgba, rr, rs, TAU } from '../../core'
import {
  addPre,
  alive,
  cutN,
  type Disc,
  drawTwin,
  firstOK,
  glyphList,
  inItem,
  inOneColour,
  isDark,
  isSingle,
  orderOf,
  pathPoly,
  placed,
  placedPts,
  postLocal,
  ramp,
  rectPts,
  remaining,
  sized,
  turned,
} from '../../kit'
import { treat } from '../../recipe'
import { measured } from '../../text'

/** The ink bleeds into the paper, and from some letters it slowly runs down. */
export const hrInkBleed = treat({
  name: '滲み垂れ',
  tags: ['horror', 'emotional'],
  w: 0.8,
  plan: (rng) => ({ drips: rng.range(0.25, 0.45), red: rng.chance(0.4) }), // drips: of the letters
  apply(env, it, { drips, red }) {
    if (!alive(it)) return
    const { cut, sc, lt } = env
    const { color } = it
    const halo = red ? sc.accent : mix(color, sc.bg, isDark(sc.bg) ? 0.5 : 0.3)
    if (!it.shadow && !(isSingle(env, it) && cutN(env) > 4)) {
      sized(it, (size) => ({ shadow: { color: rgba(halo, 0.8), blur: 0.07 * size, dy: 0.02 * size } }))
    }

    const grown = E.outCubic(ramp(lt, 1.1 * cut.inDur, Math.max(0.8, 0.7 * cut.dur)))
    if (!grown) return
    const ink = red ? sc.accent : color
    const { size } = it
    postLocal(env, it, (_box, alpha) => {
      for (const { g, x, y, w, h: high, a } of glyphList(it)) {
        const own = h(cut.seed, g.i, Math.round(it.x), 141)
        if (r(own, 1) > drips || isPunct(g.ch)) continue
        const top = [x + 0.25 * w * rs(own, 2), y + 0.36 * high] as const
        const end = [top[0] + 0.02 * size * rs(own, 5), top[1] + size * rr(0.2, 1.1, own, 3) * grown] as const
        const wide = Math.max(1, size * rr(0.018, 0.038, own, 4))
        const shown = 0.9 * alpha * a * remaining(env)
        env.line([top, end], ink, wide, shown, false)
        env.circle(...end, 0.9 * wide, ink, null, 0, shown, false)
      }
    })
  },
})

const MOST_PITS = 420 // in an item

interface Wear {
  pits: Disc[]
  scratch: Point[]
}

/** Holes in a glyph of w x h about the origin. None touches another: where two met, the ink would show. */
const wearOf = (w: number, h: number, size: number, count: number, scratched: boolean, own: number): Wear => {
  const half = scratched && r(own, 5) < 0.45 ? Math.max(0.75, 0.011 * size) : 0
  const angle = 180 * r(own, 6)
  const scratch = half ? placedPts(rectPts(-0.3 * w, -half, 0.6 * w, 2 * half), 0, 0, angle) : []
  const pits: Disc[] = []
  for (let j = 0; j < count; j++) {
    const [x, y] = [0.42 * w * rs(own, j, 3), 0.45 * h * rs(own, j, 4)]
    const radius = size * (0.01 + 0.045 * r(own, j, 2) ** 2)
    const [, aside] = turned(x, y, -angle)
    const free = pits.every(([px, py, other]) => Math.hypot(x - px, y - py) > radius + other)
    if (free && (!half || Math.abs(aside) > radius + half)) pits.push([x, y, radius])
  }
  return { pits, scratch }
}

/** The letters are old: pitted all over, and some of them scratched. */
export const hrEroded = treat({
  name: '風化',
  tags: ['horror', 'editorial', 'graphic'],
  w: 0.8,
  plan: (rng) => ({ dens: rng.range(0.7, 1.2), scr: rng.chance(0.7) }),
  apply(env, it, { dens, scr }) {
    if (!alive(it)) return
    const { W, H, cut } = env
    const wear = (ctx: Ctx) => {
      let left = MOST_PITS
      for (const { g, x, y, w, h: high, s, rot } of glyphList(it)) {
        const own = h(cut.seed, g.i, 151)
        const count = Math.min(left, Math.round(rr(16, 30, own, 1) * dens))
        left -= count
        const { pits, scratch } = wearOf(w, high, it.size, count, scr, own)
        placed(ctx, x, y, rot, s, () => {
          // The other way round than the frame, or they would be no holes.
          for (const [px, py, radius] of pits) {
            ctx.moveTo(px + radius, py)
            ctx.arc(px, py, radius, 0, TAU, true)
          }
          if (scratch.length) pathPoly(ctx, scratch.reverse())
        })
      }
    }
    addPre(it, () => {
      const { clipFn } = it
      it.clipFn = (ctx, ...given) => {
        if (clipFn) {
          clipFn(ctx, ...given)
          ctx.clip()
          ctx.beginPath()
        }
        ctx.rect(-W, -H, 3 * W, 3 * H)
        inItem({ ctx }, it, () => wear(ctx))
      }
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
    const past = orderOf(env, it)(0, 1, measured(it).lay[0]) - from * (1 - frac)
    if (single && (past < 0 || past > frac)) return
    const { color, vertical } = it
    const off = E.inOutCubic((env.lt - inDur - (dur - inDur - outDur) * at) / 0.35)
    postLocal(env, it, (_box, alpha) => {
      const glyphs = glyphList(it)
      const n = glyphs.length
      const covered = n > 2 ? Math.max(1, Math.round(n * frac)) : n
      const first = Math.min(n - covered, Math.floor(from * (n - covered + 1)))
      const run = glyphs.slice(first, first + covered)
      const pad = 0.06 * it.size
      for (const li of new Set(run.map(({ g }) => g.li))) {
        const line = run.filter(({ g }) => g.li === li)
        const edge = (side: number, at: 'x' | 'y', length: 'w' | 'h') =>
          side * Math.max(...line.map((glyph) => side * glyph[at] + (glyph[length] * glyph.s) / 2))
        const [x0, y0] = [edge(-1, 'x', 'w') - pad, edge(-1, 'y', 'h') - pad / 2]
        const [w, high] = [edge(1, 'x', 'w') + pad - x0, edge(1, 'y', 'h') + pad / 2 - y0]
        if (vertical) env.rect(x0, y0 + high * off, w, high * (1 - off), color, alpha, false)
        else env.rect(x0 + w * off, y0, w * (1 - off), high, color, alpha, false)
        const outline = Math.max(1, 0.01 * it.size)
        env.rrect(x0, y0, w, high, 0, null, 0.5 * alpha * off, false, env.sc.sub, outline)
      }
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
      drawTwin(env, it, {
        ...inOneColour(it, faint),
        x: x + noise1(0.6 * ltb, cut.seed + 3) * size * amp,
        y: y + noise1(0.5 * ltb, cut.seed + 4) * size * amp * 0.7,
        size: size * k,
        alpha: 0.4 * alpha,
      })
    })
  },
})
