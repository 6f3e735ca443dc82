/** The lyric with a note beside it, or typed out like a line on a terminal. */
import type { BBox, DrawEnv, FontKey, Point } from '../contract'
import { clamp, E, fmtTime, lerp, romaji, wordSpaced } from '../core'
import { caption, fixedCaption, flat, lineNo, ramp, remaining, styleFont, widthOf } from '../kit'
import { mainDraw } from '../motion'
import { layout } from '../recipe'
import { fontsOf } from '../styles'
import { fitSize, splitLines } from '../text'

/** Three huge, dim rows of the lyric slide past behind everything. */
const drawDimRows = (env: DrawEnv, font: FontKey) => {
  const { W, H, cut, sc, ltb } = env
  const lyric = flat(cut.text)
  const text = `${lyric}${wordSpaced(lyric) ? ' ' : ''}`.repeat(6)
  for (let i = 0; i < 3; i++) {
    const slide = (20 * ltb * (i === 1 ? 1 : -1)) % (0.6 * H)
    const y = (0.18 + 0.32 * i) * H
    env.draw({ text, font, size: 0.3 * H, x: W / 2 + slide, y, color: sc.dim, ghost: false })
  }
}

/** A leader from the lyric's upper corner, and the note at its end. */
const drawNote = (
  env: DrawEnv<{ side: string; vertNote: boolean }>,
  box: BBox,
  lyricSize: number,
  shown: number,
) => {
  const { W, H, cut, sc, st } = env
  const { side, vertNote } = cut.params
  const lyric = flat(cut.text)
  const right = side === 'right'
  const out = right ? 1 : -1
  const edge = right ? box.x1 : box.x0
  const from: Point = [edge + 0.1 * out * lyricSize, box.y0 + 0.2 * lyricSize]
  const noteX = clamp(edge + 0.1 * out * W, 0.1 * W, 0.9 * W)
  const noteY = Math.max(0.12 * H, box.y0 - 0.12 * H)
  const bend: Point = [lerp(from[0], noteX, 0.45), from[1]]
  env.polyPartial([from, bend, [noteX, noteY]], shown, sc.sub, 1.3)
  env.circle(...from, 4, sc.accent, null, 1, shown)

  const small = clamp(0.024 * H, 14, 26)
  const serif = styleFont(st, 'serif')
  const row = (text: string, font: FontKey, size: number, y: number, color: string, track = 0) => {
    const align = right ? 'left' : 'right'
    fixedCaption(env, {
      text,
      font,
      size,
      x: noteX,
      y: noteY + y * small,
      align,
      track,
      color,
      alpha: shown,
    })
  }
  row(`【${lyric}】`, serif, 1.2 * small, -1.2, sc.fg)
  row(`No.${lineNo(cut)}`, styleFont(st, 'mono'), 0.8 * small, vertNote ? 0.1 : 2, sc.accent)
  if (vertNote) {
    const column = { text: cut.lineText, font: serif, size: small, vertical: true, align: 'left' } as const
    const y = noteY + 0.8 * small // a long column shrinks: moved up, it would run through the head
    caption(env, { ...column, x: noteX + out * small, y, color: sc.sub, alpha: shown })
  } else {
    row(cut.note || romaji(lyric) || cut.lineText, styleFont(st, 'body'), small, 0.4, sc.sub, 0.08)
  }
}

/** The lyric to one side; a leader runs from it to a small note: how it reads, the whole line, its number. */
export const gloss = layout({
  name: '注釈',
  fits: (n) => n <= 12,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    side: rng.pick(['right', 'left']), // of the note
    bgText: rng.chance(0.6), // huge dim rows behind everything
    vertNote: rng.chance(0.45), // the whole line, set vertically
  }),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, side, bgText } = cut.params

    if (bgText) drawDimRows(env, font)

    const set = { font, track: 0.03 }
    const size = Math.min(0.24 * H, fitSize(cut.text, font, 0.5 * W, 0.3 * H, set))
    const x = (side === 'right' ? 0.4 : 0.6) * W
    const box = mainDraw(env, { text: cut.text, size, ...set, x, y: 0.54 * H, color: sc.fg })
    const shown = E.outExpo(ramp(lt, 0.4 * cut.inDur, 0.45)) * remaining(env)
    if (box && shown > 0 && env.pass === 'main') drawNote(env, box, size, shown)
    return box
  },
})

/** The lyric is typed out behind a prompt; a footer counts the line and the song's time. */
export const type = layout({
  name: 'タイプ',
  fits: (n) => n <= 28,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['body', 'serif', 'mono'])),
    align: rng.pick(['left', 'center']),
    prompt: rng.chance(0.6),
  }),

  render(env) {
    const { W, H, cut, sc, st, t } = env
    const { font, prompt } = cut.params
    const align = cut.params.align === 'left' ? 'left' : 'center'
    const text = splitLines(cut.text, 14)
    const set = { font, align, track: 0.06, lead: 1.35 } as const
    const left = 0.13 * W
    const ems = widthOf({ text, size: 1, ...set })
    // Before large letters the sign, which needs 1.3 em, would leave the frame.
    const roomForSign = align === 'left' ? left / 1.3 : W / (ems + 2 * 1.3)
    const size = Math.min(
      0.11 * H,
      fitSize(text, font, 0.74 * W, 0.36 * H, set),
      prompt ? roomForSign : Infinity,
    )
    const mono = styleFont(st, 'mono')

    if (prompt) {
      const start = align === 'left' ? left : (W - ems * size) / 2
      const above = (text.split('\n').length - 1) * 0.67 * size // the first line
      const sign = { text: '>', font: mono, size: 0.8 * size, x: start - 0.9 * size, y: H / 2 - above }
      env.draw({ ...sign, color: sc.accent, ghost: false })
    }
    const box = mainDraw(env, {
      text,
      size,
      ...set,
      x: align === 'left' ? left : W / 2,
      y: H / 2,
      color: sc.fg,
      enter: cut.enter === 'cut' ? 'type' : undefined,
    })
    fixedCaption(env, {
      text: `LINE ${lineNo(cut)} ─ ${fmtTime(t)}`,
      font: mono,
      size: clamp(0.02 * H, 12, 20),
      x: left,
      y: 0.8 * H,
      align: 'left',
      color: sc.sub,
      alpha: 0.8,
    })
    return box
  },
})
