/** Patterns of cloth and paper. Each is one tile that scrolls over the whole frame. */
import type { Ctx, DrawEnv, Point, Scheme } from '../../contract'
import { DEG, rgba } from '../../core'
import {
  backdrop,
  bgT,
  fadeIn,
  fillTile,
  isDark,
  layC,
  lightOn,
  linear,
  pathDisc,
  pathPoly,
  shortSide,
  tileCv,
  tintC,
  wrap,
} from '../../kit'

/** A step from the ground towards the lyric's colour, or `more` of one towards the accent. */
const threadOf = (sc: Scheme, k: number, accent: boolean, more: number) =>
  accent ? tintC(sc, more * k) : layC(sc, k)

/** Waves of the blue sea: fans of rings that overlap, drift sideways and bob. */
export const seigaiha = backdrop({
  name: '青海波',
  tags: ['calm', 'editorial', 'graphic'],
  w: 0.8,
  plan: (rng) => ({
    R: rng.range(0.07, 0.1),
    rings: rng.int(3, 4),
    k: rng.range(0.075, 0.1),
    dir: rng.pick([1, -1]),
    acc: rng.chance(0.3),
  }),
  draw(env, { rings, k, dir, acc, ...P }) {
    const { ctx, sc, t } = env
    // The plan holds R as a share of the short side; here it becomes a length.
    const R = P.R * shortSide(env)
    const e = fadeIn(env, 0.7)
    const line = threadOf(sc, k, acc, 1.6)
    const core = layC(sc, 0.35 * k)
    // The painter depends on R, the two colours and the number of rings. R goes in through the
    // size and the rest through the key, so a new input to the painter belongs in one of them.
    const tile = tileCv(env, `seigaiha ${line} ${core} ${rings}`, 2 * R, R, (pen) => {
      const lw = 0.075 * R
      pen.lineWidth = lw
      pen.strokeStyle = line
      // Rows lie half a radius apart and are painted from top to bottom, so each lower row covers
      // the one above. The loops start and end outside the tile because scales centred there still
      // reach into it.
      for (let j = -3; j <= 4; j++) {
        for (let i = -1; i <= 2; i++) {
          // Odd rows shift by one radius, and j & 1 is 1 for -3 and -1 as well. Two rows make one
          // tile height, so the shift matches at the seam.
          const x = (2 * i + (j & 1)) * R
          const y = (j * R) / 2
          // A scale covers what lies behind it, and is itself clear.
          pen.globalCompositeOperation = 'destination-out'
          pen.beginPath()
          pathDisc(pen, x, y, R)
          pen.fill()
          // The mode must be set back before the core and rings are drawn, or they would erase
          // too.
          pen.globalCompositeOperation = 'source-over'
          pen.fillStyle = core
          pen.beginPath()
          // With four rings the core has a radius of 0.155 R and the innermost ring begins at
          // about 0.168 R, which leaves a thin gap.
          pathDisc(pen, x, y, (0.62 * R) / rings)
          pen.fill()
          pen.beginPath()
          for (let m = 0; m < rings; m++) {
            // Half the line width would lie outside the scale if the outer ring ran at R. Pulling
            // it in by 0.6 of the width keeps the whole stroke inside.
            const r = R * (1 - m / rings) - 0.6 * lw
            if (r > lw) pathDisc(pen, x, y, r)
          }
          pen.stroke()
        }
      }
    })
    ctx.globalAlpha = e
    // The pattern slides half a radius down as it fades in, then bobs by 0.08 R.
    fillTile(env, tile, 0.22 * R * t * dir, 0.5 * R * e + 0.08 * R * Math.sin(0.5 * t))
  },
})

