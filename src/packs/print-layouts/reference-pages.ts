/** The lyric on a page that explains it: with footnotes, or as a headword in a dictionary. */
import type { DrawEnv } from '../../contract'
import { clamp, E, fmtTime, padNumber, sum, wordSpaced } from '../../core'
import {
  flat,
  furniture,
  type GlyphPoint,
  glyphPts,
  hasLatin,
  isPort,
  lineN,
  lineNo,
  nonLatinReading,
  plateCol,
  presence,
  type Rect,
  ramp,
  remaining,
  restBox,
  shortSide,
  smallSize,
  strip,
  styleFont,
  textOnPlate,
  wholeLine,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount } from '../../text'
import { deckCopy, firstOf, fittedLines, kanjiNum, piecesOr, wordwiseChunks } from './kit'
import { bodyRows } from './ornaments'

const NOTE_MARKS: Record<string, string> = { num: '', kome: '※', star: '*' }

type Annotated = { font: string; chunks: string[]; marks: string; align: 'left' | 'center'; top: boolean }

/** The lyric in the type area, and under it the room for a note on each of its chunks. */
const bodyTextOf = (env: DrawEnv<Annotated>) => {
  const { W, H, cut, sc } = env
  const { font, align } = cut.params
  const chunks = piecesOr(cut.params.chunks, cut.text)
  const port = isPort(env)
  const short = shortSide(env)
  const small = smallSize(env)
  const x = 0.09 * W
  const w = W - 2 * x
  const notesH = (1.95 * chunks.length + 2.2) * small
  const [top, bottom] = [0.12 * H, 0.9 * H - notesH]

  const set = { text: flat(cut.text), font, lead: 1.25, track: 0.03, color: sc.fg, align }
  const block = fittedLines(set, (port ? 0.95 : 0.88) * w, 0.8 * (bottom - top), port ? 5 : 3, 0.17 * short)
  return {
    x,
    w,
    small,
    chunks,
    lyric: { ...block, x: align === 'left' ? x : W / 2, y: (top + bottom) / 2 },
    /** The rule over the notes, and how long it has grown. */
    ruleY: 0.96 * H - notesH + small,
    ruled: Math.min(0.32 * w, 0.5 * short) * presence(env, E.inOutCubic, 0.5, 0.6 * cut.inDur),
    brush: furniture(env, { size: 1.15 * small, track: 0 }),
  }
}
type BodyText = ReturnType<typeof bodyTextOf>

const markOf = ({ cut }: DrawEnv<Annotated>, i: number): string => `${NOTE_MARKS[cut.params.marks]}${i + 1}`

/** The mark of chunk i pops up behind its last glyph. */
const drawReference = (env: DrawEnv<Annotated>, body: BodyText, glyphs: GlyphPoint[], i: number) => {
  const { cut, sc, lt } = env
  const { small, chunks, lyric, brush } = body
  const end = sum(chunks.slice(0, i + 1).map(glyphCount))
  const last = glyphs[Math.min(end, glyphs.length) - 1]
  const popped = E.outBack(ramp(lt, 0.7 * cut.inDur + 0.12 + 0.14 * i, 0.25), 2.2) * remaining(env)
  if (!last || popped <= 0) return
  const above = glyphs[end]?.li === last.li ? 0.62 : 0.42 // clear of the next glyph
  const size = Math.max(1.05 * small, 0.3 * lyric.size) * popped
  brush.label(markOf(env, i), last.x + last.w / 2, last.y - above * lyric.size, { size, color: sc.accent })
}

