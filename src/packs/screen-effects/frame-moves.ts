/** The whole picture tilts, jumps, stretches or trails. */
import { clamp, DEG, E, mix, r, rs, saved } from '../../core'
import { drawZoomed, frameAxis } from '../../kit'
import { flood } from '../../render/pixels'
import { effect } from './kit'

/** The picture snaps to a tilt, a ghost behind it, and swings back level. */
export const rotateSnap = effect({
  name: '傾きスナップ',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.9,
  dur: 5,
  mid: true,
  scratch: true,
  draw({ ctx, cw, ch, S, sc, k, amp, seed }) {
    const since = Math.max(0, k - 0.12)
    const swing = Math.exp(-4.5 * since) * Math.cos(2.4 * Math.PI * since)
    const side = r(seed, 1) < 0.5 ? 1 : -1
    const tilt = side * (3 + 2 * r(seed, 2)) * DEG * clamp(amp, 0.5, 1.3) * swing
    if (Math.abs(tilt) < 0.0006) return
    const cos = Math.abs(Math.cos(tilt))
    const sin = Math.abs(Math.sin(tilt))
    const covers = Math.max(cos + (ch / cw) * sin, cos + (cw / ch) * sin)
    const zoom = covers * (1 + 0.025 * Math.abs(swing))
    const draw = (angle: number) =>
      saved(ctx, () => {
        ctx.translate(cw / 2, ch / 2)
        ctx.rotate(angle)
        ctx.scale(zoom, zoom)
        ctx.drawImage(S, -cw / 2, -ch / 2)
      })
    flood(ctx, sc.bg)
    draw(tilt)
    if (k < 0.12) {
      ctx.globalAlpha = 0.35
      draw(0.55 * tilt)
    }
  },
})

/** The picture trails behind itself in four fading steps. */
export const echoFrames = effect({
  name: '残像エコー',
  tags: ['emotional', 'pop', 'glitch'],
  w: 0.9,
  dur: 6,
  mid: true,
  scratch: true,
  draw({ ctx, S, k, amp, seed, dark, short }) {
    const a = 1 - E.inQuad((k - 0.1) / 0.9)
    if (a < 0.02) return
    const slant = r(seed, 1) < 0.65 ? 0 : r(seed, 3) < 0.5 ? 45 : 135
    const angle = (slant + (r(seed, 2) < 0.5 ? 0 : 180)) * DEG
    const step = short * (0.02 + 0.035 * E.outCubic(k)) * clamp(amp, 0.5, 1.3)
    // The ground stays as it is: only what stands out from it trails.
    ctx.globalCompositeOperation = dark ? 'lighten' : 'darken'
    for (let i = 4; i > 0; i--) {
      ctx.globalAlpha = a * (0.64 - 0.12 * i)
      ctx.drawImage(S, Math.round(Math.cos(angle) * step * i), Math.round(Math.sin(angle) * step * i))
    }
  },
})

/** The picture swings about an axis like a door and comes to rest. */
export const perspectiveTilt = effect({
  name: 'パース揺れ',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.8,
  dur: 8,
  mid: true,
  scratch: true,
  draw(env) {
    const { ctx, cw, ch, S, sc, k, amp, seed, dark } = env
    const since = (k - 0.25) / 0.75
    const swing = since < 0 ? E.outCubic(k / 0.25) : Math.cos(1.5 * Math.PI * since) * Math.exp(-2.6 * since)
    const side = r(seed, 2) < 0.5 ? 1 : -1
    const angle = side * (30 + 10 * r(seed, 3)) * DEG * clamp(amp, 0.5, 1.2) * swing
    if (Math.abs(angle) < 0.002) return

    const aboutUpright = r(seed, 1) < (cw < ch ? 0.35 : 0.7)
    const { length, breadth, rect } = frameAxis(env, aboutUpright ? 'x' : 'y')
    const eye = 1.15 * Math.max(cw, ch)
    /** How large the picture appears at u, from -1 to 1 along the axis, and where. */
    const seen = (u: number) => {
      const size = eye / (eye + (u * length * Math.sin(angle)) / 2)
      return { size, at: (length / 2) * (1 + u * Math.cos(angle) * size) }
    }
    flood(ctx, dark ? sc.bg : mix(sc.bg, sc.fg, 0.1))
    const strips = 48
    const strip = length / strips
    const overlap = 0.7 // pixels, or seams would show
    let last = seen(-1)
    for (let i = 1; i <= strips; i++) {
      const next = seen(-1 + (2 * i) / strips)
      const high = (breadth * (last.size + next.size)) / 2
      ctx.drawImage(
        S,
        ...rect((i - 1) * strip, 0, strip, breadth),
        ...rect(last.at, (breadth - high) / 2, next.at - last.at + overlap, high),
      )
      last = next
    }
  },
})

/** The picture comes nearer in three hard steps: da-da-dan. */
export const zoomStutter = effect({
  name: 'ズーム連打',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  dur: 6,
  mid: true,
  scratch: true,
  draw(env) {
    const { cw, ch, S, k, amp, seed } = env
    const step = Math.min(2, Math.floor(3 * k))
    const zoom = 1 + (step + 1) * (0.035 + 0.012 * r(seed, 1)) * clamp(amp, 0.5, 1.3)
    const x = cw * (0.5 + 0.04 * rs(seed, 2, step))
    const y = ch * (0.5 + 0.04 * rs(seed, 3, step))
    drawZoomed(env, S, zoom, x, y)
  },
})

/** The picture is squashed and stretched like rubber. */
export const squash = effect({
  name: '伸縮',
  tags: ['pop', 'graphic'],
  w: 0.8,
  dur: 6,
  mid: true,
  scratch: true,
  draw({ ctx, cw, ch, S, sc, k, amp, seed }) {
    const spring = Math.cos(2.5 * Math.PI * k) * Math.exp(-1.8 * k) * (1 - k ** 6)
    const a = 0.17 * clamp(amp, 0.5, 1.3) * spring
    if (Math.abs(a) < 0.002) return
    const [along, across] = [1 + a, 1 - 0.6 * a]
    flood(ctx, sc.bg)
    ctx.translate(cw / 2, ch / 2)
    if (r(seed, 1) < 0.6) ctx.scale(along, across)
    else ctx.scale(across, along)
    ctx.drawImage(S, -cw / 2, -ch / 2)
  },
})
