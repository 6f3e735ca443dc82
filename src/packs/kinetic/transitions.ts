/** One cut's picture gives way to the next in hard, rhythmic ways. */
import { clamp, E } from '../../core'
import { accentOn, bell, pivoted, tint, transition } from '../../kit'
import { flood } from '../../render/pixels'

/** The old picture swings out about a corner of the frame like a door, and the new one after it. */
export const knCornerSwing = transition({
  name: 'コーナースイング',
  tags: ['pop', 'graphic'],
  w: 0.8,
  dur: 0.42,
  plan: (rng) => ({ c: rng.int(0, 3) }), // the corner, from the bottom left against the clock
  draw(env) {
    const { ctx, A, B, p, cw, ch, sc, short, P } = env
    const right = P.c === 1 || P.c === 2
    const top = P.c > 1
    const hinge = [right ? cw : 0, top ? 0 : ch] as const
    const quarter = P.c % 2 ? -90 : 90
    const e = E.inOutCubic(p)
    flood(ctx, sc.bg)
    pivoted(ctx, hinge, quarter * (e - 1), 1, () => ctx.drawImage(B, 0, 0))
    pivoted(ctx, hinge, quarter * e, 1, () => {
      ctx.drawImage(A, 0, 0)
      const seam = Math.max(2, 0.006 * short)
      tint(env, accentOn(sc, 1.6), bell(p), [right ? cw : -seam, 0, seam, 2 * ch])
    })
  },
})

/** Both pictures trade places in four hard cuts, zoomed and shifted, until the new one holds. */
export const knStutterCut = transition({
  name: '刻みカット',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.7,
  dur: 0.36,
  plan: (rng) => ({
    z: rng.range(1.05, 1.1), // zoom
    o: rng.range(0.02, 0.035) * rng.pick([1, -1]), // shift, × width
  }),
  draw(env) {
    const { ctx, A, B, p, cw, ch, sc, scPrev, P } = env
    const cuts = [0.18, 0.36, 0.52, 0.7]
    const shots = [
      { picture: A, zoom: 1, shift: 0 },
      { picture: B, zoom: P.z, shift: P.o },
      { picture: A, zoom: 1 / P.z, shift: -0.6 * P.o },
      { picture: B, zoom: 1.03 * P.z, shift: -P.o },
      { picture: B, zoom: 1, shift: 0 },
    ]
    const passed = cuts.filter((cut) => p >= cut).length
    const { picture, zoom, shift } = shots[passed]
    flood(ctx, picture === A ? scPrev.bg : sc.bg)
    const [w, h] = [cw * zoom, ch * zoom]
    ctx.drawImage(picture, (cw - w) / 2 + shift * cw, (ch - h) / 2, w, h)
    if (passed && p < cuts[passed - 1] + 0.06) {
      const y = (passed % 2 ? 0.3 : 0.68) * ch
      tint(env, accentOn(sc, 1.6), 0.9, [0, y, cw, Math.max(3, 0.012 * ch)])
    }
  },
})

/** How far a strip still is from its place, in heights of the frame: it falls, and bounces twice. */
const above = (q: number) => {
  if (q < 0.62) return 1 - (q / 0.62) ** 2
  const u = (q - 0.62) / 0.38
  return 0.06 * Math.abs(Math.sin(2 * Math.PI * u)) * (1 - u)
}

/** The new picture slams down in tall strips, one after another. */
export const knStripSlam = transition({
  name: '短冊スラム',
  tags: ['pop', 'graphic'],
  w: 0.8,
  dur: 0.45,
  plan: (rng) => ({ n: rng.int(3, 5), rev: rng.chance(0.5), up: rng.chance(0.25) }),
  draw(env) {
    const { ctx, A, B, p, cw, ch, sc, P } = env
    ctx.drawImage(A, 0, 0)
    flood(ctx, '#000000', 0.3 * p)
    const edge = Math.max(3, 0.008 * ch)
    for (let i = 0; i < P.n; i++) {
      const turn = P.rev ? P.n - 1 - i : i
      const q = clamp((p - (0.45 * turn) / P.n) / 0.55)
      if (q <= 0) continue
      const x = Math.round((i * cw) / P.n)
      const w = Math.round(((i + 1) * cw) / P.n) - x
      const y = Math.round(ch * above(q)) * (P.up ? 1 : -1)
      ctx.drawImage(B, x, 0, w, ch, x, y, w, ch)
      tint(env, accentOn(sc, 1.6), 0.8 * (1 - q), [x, (P.up ? y : y + ch) - 3, w, edge])
    }
  },
})
