/** The lyric on a shape that opens behind it: a band, a disc, a capsule. */
import type { DrawEnv, FontKey, Scheme, TextItem } from '../contract'
import { clamp, E, fmtTime, isPunct, lerp, lum, mix, rgba, romaji, saved } from '../core'
import {
  clipped,
  flat,
  glyphPts,
  inkBox,
  lineNo,
  periodOf,
  placed,
  ramp,
  remaining,
  styleFont,
  textOn,
  widthOf,
  withGround,
  wrap,
} from '../kit'
import { mainDraw } from '../motion'
import { layout } from '../recipe'
import { fontsOf } from '../styles'
import { fitSize, glyphCount, splitLines } from '../text'

/** A dark colour on a light band and a light one on a dark band: the scheme's own, if it has one. */
const textOnBand = (band: string, { bg, fg }: Scheme): string => {
  if (lum(band) > 0.5) return lum(bg) < 0.5 ? bg : '#111111'
  return lum(fg) > 0.5 ? fg : '#FFFFFF'
}

/** Under a band of the height `high` about the origin, a thinner one carries the whole line past. */
const drawTicker = (env: DrawEnv, high: number, open: number) => {
  const { W, cut, sc, st, ltb } = env
  const y = 0.95 * high
  const thin = 0.32 * high
  const row = { font: styleFont(st, 'body'), size: 0.55 * thin, track: 0.1 }
  const unit = `${cut.lineText}\u3000／\u3000`
  const period = periodOf(unit, row)
  const text = unit.repeat(Math.ceil((3 * W) / period) + 2)
  env.rect(-1.2 * W, y - thin / 2, 2.4 * W * open, thin, sc.fg, 0.9, false)
  env.draw({ ...row, text, x: -wrap(120 * ltb, period), y, color: sc.bg, alpha: open, ghost: false })
}

/** A tilted band opens behind the lyric; a thinner one below carries the whole line past. */
export const diag = layout({
  name: '斜め帯',
  fits: (n) => n <= 14,

  plan: (rng, _input, style) => ({
    ang: rng.range(10, 22) * rng.pick([1, -1]),
    band: rng.pick(['accent', 'ink']),
    second: rng.chance(0.7),
    font: rng.pick(fontsOf(style, ['display'])),
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { ang, band, second, font } = cut.params
    const { text } = cut
    const fill = band === 'ink' ? sc.ink : sc.accent
    const size = Math.min(0.2 * H, fitSize(text, font, 0.72 * W, 0.24 * H, { track: 0.05 }))
    const open = E.outExpo(ramp(lt, 0, 0.8 * cut.inDur)) * (1 - E.inExpo(pOut))

    placed(ctx, W / 2, H / 2, -ang, 1, () => {
      const high = 1.6 * size
      env.rect(-1.2 * W, (-high / 2) * open, 2.4 * W, high * open, fill)
      if (second) drawTicker(env, high, open)
    })
    const color = textOnBand(fill, sc)
    const lyric = { text, font, size, x: W / 2, y: H / 2, rot: -ang, track: 0.05, color, plate: fill }
    return mainDraw(withGround(env, fill, color), lyric)
  },
})

const ECLIPSE_SLIDE = 0.08 // × W, to either side of the middle

/**
 * The height at which a disc passes. A narrow glyph would vanish behind it, or show just its top: then it
 * passes so much lower that one side of every letter shows down to the middle of its ink.
 */
const eclipseY = ({ W, H }: DrawEnv, lyric: TextItem & { font: FontKey }, radius: number): number => {
  const { font, size } = lyric
  const clear = glyphPts(lyric)
    .filter(({ ch }) => ch === 'ー' || !isPunct(ch))
    .map(({ ch, x, y }) => {
      const ink = inkBox(font, ch)
      const aside = Math.max(0, Math.abs(x + ((ink.l + ink.r) / 2) * size - W / 2) - ECLIPSE_SLIDE * W)
      const level = ink.b - ink.t < 0.3 // of ー or 一 one end would tell nothing: the disc passes under it
      // The point that must show, from the disc's middle where that comes nearest.
      const beside = level ? aside : aside + ((ink.r - ink.l) / 2) * size
      const down = y + (level ? ink.b : (ink.t + ink.b) / 2) * size
      return beside < radius ? down + Math.sqrt(radius ** 2 - beside ** 2) : 0
    })
  return Math.max(0.62 * H, ...clear)
}

/** A dark sun with a burning rim slides by in front of the lyric's lower part. */
const drawEclipse = (env: DrawEnv, lyric: TextItem & { font: FontKey }) => {
  const { ctx, W, H, cut, sc, lt, scale } = env
  if (env.pass !== 'main') return
  const full = 0.19 * H
  const x = W / 2 + lerp(-ECLIPSE_SLIDE, ECLIPSE_SLIDE, lt / cut.dur) * W
  const y = eclipseY(env, lyric, full)
  const radius = full * remaining(env)
  saved(ctx, () => {
    ctx.shadowColor = rgba(sc.fg, 0.9)
    ctx.shadowBlur = 38 * scale // shadows don't scale with the surface
    env.circle(x, y, 1.01 * radius, null, sc.fg, 3, 0.9)
  })
  env.circle(x, y, radius, mix(sc.bg, '#000000', 0.35))
}

/** The lyric on a disc that springs open, inside a ring drawn around it, or half behind an eclipse. */
export const circle = layout({
  name: '円窓',
  fits: (n) => n <= 10,

  plan: (rng, { text }, style) => ({
    variant: rng.pick(['disc', 'eclipse', 'ring']),
    vertical: glyphCount(text) <= 4 && rng.chance(0.5),
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    off: rng.range(-0.12, 0.12), // × W
  }),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { variant, vertical, font, off } = cut.params
    const text = flat(cut.text)
    if (variant === 'eclipse') {
      const size = Math.min(0.36 * H, fitSize(text, font, 0.82 * W, 0.46 * H, { track: 0.02 }))
      const lyric = { text: splitLines(text, 6), font, size, x: W / 2, y: H / 2, lead: 1.05, color: sc.fg }
      const box = mainDraw(env, { ...lyric })
      drawEclipse(env, lyric)
      return box
    }

    const x = W / 2 + off * W
    const y = H / 2
    const radius = Math.min(0.3 * H, 0.4 * W)
    const disc = variant === 'disc'
    if (disc) {
      const open = E.outBack(ramp(lt, 0, 0.9 * cut.inDur), 1.5) * remaining(env)
      env.circle(x, y, radius * open, sc.accent)
    } else {
      const drawn = E.outExpo(ramp(lt, 0, 1.3 * cut.inDur)) * remaining(env)
      env.arc(x, y, radius, -90, -90 + 360 * drawn, sc.fg, 3)
    }
    const size = vertical
      ? Math.min(0.9 * radius, fitSize(text, font, 1.1 * radius, 1.35 * radius, { vertical }))
      : Math.min(0.8 * radius, fitSize(text, font, 1.45 * radius, 0.9 * radius))
    const color = disc ? textOn(sc.accent, sc.bg, sc) : sc.fg
    const ground = disc ? withGround(env, sc.accent, color) : env
    return mainDraw(ground, { text, font, size, x, y, vertical, color, plate: disc ? sc.accent : undefined })
  },
})

