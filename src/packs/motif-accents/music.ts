/** What sounds: spectrum, sound waves, player buttons, a level meter, notes. */
import type { Point } from '../../contract'
import { clamp, E, h, lerp, noise1, padNumber, r } from '../../core'
import {
  type Arc,
  type Brush,
  beatOf,
  bezierPts,
  clearOf,
  type Disc,
  ellipsePts,
  isVert,
  lineNo,
  onRim,
  placed,
  type Rect,
  ROUND,
  ray,
  type Segment,
  spot,
} from '../../kit'
import { bandSpot, motif } from './kit'

/** A ring of bars dances to the sound, both halves alike, with a dot over every second bar. */
export const spectrumRing = motif({
  name: '円形スペクトラム',
  tags: ['glitch', 'pop', 'graphic'],
  w: 0.9,
  layer: 'front',
  settles: true,
  // Sixty bars stand 6 degrees apart round a ring that turns slowly. Bar lengths come from noise,
  // scaled by the sound's energy and swelling on the beat; bars and dots are collected first, then
  // drawn in one go per colour.
  draw(env, given, P) {
    const { sc, lt, ltb, cut, energy, beat, short, u, hair } = env
    const radius = 0.052 * short
    const length = 0.95 * radius
    const side = 2.1 * (radius + length)
    const { cx, cy, ok } = spot(env, side, side, P, 18 * u)
    const brush = given.faintUnless(ok)

    const e = E.outExpo(lt / 0.5)
    // Without a measured energy the ring behaves as at a steady loudness of 1. With one, silence
    // still leaves 0.35, so the bars never vanish merely because the song is quiet.
    const loud = energy === null ? 1 : 0.35 + 1.1 * energy
    const pulse = beat ? Math.exp(-6 * beat.since) : 0.5 + 0.5 * Math.sin(7 * ltb)
    const foot = radius + 3 * u
    const bars: Segment[][] = [[], []]
    const peaks: Disc[] = []
    // The bound grows with e, so bars appear one after another round the ring while all of them
    // lengthen: at e = 0.5, bars 0 to 30 stand at half their length.
    for (let i = 0; i < 60 && i <= 60 * e; i++) {
      // Mirrors the second half on the first: bars 29 and 30 both get k = 29, bars 0 and 59 both
      // get k = 0. The same k means the same noise, and a higher k a lower level.
      const k = i < 30 ? i : 59 - i
      const angle = 360 * P.r + 6 * ltb + 6 * i
      const level = (time: number) =>
        (0.55 + 0.45 * noise1(0.5 * k + 5.5 * time, P.seed)) * (1 - (0.55 * k) / 30) * loud
      const now = clamp(level(ltb) * (0.75 + 0.35 * pulse))
      const tip = foot + length * now * e
      bars[now > 0.78 ? 1 : 0].push(ray(cx, cy, angle, foot, tip))
      if (i % 2) continue
      // The dot follows the level of 0.25 earlier, so it hangs back when its bar drops. The
      // maximum keeps it at least 4 units beyond the tip when the bar shoots up. Only the start of
      // the ray is used, hence the 0 for its other end.
      const before = foot + length * clamp(0.25 + 0.7 * level(ltb - 0.25)) * e + 5 * u
      const [x, y] = ray(cx, cy, angle, Math.max(before, tip + 4 * u), 0)
      peaks.push([x, y, 1.3 * u])
    }
    brush.segs(bars[0], sc.fg, hair(3.2, 1.4), 0.85)
    brush.segs(bars[1], sc.accent, hair(3.2, 1.4))
    brush.dots(peaks, sc.sub, 0.8)
    brush.arcs([[cx, cy, radius, -90, 360 * e - 90]], sc.sub, hair(), 0.7)
    const inner = 360 * E.outExpo((lt - 0.15) / 0.5)
    brush.arcs([[cx, cy, 0.72 * radius, 90, 90 + inner]], sc.sub, hair(0.8), 0.4)

    const size = 0.42 * radius
    const shown = (from: number) => ({ align: 'center', alpha: E.outExpo((lt - from) / 0.3) }) as const
    const number = { ...shown(0.3), size, color: sc.fg, track: 0.04 }
    brush.label(lineNo(cut), cx, cy - 0.1 * size, number)
    brush.label('Hz', cx, cy + 0.75 * size, { ...shown(0.4), size: 0.42 * size, track: 0.2 })
  },
})

