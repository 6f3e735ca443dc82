/** Large, soft fields of colour, drawn coarsely and laid over the frame. */
import type { DrawEnv, Point } from '../../contract'
import { clamp, DEG, lum, mix, noise1, r, rgba, rr, rs, smooth, TAU } from '../../core'
import {
  backdrop,
  cached,
  conic,
  drawLow,
  faded,
  fadeIn,
  glow,
  glowOf,
  hues,
  isDark,
  lightOn,
  linear,
  painted,
  pathPoly,
  pointAt,
  radial,
  shortSide,
  tintC,
  vgrad,
  wrap,
} from '../../kit'

/** One ray of a curtain: brightest just above its lower edge, and fading upwards. */
const rayOf = (colour: string) =>
  cached(`aurora ray ${colour}`, () =>
    painted(4, 256, (pen) => {
      // Row 0 is the top of the picture: the alpha climbs slowly to its peak at 0.94 × 256, about
      // row 241, then drops to nothing over the last 15 rows. auroraRibbons counts on that peak
      // when it places the picture.
      pen.fillStyle = vgrad(
        pen,
        0,
        256,
        faded(
          1,
          [0, 0, colour],
          [0.5, 0.22, colour],
          [0.88, 0.85, colour],
          [0.94, 1, colour],
          [1, 0, colour],
        ),
      )
      // Four pixels across are enough, since the picture is the same over its whole width and is
      // stretched to a column's.
      pen.fillRect(0, 0, 4, 256)
    }),
  )

/** Northern lights: curtains of rays that wave, flicker and fade out towards the sides. */
export const auroraRibbons = backdrop({
  name: 'オーロラ',
  tags: ['emotional', 'calm'],
  w: 0.9,
  plan: (rng) => ({
    n: rng.int(2, 3),
    y: rng.range(0.36, 0.48), // × H, where the first curtain hangs
    k: rng.range(0.2, 0.28),
    c0: rng.int(0, 3),
  }),
  draw(env, { seed, n, y, k, c0 }) {
    const { W, H, sc, t } = env
    const e = fadeIn(env, 1.2)
    const dark = isDark(sc.bg)
    // A hue must be more than 0.12 lighter than the ground to count as light. If none is, lightOn
    // stands in, so the modulo by colours.length further down never meets a length of zero.
    const lighter = hues(sc).filter((colour) => lum(colour) > lum(sc.bg) + 0.12)
    const lights = lighter.length ? lighter : [lightOn(sc)]
    const colours = dark ? lights : [lightOn(sc), sc.accent]
    // A frame 1920 wide gets 107 columns, one 1080 wide gets 60.
    const columns = clamp(Math.round(W / 18), 50, 120)

    drawLow(env, 4, (pen) => {
      // Rays meet on whole pixels of the layer, or seams would show between them.
      const pixel = W / pen.canvas.width
      // Column j is centred on j / columns of the width, so its edges lie half a column to either
      // side. Neighbours share an edge because both get it from the same call. With W = 1920, 107
      // columns and a layer 480 wide, edge(1) is 8.97 and rounds to 8.
      const edge = (j: number) => pixel * Math.round(((j - 0.5) * W) / columns / pixel)
      for (let i = 0; i < n; i++) {
        const picture = rayOf(colours[(c0 + i) % colours.length])
        const way = i % 2 ? -1 : 1
        const phase = (seed % 97) * 0.13 + 2.1 * i
        for (let j = 0; j <= columns; j++) {
          const u = j / columns
          // The base of the power must not fall below zero, as a fractional power of a negative
          // number is NaN; halving the noise and adding 0.5 sees to that while noise1 stays within
          // -1 and 1.
          const ray =
            (0.5 + 0.5 * noise1(34 * u + 0.9 * t * way, seed + 31 * i)) ** 1.4 *
            (0.7 + 0.3 * noise1(13 * u - 0.4 * t, seed + 3 * i))
          const strength = k * e * (dark ? 1.25 : 0.8) * (0.2 + 1.1 * ray)
          const flicker = 0.75 + 0.25 * noise1(1.5 * u + 0.1 * t, seed + i)
          // The two smooth factors bring the curtain to nothing at u = 0 and u = 1, within 18% of
          // the width on each side; the columns left with next to no alpha are skipped.
          const alpha = strength * flicker * smooth(0, 0.18, u) * smooth(1, 0.82, u)
          if (alpha <= 0.004) continue

          const wave = 0.07 * Math.sin(0.75 * TAU * u + 0.3 * t * way + phase)
          // The foot is a share of H. Each further curtain hangs 0.1 lower, and the slow wave and
          // the finer noise bend its hem.
          const foot = y + 0.1 * i - 0.05 + wave + 0.045 * noise1(3.5 * u + 0.22 * t * way, seed + 7 * i)
          const reach = 0.24 + 0.12 * noise1(2.6 * u - 0.15 * t, seed + 13 * i + 5)
          const height = Math.max(W, H) * reach * (1 - 0.1 * i) * (0.8 + 0.2 * e)
          pen.globalAlpha = alpha
          // The picture's peak sits at 0.94 of its height, and 0.94 × 1.07 is about 1.006, so the
          // brightest row lands on the foot and the short tail hangs just below it.
          pen.drawImage(picture, edge(j), foot * H - height, edge(j + 1) - edge(j), 1.07 * height)
        }
      }
    })
  },
})

