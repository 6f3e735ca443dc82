/** Old machines that show pictures, or take them. */
import { clamp, DEG, E, h, mix, r, rgba, rr, rs, TAU } from '../../core'
import { type EffectEnv, faded, greyTile, swell, vgrad } from '../../kit'
import { flood, plain } from '../../render/pixels'
import { effect, vivid } from './kit'

/** Snow covers the picture while the cut changes. */
export const tvStatic = effect({
  name: '砂嵐',
  tags: ['glitch', 'emotional'],
  w: 0.6,
  dur: 5,
  pre: 2,
  glitchy: true,
  draw({ ctx, cw, ch, k, amp, seed, step }) {
    // Hashing the step with the seed holds snow, dark band and white lines still within a step and
    // moves them all at the next one.
    const flicker = 3 * step + seed
    // Where outQuad runs from 0 to 1 this runs from 0.5 to 1, so the snow comes in at half
    // strength instead of creeping up from nothing.
    const halfway = (q: number) => 0.5 + 0.5 * E.outQuad(q)
    const a = swell(k, 0.4, 0.4, halfway, E.outQuad) * clamp(amp, 0.7, 1.1)
    if (a < 0.02) return
    const grain = Math.max(1, Math.round(ch / 540))
    const snow = greyTile('snow', 256, 256, (x, y) => r(x, y, 77) ** 1.3)
    const left = Math.floor(256 * r(flicker, 1))
    const top = Math.floor(256 * r(flicker, 2))
    ctx.globalAlpha = Math.min(1, a)
    ctx.imageSmoothingEnabled = false
    ctx.fillStyle = ctx.createPattern(snow, 'repeat')!
    // Maps tile pixels to blocks twice as wide as high and puts tile point (left, top) at the
    // frame's corner. With grain 2 and left 100, x is 100 * 4 - 400 = 0. The rectangle below is
    // therefore in tile units and starts at that same point; change one without the other and the
    // snow no longer covers the frame.
    ctx.setTransform(2 * grain, 0, 0, grain, -left * 2 * grain, -top * grain)
    ctx.fillRect(left, top, cw / (2 * grain), ch / grain)

    plain(ctx).globalAlpha = 0.3 * a
    ctx.fillStyle = '#000000'
    ctx.fillRect(0, ch * (1.2 * r(flicker, 3) - 0.1), cw, 0.16 * ch)
    ctx.globalAlpha = 0.5 * a
    ctx.fillStyle = '#ffffff'
    for (let i = 0; i < 4; i++) ctx.fillRect(0, ch * r(flicker, i, 4), cw, Math.max(1, 0.003 * ch))
  },
})

const [WARM, BROWN] = ['#FFFDF5', '#181008']

/** One to three scratches, about `line` wide, that keep their places and tremble. */
const drawScratches = (
  { ctx, cw, ch, seed, dark, short }: EffectEnv,
  flicker: number,
  line: number,
  a: number,
) => {
  ctx.strokeStyle = rgba(dark ? WARM : BROWN, 0.55 * a)
  // Count, resting place and width hang on the seed alone and last for the whole effect; whatever
  // is hashed with `flicker` changes with the step.
  const scratches = 1 + (h(seed, 3) % 3)
  for (let i = 0; i < scratches; i++) {
    if (r(flicker, i, 4) < 0.18) continue
    const x = cw * (0.1 + 0.8 * r(seed, i, 5)) + 0.012 * short * rs(flicker, i, 6)
    const top = r(seed, i, 7) < 0.5 ? -2 : 0.5 * ch * r(flicker, i, 8)
    const end = r(seed, i, 9) < 0.5 ? ch + 2 : top + ch * rr(0.3, 0.7, flicker, i, 10)
    const bend = 0.008 * short * rs(flicker, i, 12)
    ctx.lineWidth = line * rr(0.7, 1.7, seed, i, 11)
    ctx.beginPath()
    ctx.moveTo(x, top)
    ctx.quadraticCurveTo(x + bend, (top + end) / 2, x + 0.006 * short * rs(seed, i, 13), end)
    ctx.stroke()
  }
}