/** Sound waves spread from two sides of the lyric with the beat, as from a pair of speakers. */
export const sonarArcs = motif({
  name: '音波',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, brush) {
    const { W, H, sc, lt, u, hair, box, margin } = env
    let vert = isVert(box)
    // The room on the two sides where the waves would not go by default. A lyric that fills over
    // 0.66 of the frame along its length leaves little space at its ends, so the speakers switch
    // to these sides if the narrower one has enough room.
    const across = vert ? Math.min(box.x0, W - box.x1) : Math.min(box.y0, H - box.y1)
    const crampedAtEnds = (vert ? box.h / H : box.w / W) > 0.66
    if (crampedAtEnds && across - margin / 2 > 60 * u) vert = !vert

    const off = 16 * u + 0.04 * (vert ? box.w : box.h)
    const speakers = vert
      ? [
          { x: box.mx, y: box.y0 - off, facing: -90, reach: box.y0 - off },
          { x: box.mx, y: box.y1 + off, facing: 90, reach: H - box.y1 - off },
        ]
      : [
          { x: box.x0 - off, y: box.my, facing: 180, reach: box.x0 - off },
          { x: box.x1 + off, y: box.my, facing: 0, reach: W - box.x1 - off },
        ]
    const half = vert ? 40 : 34
    const e = E.outCubic(lt / 0.4)
    const { since, len } = beatOf(env, 0.62)
    for (const { x, y, facing, reach } of speakers) {
      const room = reach - margin / 2
      // Each side is judged by itself, so a lyric near one edge of the frame may keep a single
      // speaker.
      if (room < 30 * u) continue
      const arc = (radius: number, spread = half): Arc => [x, y, radius, facing - spread, facing + spread]
      for (let k = 0; k < 4; k++) {
        // Wave k is k beats old and lives for four. Halfway through a beat the values are 0.125,
        // 0.375, 0.625 and 0.875. When a new beat starts, wave k carries on as wave k + 1 at the
        // same p, so nothing jumps. If since outruns len, the oldest waves pass 1 and drop out.
        const p = (since / len + k) / 4
        if (p >= 1) break
        const strength = (1 - p) ** 1.3
        // Waves thin out and pale with age in three steps: p = 0.125 gives a strength of about
        // 0.84 and the accent colour, 0.375 gives about 0.54 and the middle line, 0.625 about 0.28
        // and the faintest.
        const [color, width, a] =
          strength > 0.66 ? [sc.accent, 2.4, 0.95] : strength > 0.33 ? [sc.fg, 1.6, 0.6] : [sc.fg, 1.1, 0.3]
        const radius = lerp(8 * u, Math.min(room, 190 * u), E.outCubic(p)) * e
        brush.arcs([arc(radius)], color, width * u, a, ROUND)
      }
      const cone = [arc(7 * u * e, 1.2 * half), arc(14 * u * e, 1.2 * half)]
      brush.arcs(cone, sc.sub, hair(1.2), 0.8, ROUND)
      brush.dots([[x, y, 2.2 * u * e]], sc.accent)
    }
  },
})

/** The two halves of a play button, and the bars of a pause that they become. */
const PLAY: Point[][] = [
  [
    [-0.35, -0.5],
    [0.075, -0.25],
    [0.075, 0.25],
    [-0.35, 0.5],
  ],
  [
    [0.075, -0.25],
    [0.5, 0],
    [0.5, 0],
    [0.075, 0.25],
  ],
]
/**
 * Corners run in the same order and number as in PLAY, since the morph pairs them by index. That
 * is why the right half of the triangle lists its tip twice: it needs four corners to become a
 * bar.
 */
const PAUSE: Point[][] = [-0.4, 0.12].map((x) => [
  [x, -0.5],
  [x + 0.28, -0.5],
  [x + 0.28, 0.5],
  [x, 0.5],
])

const playTime = (seconds: number) => `${Math.floor(seconds / 60)}:${padNumber(seconds % 60)}`

