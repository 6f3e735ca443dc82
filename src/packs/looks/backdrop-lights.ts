/** Things that float or spread: discs of light, sparks, rings on water. */
import { clamp, E, r, rgba, rr, rs, TAU } from '../../core'
import { backdrop, fadeIn, glow, isDark, layC, pathDisc, shortSide, strewn, wrap } from '../../kit'

/** Discs of light out of focus rise slowly, in all of the scheme's colours. */
export const bokehBg = backdrop({
  name: 'ボケ玉',
  tags: ['emotional', 'calm', 'pop'],
  w: 1,
  plan: (rng) => ({ n: rng.int(12, 20), k: rng.range(0.18, 0.28) }),
  draw(env, { seed, n, k }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const dark = isDark(sc.bg)
    const colours = [sc.accent, sc.accent2 ?? sc.accent, sc.fg, sc.ghostA, sc.ghostB]
    const e = fadeIn(env, 0.8) * (dark ? 1 : 0.7)
    // Screen blending lets overlapping discs add up as light. It can only brighten, so over a
    // light ground the discs would all but vanish; there they are painted normally, at 0.7 of the
    // strength.
    if (dark) ctx.globalCompositeOperation = 'screen'
    for (let i = 0; i < n; i++) {
      const radius = U * rr(0.035, 0.13, seed, i, 1)
      // The wrap spans the frame plus a full disc on either side, so a disc is wholly outside when
      // it jumps to the opposite edge.
      const x = wrap(W * r(seed, i, 4) + t * 0.03 * U * rs(seed, i, 2), W + 2 * radius) - radius
      const y = wrap(H * r(seed, i, 5) - t * U * rr(0.01, 0.04, seed, i, 3), H + 2 * radius) - radius
      const twinkle = 0.75 + 0.25 * Math.sin(t * (0.6 + r(seed, i, 7)) + i)
      const alpha = k * e * (0.5 + 0.5 * r(seed, i, 6)) * twinkle
      const colour = colours[i % 5]
      ctx.globalAlpha = alpha
      glow(ctx, x + 0.015 * U * Math.sin(0.4 * t + i), y, radius, [
        [0, rgba(colour, 0.7)],
        [0.8, rgba(colour, 1)],
        [0.92, rgba(colour, 0.5)],
        [1, rgba(colour, 0)],
      ])
    }
  },
})

/** Sparks rise from below, and fade before they reach the top. */
export const particlesBg = backdrop({
  name: '舞い上がる粒',
  tags: ['emotional', 'calm', 'pop'],
  w: 1,
  plan: (rng) => ({
    n: rng.int(60, 100),
    k: rng.range(0.45, 0.65),
    sq: rng.chance(0.4), // squares, like paper
  }),
  draw(env, { seed, n, k, sq }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 0.6)
    const usual = layC(sc, 0.6)
    for (let i = 0; i < Math.min(140, strewn(env, n)); i++) {
      // Height is counted in frame heights and wraps at 1.2. The random start covers that whole
      // cycle, so the sparks are spread out from the first frame.
      const risen = t * rr(0.04, 0.14, seed, i, 1) + 1.2 * r(seed, i, 2)
      const y = H + 10 - H * wrap(risen, 1.2)
      const x = r(seed, i, 3) * W + 0.02 * U * Math.sin(t * rr(0.4, 1.2, seed, i, 4) + i)
      const half = U * rr(0.0025, 0.008, seed, i, 5)
      // Full strength holds below the top 30% of the frame, then falls evenly: half at y = 0.15 H,
      // nothing at the top edge. The jump back to the bottom is therefore never seen.
      const alpha = k * e * clamp(y / (0.3 * H)) * (0.55 + 0.45 * r(seed, i, 6))
      if (alpha <= 0.01) continue
      ctx.globalAlpha = alpha
      ctx.fillStyle = r(seed, i, 7) < 0.22 ? sc.accent : usual
      ctx.beginPath()
      if (sq) ctx.rect(x - half, y - half, 2 * half, 2 * half)
      else pathDisc(ctx, x, y, half)
      ctx.fill()
    }
  },
})

/** Rings spread as from drops on water: on the beat, or steadily without music. */
export const ripples = backdrop({
  name: '波紋',
  tags: ['calm', 'emotional', 'graphic'],
  w: 0.9,
  plan: (rng) => ({
    centre: rng.chance(0.4),
    life: rng.range(1.6, 2.4), // seconds
    k: rng.range(0.24, 0.34),
  }),
  draw(env, { seed, centre, life, k }) {
    const { ctx, W, H, sc, t, beat } = env
    const U = shortSide(env)
    // Of quick beats only the even ones make a ring.
    const byBeat = beat && beat.len > 0.2
    const stride = byBeat && beat.len < 0.4 ? 2 : 1
    // With beats of 0.3 s the stride is 2 and the period 0.6 s. At beat 7 one beat is skipped: the
    // newest ring is number 6, and its age is the time since beat 7 plus 0.3 s.
    const skipped = byBeat ? beat.index % stride : 0
    const period = byBeat ? beat.len * stride : 0.7
    const newest = byBeat ? beat.index - skipped : Math.floor(t / period)
    const since = byBeat ? beat.since + skipped * beat.len : t - newest * period
    ctx.strokeStyle = sc.fg
    // Nothing is stored between frames: the living rings are found by stepping back from the
    // newest. The ring's number seeds its place, so it must fall by the stride as age grows by the
    // period, or rings would jump about.
    for (let age = since, ring = newest; age <= life; age += period, ring -= stride) {
      const q = age / life
      const x = centre ? W / 2 : W * rr(0.15, 0.85, seed, ring, 1)
      const y = centre ? H / 2 : H * rr(0.2, 0.8, seed, ring, 2)
      const radius = U * (0.05 + 0.75 * E.outCubic(q))
      // Reaches zero just as the age reaches `life`, so a ring drops out of the loop unnoticed.
      const alpha = k * (1 - q) ** 1.4
      for (const [size, strength, width] of [
        [1, 1, 0.008 * (1 - q) + 0.002],
        [0.8, 0.5, 0.0015],
      ]) {
        ctx.globalAlpha = alpha * strength
        ctx.lineWidth = U * width
        ctx.beginPath()
        ctx.arc(x, y, radius * size, 0, TAU)
        ctx.stroke()
      }
    }
  },
})
