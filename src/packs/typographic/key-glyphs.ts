/** The lyric set around one of its glyphs. */
import type { DrawEnv, TextItem } from '../../contract'
import { E, lerp, padNumber } from '../../core'
import {
  accentOn,
  arrivalOf,
  fitted,
  presence,
  type Segment,
  shortSide,
  slotsOf,
  splitL,
  widthOf,
} from '../../kit'
import { partsAtSpacesOnly } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure, unionBB } from '../../text'
import { hair, keyIndex, noteBrush, noteSize } from './kit'

/** What stands before a part, the part itself, and what stands behind it. */
const partedAt = (parts: readonly string[], at: number, space = '') => ({
  before: parts.slice(0, at).join(space),
  key: parts[at] ?? '',
  after: parts.slice(at + 1).join(space),
})

/** English and Korean lyrics have a key word: their longest. */
const partedAtKey = (text: string, mode: string) => {
  if (!partsAtSpacesOnly(text)) {
    const slots = slotsOf(text)
    return partedAt(slots, keyIndex(slots, mode))
  }
  const words = text.trim().split(/\s+/)
  const lengths = words.map(glyphCount)
  return partedAt(words, lengths.indexOf(Math.max(...lengths)), ' ')
}

type KeySplit = { font: string; fs: string; mode: string; big: string; rule: boolean }

/** The key, huge, and the small blocks before and behind it, measured; (x, y) is the middle of the key. */
const splitOf = ({ W, H, cut, sc }: DrawEnv<KeySplit>) => {
  const { font, fs, mode } = cut.params
  const tall = W < H
  const { before, key, after } = partedAtKey(cut.text, mode)
  const most = tall ? Math.min(0.66 * W, 0.36 * H) : Math.min(0.64 * H, 0.34 * W)
  const glyph = fitted({ text: key || '?', font }, (tall ? 0.84 : 0.5) * W, Number.POSITIVE_INFINITY, most)
  const large = glyph.size
  const keyW = widthOf(glyph)
  const gap = 0.12 * large

  const set = { font: fs, track: 0.04, lead: 1.2 }
  const texts = [before, after].map((text) => splitL(text.trim(), tall ? 6 : 5))
  const count = Math.max(1, texts.filter(Boolean).length)
  const roomW = tall ? 0.84 * W : (0.9 * W - keyW - 2 * gap) / count
  const roomH = tall ? (0.86 * H - large) / 2 - gap : 0.62 * large
  const fitting = texts.filter(Boolean).map((text) => fitted({ text, ...set }, roomW, roomH).size)
  const size = Math.min(0.3 * large, ...fitting)

  // The row, or in a tall frame the column, stands in the middle as a whole.
  const blocks = texts.map((text, i) => {
    const it = { text, ...set, size, x: 0, y: 0, color: sc.fg, mi: 4 * i }
    const { w, h } = text ? measure(it) : { w: 0, h: 0 }
    return { it, w, h, length: text ? (tall ? h : w) + gap : 0 }
  })
  const off = (blocks[0].length - blocks[1].length) / 2
  const [x, y] = tall ? [W / 2, H / 2 + off] : [W / 2 + off, H / 2]
  return { tall, before, glyph, keyW, gap, blocks, x, y }
}
type Split = ReturnType<typeof splitOf>

/** One block stands at the key's upper left, the other at its lower right, each tied to it by a rule. */
const flanksOf = ({ W }: DrawEnv, { tall, glyph, keyW, gap, blocks, x, y }: Split) => {
  const large = glyph.size
  const reach = Math.min(0.42 * W, Math.max(keyW, ...blocks.map(({ w }) => w)) / 2)
  const flanks = blocks.map(({ it, w, h }, i) => {
    const side = i ? 1 : -1
    if (tall) {
      const at = { x: x + side * reach, y: y + side * (large / 2 + gap + h / 2) }
      const tie = { from: at.x, to: at.x - side * Math.max(w, keyW), y: y + (side * (large + gap)) / 2 }
      return { it: { ...it, ...at, align: i ? 'right' : 'left' } as const, tie }
    }
    const at = { x: x + side * (keyW / 2 + gap), y: y + side * (0.46 * large - h / 2) }
    const level = at.y - side * (h / 2 + 0.35 * it.size)
    const tie = { from: at.x + side * w, to: x - (side * keyW) / 2, y: level }
    return { it: { ...it, ...at, align: i ? 'left' : 'right' } as const, tie }
  })
  return flanks.filter(({ it }) => it.text)
}

