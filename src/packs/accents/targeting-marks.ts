/** The lyric in the sights of a technical display. */
import type { Point } from '../../contract'
import { clamp, E, padNumber, r, rr } from '../../core'
import {
  CORNERS,
  cornerSpot,
  cross,
  lineNo,
  nearBB,
  pointAt,
  ray,
  type Segment,
  tipPts,
  wrap,
} from '../../kit'
import { accent } from './kit'

/** Graduated hairlines reach from the lyric's four sides to the edges of the frame. */
export const crosshair = accent({
  name: '照準線',
  tags: ['graphic', 'editorial', 'glitch'],
  w: 1,
  layer: 'front',
  draw(env, brush, P) {
    const { W, H, sc, lt, pOut, u, hair, box, margin } = env
    const { x0, y0, x1, y1, mx, my } = box
    const variant = P.v % 3
    const edge = 0.5 * margin
    const left = x0 - 26 * u - 0.02 * box.w
    const right = x1 + 26 * u + 0.02 * box.w
    const top = y0 - 22 * u - 0.1 * box.h
    const bottom = y1 + 22 * u + 0.1 * box.h
    const gone = E.inCubic(pOut) // the arms leave from the lyric outwards

    // Draws one arm from (x, y) along the axis (dx, dy); `i` delays it by 0.06 per arm. What shows
    // is the stretch between `gone` and `e`, both shares of the length.
    const arm = (i: number, x: number, y: number, dx: number, dy: number, length: number) => {
      const e = E.outExpo((lt - 0.06 * i) / 0.6)
      // An arm without room is dropped here, even one of negative length when the lyric nearly
      // fills the frame, and so is one whose far end `gone` has caught up with.
      if (length < 40 * u || e <= gone) return
      const at = (distance: number): Point => [x + dx * distance, y + dy * distance]
      // Swapping dx and dy gives a perpendicular only because the arms run level or upright; a
      // slanting direction would also need a change of sign.
      const across = (distance: number, half: number): Segment => {
        const [px, py] = at(distance)
        return [px - dy * half, py - dx * half, px + dy * half, py + dx * half]
      }
      env.line([at(gone * length), at(e * length)], sc.sub, hair(1.3), 0.75, false)
      if (dy || variant !== 2) {
        const ticks: Segment[] = []
        // Ticks stand 10 u apart but are counted per 20 u, so they cover at most the inner half of
        // the arm: 300 u give 15 ticks, the last at 150 u.
        for (let j = 1; j <= Math.min(20, length / (20 * u)); j++) {
          const distance = 10 * u * j
          // A tick rises once the arm's tip has passed it and is full 40 u later; with the tip 10
          // u ahead it has a quarter of its height.
          const behind = e * length - distance
          if (distance < gone * length || behind < 0) continue
          ticks.push(across(distance, (j % 5 ? 3.5 : 8) * u * clamp(behind / (40 * u))))
        }
        brush.segs(ticks, sc.fg, hair(1.3), 0.8)
      }
      if (gone < 0.02) brush.segs([across(0, 9 * u * e)], dy || P.accent ? sc.accent : sc.fg, 2.4 * u, e)
      if (variant === 1) brush.rings([[...at(length), 3 * u * e]], sc.fg, hair(1.3), e)
    }
    arm(0, mx, top, 0, -1, top - edge)
    arm(1, mx, bottom, 0, 1, H - edge - bottom)
    arm(2, left, my, -1, 0, left - edge)
    arm(3, right, my, 1, 0, W - edge - right)

    if (variant === 2) return
    const size = 0.85 * env.small
    const print = { size, alpha: E.outExpo((lt - 0.35) / 0.3) }
    // The numbers are the edges and the middle of the lyric's box, not the places where the arms
    // start, which lie further out.
    brush.label(`Y ${padNumber(y0, 4)}`, mx + 12 * u, top - 0.9 * size, print)
    brush.label(`Y ${padNumber(y1, 4)}`, mx + 12 * u, bottom + 0.9 * size, print)
    brush.label(`X ${padNumber(mx, 4)}`, mx - 12 * u, H - edge - 0.6 * size, {
      ...print,
      align: 'right',
      color: sc.fg,
    })
  },
})