/** The note on chunk i slides in: how it reads, or when it is sung. The last one adds the whole line. */
const drawFootnote = (
  env: DrawEnv<Annotated>,
  { x, w, small, chunks, ruleY, brush }: BodyText,
  i: number,
) => {
  const { cut, sc, st } = env
  const { inDur, start, dur } = cut
  const [chunk, k] = [chunks[i], chunks.length]
  const alpha = presence(env, E.outCubic, 0.4, 0.7 * inDur + 0.2 + 0.12 * i)
  const y = ruleY + (1.5 + 1.95 * i) * small
  const left = x + (1 - alpha) * small
  const print = { font: styleFont(st, 'body'), track: 0.05, alpha }
  const note = `${flat(chunk)}\u3000${nonLatinReading(chunk) ?? fmtTime(start + (dur * i) / k)}`
  const line = i === k - 1 && wholeLine(cut)
  const whole = line ? `\u3000／\u3000${firstOf(flat(line), 24)}` : ''
  brush.label(markOf(env, i), left, y, { color: sc.accent, alpha })
  brush.label(brush.shortened(note + whole, w - 2.4 * small, print), left + 2.4 * small, y, print)
}

/** The page's number at its foot, and maybe a running head over a rule. */
const drawFolioAndHead = (env: DrawEnv<Annotated>, { x, small, ruled, brush }: BodyText) => {
  const { W, H, cut, sc } = env
  const fine = { size: 0.8 * small, alpha: 0.7 * presence(env, E.outCubic, 0.4, 0.2) }
  const folio = `— ${padNumber(7 * lineN(cut) + 3, 3)} —`
  brush.label(folio, W / 2, 0.955 * H, { ...fine, track: 0.2, align: 'center' })
  if (!cut.params.top) return
  const [right, y] = [W - x, 0.06 * H]
  brush.label(`NOTES  ${lineNo(cut)}`, right, y, { ...fine, track: 0.3, align: 'right' })
  brush.segs([[right - ruled, y + small, right, y + small]], sc.sub, 1, 0.6)
}

/**
 * The lyric as body text, a reference mark after each of its parts, and the notes at the foot of the page.
 */
export const footnote = layout<Annotated>({
  name: '脚注',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 22,
  enterBias: { blur: 1.3, type: 1.3, wipe: 1.2 },

  plan: (rng, { text, n }, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display', 'serif'])),
    chunks: wordwiseChunks(text, n <= 3 ? 1 : n <= 8 ? 2 : 3),
    marks: rng.pick(['num', 'kome', 'star']),
    align: rng.pick(['left', 'center', 'left'] as const),
    top: rng.chance(0.5), // a running head
  }),

  render(env) {
    const body = bodyTextOf(env)
    const { x, chunks, lyric, ruleY, ruled, brush } = body
    const drawn = { ...lyric }
    const shown = mainDraw(env, drawn)
    if (env.pass !== 'main') return shown

    brush.segs([[x, ruleY, x + ruled, ruleY]], env.sc.fg, Math.max(1.2, 0.0018 * shortSide(env)), 0.9)
    const glyphs = glyphPts(drawn) // as treatment and motion have left it
    for (const i of chunks.keys()) {
      drawReference(env, body, glyphs, i)
      drawFootnote(env, body, i)
    }
    drawFolioAndHead(env, body)
    return shown
  },
})

type Headword = {
  font: string
  variant: string
  pos: string
  page: number
  tabY: number
  mark: string
  seed: number
}

/** The type area of a dictionary's page, the headword in it, and where its definitions begin. */
const pageOf = (env: DrawEnv<Headword>) => {
  const { W, H, cut, sc, st } = env
  const { font, variant } = cut.params
  const port = isPort(env)
  const short = shortSide(env)
  const left = (port ? 0.08 : 0.1) * W
  const w = W - 2 * left - (port ? 0.04 : 0.03) * W
  const set = { text: cut.text, font, track: 0.02, lead: 1.1, color: sc.fg, align: 'left' } as const
  const room = port ? [0.84 * w, 0.26 * H] : [0.72 * w, 0.3 * H]
  const block = fittedLines(set, room[0], room[1], port ? 3 : 2, 0.17 * short)
  const { size } = block
  const lyric = { ...block, x: left + 0.62 * size, y: (variant === 'page' ? 0.44 : 0.4) * H }
  const { y0, y1 } = restBox(lyric)
  const lines = lyric.text.split('\n').map((text, i, { length }) => {
    return { y: lyric.y + (i - (length - 1) / 2) * 1.1 * size, w: widthOf({ ...lyric, text }) }
  })
  return {
    left,
    w,
    lyric,
    lines,
    top: y0,
    defTop: y1 + 0.45 * size,
    defSize: clamp(0.028 * short, 14, 36),
    small: smallSize(env),
    fine: Math.max(1, 0.0014 * short),
    brush: furniture(env, { font: styleFont(st, 'serif'), track: 0 }),
  }
}
type Page = ReturnType<typeof pageOf>

