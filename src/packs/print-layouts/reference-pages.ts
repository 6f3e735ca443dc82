/** The lyric on a page that explains it: with footnotes, or as a headword in a dictionary. */
import { clamp, E, fmtTime, padNumber, wordSpaced } from '../../core'
import {
  accentOn,
  flat,
  furniture,
  glyphPts,
  isPort,
  nonLatinReading,
  plateCol,
  presence,
  type Rect,
  ramp,
  remaining,
  restBox,
  shortSide,
  smallSize,
  splitK,
  strip,
  styleFont,
  textOnPlate,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount } from '../../text'
import { deckCopy, fittedLines, kanjiNum, lineN, lineNo } from './kit'
import { bodyRows } from './ornaments'

const NOTE_MARKS: Record<string, string> = { num: '', kome: '※', star: '*' }

/**
 * The lyric as body text, a reference mark after each of its parts, and the notes at the foot of the page.
 */
export const footnote = layout({
  name: '脚注',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 22,
  enterBias: { blur: 1.3, type: 1.3, wipe: 1.2 },

  plan: (rng, { text, n }, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display', 'serif'])),
    chunks: splitK(text, n <= 3 ? 1 : n <= 8 ? 2 : 3),
    marks: rng.pick(['num', 'kome', 'star']),
    align: rng.pick(['left', 'center', 'left'] as const),
    top: rng.chance(0.5), // a running head
  }),

  render(env) {
    const { W, H, cut, sc, st, lt } = env
    const { font, marks, align, top } = cut.params
    const { inDur, start, dur, lineText } = cut
    const chunks = cut.params.chunks.filter(Boolean)
    const k = chunks.length
    const port = isPort(env)
    const small = smallSize(env)
    const x = 0.09 * W
    const w = W - 2 * x
    const notesH = (1.95 * k + 2.2) * small
    const [textTop, textBottom] = [0.12 * H, 0.9 * H - notesH]

    const set = { text: flat(cut.text), font, lead: 1.25, track: 0.03, color: sc.fg, align }
    const room = [(port ? 0.95 : 0.88) * w, 0.8 * (textBottom - textTop)]
    const block = fittedLines(set, room[0], room[1], port ? 5 : 3, 0.17 * shortSide(env))
    const lyric = { ...block, x: align === 'left' ? x : W / 2, y: (textTop + textBottom) / 2 }
    const glyphs = glyphPts(lyric)
    const shown = mainDraw(env, { ...lyric })
    if (env.pass !== 'main') return shown

    const accent = accentOn(sc, 2.4)
    const brush = furniture(env, { size: 1.15 * small, track: 0 })
    const size = Math.max(1.05 * small, 0.3 * lyric.size)
    const ruleY = 0.96 * H - notesH + small
    const ruled = Math.min(0.32 * w, 0.5 * shortSide(env)) * presence(env, E.inOutCubic, 0.5, 0.6 * inDur)
    brush.segs([[x, ruleY, x + ruled, ruleY]], sc.fg, Math.max(1.2, 0.0018 * shortSide(env)), 0.9)

    let end = 0
    for (const [i, chunk] of chunks.entries()) {
      end += glyphCount(chunk)
      const mark = `${NOTE_MARKS[marks]}${i + 1}`
      const last = glyphs[Math.min(end, glyphs.length) - 1]
      const popped = E.outBack(ramp(lt, 0.7 * inDur + 0.12 + 0.14 * i, 0.25), 2.2) * remaining(env)
      if (last && popped > 0) {
        const above = glyphs[end]?.li === last.li ? 0.62 : 0.42 // clear of the next glyph
        const [markX, markY] = [last.x + last.w / 2, last.y - above * lyric.size]
        brush.label(mark, markX, markY, { size: size * popped, color: accent })
      }

      const alpha = presence(env, E.outCubic, 0.4, 0.7 * inDur + 0.2 + 0.12 * i)
      const y = ruleY + (1.5 + 1.95 * i) * small
      const left = x + (1 - alpha) * small
      const print = { font: styleFont(st, 'body'), track: 0.05, alpha }
      const note = `${flat(chunk)}\u3000${nonLatinReading(chunk) ?? fmtTime(start + (dur * i) / k)}`
      const whole =
        i === k - 1 && strip(lineText) !== strip(cut.text) ? `\u3000／\u3000${flat(lineText)}` : ''
      brush.label(mark, left, y, { color: accent, alpha })
      brush.label(brush.shortened(note + whole, w - 2.4 * small, print), left + 2.4 * small, y, print)
    }

    const fine = { size: 0.8 * small, alpha: 0.7 * presence(env, E.outCubic, 0.4, 0.2) }
    const folio = `— ${padNumber(7 * lineN(cut) + 3, 3)} —`
    brush.label(folio, W / 2, 0.955 * H, { ...fine, track: 0.2, align: 'center' })
    if (top) {
      const [headX, headY] = [W - x, 0.06 * H]
      brush.label(`NOTES  ${lineNo(cut)}`, headX, headY, { ...fine, track: 0.3, align: 'right' })
      brush.segs([[headX - ruled, headY + small, headX, headY + small]], sc.sub, 1, 0.6)
    }
    return shown
  },
})

