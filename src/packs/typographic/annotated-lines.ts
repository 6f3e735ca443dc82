/** The lyric as a proof sheet: readings over its glyphs, rules under its lines, and everything numbered. */
import type { BBox, DrawEnv, Point } from '../../contract'
import { E, isHira, isKanji, isKata, padNumber, romaji } from '../../core'
import { accentOn, arrivalOf, fitted, glyphPts, mainLines, presence, type Segment, splitL } from '../../kit'
import { partsAtSpacesOnly } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { groupLines, hair, kanjiEnd, keyIndex, noteBrush, noteSize, spacedWords } from './kit'

/** Over each kana stands how it is read, over each kanji a bracket; under the glyphs their numbers. */
export const tyRuby = layout({
  name: 'ルビ振り',
  tags: ['editorial', 'calm', 'emotional'],
  w: 1,
  fits: (n) => n >= 1 && n <= 14,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    idx: rng.chance(0.7), // the numbers
    up: rng.chance(0.5), // readings in capitals
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, idx, up } = cut.params
    // The wide line spacing makes room for the notes: brackets reach about 0.79 of the size above
    // a glyph's middle, numbers stand about 0.76 below it.
    const set = { text: mainLines(env, cut.text, 9, 5), font, track: 0.16, lead: 2 }
    const sized = fitted(set, 0.84 * W, 0.62 * H, Math.min(0.2 * H, 0.24 * W))
    const { size } = sized
    const lyric = { ...sized, x: W / 2, y: H / 2 + 0.1 * size, color: sc.fg }
    const glyphs = glyphPts(lyric)
    // The lyric is drawn in every pass, the notes below in the main one only. The box returned is
    // that of the lyric, without its notes.
    const box = mainDraw(env, lyric)

    const ruby = Math.max(10, 0.3 * size)
    for (const { ch, x, y, w, i } of env.pass === 'main' ? glyphs : []) {
      // The last argument grows with the glyph's index, so the notes come in one after another
      // along the text.
      const brush = noteBrush(env).fainter(presence(env, E.outCubic, 0.3, 0.18 + 0.045 * i))
      if (!brush.a) continue
      const above = y - 0.74 * size
      const reading = isHira(ch) || isKata(ch) ? romaji(ch) : null
      if (reading) {
        const print = { size: ruby, track: 0.02, align: 'center' } as const
        // Shrinks a reading that is too wide for its glyph, but never enlarges one: at a width of
        // 100, a reading 140 wide gets 105 / 140 = 0.75 of the usual size.
        const fit = Math.min(1, (1.05 * w) / brush.widthOf(reading, print))
        const text = up ? reading.toUpperCase() : reading
        // The reading starts half its height lower and rises into place as the brush gains
        // strength.
        brush.label(text, x, above + 0.5 * ruby * (1 - brush.a), { ...print, size: ruby * fit })
      } else if (isKanji(ch)) {
        // The bracket opens from its middle: at half strength, over a glyph 80 wide, it reaches 20
        // to either side.
        const half = 0.5 * w * brush.a
        const [foot, head] = [above + 0.2 * ruby, above - 0.15 * ruby]
        const bracket: Point[] = [
          [x - half, foot],
          [x - half, head],
          [x + half, head],
          [x + half, foot],
        ]
        brush.stroke(bracket, accentOn(sc), Math.max(1.2, 1.2 * hair(env)))
      }
      if (idx) {
        const below = y + 0.72 * size
        brush.segs([[x, below - 0.55 * ruby, x, below - 0.2 * ruby]], sc.sub, hair(env), 0.6)
        const print = { size: 0.72 * ruby, track: 0, align: 'center', alpha: 0.75 } as const
        brush.label(padNumber(i + 1), x, below + 0.12 * ruby, print)
      }
    }
    return box
  },
})

/** `count` lines or a few more; in a tall frame short ones. */
const linesToRule = ({ W, H, cut }: DrawEnv, count: number): string[] => {
  const text = cut.text.trim()
  const tall = W < H
  if (partsAtSpacesOnly(text)) {
    const words = spacedWords(text)
    return groupLines(words, Math.min(words.length, tall ? 4 : count))
  }
  const n = glyphCount(text)
  // Four glyphs or fewer stay on one line. In a wide frame 18 glyphs for 2 lines ask for 9 each; 6
  // for 3 would ask for 2, which is raised to 4.
  return n <= 4 ? [text] : splitL(text, tall ? 4 : Math.max(4, Math.ceil(n / count))).split('\n')
}

