/** Lattices, mosaics and rings that turn, glow and drift. */
import type { Ctx, DrawEnv, Point } from '../../contract'
import { clamp, DEG, h, r, rgba, rs, TAU } from '../../core'
import {
  arcPts,
  backdrop,
  blit,
  fadeIn,
  fbm2,
  fillTile,
  glow,
  layC,
  painted,
  pathDisc,
  pathPoly,
  placedPts,
  plate,
  pointAt,
  ROOT3,
  shortSide,
  tileCv,
  tintC,
  wrap,
} from '../../kit'

/** Adds a hexagon that stands on a corner. */
const pathHexagon = (pen: Ctx, x: number, y: number, radius: number) =>
  pathPoly(
    pen,
    [30, 90, 150, 210, 270, 330].map((angle) => pointAt(x, y, angle, radius)),
  )

/** A honeycomb that grows from the middle; rings of light run outwards over its cells, or they sparkle. */
export const hexGrid = backdrop({
  name: '六角格子',
  tags: ['graphic', 'glitch', 'calm'],
  w: 0.8,
  plan: (rng) => ({
    s: rng.range(0.05, 0.07),
    k: rng.range(0.09, 0.12),
    mode: rng.pick(['ring', 'ring', 'sparkle']),
  }),
  draw(env, { seed, k, mode, ...P }) {
    const { ctx, W, H, sc, t, scale } = env
    const U = shortSide(env)
    const s = P.s * U
    const e = fadeIn(env, 0.7)
    const line = layC(sc, k)
    const tile = tileCv(env, `hexGrid ${line}`, ROOT3 * s, 3 * s, (pen) => {
      pen.beginPath()
      for (let j = -1; j <= 3; j++) {
        for (let i = -1; i <= 1; i++) pathHexagon(pen, (i + (j & 1) / 2) * ROOT3 * s, 1.5 * j * s, 0.9 * s)
      }
      pen.lineWidth = Math.max(1, 0.0022 * U)
      pen.strokeStyle = line
      pen.stroke()
    })
    // The cells as the tiles have them, in whole pixels.
    const dx = tile.width / scale
    const dy = tile.height / scale / 2

    const reach = Math.hypot(W, H) / 2
    const flashes = 3 * t
    const sparkle = (i: number, j: number) =>
      r(seed, i, j, Math.floor(flashes)) < 0.05 ? 1 - 0.6 * wrap(flashes, 1) : 0
    const ringLight = (i: number, j: number, d: number) =>
      (0.5 + 0.5 * Math.cos(TAU * (3.2 * d - 0.55 * t))) ** 6 * (0.6 + 0.4 * r(seed, i, j))
    const grown: [x: number, y: number][] = []
    const lit: [x: number, y: number][][] = [[], [], []]
    for (let j = -1; j * dy < H + dy; j++) {
      for (let i = -1; i * dx < W + dx; i++) {
        const x = (i + (j & 1) / 2) * dx
        const y = j * dy
        const d = Math.hypot(x - W / 2, y - H / 2) / reach
        if (d > 1.2 * e) continue
        grown.push([x, y])
        const light = mode === 'sparkle' ? sparkle(i, j) : ringLight(i, j, d)
        if (light > 0.2) lit[light > 0.75 ? 2 : light > 0.45 ? 1 : 0].push([x, y])
      }
    }
    const cells = () => {
      for (const [x, y] of grown) pathHexagon(ctx, x, y, s)
    }
    fillTile(env, tile, 0, 0, e < 1 ? cells : undefined)
    for (const [level, more] of [0.5, 1, 1.6].entries()) {
      ctx.beginPath()
      for (const [x, y] of lit[level]) pathHexagon(ctx, x, y, 0.9 * 0.86 * s)
      ctx.fillStyle = tintC(sc, more * k)
      ctx.fill()
    }
  },
})

