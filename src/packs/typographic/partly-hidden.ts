/** Lettering that is not all there: it runs off the frame, or bands of small type cover it. */
import type { DrawEnv, TextItem } from '../../contract'
import { clamp, E, mix } from '../../core'
import {
  accentOn,
  clipped,
  fitted,
  lineNo,
  mainLines,
  periodOf,
  plateCol,
  presence,
  type Rect,
  ramp,
  strip,
  styleFont,
  textOnPlate,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { measure } from '../../text'
import { hair, noteBrush, noteSize } from './kit'

/** The giant copy slides in over the upper or left edge, or over the `far` one, and drifts along it. */
const drawGiant = (env: DrawEnv<{ font: string; style: string; dir: number }>, far: boolean) => {
  const { W, H, cut, sc, lt, pOut } = env
  const { font, style, dir } = cut.params
  const tall = W < H
  const giant = tall ? 0.62 * W : 0.66 * H
  const away = 1 - E.outCubic(ramp(lt, 0, 0.8)) + E.inCubic(pOut)
  const beyond = (0.03 + 0.45 * away) * giant
  const across = far ? (tall ? W : H) + beyond : -beyond
  const drift = (0.5 - clamp(lt / Math.max(0.5, cut.dur))) * dir
  const outline = { fill: false, stroke: Math.max(1.4, 0.006 * giant), color: sc.sub, alpha: 0.65 }
  const look = style === 'outline' ? outline : { color: mix(sc.bg, sc.fg, 0.16) }
  const place = tall
    ? { text: strip(cut.text), vertical: true, x: across, y: H / 2 + 0.1 * H * drift }
    : { text: cut.text.trim(), x: W / 2 + 0.14 * W * drift, y: across }
  env.draw({ ...place, font, size: giant, ghost: false, ...look })
}

/**
 * A giant, faint copy of the lyric drifts along one edge, half outside of the frame; the lyric stands in what
 * is left.
 */
export const tyCropGiant = layout({
  name: '見切れ大文字',
  tags: ['graphic', 'editorial', 'pop'],
  w: 1,
  fits: (n) => n >= 1 && n <= 14,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])), // of the giant
    fm: rng.pick(fontsOf(style, ['display', 'serif'])),
    edge: rng.pick(['a', 'b']), // the lower edge or the upper one; in a tall frame the right or the left
    style: rng.pick(['dim', 'dim', 'outline']),
    dir: rng.pick([1, -1]),
  }),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { fm, edge } = cut.params
    const tall = W < H
    const far = edge === 'a' // the giant leaves the frame at the end of the axis

    drawGiant(env, far)

    const set = { text: mainLines(env, cut.text, 10, 6), font: fm, track: 0.03, lead: 1.18 }
    const right = tall && !far
    const lyric: TextItem = {
      ...(tall ? fitted(set, 0.58 * W, 0.5 * H, 0.2 * W) : fitted(set, 0.74 * W, 0.34 * H, 0.19 * H)),
      x: (right ? 0.92 : 0.08) * W,
      y: (tall ? 0.5 : far ? 0.38 : 0.62) * H,
      align: right ? 'right' : 'left',
      color: sc.fg,
    }
    const { w, h } = measure(lyric)

    const brush = noteBrush(env).fainter(presence(env, E.outCubic, 0.35, 0.2))
    const note = noteSize(env)
    const left = right ? lyric.x - w : lyric.x
    const above = lyric.y - h / 2 - 1.6 * note
    const rule = Math.min(w, 0.3 * W) * E.outExpo(ramp(lt, 0.25, 0.5))
    brush.label(`No.${lineNo(cut)}`, left, above, { color: accentOn(sc) })
    brush.segs([[left + 4 * note, above, left + 4 * note + rule, above]], sc.sub, hair(env), 0.7)
    return mainDraw(env, lyric)
  },
})

const BANDS = {
  accent: ['accent', 'ink', 'fg'],
  ink: ['ink', 'accent', 'fg'],
  fg: ['fg', 'accent'],
} as const

/**
 * Bands shoot across the lines of the lyric and hide a part of each; on them the whole line runs past in
 * small type.
 */
export const tyBandHide = layout({
  name: '帯隠れ',
  tags: ['graphic', 'pop', 'editorial'],
  w: 1,
  fits: (n) => n >= 1 && n <= 14,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    band: rng.pick(['ink', 'accent', 'fg']),
    pos: rng.pick(['low', 'low', 'high']),
    speed: rng.range(40, 90), // pixels a second
    dir: rng.pick([1, -1]),
    k: rng.range(0.3, 0.38), // of the lyric's height that is hidden
  }),

  render(env) {
    const { ctx, W, H, cut, sc, st, lt, ltb, pOut } = env
    const { font, band, pos, speed, dir, k } = cut.params
    const lead = 1.32
    const set = { text: mainLines(env, cut.text, 10, 5), font, lead, track: 0.02 }
    const lyric = { ...fitted(set, 0.8 * W, 0.66 * H, 0.3 * H), x: W / 2, y: H / 2, color: sc.fg }
    const { size } = lyric
    const box = mainDraw(env, lyric)
    if (env.pass !== 'main') return box

    const colour = plateCol(
      BANDS[band].map((name) => sc[name]),
      sc,
    )
    const high = (k + 0.08) * size
    const print = {
      font: styleFont(st, 'body'),
      size: 0.44 * high,
      track: 0.12,
      color: textOnPlate(colour, sc),
    }
    const unit = `${(cut.lineText || cut.text).replace(/\s+/g, ' ').trim()}\u3000／\u3000`
    const period = periodOf(unit, print)
    const count = lyric.text.split('\n').length
    const brush = noteBrush(env)
    for (let li = 0; li < count; li++) {
      const open = E.outExpo(ramp(lt, 0.12 + 0.08 * li, 0.5)) * (1 - E.inExpo(pOut))
      if (open <= 0) continue
      const way = li % 2 ? -dir : dir
      const middle = H / 2 + (li - (count - 1) / 2) * lead * size
      const top = middle + (pos === 'low' ? 0.5 - k : -0.58) * size
      const w = (W + 20) * open
      const x = way > 0 ? -10 : W + 10 - w
      const plate: Rect = [x, top, w, high]
      brush.rects([plate], colour)
      clipped(ctx, x, top, w, high, () => {
        const start = wrap(ltb * speed * way, period) - period
        const text = unit.repeat(Math.ceil((W - start) / period))
        env.draw({ ...print, text, x: start, y: top + high / 2, align: 'left', ghost: false })
      })
    }
    return box
  },
})
