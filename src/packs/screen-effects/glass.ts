/** The picture behind glass, in water, in mirrors. */
import type { Point } from '../../contract'
import { clamp, DEG, E, h, mix, r, rgba, rr, rs, saved, TAU } from '../../core'
import {
  darkest,
  drawZoomed,
  type EffectEnv,
  type FrameAxis,
  faded,
  frameAxis,
  glow,
  pathDisc,
  pathPoly,
  swell,
} from '../../kit'
import { copyTo, flood } from '../../render/pixels'
import { effect } from './kit'

/** A lens swells up over the picture, or draws it in, and settles. */
export const bulge = effect({
  name: '魚眼',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  dur: 5,
  mid: true,
  scratch: true,
  draw(env) {
    const { ctx, S, sc, k, amp, seed } = env
    const most = r(seed, 1) < 0.25 ? -0.26 : 0.27
    const warp = most * clamp(amp, 0.5, 1.35) * swell(k, 0.3, 0.3, E.outCubic, E.inOutCubic)
    if (Math.abs(warp) < 0.004) return

    /** Draws the copy in strips: larger or smaller in the middle, and in place at the edges. */
    const stretch = ({ length, breadth, rect }: FrameAxis, middle: number) => {
      const place = (u: number) => middle + u * (u < 0 ? middle : length - middle)
      let [at, from] = [0, 0]
      for (let i = 1; i <= 40; i++) {
        const u = -1 + i / 20
        const to = Math.round(place(u)) // whole pixels, so that no seam shows
        // The source end of the strip. The inner factor is 1 at both edges, which keeps them
        // fixed, and smallest in the middle: with warp 0.27, u 0.05 reads from about 0.0365, so
        // the middle appears some 1.37 times larger. A negative warp reverses this.
        const until = place(u * (1 - warp * (1 - u * u)))
        // A skipped strip moves neither `at` nor `from`, so the next one takes over its share and
        // no gap is left.
        if (to <= at || until <= from) continue
        ctx.drawImage(S, ...rect(from, 0, until - from, breadth), ...rect(at, 0, to - at, breadth))
        at = to
        from = until
      }
    }
    const [x, y] = [frameAxis(env, 'x'), frameAxis(env, 'y')]
    flood(ctx, sc.bg)
    stretch(x, x.length * (0.5 + 0.05 * rs(seed, 2)))
    // The second pass has to bend what the first one drew, so that goes into S before the frame is
    // flooded again. S no longer holds the plain picture afterwards.
    copyTo(S, ctx.canvas)
    flood(ctx, sc.bg)
    stretch(y, y.length * (0.5 + 0.04 * rs(seed, 3)))
  },
})

/** Light on the three crests behind the front of a ripple, which are `wave` apart. */
const drawCrests = (
  { ctx, sc, k, dark, light }: EffectEnv,
  x: number,
  y: number,
  front: number,
  wave: number,
) => {
  ctx.globalCompositeOperation = light
  ctx.lineWidth = Math.max(1, 0.9 * (wave / 5))
  for (let i = 0; i < 3; i++) {
    // The sine in `ripple` peaks a quarter wave behind the front and again a whole wave after
    // that, so the light sits on those peaks.
    const radius = front - wave * (i + 0.25)
    if (radius <= 2) continue
    ctx.strokeStyle = rgba(
      dark ? '#ffffff' : mix(sc.fg, sc.bg, 0.4),
      0.16 * Math.exp(-0.9 * i) * (1 - 0.6 * k),
    )
    ctx.beginPath()
    pathDisc(ctx, x, y, radius)
    ctx.stroke()
  }
}