/** Three outlined pills about a capsule of w x h pop open: how the lyric is read, its line, its time. */
const drawPills = (env: DrawEnv, w: number, h: number) => {
  const { W, H, cut, sc, st, lt, pOut } = env
  const pills = [
    { text: romaji(flat(cut.text)) || 'LYRIC', x: W / 2 - 0.3 * w, y: H / 2 + 0.95 * h },
    { text: `No.${lineNo(cut)}`, x: W / 2 + 0.42 * w, y: H / 2 - 0.95 * h },
    { text: fmtTime(cut.start), x: W / 2 + 0.1 * w, y: H / 2 + 0.95 * h },
  ]
  const size = clamp(0.022 * H, 13, 24)
  for (const [i, { text, x, y }] of pills.entries()) {
    const open = E.outBack(ramp(lt, 0.15 + 0.06 * i, 0.25), 2) * (1 - pOut)
    if (open <= 0) continue
    const print = { text, font: styleFont(st, 'body'), size, track: 0.1 }
    const width = (widthOf(print) + 1.6 * size) * open
    const height = 1.7 * size
    env.rrect(x - width / 2, y - height / 2, width, height, height / 2, null, 1, false, sc.fg, 1.3)
    env.draw({ ...print, x, y, color: sc.fg, alpha: open, ghost: false })
  }
}

/**
 * A capsule opens sideways and uncovers the lyric; three little pills around it say how it is read and when.
 */
export const pill = layout({
  name: 'カプセル',
  fits: (n) => n <= 14,

  plan: (rng, _input, style) => ({
    grad: !!style.useGrad || rng.chance(0.35),
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    smalls: rng.chance(0.75),
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { grad, font, smalls } = cut.params
    const { text } = cut
    const set = { font, track: 0.04 }
    const size = Math.min(0.17 * H, fitSize(text, font, 0.62 * W, 0.2 * H, set))
    const w = widthOf({ text, size, ...set }) + 1.3 * size
    const h = 1.6 * size
    const open = E.outExpo(ramp(lt, 0, 0.9 * cut.inDur)) * (1 - E.inExpo(pOut))
    const width = Math.max(h, w * open)
    const left = (W - width) / 2
    const [from, to] = (grad && sc.grad) || [sc.accent, sc.accent]

    const gradient = ctx.createLinearGradient(left, 0, left + width, 0)
    gradient.addColorStop(0, from)
    gradient.addColorStop(1, to)
    env.rrect(left, (H - h) / 2, width, h, h / 2, gradient)

    const color = lum(from) > 0.55 ? '#111111' : '#FFFFFF'
    const box = clipped(ctx, left, 0, width, H, () =>
      mainDraw(withGround(env, from, color), { text, size, ...set, x: W / 2, y: H / 2, color, plate: from }),
    )
    if (smalls) drawPills(env, w, h)
    return box
  },
})