/** The buttons of a music player: play is pressed and turns into pause, and the song's time runs below. */
export const mediaControls = motif({
  name: '再生ボタン',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.8,
  layer: 'front',
  settles: true,
  // Everything runs on lt: the ring and the skip buttons spring up first, then at 0.55 the press
  // sends out a ripple and the sign begins to change. The time stands in the 1.8 sizes of height
  // reserved below the buttons.
  draw(env, given, P) {
    const { sc, t, lt, plan, short, u, hair } = env
    const radius = 0.04 * short
    const size = 0.9 * env.small
    const place = bandSpot(env, 6.4 * radius, 2.2 * radius + 1.8 * size, P, 34 * u)
    const brush = given.faintUnless(place.ok)
    const { cx } = place
    const cy = place.y + 1.1 * radius

    const e = E.outBack(lt / 0.35, 1.6)
    brush.rings([[cx, cy, radius * e]], sc.fg, hair(1.6, 1.2))
    const pressed = (lt - 0.55) / 0.45
    if (pressed > 0 && pressed < 1) {
      const ripple = radius * (1 + 0.5 * E.outCubic(pressed))
      brush.rings([[cx, cy, ripple]], sc.accent, 2 * u * (1 - pressed), 1 - pressed)
    }
    const morph = E.inOutCubic((lt - 0.55) / 0.22)
    const unit = 0.84 * radius * e
    const sign = PLAY.map((half, i) =>
      half.map(([x, y], j): Point => {
        const [px, py] = PAUSE[i][j]
        // The triangle's centre of mass lies about 0.067 left of its origin, so it is nudged 0.06
        // to the right to look centred. The nudge fades with the morph because the pause bars are
        // already symmetric.
        return [cx + unit * (lerp(x, px, morph) + 0.06 * (1 - morph)), cy + unit * lerp(y, py, morph)]
      }),
    )
    brush.polys(sign, sc.fg)

    for (const [i, way] of [-1, 1].entries()) {
      const s = 0.36 * radius * E.outBack((lt - 0.1 - 0.06 * i) / 0.3, 1.6)
      const x = cx + 2.3 * radius * way
      const point = x + 0.9 * s * way
      const arrow: Point[] = [
        [x - 0.6 * s * way, cy - s],
        [point, cy],
        [x - 0.6 * s * way, cy + s],
      ]
      brush.polys([arrow], sc.fg)
      // A rectangle starts at its left edge, so the bar beside the left arrow begins its own width
      // before the tip, and both bars end up outside their arrows.
      brush.rects([[way > 0 ? point : point - 2.4 * u, cy - s, 2.4 * u, 2 * s]], sc.fg)
    }
    // Before the song starts the time stays at 0:00 instead of going negative. A duration of zero
    // or none falls back to 200 seconds, shown as 3:20.
    const times = `${playTime(Math.max(0, t))} / ${playTime(plan.duration || 200)}`
    const print = { size, align: 'center', track: 0.1, alpha: E.outExpo((lt - 0.2) / 0.3) } as const
    brush.label(times, cx, cy + 1.1 * (radius + size), print)
  },
})

/** A loudspeaker, and eight bars of which the sound lights as many as it is loud. */
export const volumeBars = motif({
  name: '音量',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { sc, lt, ltb, energy, short, u, hair } = env
    const s = 0.042 * short
    const size = 0.9 * env.small
    const w = (1.9 + 8 * 0.48) * s // the loudspeaker, and eight bars at their pitch
    const { x, y, ok } = spot(env, w, 1.8 * s + 1.6 * size, P, 22 * u)
    const brush = given.faintUnless(ok)
    // The foot of the bars. The tallest is 0.3 + 1.3 = 1.6 s high, so once settled it just reaches
    // the top of the place.
    const base = y + 1.6 * s
    const cy = base - 0.55 * s

    const e = E.outBack(lt / 0.3, 1.6)
    const cone: Point[] = [
      [x, cy - 0.2 * s * e],
      [x + 0.25 * s, cy - 0.2 * s * e],
      [x + 0.6 * s, cy - 0.48 * s * e],
      [x + 0.6 * s, cy + 0.48 * s * e],
      [x + 0.25 * s, cy + 0.2 * s * e],
      [x, cy + 0.2 * s * e],
    ]
    brush.polys([cone], sc.fg)

    const loud = energy === null ? 0.55 + 0.4 * noise1(3 * ltb, P.seed) : 1.4 * energy
    // Counts the lit bars, from 0 to 8. An energy of 0.5 gives a loudness of 0.7 and, once risen,
    // round(5.6) = 6: five plain bars, the sixth in the accent colour, two faint ones and both
    // arcs at the loudspeaker.
    const level = Math.round(8 * clamp(loud) * E.outCubic((lt - 0.15) / 0.5))
    const arcs = [0.35, 0.62].map((f): Arc => [x + 0.62 * s, cy, f * s, -45, 45])
    brush.arcs(arcs.slice(0, level > 4 ? 2 : level > 0 ? 1 : 0), sc.fg, hair(1.6, 1.2), 1, ROUND)
    const bars = Array.from({ length: 8 }, (_, i): Rect => {
      const height = s * (0.3 + (1.3 * (i + 1)) / 8) * E.outBack((lt - 0.05 - 0.03 * i) / 0.25, 1.6)
      return [x + (1.5 + 0.48 * i) * s, base - height, 0.3 * s, height]
    })
    brush.rects(bars.slice(level), sc.sub, 0.3)
    // At level 0 the end would be -1, which slice counts from the back and so would light seven
    // bars; the maximum prevents that.
    brush.rects(bars.slice(0, Math.max(0, level - 1)), sc.fg, 0.9)
    if (level) brush.rects([bars[level - 1]], sc.accent)
    const print = { size, track: 0.16, alpha: E.outExpo((lt - 0.2) / 0.3) }
    brush.label(`VOL ${padNumber(level)}`, x, base + size, print)
  },
})

