/*
 * Draws line accents for the front layer, some hung on the lyric's box and some placed by the
 * frame alone. Each draw works out its picture anew from the env and its options and keeps nothing
 * between frames, so varied places come from the seed and the loop index. An eased amount from
 * presence, fade or, in slash, ramp then scales size, reach, sweep or alpha, which makes an accent
 * arrive and leave.
 */
import type { BBox, DrawEnv, Point } from '../contract'
import { clamp, DEG, E, fmtTime, h, lerp, noise1, r, romaji, rr, rs } from '../core'
import { CORNERS, fade, fixedCaption, lineNo, presence, ramp, spanned, styleFont } from '../kit'
import { decor } from '../recipe'
import { centerBB } from '../text'

/** The lyric's box by its middle and size; without one, the middle of the frame. */
const around = (env: DrawEnv, bb: BBox | null) => spanned(centerBB(env, bb))

/** Corners spread from the middle of the lyric and frame it. */
export const brackets = decor({
  name: '枠マーク',
  layer: 'front',
  draw(env, bb, { accent }) {
    const e = presence(env, E.outExpo, 0.35)
    if (e <= 0) return
    const { mx, my, w: width, h: height } = around(env, bb)
    const pad = 18 + 0.12 * height
    const [halfW, halfH] = [width / 2 + pad, height / 2 + pad]
    // The arm is 16% of the padded box's shorter side plus 8, and does not grow with e. A lyric
    // 400 by 100 gets a pad of 30, half sides of 230 and 80, and an arm of 0.32 * 80 + 8 = 33.6.
    const arm = 0.16 * 2 * Math.min(halfW, halfH) + 8
    for (const [sx, sy] of CORNERS) {
      const x = mx + sx * halfW * e
      const y = my + sy * halfH * e
      env.line(
        [
          [x - sx * arm, y],
          [x, y],
          [x, y - sy * arm],
        ],
        accent ? env.sc.accent : env.sc.fg,
        2.2,
      )
    }
  },
})

/** Arcs turn about the lyric, in opposite directions, each with a point and its coordinates. */
export const rings = decor({
  name: '座標の円',
  layer: 'front',
  draw(env, bb, { seed, n }) {
    const { H, sc, st, ltb } = env
    const e = presence(env, E.outExpo, 0.5)
    if (e <= 0) return
    const { mx, my, w: width, h: height } = around(env, bb)
    // 0.55 is just over half, which clears the ends of a long lyric: 1000 wide in a frame 1080
    // high gives 550 + 54 = 604 against a half width of 500.
    const inner = 0.55 * Math.max(width, height) + 0.05 * H
    for (let k = 0; k < (n || 2); k++) {
      const radius = inner * (1 + 0.28 * k + 0.1 * r(seed, k, 1))
      // In degrees until DEG converts it below. Even rings gain 10 per unit of ltb and odd ones
      // lose 14, so neighbours turn against each other.
      const from = 360 * r(seed, k, 2) + ltb * (k % 2 ? -14 : 10)
      env.arc(mx, my, radius, from, from + 360 * e * (0.55 + 0.45 * r(seed, k, 3)), sc.fg, 1.2, 0.7, false)
      const x = mx + Math.cos((from + 40) * DEG) * radius
      const y = my + Math.sin((from + 40) * DEG) * radius
      env.circle(x, y, 4, sc.accent, null, 1, 1, false)
      env.draw({
        text: `X${Math.round(x)} Y${Math.round(y)}`,
        font: styleFont(st, 'mono'),
        size: clamp(0.015 * H, 10, 18),
        align: 'left',
        x: x + 10,
        y: y - 12,
        color: sc.sub,
        alpha: e,
        ghost: false,
      })
    }
  },
})

/** A ring of dots around the lyric, which come in turn and go backwards. */
export const dots = decor({
  name: 'ドットの輪',
  layer: 'front',
  draw(env, bb) {
    const { H, sc, ltb } = env
    // Also the loop's bound: a fade of 0.5 gives 18 and draws dots 0 to 17, a fade of 0 draws
    // none, so no early return is needed. At 36, steps of 10 degrees close the circle.
    const shown = 36 * fade(env)
    const { mx, my, w: width, h: height } = around(env, bb)
    const radius = 0.62 * Math.max(width, height) + 0.04 * H
    for (let i = 0; i < shown; i++) {
      const angle = (10 * i + 20 * ltb) * DEG
      const [size, color] = i % 6 ? [2.2, sc.fg] : [4, sc.accent]
      env.circle(
        mx + Math.cos(angle) * radius,
        my + Math.sin(angle) * radius,
        size,
        color,
        null,
        1,
        0.85,
        false,
      )
    }
  },
})