/** Large blobs of colour that wander about the frame, breathing. */
export const meshBlobs = backdrop({
  name: 'メッシュグラデ',
  tags: ['calm', 'emotional', 'pop'],
  w: 1,
  subtle: true,
  plan: (rng) => ({ n: rng.int(3, 4), k: rng.range(0.2, 0.3) }),
  draw(env, { seed, n, k }) {
    const { W, H, sc, t } = env
    const e = fadeIn(env, 1)
    const colours = hues(sc)
    const strength = k * (isDark(sc.bg) ? 1 : 0.75)
    drawLow(env, 6, (pen) => {
      for (let i = 0; i < n; i++) {
        // The middle stays between 0.08 and 0.92 of the width, and between 0.1 and 0.9 of the
        // height. Each blob has its own pace and phase per axis, so the blobs don't move in step.
        const x = 0.5 + 0.42 * Math.sin(t * rr(0.16, 0.3, seed, i, 1) + TAU * r(seed, i, 3))
        const y = 0.5 + 0.4 * Math.cos(t * rr(0.14, 0.26, seed, i, 2) + TAU * r(seed, i, 4))
        const radius =
          0.5 * Math.max(W, H) * rr(0.75, 1.1, seed, i, 5) * (1 + 0.08 * Math.sin(0.45 * t + 1.7 * i))
        // The hues are taken in turn and start again when there are fewer of them than blobs.
        const colour = mix(sc.bg, colours[i % colours.length], strength)
        glow(pen, W * x, H * y, radius, faded(e, [0, 0.95, colour], [0.45, 0.5, colour], [1, 0, colour]))
      }
    })
  },
})