/** A printer's crop marks at the lyric's corners, and register marks in the middle of its sides. */
export const cropMarks = accent({
  name: 'トンボ',
  tags: ['editorial', 'graphic', 'calm'],
  w: 1.1,
  layer: 'front',
  draw(env, brush, P) {
    const { W, H, sc, lt, u, hair, box } = env
    // The shorter side sets both the pad and the length of the marks, so a long line of text does
    // not get oversized ones.
    const narrow = Math.min(box.w, box.h)
    const pad = (14 + 10 * P.r) * u + 0.08 * narrow
    const x0 = Math.max(12 * u, box.x0 - pad)
    const x1 = Math.min(W - 12 * u, box.x1 + pad)
    const y0 = Math.max(12 * u, box.y0 - pad)
    const y1 = Math.min(H - 12 * u, box.y1 + pad)
    const gap = 8 * u

    for (const [k, [sx, sy]] of CORNERS.entries()) {
      const end = gap + (26 * u + 0.05 * narrow) * E.outExpo((lt - 0.05 * k) / 0.45)
      // While the easing still gives 0, this corner's marks have no length and are left out.
      if (end === gap) continue
      const [x, y] = [sx < 0 ? x0 : x1, sy < 0 ? y0 : y1]
      // Two strokes lead outwards from the corner and start `gap` away from it. With `out` 0 they
      // are in line with the corner itself; 9 u moves both outwards in parallel, which doubles the
      // mark.
      const pair = (out: number): Segment[] => [
        [x + sx * gap, y + sy * out, x + sx * end, y + sy * out],
        [x + sx * out, y + sy * gap, x + sx * out, y + sy * end],
      ]
      brush.segs(pair(0), sc.fg, hair(), 0.9)
      brush.segs(pair(9 * u), sc.fg, hair(), 0.55)
    }

    const e = E.outExpo((lt - 0.15) / 0.45)
    const color = P.accent ? sc.accent : sc.fg
    // Fully grown, the stroke is 20 u long, and the bar crosses it 11 u out and reaches 9 u to
    // either side. The bar too needs a level or upright direction.
    const register = (x: number, y: number, dx: number, dy: number) => {
      const length = 20 * u * e
      const [cx, cy] = [x + 0.55 * length * dx, y + 0.55 * length * dy]
      const [ax, ay] = [0.45 * length * dy, 0.45 * length * dx]
      const bar: Segment = [cx - ax, cy - ay, cx + ax, cy + ay]
      brush.segs([[x, y, x + length * dx, y + length * dy], bar], color, hair(), 0.85)
      if (P.big) brush.rings([[cx, cy, 6 * u * e]], color, hair(), 0.85)
    }
    // Taken from the limited edges and not from the box: where the frame cuts the pad on one side,
    // the register marks still sit midway between the corner marks.
    const [cx, cy] = [(x0 + x1) / 2, (y0 + y1) / 2]
    register(cx, y0 - gap, 0, -1)
    register(cx, y1 + gap, 0, 1)
    if (!P.big && box.h <= box.w) return
    register(x0 - gap, cy, -1, 0)
    register(x1 + gap, cy, 1, 0)
  },
})

/** A reticle closes in beside the lyric and locks on. */
export const reticle = accent({
  name: 'ロックオン',
  tags: ['glitch', 'graphic'],
  w: 0.9,
  layer: 'front',
  draw(env, given, P) {
    const { W, sc, lt, ltb, pOut, step, u, hair, box, small } = env
    const size = clamp(0.3 * Math.min(box.w, box.h), 40 * u, 72 * u)
    const readouts = 3.6 * small // their width
    const place = nearBB(env, 2.8 * size + readouts, 2.6 * size, P, 18 * u)
    const side = place.cx > W / 2 ? -1 : 1 // of the readouts: towards the frame's middle
    // The place holds 2.8 sizes for the reticle plus the readouts. With size 50 and readouts of 60
    // on the left, the centre lies 70 + 60 = 130 in, which leaves 70 on its right.
    const cx = place.x + 1.4 * size + (side < 0 ? readouts : 0)
    const { cy } = place

    const lock = E.outExpo(lt / 0.6)
    const locked = lock > 0.97
    const radius = size * (2.1 - 1.1 * lock) * (1 + 0.25 * E.inCubic(pOut))
    const turn = 140 * (1 - lock) + 16 * ltb + 90 * P.r
    const quarters = [0, 90, 180, 270]
    const brush = given.fainter(clamp(lt / 0.12))
    brush.arcs(
      quarters.map((angle) => [cx, cy, radius, turn + angle - 28, turn + angle + 28]),
      sc.fg,
      hair(1.6, 1.2),
      locked || step % 2 === 0 ? 1 : 0.5,
    )
    brush.arcs([[cx, cy, 0.62 * radius, -90, -90 + 360 * lock]], sc.sub, hair(), 0.6)
    const ticks = quarters.map((angle) => ray(cx, cy, angle, 0.74 * radius, 1.16 * radius))
    brush.segs(ticks, sc.fg, hair(), 0.9)
    const pointers = [0, 120, 240].map((angle) => {
      const towards = angle - 30 * ltb + 60 * P.r
      const [x, y] = pointAt(cx, cy, towards, 1.32 * radius - 5 * u)
      return tipPts(x, y, towards + 180, 8 * u, 8 * u)
    })
    brush.polys(pointers, sc.accent)
    // Until the lock, the dot is bright on odd steps and the outer arcs on even ones, so the two
    // blink in turn.
    brush.dots([[cx, cy, 2.6 * u]], sc.accent, locked || step % 2 ? 1 : 0.2)

    const line = 0.9 * small
    const x = cx + 1.5 * size * side
    const y = cy - 0.9 * size
    const align = side < 0 ? 'right' : 'left'
    brush.label(locked ? 'LOCK' : 'SCAN', x, y, { size: line, align, color: locked ? sc.accent : sc.sub })
    // Padding to five characters keeps the width: 42 reads 042.0 and 100 reads 100.0.
    const percent = (100 * lock).toFixed(1).padStart(5, '0')
    brush.label(percent, x, y + 1.3 * line, { size: line, align, alpha: 0.8 })
  },
})