/** A large arrow grows from a corner of the frame towards its middle. */
const drawCornerArrow = (env: DrawEnv, right: boolean, low: boolean, e: number) => {
  const { W, H, sc } = env
  const x = (right ? 0.9 : 0.1) * W
  const y = (low ? 0.82 : 0.2) * H
  // Both legs are measured in H, so the arrow lies at 45 degrees whatever the frame's shape. The
  // head is built from the same dx and dy and grows with the shaft.
  const dx = (right ? -0.1 : 0.1) * H * e
  const dy = (low ? -0.1 : 0.1) * H * e
  const width = Math.max(3, 0.008 * H)
  env.line(
    [
      [x, y],
      [x + dx, y + dy],
    ],
    sc.fg,
    width,
  )
  env.line(
    [
      [x + 0.45 * dx, y + dy],
      [x + dx, y + dy],
      [x + dx, y + 0.55 * dy],
    ],
    sc.fg,
    width,
  )
}

/** Chevrons point at the lyric from both sides, lit in turn; at times a large arrow from a corner. */
export const arrows = decor({
  name: '矢印',
  layer: 'front',
  draw(env, bb, { right, low, big }) {
    const { W, H, sc, step } = env
    const e = presence(env, E.outExpo, 0.4)
    if (e <= 0) return
    const { x0, x1, my } = around(env, bb)
    const size = clamp(0.03 * H, 14, 40)
    for (const side of [-1, 1]) {
      const edge = (side < 0 ? x0 : x1) + side * 1.2 * size
      for (let i = 0; i < 3; i++) {
        // Chevrons stack outwards from the lyric's edge and slide in from 0.2 W further out as e
        // nears 1. The factor side mirrors the row, so tip is the inner end on both sides.
        const x = edge + side * (i * 0.9 * size + (1 - e) * 0.2 * W)
        const back = x + side * 0.35 * size
        const tip = x - side * 0.35 * size
        // At step 0 the innermost is dim, at step 1 the outermost, at step 2 the middle one: the
        // dim one travels towards the lyric.
        const lit = (step + i) % 3 !== 0
        env.line(
          [
            [back, my - size / 2],
            [tip, my],
            [back, my + size / 2],
          ],
          i ? sc.fg : sc.accent,
          Math.max(2, 0.14 * size),
          lit ? 1 : 0.3,
          false,
        )
      }
    }
    if (big) drawCornerArrow(env, right, low, e)
  },
})

/** Lines cut across the whole frame; when they leave, their start runs after their end. */
export const slash = decor({
  name: 'スラッシュ',
  layer: 'front',
  draw(env, _bb, { seed, n }) {
    const { W, H, sc, lt, pOut } = env
    const half = Math.hypot(W, H) / 2
    // Start follows the exit and end the entrance, so a line grows from one side and is later
    // eaten up from that same side. With start at 0.125 and end at 1, the last seven eighths
    // remain; once start catches up, the line is skipped.
    const start = E.inCubic(pOut)
    for (let k = 0; k < (n || 1); k++) {
      const end = E.outExpo(ramp(lt, 0.06 * k, 0.35))
      if (end <= start) continue
      const angle = rr(-70, -20, seed, k, 1) * DEG
      const cx = rr(0.3 * W, 0.7 * W, seed, k, 2)
      const cy = rr(0.3 * H, 0.7 * H, seed, k, 3)
      const at = (u: number): Point => {
        const along = lerp(-half, half, u)
        return [cx + Math.cos(angle) * along, cy + Math.sin(angle) * along]
      }
      env.line([at(start), at(end)], k ? sc.accent : sc.fg, k ? 2 : 1.4, 0.9)
    }
  },
})

/** Little stars pop up all over the frame and turn. */
export const sparks = decor({
  name: 'スパーク',
  layer: 'front',
  draw(env, _bb, { seed, n }) {
    const { W, H, sc, ltb } = env
    for (let k = 0; k < (n || 6); k++) {
      const cx = rr(0.05 * W, 0.95 * W, seed, k, 2)
      const cy = rr(0.08 * H, 0.92 * H, seed, k, 3)
      const q = presence(env, (x) => E.outBack(x, 2), 0.2, 0.4 * r(seed, k, 1))
      if (q <= 0) continue
      const reach = rr(0.015 * H, 0.04 * H, seed, k, 4) * q
      const turn = 3 * ltb * rs(seed, k, 5) + 3 * r(seed, k, 6)
      const arms = r(seed, k, 7) < 0.5 ? 3 : 4
      for (let arm = 0; arm < arms; arm++) {
        // Each stroke runs both ways through the centre, so half a turn is enough to share out: 3
        // arms lie 60 degrees apart and show six points, 4 show eight.
        const angle = turn + (arm * Math.PI) / arms
        const [dx, dy] = [Math.cos(angle) * reach, Math.sin(angle) * reach]
        env.line(
          [
            [cx - dx, cy - dy],
            [cx + dx, cy + dy],
          ],
          k % 3 ? sc.fg : sc.accent,
          Math.max(1.5, 0.14 * reach),
        )
      }
    }
  },
})

