/*
 * Sets the lyric as a magazine headline with a badge, rules and a lead paragraph. `pageOf`
 * measures the text and fixes each position first, and the drawing functions then work from that
 * one page object. `render` draws the badge before the headline, and adds the end mark only if
 * `mainDraw` returned a box. The parts start at staggered times, with the byline last.
 */
import type { DrawEnv } from '../../contract'
import { clamp, E, fmtTime } from '../../core'
import {
  furniture,
  hasLatin,
  isPort,
  lineNo,
  nonLatinReading,
  presence,
  remaining,
  restBox,
  type Segment,
  shortSide,
  smallSize,
  styleFont,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { splitLines } from '../../text'
import { deckCopy, firstOf, fittedLines, metaLine, rowAdvance } from './kit'

type Headline = { font: string; variant: string; kicker: string; mark: string; dbl: boolean }

/**
 * Where all stands: from the top badge, headline, rule, lead; or lead, rule, badge, headline; or side by
 * side.
 */
const pageOf = (env: DrawEnv<Headline>) => {
  const { W, H, cut, sc } = env
  const { font, variant } = cut.params
  const port = isPort(env)
  const short = shortSide(env)
  // A portrait frame has no room side by side, so a 'split' plan then takes the same branch as
  // 'top'.
  const split = variant === 'split' && !port
  const x = (port ? 0.08 : 0.075) * W
  const w = W - 2 * x
  const small = 1.1 * smallSize(env)

  const set = { text: cut.text, font, track: -0.01, lead: 1.02, align: 'left', color: sc.fg } as const
  const room = split ? [0.6 * w, 0.62 * H] : [w, 0.46 * H]
  const block = fittedLines(set, room[0], room[1], port ? 5 : 3, (port ? 0.27 : 0.24) * short)
  // Only the height is wanted here; the real `y` depends on it and is set further down.
  const { h: headH } = restBox({ ...block, x, y: 0 })

  const copy = deckCopy(cut)
  const deckSize = clamp(0.032 * short, 16, 44)
  const deckW = split ? 0.32 * w : port ? w : 0.62 * w
  // Characters per line, taking a Latin one as 0.55 of the size and others as 1.02. For a lead
  // 1012 px wide at size 34.56 that makes 53 or 28. At least 5 are kept, however narrow the
  // column.
  const per = Math.max(5, Math.floor(deckW / (deckSize * (hasLatin(copy ?? '') ? 0.55 : 1.02))))
  // Copy beyond four lines is dropped; without copy a single line from `metaLine` stands in.
  const deck = copy ? splitLines(copy, per).split('\n').slice(0, 4) : [metaLine(cut)]
  const deckH = deck.length * 1.6 * deckSize

  const badgeH = 2.2 * small
  // These starting values serve the split page, with headline and lead both centred on the height.
  // `ruleY` stays 0 there, as `drawDividers` doesn't read it for a split.
  let headY = H / 2
  let ruleY = 0
  let deckY = (H - deckH) / 2
  let bylineY = deckY + deckH + 1.5 * small
  if (variant === 'bottom') {
    // Worked back from the foot: with the gaps below added, the headline ends at 0.9 of the
    // height. If the stack is too tall for that, the lead stops at 0.08 and the headline ends
    // lower.
    deckY = Math.max(0.08 * H, 0.9 * H - deckH - 1.6 * small - headH - badgeH)
    ruleY = deckY + deckH + 0.6 * small
    headY = ruleY + small + badgeH + headH / 2
    bylineY = deckY - 1.4 * small
  } else if (!split) {
    const high = badgeH + headH + 0.3 * block.size + small + deckH
    // The stack sits 3% of the height above centre, but never starts higher than 0.07 of it.
    headY = Math.max(0.07 * H, (H - high) / 2 - 0.03 * H) + badgeH + headH / 2
    ruleY = headY + headH / 2 + 0.22 * block.size
    deckY = ruleY + 1.2 * small
    bylineY = deckY + deckH + 0.8 * small
  }
  const headline = { ...block, x, y: headY }
  const brush = furniture(env, { size: small, track: 0.12 })
  return { x, w, split, small, brush, headline, headH, ruleY, copy, deck, deckSize, deckY, deckH, bylineY }
}
type Page = ReturnType<typeof pageOf>

/** The badge over the headline grows from the left. */
const drawKicker = (env: DrawEnv<Headline>, { x, small, brush, headline, headH }: Page) => {
  const { cut, sc } = env
  const grown = presence(env, E.outExpo, 0.4, 0.05)
  const label = `${cut.params.kicker}  ${lineNo(cut)}`
  // The centre of the 2.2 `small` that `pageOf` keeps free over the headline. The badge is 1.6
  // high, so 0.3 remains above and below.
  const y = headline.y - headH / 2 - 1.1 * small
  // The tracking must match that of the label below, or the badge would not fit its text.
  const w = brush.widthOf(label, { track: 0.2 }) + 1.2 * small
  // The label stays hidden until the badge is half grown; at 0.75 grown it has an alpha of 0.5.
  const onBadge = { track: 0.2, color: textOnPlate(sc.accent, sc), alpha: clamp(2 * grown - 1) }
  brush.rects([[x, y - 0.8 * small, w * grown, 1.6 * small]], sc.accent, remaining(env))
  brush.label(label, x + 0.6 * small, y, onBadge)
}

/** A bar sweeps along the headline's last line, or a dot pops up behind it. */
const drawEndMark = (env: DrawEnv<Headline>, { x, brush, headline }: Page) => {
  const { cut, sc } = env
  const { font, mark } = cut.params
  const { size } = headline
  const lines = headline.text.split('\n')
  // The headline's `y` is the middle of its block, so the last of three lines at size 100 lies 102
  // px lower. The 1.02 has to equal `lead` in `pageOf`.
  const y = headline.y + ((lines.length - 1) / 2) * 1.02 * size
  const w = rowAdvance(lines[lines.length - 1], font) * size
  const e = presence(env, E.inOutCubic, 0.45, 0.8 * cut.inDur)
  if (mark === 'bar') brush.rects([[x, y + 0.5 * size, w * e, Math.max(4, 0.07 * size)]], sc.accent)
  if (mark === 'dot') {
    // `outBack` goes past 1 before it settles, so the dot swells briefly beyond its final radius.
    brush.dots([[x + w + 0.25 * size, y + 0.3 * size, 0.09 * size * E.outBack(e, 2)]], sc.accent)
  }
}

/** A rule between the headline and the lead, and maybe a second one. */
const drawDividers = (env: DrawEnv<Headline>, { x, w, split, brush, headH, deckH, ruleY }: Page) => {
  const { H, cut, sc } = env
  const ruled = presence(env, E.inOutCubic, 0.7, 0.1)
  const width = Math.max(2, 0.003 * shortSide(env))
  const across = (y: number): Segment => [x, y, x + w * ruled, y]
  if (split) {
    // Halfway between the headline's room, which ends at 0.6 of the width, and the lead, which
    // starts at 0.68. The line grows from its middle both ways.
    const between = x + 0.64 * w
    const half = (Math.max(headH, deckH) / 2) * ruled
    brush.segs([[between, H / 2 - half, between, H / 2 + half]], sc.fg, 0.6 * width, 0.8)
    if (cut.params.dbl) brush.segs([across(0.1 * H)], sc.fg, width)
  } else {
    brush.segs([across(ruleY)], sc.fg, width)
    if (cut.params.dbl) brush.segs([across(ruleY + 2.5 * width)], sc.fg, 0.4 * width, 0.8)
  }
}

/** The lead rises into place line by line; real copy is signed with the time and the reading. */
const drawLead = (env: DrawEnv<Headline>, page: Page) => {
  const { H, cut, sc, st } = env
  const { x, w, split, small, brush, copy, deck, deckSize, deckY, bylineY } = page
  const left = split ? x + 0.68 * w : x
  for (const [i, text] of deck.entries()) {
    const alpha = presence(env, E.outCubic, 0.4, 0.6 * cut.inDur + 0.08 * i)
    // Each line is centred in a row of 1.6 sizes and starts half a size too low, closing that gap
    // as its alpha reaches 1.
    const y = deckY + (0.8 + 1.6 * i + 0.5 * (1 - alpha)) * deckSize
    const print = { font: styleFont(st, 'serif'), size: deckSize, track: 0 }
    brush.label(text, left, y, copy ? { ...print, color: i ? sc.sub : sc.fg, alpha } : { alpha })
  }
  // Drops the byline where a tall stack has pushed it close to the frame's top or bottom edge.
  if (copy && bylineY > 0.04 * H && bylineY < 0.95 * H) {
    const by = firstOf(nonLatinReading(cut.text) ?? `No.${lineNo(cut)}`, 22)
    const alpha = presence(env, E.outCubic, 0.4, cut.inDur + 0.15)
    const print = { size: 0.85 * small, align: split ? 'left' : 'right', alpha } as const
    brush.label(`— ${fmtTime(cut.start)}  /  ${by}`, split ? left : x + w, bylineY, print)
  }
}

/**
 * A magazine's headline under a coloured badge, with a rule and a lead paragraph above, below or beside it.
 */
export const headlineDeck = layout<Headline>({
  name: '見出しとリード',
  tags: ['editorial', 'graphic', 'calm'],
  w: 1.1,
  fits: (n) => n <= 22,
  enterBias: { wipe: 1.4, slice: 1.2, stretch: 1.2 },

  // Repeated entries are weights: 'display' is listed twice against 'serif', and half the marks
  // are 'none'.
  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
    variant: rng.pick(isPort(input) ? ['top', 'bottom'] : ['top', 'bottom', 'split']), // the headline's place
    kicker: rng.pick(['特集', 'FEATURE', 'COVER STORY', 'ESSAY', '連載', 'REPORT']),
    mark: rng.pick(['none', 'bar', 'none', 'dot']), // at the headline's end
    dbl: rng.chance(0.5), // a second rule
  }),

  render(env) {
    const page = pageOf(env)
    drawKicker(env, page)
    const shown = mainDraw(env, { ...page.headline })
    if (shown) drawEndMark(env, page)
    drawDividers(env, page)
    drawLead(env, page)
    // When `mainDraw` gives no box, the headline's resting box is returned, since badge, rules and
    // lead have been drawn regardless.
    return shown ?? restBox(page.headline)
  },
})