/** Two faint hues in turn around a point off the frame, and a sheen that turns faster. */
export const duotoneSweep = backdrop({
  name: '二色スイープ',
  tags: ['calm', 'pop', 'graphic', 'emotional'],
  w: 0.9,
  subtle: true,
  // Each of these points has a coordinate outside 0 to 1, which keeps the place where the sectors
  // meet out of sight.
  plan: (rng) => ({
    pos: rng.pick([
      [0.5, 1.2],
      [-0.15, 1.1],
      [1.15, 1.1],
      [0.5, -0.2],
      [-0.1, -0.1],
    ]), // × W, × H
    spd: rng.range(0.08, 0.14) * rng.pick([1, -1]), // radians a second
    k: rng.range(0.14, 0.2),
    a0: rng.range(0, 6.28),
  }),
  draw(env, { pos, spd, k, a0 }) {
    const { W, H, sc, t } = env
    const e = fadeIn(env, 0.8)
    // With a single hue the lyric's colour serves as the second one.
    const [first, second = sc.fg] = hues(sc)
    const a = mix(sc.bg, first, k)
    const b = mix(sc.bg, second, k)
    const x = W * pos[0]
    const y = H * pos[1]
    const angle = a0 + t * spd
    // The same colour at zero alpha, not plain transparent black: canvas gradients blend the
    // colour channels too, and black would leave a grey fringe.
    const clear = rgba(lightOn(sc), 0)
    const light = rgba(lightOn(sc), 0.07 * e)

    drawLow(env, 6, (pen) => {
      pen.globalAlpha = 0.9 * e
      // Each tone returns twice a turn, and the first and last stops are equal so that no seam
      // shows where the circle closes. When conic yields nothing, a diagonal gradient that stands
      // still takes its place.
      pen.fillStyle =
        conic(pen, angle, x, y, [
          [0, a],
          [0.25, b],
          [0.5, a],
          [0.75, b],
          [1, a],
        ]) ??
        linear(
          pen,
          [0, 0],
          [W, H],
          [
            [0, a],
            [1, b],
          ],
        )
      pen.fillRect(0, 0, W, H)

      // Two beams, each 0.12 of a turn or about 43 degrees wide, with peaks 0.56 of a turn apart.
      // They turn 1.6 times as fast as the tones beneath.
      const sheen = conic(pen, 1.6 * angle + 1, x, y, [
        [0, clear],
        [0.06, light],
        [0.12, clear],
        [0.56, clear],
        [0.62, light],
        [0.68, clear],
        [1, clear],
      ])
      // The sheen has no substitute; without a conic gradient the frame keeps the two tones alone.
      if (!sheen) return
      pen.globalAlpha = 1
      pen.fillStyle = sheen
      pen.fillRect(0, 0, W, H)
    })
  },
})

/** The dark edge of a huge planet, its rim glowing, with a flare that slides along it. */
export const horizonGlow = backdrop({
  name: '惑星の縁',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.8,
  plan: (rng) => ({
    cx: rng.range(0.3, 0.7), // × W
    R: rng.range(1.3, 2.1), // × the long side
    top: rng.range(0.7, 0.8), // × H
    k: rng.range(0.28, 0.4),
  }),
  draw(env, { seed, cx, top, k, ...P }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1.1)
    const dark = isDark(sc.bg)
    const colour = dark ? glowOf(sc) : tintC(sc, 0.8)
    const strength = k * (dark ? 1 : 0.55)
    const breath = 0.85 + 0.15 * Math.sin(0.7 * t)
    const R = P.R * Math.max(W, H)
    const x = W * cx + 0.03 * W * Math.sin(0.08 * t + (seed % 9))
    // The centre lies one radius below the crest, so the crest stands at H × top. With H = 1080,
    // top = 0.75 and R = 2880, y is 3690 and the rim peaks at 810, give or take the slow bob.
    // During the fade-in it rises from a quarter of H further down.
    const y = H * top + R + (1 - e) * 0.25 * H + 0.008 * H * Math.sin(0.25 * t)

    ctx.globalAlpha = e
    ctx.fillStyle = dark ? mix(sc.bg, '#000000', 0.42) : mix(sc.bg, sc.fg, 0.05)
    ctx.beginPath()
    ctx.arc(x, y, R, 0, TAU)
    ctx.fill()

    drawLow(env, 4, (pen) => {
      // From just inside the rim outwards, brightest on it.
      const haze = [
        [0, 0],
        [0.1, 0.25 * breath],
        [0.123, breath],
        [0.2, 0.45 * breath],
        [0.5, 0.12],
        [1, 0],
      ]
      const stops = haze.map(([offset, alpha]) => [offset, rgba(colour, alpha * strength)] as const)
      // The haze spans 0.97 R to 1.22 R, a width of 0.25 R. Its brightest stop, 0.123, therefore
      // falls at 0.97 + 0.031, which is almost exactly the rim. Change either radius and that stop
      // has to move too.
      glow(pen, x, y, 1.22 * R, stops, 0.97 * R)
    })
    ctx.beginPath()
    // Only the upper half is stroked; the centre lies far below the frame, and the lower half with
    // it.
    ctx.arc(x, y, R, Math.PI, TAU)
    // With k at most 0.4 this reaches 0.64; the cap would only matter for a k above 0.5.
    ctx.strokeStyle = rgba(colour, Math.min(0.8, 1.6 * strength))
    ctx.lineWidth = Math.max(1, 0.0022 * U)
    ctx.stroke()

    // A quarter turn back from zero points straight up. The flare swings 0.22 radians, nearly 13
    // degrees, to either side of the crest.
    const flare = -TAU / 4 + 0.22 * Math.sin(0.12 * t + (seed % 13))
    glow(ctx, x + R * Math.cos(flare), y + R * Math.sin(flare), 0.3 * U, [
      [0, rgba(dark ? colour : lightOn(sc), 0.9 * strength * breath)],
      [0.3, rgba(colour, 0.25 * strength)],
      [1, rgba(colour, 0)],
    ])
  },
})

