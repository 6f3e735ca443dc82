/** Marks that belong to single letters, or to the lyric as a whole. Lengths are shares of the text's size. */
import type { DrawEnv, Glyph, LyricItem, Point } from '../../contract'
import { clamp, contrast, E, fitContrast, h, isKanji, isKata, isPunct, r, rr, rs } from '../../core'
import {
  accentFor,
  addPost,
  addPre,
  alive,
  best,
  clipped,
  firstOK,
  glyphList,
  isBlank,
  isSingle,
  linePoint,
  lineSpans,
  markCol,
  placed,
  ramp,
  remaining,
  strip,
  textOn,
  toL,
  withFx,
} from '../../kit'
import { resizeText } from '../../motion'
import { treat } from '../../recipe'
import { measured } from '../../text'
import { isPlated, toldApart } from './kit'

/** How far the mark of letter i is there: they pop up one after another, and go in the same order. */
const popped = (
  { lt, pOut }: DrawEnv,
  { delay }: LyricItem,
  i: number,
  { apart, length, over }: { apart: number; length: number; over: number },
) =>
  E.outBack(clamp((lt - delay - apart * i) / length), over) *
  (1 - E.inCubic(1.4 * pOut - Math.min(0.4, 0.03 * i)))

/** In each pass, the item that was drawn last. */
const latest = new WeakMap<DrawEnv, LyricItem>()

/**
 * Where every letter is an item, the mark of one lies over the letter before. Call this for each of them;
 * what it gives is for hooks, and tells where that letter stands in the item's space if it is within reach.
 */
const letterBefore = (env: DrawEnv, it: LyricItem): ((reach: number) => Point | null) => {
  const before = latest.get(env)
  latest.set(env, it)
  return (reach) => {
    if (!before || !isSingle(env, it)) return null
    const place = toL(it, before.x, before.y)
    const apart = Math.hypot(...place)
    return apart > 0 && apart < reach ? place : null // at 0, each is drawn in a group of its own
  }
}

/** Every letter shrinks into a ring of its own, or a disc. */
export const circled = treat({
  name: '丸囲み',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.6,
  plan: (rng) => ({
    v: rng.pick(['ring', 'ring', 'disc']),
    k: rng.range(0.68, 0.74), // the letter's scale
  }),
  apply(env, it, { v, k }) {
    if (!alive(it) || isPlated(env, it)) return
    const { sc } = env
    const text = it.color
    const disc = v === 'disc'
    const shows = (c: string) => contrast(c, sc.bg) >= 2 && contrast(c, text) >= 1.3
    const mark = disc ? firstOK([sc.accent, sc.accent2, sc.ink, sc.fg], shows, sc.fg) : markCol(sc, text)
    const color = disc ? textOn(mark, text, sc) : text
    const neighbour = letterBefore(env, it)
    const grown = (i: number) => popped(env, it, i, { apart: 0.04, length: 0.26, over: 1.6 })
    it.charFns.push((i, g) => {
      if (isPunct(g.ch)) return null
      const onDisc = disc && grown(i) > 0.55
      return onDisc ? { s: k, color: color !== text ? color : undefined, plate: mark } : { s: k }
    })
    addPre(it, () =>
      withFx(env, it, (layer) => {
        const { size, sx, sy, alpha } = it
        for (const { g, x, y, w, s, a } of glyphList(it)) {
          const q = grown(g.i)
          if (isPunct(g.ch) || q <= 0.01) continue
          // The marks don't shrink with the letters.
          const radius = 0.49 * size * Math.min(sx, sy) * (s / k) * q
          const draw = () =>
            disc
              ? layer.circle(x, y, radius, mark, null, 0, alpha * a)
              : layer.circle(x, y, 0.97 * radius, null, mark, Math.max(1.5, 0.045 * size), alpha * a)
          // The disc of a narrow letter would hide the letter before: it begins where its own does.
          const hides = disc && w < 0.9 * size * sx && neighbour(radius + 0.3 * size)
          if (hides) clipped(layer.ctx, x - (w * s) / k / 2, y - radius, 2 * radius, 2 * radius, draw)
          else draw()
        }
      }),
    )
  },
})