/** Hemp leaves: triangles with spokes. A band of light crosses them, leaning. */
export const asanoha = backdrop({
  name: '麻の葉',
  tags: ['calm', 'editorial', 'graphic', 'emotional'],
  w: 0.8,
  plan: (rng) => ({
    a: rng.range(0.1, 0.14),
    k: rng.range(0.09, 0.12),
    dx: rng.pick([1, -1]),
    sweep: rng.range(0.07, 0.12), // × (W + H) a second
  }),
  draw(env, { k, dx, sweep, ...P }) {
    const { ctx, W, H, sc, t } = env
    const a = P.a * shortSide(env)
    // The height of an equilateral triangle with side a. Odd rows are shifted by half a side, so
    // the pattern repeats only after two rows, hence the tile height of 2 h.
    const h = (a * Math.sqrt(3)) / 2
    const e = fadeIn(env, 0.8)
    const colour = layC(sc, k)
    const tile = tileCv(env, `asanoha ${colour}`, a, 2 * h, (pen) => {
      const at = (row: number, col: number): Point => [col * a + (row & 1 ? a / 2 : 0), row * h]
      // Adds the triangle's outline and three spokes from its centroid, the mean of its corners.
      const leaf = (...corners: Point[]) => {
        const x = (corners[0][0] + corners[1][0] + corners[2][0]) / 3
        const y = (corners[0][1] + corners[1][1] + corners[2][1]) / 3
        pathPoly(pen, corners)
        for (const corner of corners) {
          pen.moveTo(x, y)
          pen.lineTo(...corner)
        }
      }
      pen.beginPath()
      for (let r = -2; r <= 3; r++) {
        const odd = r & 1
        for (let i = -2; i <= 2; i++) {
          // The apex must sit over the middle of its base. From an even row the apex with the same
          // column number is already half a side along; from an odd row it takes the next number.
          // The second call fills the gaps with the opposite triangles.
          leaf(at(r, i), at(r, i + 1), at(r + 1, i + odd))
          leaf(at(r + 1, i), at(r + 1, i + 1), at(r, i + 1 - odd))
        }
      }
      pen.lineWidth = Math.max(0.8, 0.018 * a)
      pen.lineCap = 'round'
      pen.strokeStyle = colour
      // Neighbouring triangles share edges, so many lines are in the path twice. One stroke for
      // all of it paints them once and keeps their tone even.
      pen.stroke()
    })
    const ox = 0.08 * a * t * dx
    const oy = 0.05 * h * t + (1 - e) * h
    ctx.globalAlpha = e
    fillTile(env, tile, ox, oy)

    // Three bands, each within the other, make one with soft edges.
    const middle = (wrap(bgT(env) * sweep + 0.4, 1.5) - 0.25) * (W + H)
    // Where all three lie on top of each other they cover 1 - 0.6 × 0.6 × 0.55, about 0.8, at full
    // fade-in; the outermost strip gets only 0.4.
    for (const [part, alpha] of [
      [1, 0.4],
      [0.6, 0.4],
      [0.3, 0.45],
    ]) {
      const half = 0.22 * shortSide(env) * part
      ctx.globalAlpha = e * alpha
      // The same tile at the same offset, so the lines fall on those already drawn and only grow
      // stronger. The band leans at 45 degrees, its foot H further left, which is why its way is
      // measured in W + H.
      fillTile(env, tile, ox, oy, () =>
        pathPoly(ctx, [
          [middle - half, 0],
          [middle + half, 0],
          [middle + half - H, H],
          [middle - half - H, H],
        ]),
      )
    }
  },
})