/** Specks of dust and a few curled hairs, others with every step. */
const drawDustAndHairs = (
  { ctx, cw, ch, dark, short }: EffectEnv,
  flicker: number,
  line: number,
  a: number,
) => {
  const specks = 7 + (h(flicker, 14) % 9)
  for (let i = 0; i < specks; i++) {
    const hash = (salt: number) => r(flicker, i, salt)
    const x = cw * hash(15)
    const y = ch * hash(16)
    // The colour that stands out from the ground is the likelier one: warm white for about 70% of
    // the marks on dark, brown for about 75% on light.
    const colour = rgba(hash(18) < (dark ? 0.7 : 0.25) ? WARM : BROWN, a * rr(0.45, 0.9, flicker, i, 19))
    const isDust = hash(20) < 0.72
    ctx.beginPath()
    if (isDust) {
      const size = short * rr(0.0018, 0.007, flicker, i, 17)
      ctx.ellipse(x, y, size, size * rr(0.45, 1, flicker, i, 21), TAU * hash(22), 0, TAU)
      ctx.fillStyle = colour
      ctx.fill()
    } else {
      const long = short * rr(0.02, 0.06, flicker, i, 23)
      const angle = TAU * hash(24)
      // Gives a point `part` of the hair's length from its root, `turn` radians off its direction,
      // with `aside` pushing it along x. The end lies 0.3 off and the second handle 0.8 off, which
      // makes the curl.
      const at = (turn: number, part: number, aside = 0): [number, number] => [
        x + (Math.cos(angle + turn) * part + aside) * long,
        y + Math.sin(angle + turn) * part * long,
      ]
      ctx.moveTo(x, y)
      ctx.bezierCurveTo(...at(0, 0.4, 0.4 * rs(flicker, i, 25)), ...at(0.8, 0.8), ...at(0.3, 1))
      ctx.lineWidth = 0.8 * line
      ctx.strokeStyle = colour
      ctx.stroke()
    }
  }
}

/** An old print flickers, with scratches that run along it, dust and hairs. */
export const dustScratches = effect({
  name: 'フィルム傷',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.8,
  dur: 8,
  mid: true,
  draw(env) {
    const { ctx, k, amp, seed, step, short } = env
    const flicker = 31 * step + seed
    const a = swell(k, 0.08, 0.7) * clamp(amp, 0.6, 1.2)
    if (a < 0.02) return
    const line = Math.max(1, 0.0017 * short)
    flood(ctx, r(flicker, 1) < 0.5 ? WARM : BROWN, 0.06 * a * r(flicker, 2))

    ctx.lineCap = 'round'
    drawScratches(env, flicker, line, a)
    drawDustAndHairs(env, flicker, line, a)
  },
})

/** The picture turns out to be a frame of a film strip, which is pulled on by one. */
export const filmAdvance = effect({
  name: 'フィルム送り',
  tags: ['emotional', 'editorial', 'calm'],
  w: 0.6,
  dur: 9,
  pre: 4,
  scratch: true,
  draw({ ctx, cw, ch, S, k, seed }) {
    const a = swell(k, 0.22, 0.78, E.inOutCubic, E.inOutCubic)
    if (a < 0.002) return
    const way = r(seed, 1) < 0.7 ? 1 : -1
    const zoom = 1 - 0.17 * a
    const [w, high] = [cw * zoom, ch * zoom]
    const left = (cw - w) / 2
    const pitch = high + Math.max(2, 0.03 * ch)
    // The strip moves by exactly one pitch, so a neighbouring copy ends up where the middle one
    // began and can grow back to the full frame without a jump.
    const top = (ch - high) / 2 - way * pitch * E.inOutCubic((k - 0.2) / 0.6)
    flood(ctx, '#0D0B09')
    // Two copies each way, because one must still follow after the move. With ch 1000 and zoom
    // 0.83, `high` is 830, `pitch` 860 and `top` ends at 85 - 860 = -775: copy 1 then sits at 85,
    // and copy 2 still shows from 945 down.
    for (let i = -2; i <= 2; i++) {
      const y = top + i * pitch
      if (y < ch && y + high > 0) ctx.drawImage(S, left, y, w, high)
    }
    if (left <= 3) return

    const each = pitch / 4
    const [holeW, holeH] = [0.42 * left, 0.46 * each]
    ctx.beginPath()
    // The double remainder keeps the phase positive when `top` is negative: top -775 and each 215
    // give 85, so the first row starts one step higher, at -130. As the phase comes from `top`,
    // the holes travel with the pictures.
    for (let y = (((top % each) + each) % each) - each; y < ch; y += each) {
      for (const x of [0.29 * left, cw - 0.29 * left - holeW]) {
        ctx.roundRect(x, y + (each - holeH) / 2, holeW, holeH, 0.2 * holeW)
      }
    }
    ctx.fillStyle = rgba('#ECE6DA', 0.9 * a)
    ctx.fill()
  },
})