/** Rings run outwards over the picture as over water. */
export const ripple = effect({
  name: '波紋',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.8,
  dur: 10,
  mid: true,
  scratch: true,
  draw(env) {
    const { ctx, cw, ch, S, k, amp, seed, short, transparent } = env
    const x = cw * (0.5 + 0.1 * rs(seed, 1))
    const y = ch * (0.5 + 0.08 * rs(seed, 2))
    const corner = Math.hypot(Math.max(x, cw - x), Math.max(y, ch - y))
    const front = (0.05 + 0.95 * E.outQuad(k)) * corner * 1.05
    const wave = 0.1 * short
    const height = 0.022 * short * clamp(amp, 0.5, 1.3) * (1 - 0.7 * k)

    const ring = wave / 5
    ctx.fillStyle = ctx.createPattern(S, 'no-repeat')!
    for (let from = Math.max(0, front - 2.6 * wave); from < front + ring; from += ring) {
      const radius = from + ring / 2
      const phase = (front - radius) / wave
      // Phase counts waves behind the front. The push dies away backwards, and the last factor
      // eases it in from a quarter wave ahead. With short 1000, amp 1 and k 0, phase 0.25 gives 22
      // * 1 * 0.82, about 18 pixels; at radius 300 the zoom is then 300 / 282, about 1.064, which
      // brings what lay at 282 out to 300.
      const shift = height * Math.sin(TAU * phase) * Math.exp(-0.8 * phase) * clamp(4 * phase + 1)
      if (Math.abs(shift) < 0.3 || radius < 2) continue
      const zoom = clamp(radius / Math.max(1, radius - shift), 0.7, 1.4)
      saved(ctx, () => {
        ctx.beginPath()
        pathDisc(ctx, x, y, from + ring + 0.6)
        // Two circles under the even-odd rule leave only the ring between them; the extra 0.6
        // pixels on both sides hide the seams.
        pathDisc(ctx, x, y, Math.max(0, from - 0.6))
        if (transparent) {
          ctx.clip('evenodd')
          drawZoomed(env, S, zoom, x, y)
          return
        }
        // Half the time of a clip, but transparent output wants to see the copy drawn.
        ctx.translate(x * (1 - zoom), y * (1 - zoom))
        // The circles were laid down before this scaling and stay put; only the pattern is
        // enlarged. Building the path afterwards would enlarge the ring as well.
        ctx.scale(zoom, zoom)
        ctx.fill('evenodd')
      })
    }

    drawCrests(env, x, y, front, wave)
  },
})

/** The picture mirrored into six or eight wedges, which turn slowly. */
export const kaleido = effect({
  name: '万華鏡',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.6,
  dur: 4,
  mid: true,
  scratch: true,
  draw({ ctx, cw, ch, S, k, seed }) {
    const n = r(seed, 1) < 0.5 ? 6 : 8
    const wedge = TAU / n
    const turn = r(seed, 2) * TAU + 0.5 * k * (r(seed, 3) < 0.5 ? 1 : -1)
    const source = r(seed, 4) < 0.5 ? 0 : Math.PI
    const zoom = 1.05 + 0.12 * k
    const overlap = 0.006 // radians, or seams would show
    ctx.globalAlpha = Math.min(1, 1 - 2 * (k - 0.75))
    for (let i = 0; i < n; i++) {
      saved(ctx, () => {
        ctx.translate(cw / 2, ch / 2)
        ctx.rotate(turn + i * wedge)
        // Every second wedge is mirrored, so neighbours match along their shared edge. That closes
        // all the way round only because n is even.
        if (i % 2) ctx.scale(1, -1)
        ctx.beginPath()
        ctx.moveTo(0, 0)
        ctx.arc(0, 0, Math.hypot(cw, ch), -wedge / 2 - overlap, wedge / 2 + overlap)
        ctx.clip()
        ctx.rotate(-source)
        ctx.scale(zoom, zoom)
        ctx.drawImage(S, -cw / 2, -ch / 2)
      })
    }
  },
})

/** A piece of broken glass, and which way it flies from its middle. */
interface Shard {
  /**
   * Corners in frame coordinates while the glass is whole; (x, y) is their mean and the pivot for
   * `turn`, and (dx, dy) is the shift from there.
   */
  outline: Point[]
  x: number
  y: number
  dx: number
  dy: number
  /** Radians. */
  turn: number
}

/**
 * Cracks run out from the impact, and two rings cross them. The shards cover the frame; at `open` 0 they
 * join.
 */