/** Broken check, moving aslant. */
export const houndstooth = backdrop({
  name: '千鳥格子',
  tags: ['graphic', 'editorial', 'pop'],
  w: 0.6,
  plan: (rng) => ({
    c: rng.range(0.04, 0.055),
    k: rng.range(0.055, 0.075),
    dx: rng.pick([1, -1]),
    acc: rng.chance(0.25),
  }),
  draw(env, { k, dx, acc, ...P }) {
    const { ctx, sc, t } = env
    const c = P.c * shortSide(env)
    const colour = threadOf(sc, k, acc, 1.7)
    // One tile is two checks by two: a solid one at the top left, broken ones at the top right and
    // bottom left, and an empty one.
    const tile = tileCv(env, `houndstooth ${colour}`, 2 * c, 2 * c, (pen) => {
      pen.beginPath()
      // A check, with two broken ones that lead to its neighbours.
      const tooth = (x: number, y: number) => {
        const half = c / 2
        pathPoly(pen, [
          [x, y],
          [x + half, y],
          [x, y + half],
        ])
        // A slanting stripe, which together with the small corner above covers half of the check:
        // 3/8 and 1/8.
        pathPoly(pen, [
          [x + c, y],
          [x + c, y + half],
          [x + half, y + c],
          [x, y + c],
        ])
      }
      // The shapes from 0 fill the tile already; those a tile away touch its edges, so the pattern
      // runs on across the seam.
      for (const x of [-2 * c, 0, 2 * c]) {
        for (const y of [-2 * c, 0, 2 * c]) {
          pen.rect(x, y, c, c)
          tooth(x + c, y)
          tooth(x, y + c)
        }
      }
      pen.fillStyle = colour
      pen.fill()
    })
    const way = 0.35 * c * t
    ctx.globalAlpha = fadeIn(env, 0.6)
    fillTile(env, tile, way * dx, 0.6 * way)
  },
})

/** A soft, leaning sheen passes over the frame. It leaves the surface sheared: draw it last. */
const drawSheen = (env: DrawEnv) => {
  const { ctx, W, H, sc, t } = env
  const U = shortSide(env)
  // The sheen crosses in 16 seconds, from -0.3 to 1.3 of W + H, so it starts and ends out of
  // sight.
  const x = (wrap(0.1 * t, 1.6) - 0.3) * (W + H)
  const dark = isDark(sc.bg)
  const light = lightOn(sc)
  // Shifts each point left by 0.6 of its y, so the upright strip below leans. It adds to the
  // transform in force and is not undone here.
  ctx.transform(1, 0, -0.6, 1, 0, 0)
  ctx.fillStyle = linear(
    ctx,
    [x - 0.35 * U, 0],
    [x + 0.35 * U, 0],
    [
      [0, rgba(light, 0)],
      [0.5, rgba(light, dark ? 0.035 : 0.08)],
      [1, rgba(light, 0)],
    ],
  )
  ctx.fillRect(x - 0.35 * U, 0, 0.7 * U, H)
}

/** Bricks of two tones woven at 45 degrees, moving along their columns, with a soft sheen passing. */
export const herringbone = backdrop({
  name: 'ヘリンボーン',
  tags: ['editorial', 'calm', 'graphic'],
  w: 0.6,
  plan: (rng) => ({
    u: rng.range(0.032, 0.045),
    k: rng.range(0.07, 0.1),
    dir: rng.pick([1, -1]),
    rot: rng.pick([45, 45, -45]),
  }),
  draw(env, { k, dir, rot, ...P }) {
    const { ctx, sc, t } = env
    const u = P.u * shortSide(env)
    const e = fadeIn(env, 0.7)
    const tones = [layC(sc, k), layC(sc, 0.45 * k)]
    // The weave repeats after steps of (1, 1) and (2, -2) bricks, which a turn of 45 degrees lays
    // along the axes with lengths √2 u and 2√2 u. A side of 4√2 u holds four and two of them, so
    // the tile joins up. Any angle other than ±45 would break this.
    const period = 4 * Math.SQRT2 * u
    const tile = tileCv(env, `herringbone ${tones} ${rot}`, period, period, (pen) => {
      pen.translate(period / 2, period / 2)
      pen.rotate(rot * DEG)
      // Coordinates are in units of u. Each brick is drawn 0.1 short on every side, which leaves
      // joints of 0.2 u.
      const brick = (x: number, y: number, w: number, high: number) =>
        pen.fillRect((x + 0.1) * u, (y + 0.1) * u, (w - 0.2) * u, (high - 0.2) * u)
      for (let i = -7; i <= 7; i++) {
        for (let m = -4; m <= 4; m++) {
          pen.fillStyle = tones[0]
          // One lying brick and one standing at its end make up the repeat; i climbs along a
          // column and m steps to the next.
          brick(i + 2 * m, i - 2 * m, 2, 1)
          pen.fillStyle = tones[1]
          brick(i + 2 * m + 2, i - 2 * m - 1, 1, 2)
        }
      }
    })
    const way = 0.6 * u * t * dir
    ctx.globalAlpha = e
    // The turn decides which way the columns run: vertically at 45, horizontally at -45.
    fillTile(env, tile, rot > 0 ? 0 : way, rot > 0 ? way : 0)

    drawSheen(env)
  },
})