/**
 * A shutter flashes, and the picture lies there as a tilted instant print before it fills the frame again.
 */
export const snapshot = effect({
  name: 'シャッター',
  tags: ['pop', 'emotional', 'editorial'],
  w: 0.6,
  dur: 10,
  mid: true,
  scratch: true,
  draw({ ctx, cw, ch, S, sc, k, seed, dark, short }) {
    const a = swell(k, 0.16, 0.8, (x) => E.outBack(x, 1.4), E.inOutCubic)
    if (a > 0.002) {
      const [w, high] = [cw * (1 - 0.15 * a), ch * (1 - 0.15 * a)]
      // outBack carries `a` past 1 for a moment. Size and tilt may overshoot with it, but the
      // border is held to its full width.
      const border = 0.024 * short * clamp(a)
      const card = [w + 2 * border, high + 4.2 * border] as const // wider below the picture
      flood(ctx, mix(sc.bg, '#000000', dark ? 0.5 : 0.45), clamp(1.2 * a))
      ctx.translate(cw / 2, ch / 2)
      ctx.rotate((r(seed, 1) < 0.5 ? -1 : 1) * (2 + 2.5 * r(seed, 2)) * a * DEG)
      ctx.translate(-w / 2, -high / 2)
      ctx.fillStyle = rgba('#000000', 0.3 * a)
      ctx.fillRect(0.012 * short - border, 0.02 * short - border, ...card)
      ctx.fillStyle = '#F7F5F0'
      ctx.fillRect(-border, -border, ...card)
      ctx.drawImage(S, 0, 0, w, high)
    }
    // Painted last and without the print's rotation, so the flash whitens the whole frame; it
    // falls from 0.9 to nothing by k 0.22.
    if (k < 0.22) flood(plain(ctx), '#ffffff', 0.9 * (1 - k / 0.22))
  },
})

/** A scanner's bright bar passes over the frame: it is dim ahead of it, and shakes right behind. */
export const scanBar = effect({
  name: 'スキャン',
  tags: ['graphic', 'editorial', 'glitch'],
  w: 0.7,
  dur: 8,
  mid: true,
  scratch: true,
  draw({ ctx, cw, ch, S, sc, k, seed, step, dark, light }) {
    const flicker = 3 * step + seed
    const down = r(seed, 1) < 0.7
    const half = 0.05 * ch
    // Starts and ends half a glow outside the frame, so the bar does not pop in or out: with ch
    // 1000, y runs from -50 to 1050.
    const travelled = k * (ch + 2 * half) - half
    const y = down ? travelled : ch - travelled

    ctx.fillStyle = dark ? rgba('#000000', 0.6) : rgba(sc.bg, 0.7)
    if (down) ctx.fillRect(0, Math.max(0, y), cw, ch - Math.max(0, y))
    else ctx.fillRect(0, 0, cw, Math.min(ch, y))

    const band = 0.035 * ch
    const top = clamp(down ? y - band : y, 0, ch - 1)
    const high = Math.min(band, ch - top)
    // Three slices of the band behind the bar slip sideways, each by its own amount, renewed with
    // the step. At the frame's edge the band may shrink to a pixel or less and is then left out.
    for (let i = 0; i < 3 && high > 1; i++) {
      const slice = high / 3
      const at = top + i * slice
      ctx.drawImage(S, 0, at, cw, slice, 0.012 * cw * rs(flicker, i, 2), at, cw, slice)
    }

    const colour = dark ? mix(vivid(sc), '#ffffff', 0.4) : vivid(sc)
    ctx.globalCompositeOperation = light
    const glow = faded(dark ? 0.5 : 0.35, [0, 0, colour], [0.5, 1, colour], [1, 0, colour])
    ctx.fillStyle = vgrad(ctx, y - half, y + half, glow)
    ctx.fillRect(0, y - half, cw, 2 * half)
    ctx.globalCompositeOperation = 'source-over'
    ctx.fillStyle = rgba(dark ? '#ffffff' : colour, 0.9)
    ctx.fillRect(0, y - Math.max(1, 0.0015 * ch), cw, Math.max(2, 0.003 * ch))
  },
})