/** Passes in which the whole lyric has its brackets: letters that it also shows in have none. */
const quoted = new WeakSet<DrawEnv>()

interface Brackets {
  opens: boolean
  closes: boolean
  double: boolean
  /** The width of their stroke. */
  k: number
  colour: string
  /** How far they are written, from 0 to 1. */
  drawn: number
}

/** Corner brackets before the item's first line and after its last, in the item's space. */
const drawBrackets = (env: DrawEnv, it: LyricItem, { opens, closes, double, k, colour, drawn }: Brackets) => {
  const { vertical } = it
  const lines = lineSpans(it)
  const [first, last] = [lines[0], lines[lines.length - 1]]
  if (!first) return
  const em = it.size * Math.min(it.sx, it.sy)
  const width = Math.max(1.5, k * em)
  const [arm, leg] = [0.36 * em, 0.74 * em]
  /**
   * From the end of the arm round the corner and down the leg; a closing one, with -1, is turned about.
   */
  const bracket = ([x, y]: Point, way: number) => {
    const ends: Point[] = vertical
      ? [
          [x, y + way * arm],
          [x, y],
          [x - way * leg, y],
        ]
      : [
          [x + way * arm, y],
          [x, y],
          [x, y + way * leg],
        ]
    env.polyPartial(ends, drawn, colour, width, it.alpha, false)
  }
  for (const off of double ? [0, -2.2 * width] : [0]) {
    const along = 0.3 * em + off
    const aside = (0.52 * em + off) * (vertical ? 1 : -1)
    if (opens) bracket(linePoint(vertical, first.a0 - along, first.c + aside), 1)
    if (closes) bracket(linePoint(vertical, last.a1 + along, last.c - aside), -1)
  }
}

/** Corner brackets open and close the lyric, whether it stands in one item, in lines or letter by letter. */
export const bracketsQuote = treat({
  name: 'かぎ括弧',
  tags: ['editorial', 'emotional', 'calm'],
  w: 0.6,
  plan: (rng) => ({ v: rng.pick(['single', 'single', 'double']), k: rng.range(0.05, 0.065) }),
  apply(env, it, { v, k }) {
    if (!alive(it)) return
    const { W, H, cut, lt, sc } = env
    const [whole, own] = [strip(cut.text), strip(it.text)]
    if (!own) return
    let [opens, closes] = [whole.startsWith(own), whole.endsWith(own)]
    if (own === whole) quoted.add(env)
    else if ([...own].length === 1) {
      opens &&= !quoted.has(env) && it.mi === 0
      closes &&= !quoted.has(env) && it.mi === [...whole].length - 1
    }
    if (!opens && !closes) return

    const { vertical } = it
    const length = measured(it)[vertical ? 'h' : 'w']
    const room = length + 1.1 * it.size
    const most = 0.92 * (vertical ? H : W)
    if (room > most && length < 1.05 * most) resizeText(it, Math.max(0.72, most / room))
    const colour = markCol(sc, it.color)
    const drawn = E.outCubic(ramp(lt, it.delay + 0.45 * cut.inDur, 0.35)) * remaining(env)
    if (drawn <= 0.01) return
    addPost(it, () =>
      withFx(env, it, (layer) =>
        drawBrackets(layer, it, { opens, closes, double: v === 'double', k, colour, drawn }),
      ),
    )
  },
})

/** Passes in which the lyric has its one marked letter. */
const spotted = new WeakSet<DrawEnv>()

interface SpotPlate {
  under: LyricItem
  colour: string
  /** From the letter's middle. */
  reach: number
}

/** In each pass, the plate of a marked letter that is an item of its own. */
const plates = new WeakMap<DrawEnv, SpotPlate>()