/** The key glyph huge, and the rest of the lyric small on either side of it, tied to it by thin rules. */
export const tyKeySplit = layout<KeySplit>({
  name: '大字挟み',
  tags: ['editorial', 'graphic', 'emotional'],
  w: 1.1,
  fits: (n) => n >= 2 && n <= 16,
  emph: 1.4,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])), // of the key
    fs: rng.pick(fontsOf(style, ['serif', 'body', 'display'])),
    mode: rng.pick(['kanji', 'kanji', 'mid']), // which glyph is the key
    big: rng.pick(['fill', 'fill', 'accent', 'outline']),
    rule: rng.chance(0.75),
  }),

  buildUp: (env) => arrivalOf(env, partedAtKey(env.cut.text, env.cut.params.mode).after ? 4 : 2),

  render(env) {
    const { cut, sc } = env
    const { big, rule } = cut.params
    const split = splitOf(env)
    const { tall, before, glyph, keyW, x, y } = split
    const large = glyph.size
    const flanks = flanksOf(env, split)

    const brush = noteBrush(env)
    if (rule) {
      const drawn = presence(env, E.outCubic, 0.6, 0.2)
      const rules = flanks.map(({ tie }): Segment => [tie.from, tie.y, lerp(tie.from, tie.to, drawn), tie.y])
      brush.segs(rules, sc.sub, hair(env), 0.7)
    }
    const outline = { fill: false, stroke: Math.max(1.5, 0.014 * large), strokeColor: sc.fg }
    const look = { color: big === 'accent' ? accentOn(sc) : sc.fg, ...(big === 'outline' ? outline : {}) }
    let union = mainDraw(env, { ...glyph, x, y, ...look, mi: 2 })
    for (const { it } of flanks) union = unionBB(union, mainDraw(env, it))

    const note = noteSize(env)
    const place = `${padNumber(glyphCount(before) + 1)} / ${padNumber(glyphCount(cut.text))}`
    const below = y + 0.56 * large - (tall ? note : 0) // there the rule runs under it
    const alpha = presence(env, E.outCubic, 0.3, 0.3)
    brush.label(place, x - keyW / 2, below, { size: 0.9 * note, alpha })
    return union
  },
})

/**
 * The lyric crosses itself: read across and read down, it shares its key glyph, which a thin circle marks.
 */
export const tyCross = layout({
  name: '十字組',
  tags: ['graphic', 'editorial'],
  w: 0.9,
  fits: (n) => n >= 3 && n <= 11,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    mode: rng.pick(['kanji', 'mid', 'mid']), // which glyph is the key
    rules: rng.chance(0.8),
    key: rng.pick(['accent', 'accent', 'fg']),
  }),

  buildUp: (env) => arrivalOf(env, 4),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, mode, rules, key: colour } = cut.params
    const slots = slotsOf(cut.text)
    if (!slots.length) return null
    const at = keyIndex(slots, mode)
    // The arms keep a space next to the key: without it two words would run together.
    const { before, key, after } = partedAt(slots, at)

    // The arms in em, from the middle of the key.
    const set = { font, track: 0.08, x: 0, y: 0, size: 100 }
    const gap = 0.14
    const across = (text: string) => (text ? measure({ ...set, text }).w / 100 : 0)
    const down = (text: string) => (text ? measure({ ...set, text, vertical: true }).h / 100 : 0)
    const halfKey = across(key) / 2
    const arm = (length: number, half: number) => half + (length && gap + length)
    const [left, right] = [before, after].map((text) => arm(across(text), halfKey))
    const [up, low] = [before, after].map((text) => arm(down(text), 0.5))
    const size = Math.min((0.86 * W) / (left + right), (0.86 * H) / (up + low), 0.2 * shortSide(env))
    const x = W / 2 + ((left - right) / 2) * size
    const y = H / 2 + ((up - low) / 2) * size

    const brush = noteBrush(env)
    const drawn = presence(env, E.outExpo, 0.7, 0.1)
    if (rules) {
      const lines = [
        [x - drawn * W, y, x + drawn * W, y],
        [x, y - drawn * H, x, y + drawn * H],
      ] as const
      brush.segs(drawn > 0 ? lines : [], sc.sub, hair(env), 0.28)
      brush.rings([[x, y, 0.78 * size * (0.6 + 0.4 * drawn)]], sc.sub, hair(env), 0.5 * drawn)
    }

    const item = { ...set, size, x, y, color: sc.fg }
    const beside = (halfKey + gap) * size
    const beyond = (text: string) => (0.5 + gap + down(text) / 2) * size
    const vertical = true
    const items: TextItem[] = [
      { ...item, text: before, x: x - beside, align: 'right' },
      { ...item, text: key, color: colour === 'accent' ? accentOn(sc) : sc.fg },
      { ...item, text: after, x: x + beside, align: 'left' },
      { ...item, text: before, vertical, y: y - beyond(before) },
      { ...item, text: after, vertical, y: y + beyond(after) },
    ]
    const boxes = items.map((it, mi) => (it.text ? mainDraw(env, { ...it, mi }) : null))

    const number = padNumber(at + 1)
    const alpha = presence(env, E.outCubic, 0.3, 0.35)
    const note = { size: 0.9 * noteSize(env), alpha }
    brush.label(`${number}×${number}`, x + 0.62 * size, y - 0.62 * size, note)
    return boxes.reduce(unionBB, null)
  },
})