/** Diamonds under dashed stitches that drift against them. */
export const argyle = backdrop({
  name: 'アーガイル',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.6,
  plan: (rng) => ({
    dw: rng.range(0.16, 0.22),
    asp: rng.range(1.3, 1.5),
    k: rng.range(0.06, 0.085),
    up: rng.pick([1, -1]),
  }),
  draw(env, { asp, k, up, ...P }) {
    const { ctx, W, sc, t } = env
    const w = P.dw * shortSide(env)
    const h = w * asp
    const e = fadeIn(env, 0.6)
    const tones = [layC(sc, k), tintC(sc, 1.6 * k)]
    // The tones alternate like a chessboard, so the pattern repeats only after two diamonds each
    // way. Those centred on the tile's edges are drawn on both sides to close the seam.
    const diamonds = tileCv(env, `argyle ${tones}`, 2 * w, 2 * h, (pen) => {
      for (let j = 0; j <= 2; j++) {
        for (let i = 0; i <= 2; i++) {
          pen.fillStyle = tones[(i + j) & 1]
          pen.beginPath()
          pathPoly(pen, [
            [i * w, (j - 0.5) * h],
            [(i + 0.5) * w, j * h],
            [i * w, (j + 0.5) * h],
            [(i - 0.5) * w, j * h],
          ])
          pen.fill()
        }
      }
    })
    const thread = layC(sc, 3 * k)
    const stitches = tileCv(env, `argyle stitches ${thread}`, w, h, (pen) => {
      // A stitch line crosses the tile along a length of hypot(w, h), which is twelve dashes or
      // six pairs of dash and gap, so the dashes carry on unbroken in the next tile.
      const dash = Math.hypot(w, h) / 12
      pen.setLineDash([dash, dash])
      pen.lineWidth = Math.max(0.8, 0.012 * w)
      pen.strokeStyle = thread
      pen.globalAlpha = 0.9
      pen.beginPath()
      for (const x of [-1.5, -0.5, 0.5, 1.5]) {
        pen.moveTo(x * w, 0)
        pen.lineTo((x + 1) * w, h)
        pen.moveTo(x * w, 0)
        pen.lineTo((x - 1) * w, h)
      }
      pen.stroke()
    })
    const drift = 0.1 * h * t * up
    ctx.globalAlpha = e
    fillTile(env, diamonds, w - W / 2, drift - 0.3 * (1 - e) * h)
    // The half-diamond offset against the call above makes the threads cross at the diamonds'
    // centres before the drift pulls the two apart.
    fillTile(env, stitches, w / 2 - W / 2 - 0.6 * drift, -drift)
  },
})