/** Faint copy above the headword and below its definitions. */
const drawOtherEntries = (env: DrawEnv<Headword>, { left, w, lyric, top, defTop, defSize, small }: Page) => {
  const { H, cut, sc, st } = env
  const { seed } = cut.params
  const there = presence(env, E.outCubic, 0.5)
  const size = clamp(0.02 * shortSide(env), 11, 24)
  const pitch = 1.8 * size
  const whole = flat(cut.lineText || cut.text)
  const text = whole + (wordSpaced(whole) ? ' — ' : '。')
  const copy = { text, font: styleFont(st, 'body'), size, color: sc.sub, alpha: 0.4 * there }
  const column = { x: left, w, pitch, reveal: there }
  const above = top - 0.55 * lyric.size - 1.6 * small
  const below = defTop + 4.4 * defSize
  const rowsAbove = Math.floor((above - 0.1 * H) / pitch)
  const rowsBelow = Math.floor((0.9 * H - below) / pitch)
  bodyRows(env, copy, { ...column, y: above - rowsAbove * pitch, rows: rowsAbove, seed })
  bodyRows(env, copy, { ...column, y: below + 0.5 * pitch, rows: rowsBelow, seed: seed + 31 })
}

/** A highlighter sweeps along the lower half of the headword, line after line. */
const drawHighlight = ({ cut, sc, lt, pOut }: DrawEnv, { lyric: { x, size }, lines, brush }: Page) => {
  const swept = E.inOutCubic(ramp(lt, 0.6 * cut.inDur, 0.5)) * (1 - E.outCubic(1.15 * pOut)) * lines.length
  const strokes = lines.map(({ y, w }, i): Rect => {
    return [x - 0.1 * size, y - 0.05 * size, (w + 0.2 * size) * clamp(swept - i), 0.5 * size]
  })
  brush.rects(strokes, sc.accent, 0.45)
}

/** The page's number and its guide word, over a rule. */
const drawRunningHead = (env: DrawEnv<Headword>, { left, w, small, fine, brush }: Page) => {
  const { H, cut, sc, st } = env
  const y = 0.055 * H
  const alpha = presence(env, E.outCubic, 0.4, 0.1)
  const guide = firstOf(nonLatinReading(cut.text) ?? flat(cut.text), 14)
  brush.label(padNumber(cut.params.page % 1000, 3), left, y, { font: styleFont(st, 'mono'), alpha })
  brush.label(`${firstOf(strip(cut.text), 1)}  ─  ${guide}`, left + w, y, { align: 'right', alpha })
  brush.segs([[left, y + 0.9 * small, left + w * alpha, y + 0.9 * small]], sc.sub, fine, 0.6)
}

/** A mark before the headword, and over it how it reads. */
const drawMarkAndReading = (env: DrawEnv<Headword>, { left, lyric, top, small, brush }: Page) => {
  const { cut, sc, st } = env
  const alpha = presence(env, E.outCubic, 0.35, 0.05)
  const bullet = { font: styleFont(st, 'body'), size: 0.32 * lyric.size, color: sc.accent, alpha }
  brush.label(cut.params.mark, left, top + 0.5 * lyric.size, { ...bullet, align: 'center' })
  const reading = nonLatinReading(cut.text)?.toLowerCase()
  if (reading) brush.label(reading, lyric.x, top - 1.2 * small, { size: 1.2 * small, track: 0.15, alpha })
}