const NOTES = ['flagged', 'plain', 'beamed'] as const

/** A note some `s` high with its head at the origin; beamed, it is two. */
const drawNote = (brush: Brush, kind: (typeof NOTES)[number], s: number, color: string, a: number) => {
  const lw = Math.max(1.2, 0.07 * s)
  const heads = kind === 'beamed' ? [-0.35, 0.45] : [0]
  const stems = heads.map((at, k): Segment => {
    // The second stem is 0.1 s taller than the first, which gives the beam its slope; its upper
    // corners use the same heights, -1.05 and -1.15.
    return [(at + 0.26) * s, -0.05 * s, (at + 0.26) * s, -(1.05 + 0.1 * k) * s]
  })
  const ovals = heads.map((at) => ellipsePts(at * s, 0, 0.3 * s, 0.21 * s, -22, 0, 360, 16))
  brush.polys(ovals, color, a)
  brush.segs(stems, color, lw, a)
  if (kind === 'flagged') {
    const flag = [
      [0.26, -1.05],
      [0.3, -0.8],
      [0.72, -0.72],
      [0.55, -0.35],
    ].map(([fx, fy]): Point => [fx * s, fy * s])
    brush.stroke(bezierPts(flag[0], flag[1], flag[2], flag[3], 10), color, 1.3 * lw, a, ROUND)
  } else if (kind === 'beamed') {
    // The stems stand at -0.35 + 0.26 = -0.09 and 0.45 + 0.26 = 0.71. Half a line width more on
    // each side makes the beam cover their outer edges.
    const [left, right] = [-0.09 * s - lw / 2, 0.71 * s + lw / 2]
    const beam: Point[] = [
      [left, -1.05 * s],
      [right, -1.15 * s],
      [right, -0.97 * s],
      [left, -0.87 * s],
    ]
    brush.polys([beam], color, a)
  }
}

/** Notes rise from all around the lyric, sway away from it and fade. */
export const musicNotes = motif({
  name: '音符',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, brush, { seed, n }) {
    const { ctx, W, H, sc, ltb, short, u, box } = env
    const unit = 0.036 * short
    const count = Math.min(10, 5 + 2 * n)
    for (let i = 0; i < count; i++) {
      // Each note has its own delay and period, so they don't rise in step. A negative value means
      // its first rise hasn't begun. The whole part numbers the rise and reseeds place, size and
      // kind; the fraction p is the way travelled.
      const cycles = (ltb - 0.8 * r(seed, i, 2)) / (2.2 + 1.2 * r(seed, i, 1))
      if (cycles < 0) continue
      const cycle = Math.floor(cycles)
      const p = cycles - cycle
      const [px, py] = onRim(box, 26 * u + 0.15 * box.h, ((i + r(seed, i, cycle, 3)) / count) % 1)
      const away = (px < box.mx ? -40 : 40) * u * p
      const x = clamp(px + away + 12 * u * Math.sin(2 * Math.PI * p + i), unit, W - unit)
      const y = clamp(py - 90 * u * p, 1.5 * unit, H - unit)
      // The sine is 0 at both ends of a rise, which hides the jump to the next starting place. The
      // factor 1.4, capped at 1, holds a note that is clear of the lyric at full strength from
      // about p = 0.25 to 0.75.
      const a = Math.min(1, 1.4 * clearOf(box, x, y, 1.1 * unit, 20 * u) * Math.sin(Math.PI * p))
      if (a <= 0.02) continue

      const s = unit * (0.75 + 0.4 * r(seed, i, cycle, 4)) * E.outBack(5 * p, 1.8)
      const color = [sc.fg, sc.accent, sc.accent2][i % 3]
      const kind = NOTES[(i + h(seed, cycle)) % 3]
      placed(ctx, x, y, 14 * Math.sin(5 * p + i) - 6, 1, () => drawNote(brush, kind, s, color, a))
    }
  },
})
