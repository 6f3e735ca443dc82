/** The lettering as a typesetter marks it. Lengths are shares of the text's size. */
import { E, isPunct } from '../../core'
import {
  accentOn,
  addPost,
  alive,
  byLine,
  glyphList,
  isBlank,
  isSingle,
  linePoint,
  lineSpans,
  ramp,
  remaining,
  styleFont,
  withClips,
} from '../../kit'
import { treat } from '../../recipe'
import { glyphCount, measured } from '../../text'
import { keyChar } from './kit'
import { heightOf, lettersOf } from './motion-kit'

/** The key character is hollow among solid ones, or the other way round. */
export const tyHollowKey = treat({
  name: '一字抜き',
  tags: ['graphic', 'editorial', 'pop'],
  w: 0.9,
  safe: true,
  plan: (rng) => ({ rev: rng.chance(0.35) }),
  apply(env, it, { rev }) {
    if (!alive(it, 0.5)) return
    const key = keyChar(glyphCount(it.text) > 1 ? it.text : env.cut.text)
    const first = lettersOf(it).find(({ ch }) => ch === key)
    it.charFns.push((i) => {
      const isKey = i === first?.i
      const hollow = rev ? !isKey : isKey
      return hollow ? { outline: true } : null
    })
  },
})

/** A heavy rule stands over every line and a fine one under it; of a column the heavy one is on the right. */
export const tyHeadRules = treat({
  name: '天地罫',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.8,
  plan: (rng) => ({ k: rng.range(0.06, 0.09), acc: rng.chance(0.5) }), // k: the heavy rule's width
  apply(env, it, { k, acc }) {
    if (!alive(it) || glyphCount(it.text) < 2) return
    const { lt, pOut } = env
    const colour = acc ? accentOn(env.sc) : it.color
    addPost(it, () =>
      withClips(env, it, () => {
        const { vertical, size, alpha } = it
        // Between tight lines they come closer, or they would cross the neighbour's glyphs.
        const aside = it.text.includes('\n') ? Math.min(0.66, (it.lead || 1.3) / 2 - 0.045) : 0.66
        const off = aside * size * (vertical ? -it.sx : it.sy)
        for (const [line, { a0, a1, c }] of lineSpans(it).entries()) {
          const drawn = E.outExpo(ramp(lt, it.delay + 0.05 + 0.08 * line, 0.5))
          const [start, end] = [a0 - 0.12 * size, a1 + 0.12 * size]
          const [from, to] = [E.inCubic(pOut), drawn].map((share) => (end - start) * share)
          if (to - from < 1) continue
          const rule = (u0: number, u1: number, across: number, width: number) =>
            env.line(
              [linePoint(vertical, u0, across), linePoint(vertical, u1, across)],
              colour,
              width,
              alpha,
              false,
            )
          rule(start + from, start + to, c - off, Math.max(3, k * size))
          rule(end - to, end - from, c + off, Math.max(1, 0.018 * size)) // it grows from the other end
        }
      }),
    )
  },
})

/** The first letter of the line is larger, on the same foot, and the others make room for it. */
export const tyHeadBig = treat({
  name: '頭字強調',
  tags: ['editorial', 'pop', 'emotional'],
  w: 0.9,
  plan: (rng) => ({ k: rng.range(1.35, 1.6), acc: rng.chance(0.7) }),
  apply(env, it, { k, acc }) {
    if (!alive(it) || glyphCount(it.text) < 2) return
    const { vertical, align } = it
    const head = measured(it).lay.find(({ ch }) => !isBlank(ch) && !isPunct(ch))
    if (!head) return
    const room = (k - 1) * (vertical ? head.h * it.sy : head.w * it.sx)
    const shift = align === 'left' ? 0 : align === 'right' ? -room : -room / 2
    const color = acc && accentOn(env.sc) === env.sc.accent ? env.sc.accent : undefined
    const below = vertical ? 0 : -0.36 * (k - 1) * heightOf(it, head)
    it.charFns.push((i, g) => {
      if (g.li !== head.li) return null
      if (i === head.i) return { ...byLine(vertical, g, { along: shift + room / 2, below }), s: k, color }
      return byLine(vertical, g, { along: shift + (i > head.i ? room : 0) })
    })
  },
})

const MOST_NUMBERS = 40

/** Every letter has its number in the line beside it, tiny and raised like that of a footnote. */
export const tyIndexSup = treat({
  name: '字番号',
  tags: ['editorial', 'graphic'],
  w: 0.7,
  plan: (rng) => ({ acc: rng.chance(0.6) }),
  apply(env, it, { acc }) {
    if (!alive(it)) return
    const { sc, st, lt } = env
    const print = {
      font: styleFont(st, 'mono'),
      color: acc ? accentOn(sc) : sc.sub,
      align: 'left',
      ghost: false,
    } as const
    const before = isSingle(env, it) ? Math.round(it.mi ?? 0) : 0
    addPost(it, () => {
      if (env.pass !== 'main') return
      const shown = it.alpha * ramp(lt, it.delay + 0.15, 0.3) * remaining(env)
      const letters = lettersOf(it)
      const numbers = new Map(letters.map(({ i }, k) => [i, before + k + 1]))
      withClips(env, it, () => {
        const { vertical, size } = it
        for (const { g, x, y, w, h, s, a } of glyphList(it, false)) {
          const number = numbers.get(g.i) ?? 0
          if (number > MOST_NUMBERS) break
          const [right, up] = vertical ? [0.55, 0.3] : [0.52, 0.42]
          const place = { x: x + right * w * s, y: y - up * h * s }
          env.draw({
            ...print,
            ...place,
            text: String(number),
            size: Math.max(10, 0.26 * size),
            alpha: shown * a,
          })
        }
      })
    })
  },
})