/** A mosaic of triangles in four shades, like slow clouds, with light sweeping across. */
export const triTess = backdrop({
  name: '三角モザイク',
  tags: ['graphic', 'calm', 'emotional'],
  w: 0.7,
  plan: (rng) => ({ a: rng.range(0.1, 0.15), k: rng.range(0.07, 0.1), acc: rng.chance(0.35) }),
  draw(env, { seed, k, acc, ...P }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const a = P.a * U
    const rowHeight = (a * ROOT3) / 2
    const e = fadeIn(env, 0.8)
    const sweep = (wrap(0.07 * t, 1.6) - 0.3) * (W + H)
    const rows = Math.ceil(H / rowHeight) + 1
    const columns = 2 * Math.ceil(W / a) + 4

    // Even triangles of a row point down, odd ones up.
    const levels = new Uint8Array(rows * columns)
    for (let q = 0; q < rows; q++) {
      for (let m = 0; m < columns; m++) {
        const up = m & 1
        const x = (m - 1 + (q & 1)) * (a / 2)
        const y = (q + (up ? 0.66 : 0.33)) * rowHeight
        const glint = 0.35 * Math.exp(-(((x + y - sweep) / (0.35 * U)) ** 2))
        const cloud = fbm2((1.6 * x) / U + 0.12 * t, (1.6 * y) / U - 0.07 * t, seed, 2)
        const v = (cloud + glint) * e + 0.12 * (r(seed, q, (m >> 1) - 1, up) - 0.5)
        levels[q * columns + m] = v > 0.78 ? 4 : v > 0.62 ? 3 : v > 0.46 ? 2 : v > 0.3 ? 1 : 0
      }
    }
    // Each shade also lies under the brighter ones, so that no ground shows between two triangles.
    for (const [i, more] of [0.35, 0.65, 1, 1.45].entries()) {
      ctx.beginPath()
      for (let q = 0; q < rows; q++) {
        const edge = (m: number, low: number) => (m - 2 + (q & 1) + ((m + low) & 1)) * (a / 2)
        for (let m = 0; m < columns; m++) {
          if (levels[q * columns + m] <= i) continue
          const from = m
          while (m < columns && levels[q * columns + m] > i) m++
          ctx.moveTo(edge(from, 0), q * rowHeight)
          ctx.lineTo(edge(m, 0), q * rowHeight)
          ctx.lineTo(edge(m, 1), (q + 1) * rowHeight)
          ctx.lineTo(edge(from, 1), (q + 1) * rowHeight)
        }
      }
      ctx.fillStyle = acc ? tintC(sc, k * more * (i === 3 ? 1.4 : 1)) : layC(sc, k * more)
      ctx.fill()
    }
  },
})

/**
 * Where a cube's faces look, and the corners of its outline that each takes beside the middle; in degrees.
 */
const FACES = [
  [-90, [210, 270, 330]],
  [150, [90, 150, 210]],
  [30, [330, 30, 90]],
] as const

/** Cubes whose faces trade brightness as a light turns about them. */
export const isoCubes = backdrop({
  name: '立方体',
  tags: ['graphic', 'pop', 'calm'],
  w: 0.6,
  plan: (rng) => ({
    s: rng.range(0.055, 0.075),
    k: rng.range(0.08, 0.11),
    spd: rng.range(0.2, 0.35) * rng.pick([1, -1]), // radians a second
    l0: rng.range(0, 6.28),
  }),
  draw(env, { k, spd, l0, ...P }) {
    const { ctx, sc, t } = env
    const s = P.s * shortSide(env)
    const w = ROOT3 * s
    const colour = layC(sc, k)
    // One step of the light is less than the surface can show, and many frames share its tile.
    const step = Math.round(wrap((l0 + t * spd) / TAU, 1) * 64)
    const tile = tileCv(env, `isoCubes ${colour} ${step}`, w, 3 * s, (pen) => {
      pen.fillStyle = colour
      pen.globalAlpha = 0.25
      pen.fillRect(0, 0, w, 3 * s)
      for (const [direction, corners] of FACES) {
        pen.globalAlpha = 0.5 + 0.5 * Math.cos((step / 64) * TAU - direction * DEG)
        pen.beginPath()
        for (let j = -1; j <= 3; j++) {
          for (let i = -1; i <= 1; i++) {
            const x = (i + (j & 1) / 2) * w
            const y = 1.5 * j * s
            pathPoly(pen, [[x, y], ...corners.map((corner) => pointAt(x, y, corner, s))])
          }
        }
        pen.fill()
      }
    })
    ctx.globalAlpha = fadeIn(env, 0.6)
    fillTile(env, tile, 0.25 * s * t, (0.25 * s * t * 1.5) / ROOT3)
  },
})

