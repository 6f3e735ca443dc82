/**
 * The line draws together or apart. Where a layout sets every glyph by itself, they do so across the frame.
 */
import type { DrawEnv, LyricItem } from '../../contract'
import { clamp, E, smooth } from '../../core'
import { addPost, cutN, glyphPos, isSingle, lBox, scaleAbout, sizeAbout, toD, turned } from '../../kit'
import { resizeText } from '../../motion'
import { exit } from '../../recipe'
import { sideOf } from './kit'

/** Sets the item `kx` and `ky` times as far from the middle of the frame. */
const fromTheMiddle = ({ W, H }: DrawEnv, it: LyricItem, kx: number, ky = kx) => {
  it.x = W / 2 + (it.x - W / 2) * kx
  it.y = H / 2 + (it.y - H / 2) * ky
}

/** The line is crushed flat and shrinks to a bright dot, as a picture tube goes out. */
export const squash = exit({
  name: '潰れる',
  tags: ['glitch', 'pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const single = isSingle(env, it)
    const color = it.color
    const radius = 0.08 * it.size
    const gathered = E.inOutCubic((p - 0.4) / 0.45)
    const wide = 1 + 0.08 * E.outCubic(p / 0.42)
    const high = 1 - 0.97 * E.inCubic(p / 0.42)
    const { cx, cy } = lBox(it)
    let [x, y] = toD(it, cx, cy)
    if (single) {
      fromTheMiddle(env, it, 1 - gathered, 1)
      scaleAbout(it, wide, high)
      it.alpha *= 1 - smooth(0.7, 0.9, p)
      x = env.W / 2
      y = it.y
    } else if (wide * (1 - gathered) > 0.01) scaleAbout(it, wide * (1 - gathered), high)
    else it.alpha = 0

    const shine = smooth(0.6, 0.8, p) * (1 - smooth(0.88, 1, p))
    const inTheMiddle = Math.round(it.mi ?? 0) === Math.floor((cutN(env) - 1) / 2)
    if (shine <= 0.01 || (single && !inTheMiddle)) return
    addPost(it, () => {
      const length = 10 * radius * (1 - 0.5 * clamp((p - 0.4) / 0.45))
      env.circle(x, y, radius, color, null, 1, shine)
      env.rect(x - length / 2, y - 0.12 * radius, length, 0.24 * radius, color, 0.8 * shine, false)
    })
  },
})

/** The letters move wide apart, growing thin and blurred. */
export const trackOutWide = exit({
  name: '字間が開く',
  tags: ['calm', 'emotional', 'editorial'],
  apply(env, it, p) {
    const { size, sx, sy, vertical } = it
    const { cx, cy } = lBox(it)
    const k = 1.6 * E.inQuad(p) + 0.3 * p
    const thin = 1 - 0.6 * E.inQuad(p)
    it.charFns.push((_i, g) =>
      vertical ? { dy: (g.y * sy - cy) * k, sy: thin } : { dx: (g.x * sx - cx) * k, sx: thin },
    )
    if (isSingle(env, it)) fromTheMiddle(env, it, 1 + 0.7 * k, 1 + 0.4 * k)
    it.alpha *= 1 - smooth(0.2, 1, p)
    if (env.pass === 'main') it.blur += Math.min(0.035 * size * E.inQuad(p), 0.012 * Math.min(env.W, env.H))
  },
})

/** Glyphs spiral into the middle and shrink to nothing, the inner ones turning faster. */
export const collapse = exit({
  name: '吸い込み',
  tags: ['pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const { W, H } = env
    const side = sideOf(env, 2)
    const e = E.inQuad(p)
    const s = Math.max(0.02, 1 - 0.94 * e)
    /**
     * Where what lies at (x, y) from the middle goes, and how far it has turned; `radius` is the outermost.
     */
    const spiral = (x: number, y: number, radius: number) => {
      const rot = side * e * (140 + 220 * (1 - clamp(Math.hypot(x, y) / radius)))
      const [toX, toY] = turned(x * (1 - e), y * (1 - e), rot)
      return { dx: toX - x, dy: toY - y, rot }
    }
    if (isSingle(env, it)) {
      const { dx, dy, rot } = spiral(it.x - W / 2, it.y - H / 2, 0.5 * Math.max(W, H))
      it.x += dx
      it.y += dy
      it.rot += rot
      resizeText(it, s)
    } else {
      const { cx, cy, w, h } = lBox(it)
      it.charFns.push((_i, g) => {
        const [x, y] = glyphPos(g, it)
        return { ...spiral(x - cx, y - cy, Math.max(1, Math.hypot(w, h) / 2)), s }
      })
    }
    it.alpha *= 1 - smooth(0.8, 1, p)
  },
})

/** The line flies past the viewer, trailing smaller selves. */
export const zoomThrough = exit({
  name: '手前へ抜ける',
  tags: ['emotional', 'pop'],
  apply(env, it, p) {
    const { W, H } = env
    const single = isSingle(env, it)
    const growth = 1 + 4.5 * E.inCubic(p) + 0.25 * p
    const most = Math.max(1.3, (Math.max(W, H) * (single ? 0.8 : 1.6)) / Math.max(1, it.size))
    if (single) fromTheMiddle(env, it, growth)
    sizeAbout(it, Math.min(most, growth))
    const shown = 1 - smooth(0.3, 0.88, p)
    it.alpha *= shown
    if (shown > 0.01) it.echo = { n: 3, scale: 0.84, a: 0.45 * smooth(0, 0.25, p), decay: 0.62 }
  },
})

/** The line draws away to a point above, slower and slower, through outlines of its former selves. */
export const zoomFar = exit({
  name: '奥へ遠ざかる',
  tags: ['emotional', 'calm'],
  apply(env, it, p) {
    const { size } = it
    const e = 1 - (1 - p) ** 2.6
    sizeAbout(it, 1 - 0.9 * e)
    if (isSingle(env, it)) fromTheMiddle(env, it, 1 - 0.85 * e)
    it.y -= 0.35 * size * e
    it.alpha *= 1 - smooth(0.5, 1, p)
    it.echo = {
      n: 3,
      dy: 0.06 * size * e,
      scale: 1.2,
      a: 0.6 * smooth(0, 0.2, p),
      decay: 0.62,
      outline: true,
    }
  },
})
