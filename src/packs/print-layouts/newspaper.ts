/*
 * Draws a lyric as the headline of a newspaper page that arrives, fills with print and leaves.
 * `plan` settles the choices for a cut. At each frame `render` turns them into a `Press` (inks,
 * copy size, fade) and a `Page` (measures), which the printing functions share. One of two
 * arrangements sets the headline, divides the remaining space into tiers and hands these to
 * `printPage`. Page coordinates start at the page's upper left corner, so the printing must run
 * inside the `placed` callback, after its translation.
 */
import type { BBox, DrawEnv, Picture } from '../../contract'
import { clamp, contrast, E, fmtTime, mix, r } from '../../core'
import {
  type Brush,
  box,
  cached,
  flat,
  furniture,
  hasLatin,
  isPort,
  miAt,
  painted,
  pathDisc,
  placed,
  plateHold,
  type Rect,
  ramp,
  type Segment,
  shortSide,
  smallSize,
  styleFont,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { deckCopy, firstOf, fittedColumns, fittedLines, layFlat, paperEdge, paperOf } from './kit'
import { greek } from './ornaments'

/**
 * A portrait, or a landscape with a sun, in the dots of a printer's screen: w x h, `scale` pixels to each.
 */
const screenedPhoto = (
  [w, h, scale]: readonly [number, number, number],
  portrait: boolean,
  seed: number,
  ink: string,
  paper: string,
): Picture =>
  cached(['halftone', w, h, scale, portrait, seed, ink, paper].join('|'), () =>
    painted(w * scale, h * scale, (pen) => {
      pen.scale(scale, scale)
      pen.fillStyle = paper
      pen.fillRect(0, 0, w, h)
      const pitch = Math.max(4, Math.min(w, h) / 22)
      // The cap of 60 bounds the work on long pictures. At 600 x 100 the pitch is 4.5, which would
      // need 132 columns; with 60 the dots stand 10 apart.
      const [cols, rows] = [w, h].map((side) => Math.min(60, Math.ceil(side / pitch)))
      const middle = 0.35 + 0.3 * r(seed, 1)
      /** How dark the picture is at a point, 0 to 1. */
      const tone = (x: number, y: number) => {
        if (portrait) {
          // Measured in picture heights, like y, so that the head stays round whatever the
          // proportions of the photo.
          const aside = ((x - middle) * w) / h
          const head = Math.hypot(aside, y - 0.36) / 0.2
          const shoulders = Math.hypot(0.55 * aside, (y - 1.05) / 0.9) / 0.36
          // The nearer of the two shapes wins, which joins head and shoulders into one figure. The
          // middle of the head comes to about 0.98; far from both, only the backdrop is left, 0.12
          // at the top and nothing at the foot.
          return 0.9 * Math.max(0, 1 - 0.85 * Math.min(head, shoulders)) + 0.12 * (1 - y)
        }
        if (y > 0.62) return 0.75 - (y - 0.62) // the land, lighter towards the foot
        return 0.18 + 0.5 * Math.max(0, 1 - Math.hypot(x - middle, y - 0.4) / 0.18)
      }
      pen.fillStyle = ink
      pen.beginPath()
      for (let row = 0; row <= rows; row++) {
        for (let col = 0; col <= cols; col++) {
          // Odd rows shift by half a column, so the dots interlock as in a printed screen.
          const [x, y] = [(col + (row % 2) / 2) / cols, row / rows]
          // The root makes a dot's area, not its radius, follow the tone: a tone of 0.25 gives
          // half the radius of full black, hence a quarter of its ink.
          const radius = 0.5 * pitch * Math.sqrt(clamp(tone(x, y)))
          if (radius >= 0.4) pathDisc(pen, x * w, y * h, radius)
        }
      }
      pen.fill()
    }),
  )

/** A tier of the page, from rule to rule. */
interface Tier {
  copy: Rect
  /**
   * Leave at least 1.1 em free below it: the caption bar starts 0.6 em under the photo and is 0.5
   * em high.
   */
  photo?: Rect
  /** Its copy's seed, after the page's; else its number. */
  seed?: number
}

/**
 * What one frame prints with. The brush already carries the page's fade, so whatever is painted
 * without it must apply `brush.a` itself.
 */
interface Press {
  brush: Brush
  ink: string
  paper: string
  /** The size of the copy. */
  em: number
  seed: number
  /** How much of the page is printed. */
  printed: number
}

/**
 * Prints rules, columns of copy too small to be read and, over its caption, a photo: a portrait or a
 * landscape.
 */
const printPage = (env: DrawEnv, press: Press, rules: Segment[], tiers: Tier[], portrait: boolean) => {
  const { ctx, scale, pass } = env
  const { brush, ink, paper, em, seed, printed } = press
  // Rules go down before the photos, because in a column page the rule between the second and
  // third tiers runs behind the photo, which covers it.
  brush.segs(rules, ink, Math.max(1, 0.0013 * shortSide(env)), 0.7)
  for (const [i, { copy, photo, seed: own = i }] of tiers.entries()) {
    const [x, y, w, h] = copy
    const column = [x, y + 0.4 * em, w, h - 0.8 * em] as const
    greek(brush, column, ink, 0.42, { pitch: 1.45 * em, seed: seed + own, vertical: true, reveal: printed })
    if (!photo || pass !== 'main' || !printed) continue
    const [left, top, wide, high] = photo
    // The picture is cached at full strength and faded only when drawn, so one copy serves the
    // whole fade.
    const picture = screenedPhoto([wide, high, scale], portrait, seed, ink, mix(paper, ink, 0.12))
    ctx.globalAlpha = brush.a * printed
    ctx.drawImage(picture, left, top, wide, high)
    ctx.globalAlpha = 1
    brush.rects([[left, top + high + 0.6 * em, 0.7 * wide, 0.5 * em]], ink, 0.35)
  }
}

type Paper = {
  font: string
  variant: string
  spin: boolean
  rev: boolean
  seed: number
  mast: string
  issue: number
}

/** Seconds until the page has spun or slid in, and until the headline begins. */
const timesOf = ({ spin }: Paper) =>
  spin ? { arrives: 0.6, headlineAt: 0.45 } : { arrives: 0.45, headlineAt: 0.3 }

/** The measures of a page, from its upper left corner. */
const pageOf = (env: DrawEnv) => {
  const [w, h] = [(isPort(env) ? 0.92 : 0.9) * env.W, 0.9 * env.H]
  const margin = 0.035 * w
  const [right, bottom] = [w - margin, h - margin]
  // On a landscape frame of 1920 x 1080 the page is 1728 x 972, so the height decides: 0.12 x 972
  // gives a plate about 117 wide, and 2.6 times that makes it 303 high.
  const mastW = Math.min(0.13 * w, 0.12 * h)
  const mastH = Math.min(0.34 * h, 2.6 * mastW)
  const mastX = right - mastW
  // The 2.8 small sizes hold the issue number and the time, which `printMasthead` sets 0.8 and 1.8
  // below the plate.
  const mastFoot = margin + mastH + 2.8 * smallSize(env)
  const bodyX = mastX - 0.6 * margin // where what stands beside the masthead ends
  return { w, h, margin, right, bottom, mastW, mastH, mastX, mastFoot, bodyX }
}
type Page = ReturnType<typeof pageOf>

/** The paper's name on a plate in the upper right, over its number and the time. */
const printMasthead = (
  env: DrawEnv<Paper>,
  { brush, ink, paper }: Press,
  { margin, mastX, mastW, mastH }: Page,
) => {
  const { cut, sc, st } = env
  const { font, mast, issue } = cut.params
  const small = smallSize(env)
  // An accent too close to the paper's colour would lose the plate, so ink replaces it below a
  // contrast of 2.
  const plate = contrast(sc.accent, paper) >= 2 ? sc.accent : ink
  // The name must fit both ways. On a plate of 117 x 303, four characters get min(72, 68), so the
  // height decides.
  const name = { font, size: Math.min(0.62 * mastW, (0.9 * mastH) / [...mast].length), vertical: true }
  const [x, foot] = [mastX + mastW / 2, margin + mastH]
  brush.rects([[mastX, margin, mastW, mastH]], plate)
  brush.label(mast, x, margin + mastH / 2, { ...name, track: 0.05, color: textOnPlate(plate, sc) })
  brush.label(`第${issue}号`, x, foot + 0.8 * small, { font: styleFont(st, 'body'), alpha: 0.8 })
  brush.label(fmtTime(cut.start), x, foot + 1.8 * small, { alpha: 0.8 })
}

/**
 * With `rev` the text takes the paper's colour and is legible only on ink, so both arrangements
 * paint their dark block before they call `mainDraw`.
 */
const headlineOf = (env: DrawEnv<Paper>, { ink, paper }: Press) => {
  const { text, params } = env.cut
  const motion = { mi: miAt(env, timesOf(params).headlineAt), noHold: plateHold(env) }
  return {
    text,
    font: params.font,
    track: -0.02,
    color: params.rev ? paper : ink,
    plate: params.rev ? ink : paper,
    ...motion,
  }
}

/** The headline runs down beside the masthead; to its left stand a second one and the tiers. */
const printColumn = (env: DrawEnv<Paper>, press: Press, page: Page): BBox | null => {
  const { cut } = env
  const { brush, ink, em } = press
  const { w, h, margin, right, bottom, mastX, mastW, mastFoot, bodyX } = page
  const port = isPort(env)
  const high = h - 2 * margin
  const set = { ...headlineOf(env, press), lead: 1.1 }
  const headline = fittedColumns(set, 0.92 * (port ? 0.34 : 0.26) * w, 0.94 * high, 2)
  const { size } = headline.block
  // Counted from the right: the block ends 0.8 margin before the masthead and is 0.3 of a glyph
  // wider than the headline, 0.15 on either side.
  const blockX = mastX - 0.8 * margin - headline.w - 0.3 * size
  const blockH = Math.min(headline.h + 0.4 * size, h - margin) // huge glyphs would push it off the page
  if (cut.params.rev) brush.rects([[blockX, margin, headline.w + 0.3 * size, blockH]], ink)
  const shown = mainDraw(env, {
    ...headline.block,
    x: blockX + 0.15 * size + headline.w / 2,
    y: margin + 0.2 * size,
  })

  // Without a deck this is an empty string, and the copy below then moves closer to the headline.
  // The size limit of `high / 15` is meant for these 14 characters.
  const second = firstOf(flat(deckCopy(cut) ?? ''), 14)
  const column = {
    font: set.font,
    size: Math.min(0.3 * size, high / 15),
    vertical: true,
    align: 'left',
  } as const
  brush.label(second, blockX - 0.4 * size, margin + 0.2 * size, column)

  const copyW = blockX - (second ? 0.7 : 0.2) * size - margin
  // A photo width of 0 means no photo: in portrait all five tiers then keep their full width.
  const [count, photoW] = port ? [5, 0] : [4, 0.42 * copyW]
  const tierH = high / count
  const ruleY = mastFoot - 0.2 * smallSize(env)
  const rules: Segment[] = [[bodyX + 0.3 * margin, ruleY, right, ruleY]]
  const tiers: Tier[] = []
  for (let i = 0; i < count; i++) {
    const y = margin + i * tierH
    // The second and third tiers both give way to the one photo beside them, which is attached to
    // the second only.
    const aside = photoW && (i === 1 || i === 2) ? photoW + em : 0
    const copy: Rect = [margin + aside, y, copyW - aside, tierH]
    // Spans two tiers, less 1 em above and 2 em below for the caption. With tiers of 213 and an em
    // of 13 it is 387 high.
    const photo: Rect = [margin, y + em, photoW, 2 * tierH - 3 * em]
    if (i) rules.push([margin, y, margin + copyW, y])
    tiers.push(aside && i === 1 ? { copy, photo } : { copy })
  }
  // The strip under the masthead has a fixed seed of 9, beyond the tier numbers, so its copy
  // repeats none of theirs and does not depend on their count.
  tiers.push({ copy: [mastX, mastFoot, mastW, bottom - mastFoot], seed: 9 })
  printPage(env, press, rules, tiers, true)
  return shown
}

/** The headline runs across the top, over the tiers. */
const printBanner = (env: DrawEnv<Paper>, press: Press, page: Page): BBox | null => {
  const { brush, ink, em } = press
  const { h, margin, right, bottom, mastX, mastW, mastFoot, bodyX } = page
  const port = isPort(env)
  const [bannerW, bannerH] = [bodyX - margin, (port ? 0.3 : 0.32) * h]
  const set = { ...headlineOf(env, press), lead: 1.05 }
  const headline = fittedLines(set, 0.94 * bannerW, 0.84 * bannerH, port ? 3 : 2)
  if (env.cut.params.rev) brush.rects([[margin, margin, bannerW, bannerH]], ink)
  const shown = mainDraw(env, { ...headline, x: margin + bannerW / 2, y: margin + bannerH / 2 })

  const top = margin + bannerH + em
  const count = port ? 5 : 3
  const tierH = (bottom - top) / count
  const rules: Segment[] = []
  const tiers: Tier[] = []
  for (let i = 0; i < count; i++) {
    const y = top + i * tierH
    // The first tier keeps to the banner's width, clear of the masthead's strip; the later ones
    // run to the right margin.
    const tierW = (i ? right : bodyX) - margin
    const photoW = i === 1 ? (port ? 0.5 : 0.3) * tierW : 0
    const photo: Rect = [margin + tierW - photoW, y + em, photoW, tierH - 3 * em]
    const copy: Rect = [margin, y, tierW - (photoW ? photoW + em : 0), tierH]
    rules.push([margin, y, margin + tierW, y])
    tiers.push(photoW ? { copy, photo } : { copy })
  }
  tiers.push({ copy: [mastX, mastFoot, mastW, top - mastFoot], seed: 9 })
  printPage(env, press, rules, tiers, false)
  return shown
}

/**
 * The lyric is the headline of a front page that spins or slides in: a banner, or a column beside the copy.
 */
export const newspaper = layout<Paper>({
  name: '新聞',
  tags: ['editorial', 'graphic', 'pop'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  emph: 1.3,
  busy: true,
  treat: 'safe',
  enterBias: { cut: 1.4, zoom: 1.3, slice: 1.2 },

  // Text with Latin letters goes to the banner, which sets it in horizontal lines. Otherwise the
  // column is listed twice to make it the likelier choice.
  plan: (rng, { text }, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    variant: hasLatin(text) ? 'yoko' : rng.pick(['yoko', 'tate', 'tate']), // a banner, or a column
    spin: rng.chance(0.45),
    rev: rng.chance(0.6), // the headline is light on a dark block
    seed: rng.int(1, 9999),
    mast: rng.pick(['蒼環新聞', '歌詞新報', '夜更新聞']),
    issue: rng.int(1000, 29999),
  }),

  buildUp({ cut }) {
    const { arrives, headlineAt } = timesOf(cut.params)
    // The later of two ends counts. For a spinning page, an entrance of 0.1 s ends at 0.55, before
    // the page rests at 0.6; one of 0.4 s ends at 0.85 and decides.
    return Math.max(arrives, headlineAt + cut.inDur)
  },

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { variant, spin, seed } = cut.params
    const { fill: paper, text: ink } = paperOf(sc)
    const page = pageOf(env)
    const { w, h } = page
    const arrived = (spin ? E.outCubic : E.outExpo)(ramp(lt, 0, timesOf(cut.params).arrives))
    const gone = E.inCubic(pOut)
    // A sliding page starts 0.9 H below the centre and rises to it. On leaving, either kind sinks
    // by up to 0.08 H while it fades.
    const cy = H / 2 + (spin ? 0 : 1 - arrived) * 0.9 * H + 0.08 * H * gone
    // Nothing is drawn at the very start, when a spinning page would have no size, nor once the
    // fade is all but complete.
    if (gone > 0.99 || !arrived) return null

    const print = { size: 0.7 * smallSize(env), track: 0, color: ink, align: 'center' } as const
    const brush = furniture(env, print).fainter(1 - gone)
    const em = clamp(0.012 * shortSide(env), 7, 15)
    // Printing starts at 0.2 s, while the page is still moving, so the copy fills in during the
    // arrival.
    const press = { brush, ink, paper, em, seed, printed: ramp(lt, 0.2, 0.9) }
    const edge = paperEdge(sc)
    // The turn and the size share one eased value, so the page is upright exactly when it is full
    // size. Halfway through the time `arrived` is 0.875: 90 of the 720 degrees remain.
    const shown = placed(ctx, W / 2, cy, spin ? 720 * (1 - arrived) : 0, spin ? arrived : 1, () => {
      ctx.translate(-w / 2, -h / 2)
      layFlat(env, brush, [0, 0, w, h], paper, 0.02 * shortSide(env))
      if (edge) brush.frames([[0, 0, w, h]], edge, 1, 0.8)
      printMasthead(env, press, page)
      return (variant === 'tate' ? printColumn : printBanner)(env, press, page)
    })
    // The headline's box only tells whether it was drawn. The answer is the whole page, following
    // its slide but not its turn or growth.
    return shown && box((W - w) / 2, cy - h / 2, (W + w) / 2, cy + h / 2)
  },
})