/** Plaid: see-through bands across see-through bands, each way at its own pace. */
export const tartan = backdrop({
  name: 'タータン',
  tags: ['pop', 'calm', 'editorial'],
  w: 0.6,
  plan: (rng) => ({
    S: rng.range(0.34, 0.5),
    w1: rng.range(0.18, 0.28), // widths of the two broad bands, × S
    w2: rng.range(0.08, 0.13),
    k: rng.range(0.085, 0.115),
    acc: rng.chance(0.6),
  }),
  draw(env, { w1, w2, k, acc, ...P }) {
    const { ctx, sc, t } = env
    const S = P.S * shortSide(env)
    const broad = layC(sc, k)
    const second = acc ? tintC(sc, 1.5 * k) : layC(sc, 0.6 * k)
    const thin = layC(sc, 1.6 * k)
    const accent = tintC(sc, 2.4 * k)
    // Positions and widths are shares of S. At their widest the broad bands end at 0.28 and 0.51,
    // short of the accent line at 0.72.
    const bands: [at: number, width: number, colour: string, alpha: number][] = [
      [0, w1, broad, 0.6],
      [w1 + 0.04, 0.012, thin, 0.9],
      [w1 + 0.1, w2, second, 0.55],
      [0.72, 0.008, accent, 0.9],
      [0.84, 0.02, thin, 0.7],
    ]
    /** The sett: the bands, and the same from the other end. */
    const sett = (pen: Ctx) => {
      for (const [at, width, colour, alpha] of bands) {
        pen.globalAlpha = alpha
        pen.fillStyle = colour
        pen.fillRect(at * S, 0, width * S, S)
        // The accent line at 0.72, 0.008 wide, returns at 0.272. The first band's mirror ends at
        // S, so across the seam the two form one band twice as wide.
        pen.fillRect((1 - at - width) * S, 0, width * S, S)
      }
    }
    // Turning the array into text lists each width, colour and alpha, so a change to any band
    // changes the key. Both tiles share it and differ only in size.
    const key = `tartan ${bands}`
    // The bands don't vary along their length, so a strip 8 high is enough; what sett paints
    // beyond it is cut off.
    const across = tileCv(env, key, S, 8, sett)
    const down = tileCv(env, key, 8, S, (pen) => {
      pen.transform(0, 1, 1, 0, 0, 0) // x and y change places
      sett(pen)
    })
    ctx.globalAlpha = fadeIn(env, 0.8)
    fillTile(env, across, -0.035 * S * t, 0)
    fillTile(env, down, 0, (0.025 * t + 0.37) * S)
  },
})

/** Zigzag bands that scroll up or down and sway a little. */
export const chevron = backdrop({
  name: '山形',
  tags: ['pop', 'graphic'],
  w: 0.6,
  plan: (rng) => ({
    p: rng.range(0.13, 0.19),
    amp: rng.range(0.28, 0.42), // × the period
    k: rng.range(0.055, 0.075),
    dir: rng.pick([1, -1]),
    acc: rng.chance(0.3),
  }),
  draw(env, { amp, k, dir, acc, ...P }) {
    const { ctx, W, sc, t } = env
    const p = P.p * shortSide(env)
    const pitch = p / 2
    const e = fadeIn(env, 0.6)
    const colour = threadOf(sc, k, acc, 1.7)
    // The height of the zigzag is no part of the size or the colour, so amp has to be in the key.
    const tile = tileCv(env, `chevron ${colour} ${amp}`, p, pitch, (pen) => {
      // Band and gap are equally high, half a pitch each.
      const thick = pitch / 2
      pen.beginPath()
      for (let j = -2; j <= 3; j++) {
        const low = j * pitch + (amp * p) / 2
        const high = low - amp * p
        // The band overshoots the tile by a pixel on either side so that it has no soft end at the
        // seam.
        pathPoly(pen, [
          [-1, low],
          [p / 2, high],
          [p + 1, low],
          [p + 1, low + thick],
          [p / 2, high + thick],
          [-1, low + thick],
        ])
      }
      pen.fillStyle = colour
      pen.fill()
    })
    ctx.globalAlpha = e
    // A shift by one pitch looks the same as none, so the scroll has no visible jump. It moves 0.4
    // of a pitch a second, upwards when dir is 1.
    fillTile(env, tile, p / 2 - W / 2 + 0.1 * p * Math.sin(0.3 * t), (1 - e - 0.4 * t * dir) * pitch)
  },
})