/**
 * The shafts from a source, as three paths from bright to dim. A shaft is three wedges within each other,
 * the narrowest the brightest; those of a weak one are dimmer.
 */
const shaftsOf = (
  { W, H, t }: DrawEnv,
  { seed, n, spread }: { seed: number; n: number; spread: number },
  [x0, y0]: Point,
  reach: number,
) => {
  // The fan aims at a point halfway across and 0.55 H down, in degrees. A source above the middle
  // gives 90, straight down, and one on the left leans to the right.
  const middle = Math.atan2(0.55 * H - y0, W / 2 - x0) / DEG
  const lights = [0.55, 0.3, 0.16].map((alpha) => ({ alpha, wedges: new Path2D() }))
  for (let i = 0; i < n; i++) {
    const sway = 4 * rs(seed, i, 1) + 3 * noise1(0.15 * t + 1.3 * i, seed)
    // The shafts are spread evenly before they sway: with n = 7 and spread = 60 they stand 10
    // degrees apart. n must be at least 2, or the division gives NaN.
    const angle = middle + spread * (i / (n - 1) - 0.5) + sway
    const width = (1.2 + 3.6 * r(seed, i, 2)) * (0.75 + 0.25 * noise1(0.4 * t + i, seed + 7))
    const level = 0.5 + 0.5 * noise1(0.35 * t + 2.1 * i, seed + 3)
    const dimmer = level > 0.66 ? 0 : level > 0.33 ? 1 : 2
    for (const [q, part] of [0.45, 1, 1.8].entries()) {
      const ends = [-1, 1].map((side) => pointAt(x0, y0, angle + (side * part * width) / 2, reach))
      // A strong shaft puts its core, middle and outer wedge into paths 0, 1 and 2. One step
      // dimmer they go to 1, 2 and 2, and two steps dimmer all go to 2, where they merge into one
      // flat wedge because a path is filled once.
      pathPoly(lights[Math.min(2, q + dimmer)].wedges, [[x0, y0], ...ends])
    }
  }
  return lights
}

/** Motes of dust in the fill colour drift and twinkle, brighter near the source. */
const drawDust = (env: DrawEnv, seed: number, [x0, y0]: Point, reach: number, e: number) => {
  const { ctx, W, H, t } = env
  const U = shortSide(env)
  for (let i = 0; i < 26; i++) {
    const drift = 0.02 * t * rs(seed, i, 12) + 0.01 * Math.sin(0.5 * t + i)
    const x = wrap(W * r(seed, i, 11) + U * drift, W)
    const y = wrap(H * r(seed, i, 13) + t * U * rr(-0.02, 0.01, seed, i, 14), H)
    const half = U * rr(0.0012, 0.003, seed, i, 15)
    // This is 1 at the source and falls to 0 at the distance `reach`.
    const near = clamp(1 - Math.hypot(x - x0, y - y0) / reach)
    ctx.globalAlpha = e * (0.15 + 0.35 * near) * (0.5 + 0.5 * Math.sin(t * rr(0.8, 2, seed, i, 16) + i))
    ctx.fillRect(x - half, y - half, 2 * half, 2 * half)
  }
}