/** Two sets of rings that drift against each other, and make a third picture between them. */
export const moire = backdrop({
  name: 'モアレ',
  tags: ['glitch', 'graphic', 'calm'],
  w: 0.6,
  plan: (rng) => ({
    gap: rng.range(0.016, 0.022),
    k: rng.range(0.08, 0.11),
    amp: rng.range(0.05, 0.09),
  }),
  draw(env, { seed, k, ...P }) {
    const { ctx, sc, t } = env
    const gap = P.gap * shortSide(env)
    const amp = P.amp * shortSide(env)
    const phase = seed % 17
    const colour = layC(sc, k)
    const margin = 2.2 * amp
    const rings = plate(env, `moire ${colour} ${gap}`, 2 * margin, 2 * margin, (pen, w, high) => {
      // A quarter of the rings is painted, and mirrored: all of them would hold up the first frame.
      const { width, height } = pen.canvas
      const quarter = painted(width / 2 + 1, height / 2 + 1, (corner) => {
        corner.scale(width / w, height / high)
        corner.lineWidth = 0.42 * gap
        corner.strokeStyle = colour
        for (let radius = gap; radius < Math.hypot(w, high) / 2; radius += gap) {
          corner.beginPath()
          corner.arc(0, 0, radius, 0, TAU / 4)
          corner.stroke()
        }
      })
      for (const right of [1, -1]) {
        for (const down of [1, -1]) {
          pen.setTransform(right, 0, 0, down, Math.round(width / 2), Math.round(height / 2))
          pen.drawImage(quarter, 0, 0)
        }
      }
    })
    ctx.globalAlpha = fadeIn(env, 0.8)
    blit(
      env,
      rings,
      margin - amp * Math.sin(0.33 * t + phase),
      margin - 0.7 * amp * Math.cos(0.27 * t + phase),
    )
    blit(
      env,
      rings,
      margin + amp * Math.sin(0.29 * t + phase + 1),
      margin + 0.7 * amp * Math.cos(0.37 * t + phase + 2),
    )
  },
})

/** Squares within squares, each turned a little more, that fly towards the viewer. */
export const squareTunnel = backdrop({
  name: '四角トンネル',
  tags: ['glitch', 'graphic', 'pop'],
  w: 0.6,
  plan: (rng) => ({
    r: rng.range(1.22, 1.32), // from one square to the next
    twist: rng.range(3, 7) * rng.pick([1, -1]), // degrees
    spd: rng.range(0.35, 0.6), // squares a second
    k: rng.range(0.05, 0.07),
  }),
  draw(env, { r: ratio, twist, spd, k }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const depth = t * spd + 1.5 * (1 - fadeIn(env, 0.5))
    const steps = (size: number) => Math.log(size / (0.08 * U)) / Math.log(ratio)
    // Starting with an even one, the outermost square may leave without light and dark changing places.
    const first = 2 * Math.floor((Math.floor(depth - steps(1.05 * Math.hypot(W, H))) - 2) / 2)
    const last = Math.min(Math.ceil(depth - steps(0.035 * U)), first + 59)
    ctx.beginPath()
    for (let n = first; n <= last; n++) {
      const radius = Math.SQRT2 * 0.08 * U * ratio ** (depth - n)
      const turn = (depth - n) * twist + 4 * t
      pathPoly(
        ctx,
        [45, 135, 225, 315].map((corner) => pointAt(W / 2, H / 2, turn + corner, radius)),
      )
    }
    ctx.fillStyle = layC(sc, k)
    ctx.fill('evenodd')
  },
})