/** Two leader lines from the lyric's corners: how it reads, and where in the song it stands. */
export const leaders = decor({
  name: '引き出し線',
  layer: 'front',
  draw(env, bb, { seed }) {
    const { W, H, sc, st, cut } = env
    const e = presence(env, E.outExpo, 0.45, 0.1)
    if (e <= 0) return
    const { x0, y0, x1, y1 } = centerBB(env, bb)
    const size = clamp(0.018 * H, 11, 20)
    const leader = (k: number, ax: number, ay: number, text: string, font: string) => {
      // One sign turns both axes and the caption's alignment: leader 0 runs right and up from the
      // top right corner, leader 1 left and down from the bottom left.
      const side = k ? -1 : 1
      const x = clamp(ax + side * W * rr(0.06, 0.14, seed, k, 1), 0.06 * W, 0.94 * W)
      const y = clamp(ay - side * H * rr(0.08, 0.16, seed, k, 2), 0.08 * H, 0.92 * H)
      env.polyPartial(
        [
          [ax, ay],
          [x, y],
          [x + side * 0.05 * W, y],
        ],
        e,
        sc.sub,
        1.2,
        1,
        false,
      )
      env.circle(ax, ay, 3.5, sc.accent, null, 1, e, false)
      fixedCaption(env, {
        text,
        font,
        size,
        align: k ? 'right' : 'left',
        x: x + side * 0.055 * W,
        y: y - 0.9 * size,
        track: 0.06,
        color: sc.fg,
        alpha: e,
      })
    }
    // White space goes first because romaji gives null for a full-width space. The || falls back
    // to the line's text for null, as with kanji, and for an empty reading, as a lone っ gives.
    leader(0, x1, y0, romaji(cut.text.replace(/\s/g, '')) || cut.lineText, styleFont(st, 'body'))
    leader(1, x0, y1, `No.${lineNo(cut)} / ${fmtTime(cut.start)}`, styleFont(st, 'mono'))
  },
})

/** A trembling line above or below, as wide as the song is loud. */
export const waveform = decor({
  name: '波形',
  layer: 'front',
  draw(env, _bb, { seed, low }) {
    const { W, H, sc, t, energy } = env
    const y = (low ? 0.86 : 0.14) * H
    const pts = Array.from({ length: 121 }, (_, i): Point => {
      const u = i / 120
      // The sine pins both ends to the base line. Energy 0 still leaves 0.35 of the swell, and a
      // missing one counts as 0.5: mid-line at H = 1000 that makes 35 * 0.85 = 29.75 before noise.
      const swell = 0.035 * H * Math.sin(Math.PI * u) * (0.35 + (energy ?? 0.5))
      const offset = swell * (0.5 + 0.5 * noise1(18 * u + 9 * t, seed))
      return [lerp(0.18 * W, 0.82 * W, u), i % 2 ? y + offset : y - offset]
    })
    env.polyPartial(pts, fade(env), sc.fg, 1.4, 0.9, false)
  },
})

/** A bar code in a corner, with its number. */
export const barcode = decor({
  name: 'バーコード',
  layer: 'front',
  draw(env, _bb, { seed, right, low }) {
    const { W, H, sc, st } = env
    const e = fade(env)
    const x0 = (right ? 0.84 : 0.06) * W
    const y0 = (low ? 0.84 : 0.07) * H
    let x = x0
    for (let i = 0; i < 34; i++) {
      const width = 1 + Math.floor(3.2 * r(seed, i, 1))
      if (r(seed, i, 2) < 0.62) env.rect(x, y0, width * e, 0.05 * H, sc.fg, 0.9, false)
      // Moves on even for a bar left out, which makes the gaps, and by the full width whatever e
      // is, so bars widen in place instead of sliding.
      x += width + 1.5
    }
    env.draw({
      text: String(h(seed, 5) % 1e9).padStart(9, '0'),
      font: styleFont(st, 'mono'),
      size: clamp(0.014 * H, 9, 16),
      align: 'left',
      x: x0,
      y: y0 + 0.05 * H + 12,
      track: 0.2,
      color: sc.fg,
      alpha: 0.9 * e,
      ghost: false,
    })
  },
})