const shardsOf = ({ cw, ch, amp, seed, dark, short }: EffectEnv, px: number, py: number, open: number) => {
  const n = 9 + (h(seed, 3) % 4)
  const rings = [0, short * rr(0.1, 0.17, seed, 4), short * rr(0.32, 0.45, seed, 5), 1.1 * Math.hypot(cw, ch)]
  const corner = (crack: number, ring: number): Point => {
    // Wraps the last crack round to the first. The jitter depends only on seed, crack and ring, so
    // shards that share a corner get the very same point and closed glass has no gaps.
    const i = crack % n
    const angle = ((i + 0.35 * rs(seed, i, 6)) / n) * TAU + 0.12 * rs(seed, i, ring, 7)
    const radius = rings[ring] * (ring < 3 ? 1 + 0.18 * rs(seed, i, ring, 8) : 1)
    return [px + radius * Math.cos(angle), py + radius * Math.sin(angle)]
  }
  const flight = open * short * (dark ? 0.04 : 0.028) * clamp(amp, 0.6, 1.3)
  const shards: Shard[] = []
  for (let i = 0; i < n; i++) {
    for (let j = 0; j < 3; j++) {
      const outer = [corner(i + 1, j + 1), corner(i, j + 1)]
      // Ring 0 has radius 0, so its corners coincide and the innermost piece is a triangle. The
      // others take their four corners in order round the edge, or the outline would cross itself.
      const outline = j ? [corner(i, j), corner(i + 1, j), ...outer] : [corner(i, 0), ...outer]
      const middle = (axis: 0 | 1) => outline.reduce((sum, point) => sum + point[axis], 0) / outline.length
      const [x, y] = [middle(0), middle(1)]
      // Dividing by the distance here cancels the length of the offset it is multiplied by below,
      // so only the ring and chance set how far a shard flies. `|| 1` avoids dividing by zero.
      const far = (flight * (0.5 + 0.3 * j + 0.5 * r(seed, i, j, 9))) / (Math.hypot(x - px, y - py) || 1)
      const turn = open * rs(seed, i, j, 10) * 4 * DEG
      shards.push({ outline, x, y, dx: (x - px) * far, dy: (y - py) * far, turn })
    }
  }
  return shards
}

/** Glass breaks: cracks over the old picture, then the new one comes in shards that join up again. */
export const shatter = effect({
  name: 'ガラス割れ',
  tags: ['glitch', 'pop', 'emotional'],
  w: 0.5,
  dur: 8,
  pre: 1,
  scratch: true,
  draw(env) {
    const { ctx, cw, ch, S, sc, k, seed, dark, short } = env
    const cut = 1 / 8
    const since = (k - cut) / (1 - cut)
    const open = swell(since, 0.28, 0.28, E.outCubic, E.inOutCubic)
    const px = cw * (0.5 + 0.15 * rs(seed, 1))
    const py = ch * (0.5 + 0.12 * rs(seed, 2))
    const shards = shardsOf(env, px, py, open)
    const eachInPlace = (draw: (outline: Point[]) => void) => {
      for (const { outline, x, y, dx, dy, turn } of shards) {
        saved(ctx, () => {
          ctx.translate(x + dx, y + dy)
          ctx.rotate(turn)
          ctx.translate(-x, -y)
          draw(outline)
        })
      }
    }

    if (open > 0.002) {
      flood(ctx, dark ? '#000000' : mix(sc.bg, '#000000', 0.55))
      eachInPlace((outline) => {
        ctx.beginPath()
        pathPoly(ctx, outline)
        ctx.clip()
        ctx.drawImage(S, 0, 0)
      })
    }
    // Full strength until the cut, then fading, but held at 0.6 * open while the shards are apart.
    // At since 0.5 with open 1, the faded 0.3 gives way to 0.6.
    const cracks = Math.max(since > 0 ? 1 - 1.4 * since : 1, 0.6 * open)
    if (cracks > 0.02) {
      ctx.beginPath()
      // The path is not part of the saved canvas state, so outlines added under different
      // transforms all survive and are stroked once, with an even width and no doubled opacity
      // where edges meet.
      eachInPlace((outline) => pathPoly(ctx, outline))
      ctx.lineWidth = Math.max(1, 0.0022 * short)
      ctx.lineJoin = 'round'
      ctx.strokeStyle = dark ? rgba('#ffffff', 0.75 * cracks) : rgba(darkest(sc.fg, sc.ink), 0.6 * cracks)
      ctx.stroke()
    }
    const impact = 1 - k / (1.5 * cut)
    if (impact > 0) {
      ctx.globalCompositeOperation = dark ? 'screen' : 'source-over'
      glow(ctx, px, py, 0.25 * short, faded(impact, [0, 0.85, '#ffffff'], [1, 0, '#ffffff']))
    }
  },
})