/** Spiral arms that unwind into place and turn on; the middle stays calm. */
export const spiralArms = backdrop({
  name: '渦巻き',
  tags: ['glitch', 'pop', 'graphic'],
  w: 0.6,
  plan: (rng) => ({
    n: rng.int(3, 6),
    b: rng.range(0.26, 0.38), // growth a radian
    spd: rng.range(0.14, 0.24) * rng.pick([1, -1]), // radians a second
    k: rng.range(0.055, 0.075),
    cy: rng.pick([0.5, 0.5, 0.56]), // × H
  }),
  draw(env, { n, b, spd, k, ...P }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 0.7)
    const cy = P.cy * H
    const turns = Math.log((0.62 * Math.hypot(W, H)) / (0.09 * U)) / b
    const turn = t * spd + 1.2 * (1 - e) * Math.sign(spd)
    /** One edge of an arm, from the inside out. */
    const edge = (from: number) =>
      Array.from({ length: 73 }, (_, i) => {
        const angle = (turns * i) / 72
        const radius = 0.09 * U * Math.exp(b * angle) * (0.4 + 0.6 * e)
        return pointAt(W / 2, cy, (from + angle) / DEG, radius)
      })
    ctx.beginPath()
    for (let arm = 0; arm < n; arm++) {
      const from = turn + (TAU * arm) / n
      pathPoly(ctx, [...edge(from), ...edge(from + Math.PI / n).reverse()])
    }
    ctx.fillStyle = layC(sc, k)
    ctx.fill()
    glow(ctx, W / 2, cy, 0.42 * U, [
      [0, rgba(sc.bg, 0.8)],
      [1, rgba(sc.bg, 0)],
    ])
  },
})

/** A triangle and a rhombus, about the origin. */
const SHARDS: readonly (readonly Point[])[] = [
  [
    [1, 0],
    [-0.5, 0.8],
    [-0.5, -0.3],
  ],
  [
    [1, 0],
    [0, 0.42],
    [-0.7, 0],
    [0, -0.42],
  ],
]

/** Two polygons about the middle of the frame, turned against each other. */
const strokeRims = (env: DrawEnv, corners: number, turn: number) => {
  const { ctx, W, H } = env
  const U = shortSide(env)
  ctx.lineWidth = Math.max(1, 0.002 * U)
  ctx.beginPath()
  for (const [radius, way] of [
    [0.46 * U, 1.5],
    [0.82 * U, -1.5],
  ]) {
    pathPoly(ctx, arcPts(W / 2, H / 2, radius, way * turn, way * turn + 360, corners))
  }
  ctx.stroke()
}

/** Small shapes drift outwards between mirrors, within two rings that turn against each other. */
export const kaleidoscope = backdrop({
  name: '万華鏡',
  tags: ['pop', 'glitch', 'emotional'],
  w: 0.6,
  plan: (rng) => ({
    n: rng.pick([6, 8, 8, 10]), // mirrors
    m: rng.int(6, 9), // shapes
    k: rng.range(0.075, 0.1),
    spd: rng.range(0.05, 0.1) * rng.pick([1, -1]), // radians a second
  }),
  draw(env, { seed, n, m, k, spd }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 0.8)
    const sector = 180 / n
    const turn = (spd * t) / DEG
    const inner = 0.13 * U
    const outer = 0.58 * Math.hypot(W, H)
    const filled = new Path2D()
    const lined = new Path2D()
    for (let j = 0; j < m; j++) {
      const speed = 0.6 + 0.8 * r(seed, j, 2)
      const far = inner + wrap(r(seed, j, 1) * (outer - inner) + 0.05 * U * speed * t, outer - inner)
      const grown = clamp((far - inner) / (0.15 * U)) * clamp((outer - far) / (0.2 * U)) * e
      if (grown <= 0.02) continue
      const size = far * (0.09 + 0.1 * r(seed, j, 3)) * grown
      const aside = sector * (0.15 + 0.7 * (0.5 + 0.5 * Math.sin(0.35 * t * speed + 1.9 * j)))
      const spin = (1.2 * t * rs(seed, j, 4) + j) / DEG
      const path = r(seed, j, 5) < 0.35 ? lined : filled
      const shape = h(seed, j) % 3
      for (let q = 0; q < n; q++) {
        for (const side of [1, -1]) {
          const angle = turn + 2 * q * sector + side * aside
          const [x, y] = pointAt(W / 2, H / 2, angle, far)
          if (shape === 2) pathDisc(path, x, y, 0.55 * size)
          else {
            const mirrored = SHARDS[shape].map(([u, v]): Point => [u, side * v])
            pathPoly(path, placedPts(mirrored, x, y, angle + side * spin, size))
          }
        }
      }
    }
    ctx.fillStyle = layC(sc, k)
    ctx.fill(filled)
    ctx.strokeStyle = tintC(sc, 2.4 * k)
    ctx.lineWidth = Math.max(1, 0.0028 * U)
    ctx.stroke(lined)

    ctx.globalAlpha = e
    ctx.strokeStyle = layC(sc, 0.9 * k)
    strokeRims(env, 2 * n, turn)
  },
})