/** A small radar in a free corner: blips light up as the beam passes them, and fade. */
export const radar = accent({
  name: 'レーダー',
  tags: ['glitch', 'graphic'],
  w: 0.7,
  layer: 'front',
  draw(env, given, P) {
    const { sc, lt, ltb, pOut, cut, short, u, hair } = env
    const size = 0.07 * short
    const line = Math.min(0.85 * env.small, 0.24 * size) // on a narrow frame the two captions would meet
    const place = cornerSpot(env, 2 * size + 8 * u, 2 * size + 2.2 * line, P)
    const brush = given.faintUnless(place.ok)
    const { cx } = place
    const cy = place.y + size + 4 * u

    const e = E.outExpo(lt / 0.5)
    const radius = size * e * (1 - 0.15 * E.inCubic(pOut))
    // The factor 1.4 lets the delayed rings close as well: at e = 1 the third gets 1.4 - 0.3 =
    // 1.1, which is clamped to a full circle.
    const rings = [1, 0.66, 0.33].map((k, i) => {
      return [cx, cy, radius * k, -90, -90 + 360 * clamp(1.4 * e - 0.15 * i)] as const
    })
    brush.arcs(rings, sc.sub, hair(), 0.55)
    brush.segs(cross(cx, cy, radius), sc.sub, hair(), 0.3)
    const bezel = Array.from({ length: 36 }, (_, i) => {
      return ray(cx, cy, 10 * i, radius, radius + (i % 3 ? 2.5 : 5) * u)
    })
    brush.segs(bezel, sc.fg, hair(), 0.6)

    const beam = wrap(150 * ltb + 360 * P.r, 360)
    // Counts down from the faint tail to the beam, so that the bright line is painted last, over
    // the others. The tail reaches 14 × 3.2 = 44.8 degrees back.
    for (let k = 14; k >= 0; k--) {
      const trail = [ray(cx, cy, beam - 3.2 * k, 0, radius)]
      if (k) brush.segs(trail, sc.accent, hair(), 0.3 * (1 - k / 15))
      else brush.segs(trail, sc.accent, 1.6 * hair(), 0.95)
    }
    for (let i = 0; i < 3 + P.n; i++) {
      const bearing = 360 * r(P.seed, i, 1)
      // The wrapped difference tells how many degrees ago the beam passed: 0 gives a glow of 1,
      // and 70 gives 0.37. A blip 10 degrees ahead of the beam counts as 350 behind and falls
      // under the limit of 0.03, so it stays dark until it is reached.
      const glow = Math.exp(-wrap(beam - bearing, 360) / 70)
      const [x, y] = pointAt(cx, cy, bearing, radius * rr(0.2, 0.9, P.seed, i, 2))
      if (glow > 0.03) brush.dots([[x, y, (2 + 2.2 * glow) * u]], sc.fg, glow)
    }

    const y = place.y + 2 * size + 1.4 * line
    const print = { size: line, alpha: E.outExpo((lt - 0.3) / 0.3) }
    brush.label(`RDR-${lineNo(cut)}`, cx - size, y, print)
    brush.label(`${padNumber(beam, 3)}°`, cx + size, y, { ...print, align: 'right', color: sc.fg })
  },
})