/** The lyric on lines ruled across the frame and numbered, with a heavy bar under its key word. */
export const tyBaseline = layout({
  name: '罫線組',
  tags: ['editorial', 'calm', 'graphic'],
  w: 1.1,
  fits: (n) => n >= 2 && n <= 18,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display', 'body'])),
    nl: rng.pick([2, 3, 3]), // lines wanted
    key: rng.chance(0.8), // the bar
    right: rng.chance(0.5), // each line's number of glyphs
  }),

  // Has to break the lyric with the same `nl` as the drawing does, since the last line is drawn
  // with `mi` 4 * (lines - 1): for three lines, 8.
  buildUp: (env) => arrivalOf(env, 4 * (linesToRule(env, env.cut.params.nl).length - 1)),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, nl, key, right } = cut.params
    const tall = W < H
    const lines = linesToRule(env, nl) // all of them: written with many spaces, a lyric takes more than six
    const pitch = 1.62
    const set = { font, track: 0.04, align: 'left', color: sc.fg } as const
    // Besides its cap, the size must let all lines fit 0.7 of the height: at a height of 1080 in a
    // wide frame, three lines allow 756 / 1.62 / 3, about 156, which is under the cap of 173.
    const most = Math.min((0.7 * H) / pitch / lines.length, tall ? 0.17 * W : 0.16 * H)
    const room = (tall ? 0.76 : 0.74) * W
    const fitting = lines.map((text) => fitted({ text, ...set }, room, Number.POSITIVE_INFINITY).size)
    // One size for all lines, set by the one that needs the smallest, so that the rules stay
    // evenly spaced.
    const size = Math.min(most, ...fitting)

    // The key word is sought in the joined lines, so `first` and `end` count characters of the
    // whole lyric, not of a line.
    const all = [...lines.join('')]
    const first = keyIndex(all)
    const end = Math.max(first + 1, kanjiEnd(all, first))

    const margin = 0.06 * W
    const brush = noteBrush(env)
    const note = { size: 0.9 * noteSize(env) }
    let before = 0 // characters in the lines above
    let union: BBox | null = null
    for (const [li, line] of lines.entries()) {
      const y = H / 2 + (li - (lines.length - 1) / 2) * pitch * size
      const base = y + 0.6 * size
      const drawn = presence(env, E.outExpo, 0.6, 0.1 * li)
      const rule: Segment = [margin, base, margin + (W - 2 * margin) * drawn, base]
      brush.segs([rule], sc.sub, hair(env), 0.55)
      const noteY = y + 0.2 * size
      brush.label(padNumber(li + 1), margin, noteY, { ...note, alpha: drawn })
      const count = { ...note, align: 'right', alpha: 0.8 * drawn } as const
      if (right) brush.label(String(glyphCount(line)), W - margin, noteY, count)

      const item = { ...set, text: line, size, x: (tall ? 0.16 : 0.14) * W, y }
      const glyphs = glyphPts(item)
      union = unionBB(union, mainDraw(env, { ...item, mi: 4 * li }))

      // Turns places in the lyric into places in this line: a key word from 5 up to 7, with 4
      // characters above, covers `ci` 1 and 2.
      const run = glyphs.filter(({ ci }) => ci >= first - before && ci < end - before)
      // Only the line in which the key word begins gets a bar; what runs over into the next one
      // stays unmarked.
      if (key && first >= before && run.length) {
        const x = run[0].x - run[0].w / 2
        const last = run[run.length - 1]
        const w = (last.x + last.w / 2 - x) * presence(env, E.outExpo, 0.45, 0.35 + 0.1 * li)
        // The bar lies across the rule: at size 100 it starts 3.5 above it and is 7 high.
        brush.rects([[x, base - Math.max(2, 0.035 * size), w, Math.max(3, 0.07 * size)]], accentOn(sc))
      }
      // Counted by code points, as `all` is, and only after the bar has used the old value.
      before += [...line].length
    }
    return union
  },
})
