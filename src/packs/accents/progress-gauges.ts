/** How far the cut and the song have run. */
import { clamp, E, padNumber } from '../../core'
import {
  type AccentEnv,
  type Arc,
  type Brush,
  hitBB,
  nearBB,
  pointAt,
  ray,
  type Segment,
  tipPts,
} from '../../kit'
import { accent } from './kit'

/** A slim ring beside the lyric fills up while the cut runs. */
export const progressRing = accent({
  name: '進行リング',
  tags: ['graphic', 'editorial', 'calm'],
  w: 0.9,
  layer: 'front',
  draw(env, given, P) {
    const { sc, lt, cut, short, u, hair } = env
    const radius = 0.05 * short
    const { cx, cy, ok } = nearBB(env, 2 * radius + 24 * u, 2 * radius + 24 * u, P, 22 * u)
    const brush = given.faintUnless(ok, 0.4)

    const e = E.outExpo(lt / 0.5)
    const done = clamp(lt / Math.max(0.1, cut.dur))
    const dial: Segment[] = []
    for (let i = 0; i < 60 * e; i++) {
      dial.push(ray(cx, cy, 6 * i - 90, radius + 6 * u, radius + (i % 5 ? 9 : 12) * u))
    }
    brush.segs(dial, sc.sub, hair(), 0.55)

    if (P.v % 2) {
      const arcs = Array.from({ length: Math.min(24, 1 + 24 * e) }, (_, i): Arc => {
        return [cx, cy, radius, 15 * i - 88, 15 * i - 77]
      })
      const lit = Math.floor(24 * (done + 0.001))
      brush.arcs(arcs.slice(lit), sc.sub, hair(), 0.35)
      brush.arcs(arcs.slice(0, lit), sc.accent, 3 * u)
    } else {
      const head = 360 * done * e - 90
      brush.arcs([[cx, cy, radius, -90, 360 * e - 90]], sc.sub, hair(), 0.35)
      brush.arcs([[cx, cy, radius, -90, head]], sc.accent, 2.6 * u)
      brush.dots([[...pointAt(cx, cy, head, radius), 3.2 * u]], sc.accent)
    }

    const size = 0.52 * radius
    const number = { size, align: 'center', color: sc.fg, track: 0.02, alpha: e } as const
    brush.label(padNumber(100 * done), cx - 0.12 * size, cy, number)
    brush.label('%', cx + 0.72 * size, cy + 0.12 * size, { size: 0.42 * size, alpha: e })
  },
})

/** Whole frames at 24 a second. The moment of a frame often lies a rounding error below it. */
const framesIn = (seconds: number) => Math.floor(24 * seconds + 1e-6)

/** The song's timecode is typed in a row of the width w; at its end stand the frames of the cut. */
const drawTimecode = (env: AccentEnv, brush: Brush, x: number, top: number, w: number, e: number) => {
  const { sc, t, lt, small } = env
  const frames = framesIn(Math.max(0, t))
  const seconds = Math.floor(frames / 24)
  const code = [seconds / 3600, (seconds / 60) % 60, seconds % 60, frames % 24]
    .map((n) => padNumber(n))
    .join(':')
  const typed = code.slice(0, Math.ceil(code.length * clamp(lt / 0.35)))
  const tag = { size: 0.8 * small, color: sc.accent }
  brush.label('TC', x, top + 0.12 * small, tag)
  const start = x + brush.widthOf('TC ', { ...tag, track: 0.1 })
  brush.label(typed, start, top, { size: 1.25 * small, color: sc.fg, track: 0.06 })
  const count = `F ${padNumber(framesIn(lt), 4)}`
  brush.label(count, x + w, top + 0.12 * small, { size: 0.8 * small, align: 'right', alpha: e })
}

/** A scale from IN to OUT at the height `bar`, along which a playhead runs with the cut. */
const drawScrubBar = (env: AccentEnv, brush: Brush, x: number, bar: number, w: number, e: number) => {
  const { sc, lt, cut, u, hair, small } = env
  const end = x + w * e
  const scale: Segment[] = [[x, bar, end, bar]]
  for (let i = 0; i <= 48 * e; i++) {
    const tick = (i % 12 ? (i % 4 ? 2 : 4) : 7) * u
    scale.push([x + (w * i) / 48, bar, x + (w * i) / 48, bar - tick])
  }
  brush.segs(scale, sc.sub, hair(), 0.6)
  const head = x + (end - x) * clamp(lt / Math.max(0.1, cut.dur))
  brush.segs([[x, bar, head, bar]], sc.fg, 2.2 * u)
  brush.polys([tipPts(head, bar - 4 * u, 90, 8 * u, 10 * u)], sc.accent)
  const posts = [x, end].map((post): Segment => [post, bar + 4 * u, post, bar + 10 * u])
  brush.segs(posts, sc.fg, hair(), e)
  const print = { size: 0.6 * small, alpha: 0.8 * e }
  const under = bar + 9 * u + 0.35 * small
  brush.label('IN', x + 4 * u, under, print)
  brush.label('OUT', end - 4 * u, under, { ...print, align: 'right' })
}

/** A corner panel: the song's running timecode above a scrub bar of the cut. */
export const timecodeBar = accent({
  name: 'タイムコード',
  tags: ['editorial', 'glitch', 'graphic'],
  w: 0.9,
  layer: 'front',
  draw(env, given, { right, low }) {
    const { W, H, lt, u, box, margin, small } = env
    const w = Math.min(0.38 * W, 460 * u)
    const h = 3.4 * small
    const x = right ? W - margin - w : margin
    const panelAt = (below: boolean) => (below ? H - margin - h : margin)
    const meets = (top: number, pad = 0) => hitBB(x, top, x + w, top + h, box, pad)
    const y = panelAt(meets(panelAt(low), 10 * u) ? !low : low)
    const brush = given.faintUnless(!meets(y), 0.3)

    const e = E.outExpo(lt / 0.5)
    drawTimecode(env, brush, x, y + 0.8 * small, w, e)
    drawScrubBar(env, brush, x, y + h - 0.6 * small, w, e)
  },
})