/** The part of speech in a box behind the headword, or under its end where the margin is in the way. */
const drawPartOfSpeech = (env: DrawEnv<Headword>, { left, lyric, lines, small, fine, brush }: Page) => {
  const { W, cut, sc } = env
  const { pos } = cut.params
  const alpha = clamp(presence(env, E.outBack, 0.35, 0.7 * cut.inDur))
  const w = small * (1.25 * [...pos].length + 0.9)
  const last = lines[lines.length - 1]
  const beside = lyric.x + last.w + 0.3 * lyric.size
  const x = Math.min(beside, W - left - w)
  const y = last.y + (x < beside ? 0.75 * lyric.size : 0)
  brush.frames([[x, y - 0.85 * small, w, 1.7 * small, 0.3 * small]], sc.fg, 1.4 * fine, alpha)
  brush.label(pos, x + w / 2, y, { size: 1.1 * small, align: 'center', color: sc.fg, alpha })
}

/** Two numbered definitions slide in from the right. */
const drawDefinitions = (env: DrawEnv, { left, w, lyric, defTop, defSize: size, brush }: Page) => {
  const { cut, sc, st } = env
  const count = `${glyphCount(cut.text)}${hasLatin(cut.text) ? ' chars' : '字'}`
  const definitions = [
    deckCopy(cut) ?? `歌詞 第${kanjiNum(lineN(cut))}行。`,
    `${fmtTime(cut.start)} ─ ${fmtTime(cut.end)}\u3000${count}`,
  ]
  const number = { font: styleFont(st, 'mono'), size: 0.62 * size, color: sc.bg, align: 'center' } as const
  for (const [i, text] of definitions.entries()) {
    const alpha = presence(env, E.outCubic, 0.4, 0.8 * cut.inDur + 0.1 + 0.12 * i)
    const y = defTop + (0.8 + 1.7 * i) * size
    const [discX, textX] = [lyric.x + 0.45 * size, lyric.x + (2.4 - alpha) * size]
    const print = { size, color: sc.fg, alpha }
    brush.dots([[discX, y, 0.48 * size]], sc.fg, alpha)
    brush.label(String(i + 1), discX, y, { ...number, alpha })
    brush.label(brush.shortened(text, left + w - lyric.x - 1.4 * size, print), textX, y, print)
  }
}

/** A tab with the headword's first character slides in from the page's edge. */
const drawThumbIndex = (env: DrawEnv<Headword>, { fine, brush }: Page) => {
  const { W, H, cut, sc } = env
  const { font, tabY } = cut.params
  const out = presence(env, E.outExpo, 0.5, 0.15)
  if (out <= 0.01) return
  const [w, h] = [0.075 * shortSide(env), 0.16 * shortSide(env)]
  const tab = plateCol([sc.ink, sc.fg], sc)
  const [x, y] = [W - w * out, 0.1 * H + (0.8 * H - h) * tabY]
  brush.segs([[W - 1.05 * w, 0.04 * H, W - 1.05 * w, 0.96 * H]], sc.sub, fine, 0.35 * out)
  brush.rects([[x, y, w + 2, h]], tab)
  const letter = { font, size: 0.62 * w, color: textOnPlate(tab, sc), align: 'center' } as const
  brush.label(firstOf(strip(cut.text), 1), x + w / 2, y + h / 2, letter)
}

/**
 * The lyric as a dictionary's headword: how it reads, a part of speech, two definitions, and the page about
 * it.
 */
export const dictionary = layout<Headword>({
  name: '辞書',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 16,
  enterBias: { blur: 1.3, type: 1.3, wipe: 1.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    variant: rng.pick(['entry', 'page', 'page']), // alone, or with other copy above and below
    pos: rng.pick(['名', '連語', '感', '形動', '副']), // the part of speech
    page: rng.int(120, 1480),
    tabY: rng.range(0.2, 0.75), // the thumb index, down the page
    mark: rng.pick(['◆', '▼', '■']),
    seed: rng.int(1, 9999),
  }),

  render(env) {
    const page = pageOf(env)
    if (env.pass !== 'main') return mainDraw(env, page.lyric)
    if (env.cut.params.variant === 'page') {
      drawOtherEntries(env, page)
      drawHighlight(env, page)
    }
    drawRunningHead(env, page)
    drawMarkAndReading(env, page)
    const shown = mainDraw(env, { ...page.lyric })
    drawPartOfSpeech(env, page)
    drawDefinitions(env, page)
    drawThumbIndex(env, page)
    return shown
  },
})