/** A later letter in the plate's colour would be lost on it: there, it takes that of the marked item. */
const setOffPlate = (env: DrawEnv, it: LyricItem) => {
  const plate = plates.get(env)
  if (!plate) return
  const { under, colour, reach } = plate
  const { w, h: high } = measured(it)
  const [dx, dy] = [Math.abs(it.x - under.x), Math.abs(it.y - under.y)]
  const toEdge = Math.hypot(Math.max(0, dx - w / 2), Math.max(0, dy - high / 2))
  const lost = isSingle(env, it) && dx + dy > 0 && toEdge < reach && contrast(it.color, colour) < 1.4
  if (lost) it.color = under.color
}

/** The letter at a place of the list: a kanji where there is any, else katakana. */
const letterAt = <G extends { ch: string }>(letters: readonly G[], place: number): G | undefined => {
  const found = [isKanji, isKata].map((test) => letters.filter(({ ch }) => test(ch)))
  const list = found.find(({ length }) => length) ?? letters
  return list[Math.floor(place * list.length) % list.length]
}

/**
 * The one letter to be marked, if it is in this item. A letter that is an item is told by its place in the
 * lyric.
 */
const spotIn = ({ cut }: DrawEnv, it: LyricItem, place: number): Glyph | undefined => {
  const letters = measured(it).lay.filter(({ ch }) => !isBlank(ch) && !isPunct(ch))
  if (letters.length !== 1) return letterAt(letters, place)
  const lyric = [...strip(cut.text)].map((ch, i) => ({ ch, i })).filter(({ ch }) => !isPunct(ch))
  const found = letterAt(lyric, place)
  return found?.i === it.mi && found?.ch === letters[0].ch ? letters[0] : undefined
}

/** One letter of the lyric stands on a disc, a square or a diamond. */
export const spotChar = treat({
  name: '一字マーク',
  tags: ['pop', 'graphic', 'editorial', 'emotional'],
  w: 0.7,
  plan: (rng) => ({
    v: rng.pick(['disc', 'disc', 'square', 'diamond']),
    k: rng.range(1.06, 1.14), // the letter's scale
    r: rng.range(0, 1), // which letter
  }),
  apply(env, it, { v, k, r: place }) {
    if (!alive(it)) return
    setOffPlate(env, it)
    if (spotted.has(env)) return
    const neighbour = letterBefore(env, it)
    const target = spotIn(env, it, place)
    if (!target) return
    spotted.add(env)
    if (isPlated(env, it)) return
    const { cut, sc, lt, pOut } = env
    const text = it.color
    const shows = (c: string) => contrast(c, sc.bg) >= 2 && contrast(c, text) >= 1.4
    const plate = firstOK([sc.accent, sc.accent2, sc.ink, sc.fg], shows, accentFor(sc, text))
    const color = textOn(plate, text, sc)
    const grown = E.outBack(ramp(lt, it.delay + 0.5 * cut.inDur, 0.3), 1.8) * (1 - E.inCubic(1.3 * pOut))
    it.charFns.push((i) => {
      if (i !== target.i) return null
      return grown > 0.5 ? { s: k, color: color !== text ? color : undefined, plate } : { s: k }
    })
    if (grown <= 0.01) return
    addPre(it, () =>
      withFx(env, it, (layer) => {
        const spot = glyphList(it).find(({ g }) => g.i === target.i)
        if (!spot) return
        const { x, y, w, h: high, s, rot, a } = spot
        const em = it.size * Math.min(it.sx, it.sy) * s * grown
        const half = em * { disc: 0.64, square: 0.6, diamond: 0.68 }[v]!
        const turn = (v === 'diamond' ? 45 : -6) + rot + 40 * (1 - grown)
        const draw = () =>
          placed(layer.ctx, x, y, turn, 1, () => {
            if (v === 'disc') layer.circle(0, 0, half, plate, null, 0, it.alpha * a)
            else layer.rect(-half, -half, 2 * half, 2 * half, plate, it.alpha * a)
          })
        const reach = v === 'diamond' ? Math.SQRT2 * half : half
        if (isSingle(layer, it)) plates.set(layer, { under: it, colour: plate, reach })
        // A diamond, or the plate of a narrow letter, would hide the letter before: it is cut off on that
        // side of its own. Any other plate lies within that.
        const hidden = neighbour(Math.SQRT2 * half)
        if (!hidden) return draw()
        const sideBySide = Math.abs(hidden[0]) > Math.abs(hidden[1])
        const [halfW, halfH] = sideBySide ? [0.66 * w * s, 2 * half] : [2 * half, 0.66 * high * s]
        const [towardsX, towardsY] = hidden.map((way) => (way > 0 ? 1 : -1))
        const [fromX, fromY] = [x + towardsX * halfW, y + towardsY * halfH]
        clipped(layer.ctx, fromX, fromY, -towardsX * (halfW + 2 * half), -towardsY * (halfH + 2 * half), draw)
      }),
    )
  },
})