/**
 * The lyric as a dictionary's headword: how it reads, a part of speech, two definitions, and the page about
 * it.
 */
export const dictionary = layout({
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
    const { W, H, cut, sc, st, pOut } = env
    const { font, variant, pos, page, tabY, mark, seed } = cut.params
    const { inDur, start, end } = cut
    const port = isPort(env)
    const short = shortSide(env)
    const small = smallSize(env)
    const fine = Math.max(1, 0.0014 * short)
    const left = (port ? 0.08 : 0.1) * W
    const w = W - 2 * left - (port ? 0.04 : 0.03) * W
    const full = variant === 'page'
    const latin = wordSpaced(cut.text)

    const set = { text: cut.text, font, track: 0.02, lead: 1.1, color: sc.fg, align: 'left' } as const
    const room = port ? [0.84 * w, 0.26 * H] : [0.72 * w, 0.3 * H]
    const block = fittedLines(set, room[0], room[1], port ? 3 : 2, 0.17 * short)
    const { size } = block
    const lyric = { ...block, x: left + 0.62 * size, y: (full ? 0.44 : 0.4) * H }
    const { y0, y1 } = restBox(lyric)
    const defSize = clamp(0.028 * short, 14, 36)
    const defTop = y1 + 0.45 * size

    if (env.pass === 'main') {
      const brush = furniture(env, { font: styleFont(st, 'serif'), track: 0 })
      const accent = accentOn(sc, 2.4)
      const lines = lyric.text.split('\n')
      const lineAt = (i: number) => lyric.y + (i - (lines.length - 1) / 2) * 1.1 * size
      const widths = lines.map((text) => widthOf({ ...lyric, text }))
      const whole = flat(cut.lineText || cut.text)
      const reading = nonLatinReading(cut.text)

      if (full) {
        const there = presence(env, E.outCubic, 0.5)
        const copySize = clamp(0.02 * short, 11, 24)
        const pitch = 1.8 * copySize
        const text = whole + (wordSpaced(whole) ? ' — ' : '。')
        const copy = { text, font: styleFont(st, 'body'), size: copySize, color: sc.sub, alpha: 0.4 * there }
        const column = { x: left, w, pitch, reveal: there }
        const above = y0 - 0.55 * size - 1.6 * small
        const below = defTop + 4.4 * defSize
        const rowsAbove = Math.floor((above - 0.1 * H) / pitch)
        const rowsBelow = Math.floor((0.9 * H - below) / pitch)
        bodyRows(env, copy, { ...column, y: above - rowsAbove * pitch, rows: rowsAbove, seed })
        bodyRows(env, copy, { ...column, y: below + 0.5 * pitch, rows: rowsBelow, seed: seed + 31 })

        const swept =
          E.inOutCubic(ramp(env.lt, 0.6 * inDur, 0.5)) * (1 - E.outCubic(1.15 * pOut)) * lines.length
        const strokes = widths.map((width, i): Rect => {
          return [
            lyric.x - 0.1 * size,
            lineAt(i) + 0.05 * size,
            (width + 0.2 * size) * clamp(swept - i),
            0.5 * size,
          ]
        })
        brush.rects(strokes, sc.accent, 0.45)
      }

      const headY = 0.055 * H
      const headed = presence(env, E.outCubic, 0.4, 0.1)
      const initial = [...strip(cut.text)][0] ?? ''
      const guide = `${initial}  ─  ${[...(reading ?? flat(cut.text))].slice(0, 14).join('')}`
      brush.label(padNumber(page % 1000, 3), left, headY, { font: styleFont(st, 'mono'), alpha: headed })
      brush.label(guide, left + w, headY, { align: 'right', alpha: headed })
      brush.segs([[left, headY + 0.9 * small, left + w * headed, headY + 0.9 * small]], sc.sub, fine, 0.6)

      const marked = presence(env, E.outCubic, 0.35, 0.05)
      const bullet = {
        font: styleFont(st, 'body'),
        size: 0.32 * size,
        align: 'center',
        color: accent,
      } as const
      brush.label(mark, left, y0 + 0.5 * size, { ...bullet, alpha: marked })
      const spoken = { size: 1.2 * small, track: 0.15, alpha: marked }
      if (reading) brush.label(reading.toLowerCase(), lyric.x, y0 - 1.2 * small, spoken)

      const boxed = clamp(presence(env, E.outBack, 0.35, 0.7 * inDur))
      const posW = small * (1.25 * [...pos].length + 0.9)
      const last = lines.length - 1
      const beside = lyric.x + widths[last] + 0.3 * size
      const posX = Math.min(beside, W - left - posW)
      const posY = lineAt(last) + (posX < beside ? 0.75 * size : 0)
      const frame = [posX, posY - 0.85 * small, posW, 1.7 * small, 0.3 * small] as const
      brush.frames([frame], sc.fg, 1.4 * fine, boxed)
      const speech = { size: 1.1 * small, align: 'center', color: sc.fg, alpha: boxed } as const
      brush.label(pos, posX + posW / 2, posY, speech)

      const count = `${glyphCount(cut.text)}${latin ? ' chars' : '字'}`
      const definitions = [
        deckCopy(cut) ?? `歌詞 第${kanjiNum(lineN(cut))}行。`,
        `${fmtTime(start)} ─ ${fmtTime(end)}\u3000${count}`,
      ]
      for (const [i, text] of definitions.entries()) {
        const alpha = presence(env, E.outCubic, 0.4, 0.8 * inDur + 0.1 + 0.12 * i)
        const y = defTop + (0.8 + 1.7 * i) * defSize
        const [discX, textX] = [lyric.x + 0.45 * defSize, lyric.x + (2.4 - alpha) * defSize]
        const number = {
          font: styleFont(st, 'mono'),
          size: 0.62 * defSize,
          color: sc.bg,
          align: 'center',
        } as const
        const print = { size: defSize, color: sc.fg, alpha }
        brush.dots([[discX, y, 0.48 * defSize]], sc.fg, alpha)
        brush.label(String(i + 1), discX, y, { ...number, alpha })
        brush.label(brush.shortened(text, left + w - lyric.x - 1.4 * defSize, print), textX, y, print)
      }

      const [tabW, tabH] = [0.075 * short, 0.16 * short]
      const tab = plateCol([sc.ink, sc.fg], sc)
      const out = presence(env, E.outExpo, 0.5, 0.15)
      const [tabX, tabTop] = [W - tabW * out, 0.1 * H + (0.8 * H - tabH) * tabY]
      brush.segs([[W - 1.05 * tabW, 0.04 * H, W - 1.05 * tabW, 0.96 * H]], sc.sub, fine, 0.35 * out)
      brush.rects([[tabX, tabTop, tabW + 2, tabH]], tab)
      const letter = { font, size: 0.62 * tabW, color: textOnPlate(tab, sc), align: 'center' } as const
      if (out > 0) brush.label(initial, tabX + tabW / 2, tabTop + tabH / 2, letter)
    }
    return mainDraw(env, lyric)
  },
})