/** Shafts of light that fan down from above the frame, swaying and changing, with dust in them. */
export const godRays = backdrop({
  name: '光芒',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.8,
  plan: (rng) => ({
    x: rng.pick([rng.range(0.12, 0.35), rng.range(0.65, 0.88), 0.5]), // × W, the source
    n: rng.int(7, 11),
    spread: rng.range(45, 75), // degrees
    k: rng.range(0.11, 0.16),
    dust: rng.chance(0.75),
  }),
  draw(env, { seed, n, spread, k, dust, ...P }) {
    const { ctx, W, H, sc, t } = env
    const e = fadeIn(env, 1)
    const dark = isDark(sc.bg)
    const colour = dark ? lightOn(sc) : lum(sc.bg) < 0.8 ? '#FFFFFF' : mix(sc.accent, sc.bg, 0.3)
    const strength = k * e * (dark ? 1.35 : 1.4)
    const x0 = W * (P.x + 0.04 * Math.sin(0.1 * t + (seed % 7)))
    const y0 = -0.12 * H
    // The source is above the frame, so the shafts must be longer than its diagonal to run out
    // past the far corner.
    const reach = 1.25 * Math.hypot(W, H)

    const lights = shaftsOf(env, { seed, n, spread }, [x0, y0], reach)
    drawLow(env, 4, (pen) => {
      const falling = faded(
        strength,
        [0, 1.3, colour],
        [0.3, 0.6, colour],
        [0.7, 0.12, colour],
        [1, 0, colour],
      )
      pen.fillStyle = radial(pen, x0, y0, reach, falling)
      // One gradient serves all three fills and only the alpha changes. The core of a strong shaft
      // lies under all of them and gets about 0.55 + 0.3 + 0.16 of the gradient's strength.
      for (const { alpha, wedges } of lights) {
        pen.globalAlpha = alpha
        pen.fill(wedges)
      }
    })

    if (!dust) return
    ctx.fillStyle = colour
    // Drawn straight on the frame rather than in the coarse layer, so the tiny motes keep their
    // edges.
    drawDust(env, seed, [x0, y0], reach, e)
  },
})

/** Coloured light from two corners, or from all edges, that beats with the music or breathes without. */
export const vignettePulse = backdrop({
  name: '色の周辺光',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.9,
  subtle: true,
  plan: (rng) => ({
    k: rng.range(0.3, 0.42),
    two: rng.chance(0.6),
    rate: rng.range(0.35, 0.55), // breaths a second
  }),
  draw(env, { k, two, rate }) {
    const { W, H, sc, t, beat } = env
    const [first, second = first] = hues(sc)
    // On a beat the pulse jumps to 1 and decays towards 0.62; at since = 0.25 it is about 0.76.
    // Without music it swings between 0.5 and 1.
    const pulse = beat ? 0.62 + 0.38 * Math.exp(-4 * beat.since) : 0.75 + 0.25 * Math.sin(TAU * rate * t)
    const strength = k * fadeIn(env, 0.8) * pulse * (isDark(sc.bg) ? 1 : 0.8)
    const reach = Math.hypot(W, H) / 2
    const colours = [first, second].map((colour) => mix(sc.bg, colour, 0.7))
    drawLow(env, 6, (pen) => {
      if (!two) {
        const [colour] = colours
        const stops = faded(strength, [0, 0, colour], [0.6, 0.45, colour], [1, 1.1, colour])
        // The clear middle shrinks as the pulse grows, from 0.32 of the short side at 0.62 to 0.31
        // at 1, so the light closes in slightly on each beat.
        const clear = 0.32 * shortSide(env) * (1.08 - 0.12 * pulse)
        pen.fillStyle = radial(pen, W / 2, H / 2, 1.05 * reach, stops, clear)
        pen.fillRect(0, 0, W, H)
        return
      }
      for (const [i, colour] of colours.entries()) {
        const radius = reach * (1.25 + 0.08 * Math.sin(0.6 * t + 1.7 * i))
        // i is 0 or 1, which puts the lights in the top left and bottom right corners. Each radius
        // exceeds half the diagonal, so they overlap in the middle.
        glow(pen, i * W, i * H, radius, faded(strength, [0, 1, colour], [0.45, 0.35, colour], [1, 0, colour]))
      }
    })
  },
})