/** A scrap for every glyph: its paper, the colour printed on it, its four margins and its crooked corners. */
const scrapsOf = (env: DrawEnv, it: LyricItem, seed: number) => {
  const { bg, fg, ink, accent, accent2, sub, ghostB } = env.sc
  const text = it.color
  const papers = toldApart([ink, fg, accent, accent2, sub, ghostB], bg, 1.5, 1.2)
  if (!papers.length) papers.push(fitContrast(accent, bg, 2))

  const wide = isSingle(env, it) ? 0.3 : 1 // it would cover the letter before
  return measured(it).lay.map((_, i) => {
    const paper = papers[h(seed, i, 1) % papers.length]
    const print = best(
      [bg, text, fg, ink, '#111111', '#FFFFFF'].filter((c) => c !== paper),
      paper,
    )
    const inOwn = contrast(text, paper) >= 3 && r(seed, i, 2) < 0.5
    const margin = (side: number) => rr(0.06, 0.16, seed, i, 6 + side) * wide
    const off = (corner: number) => 0.06 * rs(seed, i, 10 + corner)
    return {
      paper,
      color: inOwn ? text : print,
      margins: [0, 1, 2, 3].map(margin),
      offs: [0, 1, 2, 3].map(off),
    }
  })
}

/** Every letter is cut out of another sheet, and pasted on askew. */
export const ransom = treat({
  name: '切り貼り文字',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.6,
  plan: (rng) => ({ s: rng.int(1, 1000000) }),
  apply(env, it, { s }) {
    if (!alive(it) || isPlated(env, it)) return
    const seed = h(s, Math.trunc(it.mi ?? 0), 53)
    const scraps = scrapsOf(env, it, seed)
    const grown = (i: number) => popped(env, it, i, { apart: 0.03, length: 0.22, over: 1.5 })
    it.charFns.push((i, g) => {
      if (isBlank(g.ch)) return null
      const dy = 0.05 * rs(seed, i, 5) * g.h
      const onScrap = grown(i) > 0.5 && { color: scraps[i].color, plate: scraps[i].paper }
      return { rot: 8 * rs(seed, i, 3), s: rr(0.84, 1.02, seed, i, 4), dy, ...onScrap }
    })
    addPre(it, () =>
      withFx(env, it, (layer) => {
        const { size, sx, sy, alpha } = it
        for (const { g, x, y, w, s: scale, rot, a } of glyphList(it)) {
          const q = grown(g.i)
          if (q <= 0.01) continue
          const { paper, margins, offs } = scraps[g.i]
          const [left, top, right, bottom] = margins.map((margin) => margin * size)
          const [half, high] = [Math.max(w, 0.55 * size * sx) / 2, (size * sy) / 2]
          const corners: Point[] = [
            [-half - left, -high - top + offs[0] * size],
            [half + right, -high - top + offs[1] * size],
            [half + right + offs[2] * size, high + bottom],
            [-half - left + offs[3] * size, high + bottom],
          ]
          placed(layer.ctx, x, y, rot, scale * q, () => layer.poly(corners, paper, alpha * a))
        }
      }),
    )
  },
})
