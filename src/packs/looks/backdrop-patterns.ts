/** Dots, stripes and squares that fill the frame and drift. */
import { clamp, DEG, E, h, r, smooth } from '../../core'
import { backdrop, bgT, blit, fadeIn, layC, pathDisc, plate, ROOT3, shortSide, tintC, wrap } from '../../kit'

/** Halftone dots that grow from nothing on one side of the frame until they nearly touch on the other. */
export const halftoneFade = backdrop({
  name: '網点グラデ',
  tags: ['pop', 'graphic', 'editorial'],
  w: 1,
  plan: (rng) => ({
    dir: rng.pick([0, 45, 90, 135, 180, 225, 270, 315]), // degrees, where they are large
    cell: rng.range(0.032, 0.045),
    k: rng.range(0.12, 0.17),
  }),
  draw(env, { dir, k, ...P }) {
    const { ctx, W, H, sc, t } = env
    const cell = P.cell * shortSide(env)
    const colour = layC(sc, k)
    const dx = Math.cos(dir * DEG)
    const dy = Math.sin(dir * DEG)
    const reach = (Math.abs(dx) * W + Math.abs(dy) * H) / 2
    const dots = plate(env, `halftoneFade ${colour} ${dir} ${cell}`, 2 * cell, 2 * cell, (pen, w, high) => {
      pen.beginPath()
      for (let row = 0; (row * ROOT3 * cell) / 2 < high + cell; row++) {
        const y = (row * ROOT3 * cell) / 2
        for (let x = ((row & 1) * cell) / 2; x < w + cell; x += cell) {
          const along = ((x - cell - W / 2) * dx + (y - cell - H / 2) * dy) / reach
          const radius = 0.52 * cell * smooth(-0.8, 1, along)
          if (radius >= 0.06 * cell) pathDisc(pen, x, y, radius)
        }
      }
      pen.fillStyle = colour
      pen.fill()
    })
    ctx.globalAlpha = fadeIn(env, 0.5)
    blit(env, dots, 2 * cell - wrap(0.35 * cell * t, cell), cell)
  },
})

/** Broad slanting stripes that widen out of nothing, and drift across themselves. */
export const bigStripes = backdrop({
  name: '大きな斜線',
  tags: ['graphic', 'pop'],
  w: 0.9,
  plan: (rng) => ({
    ang: rng.pick([30, 45, -30, -45, 60]),
    w: rng.range(0.06, 0.11),
    spd: rng.range(0.03, 0.08) * rng.pick([1, -1]),
    fill: rng.pick([0.5, 0.5, 0.3]), // how much of the period is stripe
    k: rng.range(0.05, 0.08),
  }),
  draw(env, { ang, spd, fill, k, ...P }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const period = 2 * P.w * U
    const reach = Math.hypot(W, H) / 2 + 10
    const width = period * fill * E.outExpo(clamp(bgT(env) / 0.5))
    ctx.translate(W / 2, H / 2)
    ctx.rotate(ang * DEG)
    ctx.beginPath()
    for (let x = wrap(t * U * spd, period) - period - reach; x < reach; x += period) {
      ctx.rect(x, -reach, width, 2 * reach)
    }
    ctx.fillStyle = layC(sc, k)
    ctx.fill()
  },
})

/** A chequerboard, upright or standing on a corner, that drifts along its diagonal. */
export const checker = backdrop({
  name: '市松',
  tags: ['graphic', 'pop'],
  w: 0.7,
  plan: (rng) => ({
    n: rng.int(5, 8), // squares on the short side
    k: rng.range(0.04, 0.065),
    spd: rng.range(0.1, 0.25), // squares a second
    rot: rng.pick([0, 0, 45]),
  }),
  draw(env, { n, k, spd, rot }) {
    const { ctx, W, H, sc, t } = env
    const side = (shortSide(env) / n) * (rot ? 1.2 : 1)
    const reach = Math.ceil(Math.hypot(W, H) / 2 / side) + 2
    const way = wrap(t * side * spd, 2 * side) - side
    ctx.translate(W / 2, H / 2)
    ctx.rotate(rot * DEG)
    ctx.beginPath()
    for (let i = -reach; i <= reach; i++) {
      for (let j = -reach; j <= reach; j++) {
        if ((i + j) & 1) ctx.rect(i * side + way, j * side + way, side, side)
      }
    }
    ctx.globalAlpha = fadeIn(env, 0.4)
    ctx.fillStyle = layC(sc, k)
    ctx.fill()
  },
})

/** Polka dots that pop up and drift down to the right. */
export const polka = backdrop({
  name: '水玉',
  tags: ['pop', 'graphic'],
  w: 0.7,
  plan: (rng) => ({
    sp: rng.range(0.11, 0.16),
    r: rng.range(0.2, 0.3), // × the spacing
    k: rng.range(0.06, 0.09),
    acc: rng.chance(0.3),
  }),
  draw(env, { sp, k, acc, ...P }) {
    const { ctx, W, H, sc, t } = env
    const pitch = sp * shortSide(env)
    const rise = (ROOT3 * pitch) / 2
    const radius = pitch * P.r * E.outBack(clamp(bgT(env) / 0.45), 1.5)
    const left = wrap(0.25 * pitch * t, pitch) - 2 * pitch
    const top = wrap(0.15 * pitch * t, 2 * rise) - 2 * rise
    ctx.beginPath()
    for (let j = 0; top + j * rise < H + rise; j++) {
      for (let x = left + ((j & 1) * pitch) / 2; x < W + pitch; x += pitch) {
        pathDisc(ctx, x, top + j * rise, radius)
      }
    }
    ctx.fillStyle = acc ? tintC(sc, 1.8 * k) : layC(sc, k)
    ctx.fill()
  },
})

/** A fine grid of dots, some of them crosses; now and then one lights up in the accent. */
export const dotGrid = backdrop({
  name: 'ドット格子',
  tags: ['calm', 'editorial', 'graphic'],
  w: 1,
  subtle: true,
  plan: (rng) => ({
    sp: rng.range(0.045, 0.065),
    k: rng.range(0.22, 0.3),
    plus: rng.chance(0.4),
  }),
  draw(env, { seed, sp, k, plus }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const pitch = sp * U
    const radius = Math.max(1.5, 0.0036 * U)
    const right = 0.15 * t // cells travelled
    const down = 0.08 * t
    const lit: [x: number, y: number][] = []
    ctx.beginPath()
    for (let j = Math.floor(-down) - 1; (j + down) * pitch < H + radius; j++) {
      for (let i = Math.floor(-right) - 1; (i + right) * pitch < W + radius; i++) {
        const x = (i + right) * pitch
        const y = (j + down) * pitch
        if (plus && i % 4 === 0 && j % 4 === 0) {
          ctx.rect(x - 3 * radius, y - radius / 2, 6 * radius, radius)
          ctx.rect(x - radius / 2, y - 3 * radius, radius, 6 * radius)
          continue
        }
        pathDisc(ctx, x, y, radius)
        if (r(h(seed, i, j), Math.floor(2 * t)) < 0.012) lit.push([x, y])
      }
    }
    ctx.globalAlpha = fadeIn(env, 0.5)
    ctx.fillStyle = layC(sc, k)
    ctx.fill()
    ctx.beginPath()
    for (const [x, y] of lit) pathDisc(ctx, x, y, 2 * radius)
    ctx.fillStyle = tintC(sc, 0.55)
    ctx.fill()
  },
})
