/*
 * Draws the lyric on a mounted scroll that opens as the cut begins. `render` fades one brush in
 * and out, works out how far the scroll is open, and hands both to `unrollDown` or `unrollLeft`.
 * Each of these sets cloth, gold border, paper, lyric and seal at their final places inside a clip
 * that grows with `open`, then lays the rods over the clip's edge. `writtenAt` feeds both the
 * drawing and `buildUp`, so the lyric and the reported build-up shift together.
 */
import type { BBox, DrawEnv, Scheme, TextItem } from '../../contract'
import { clamp, E, mix } from '../../core'
import {
  type Brush,
  boxAbout,
  clipped,
  furniture,
  isPort,
  miAt,
  plateCol,
  plateHold,
  type Rect,
  ramp,
  restBox,
  shortSide,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { darkestOf, fittedColumns, openness, paperOf, uncoveredAt } from './kit'

type Scroll = { font: string; variant: string; mount: string; seal: boolean }

/**
 * The frame is tested again here, so a 'yoko' plan still hangs downwards when it is drawn on a
 * portrait frame.
 */
const liesFlat = (env: DrawEnv<Scroll>): boolean => env.cut.params.variant === 'yoko' && !isPort(env)

/** In seconds: when the scroll begins to unroll, how long that takes, and when the lyric begins. */
const [UNROLLS_AT, UNROLLS] = [0.08, 0.7]
const writtenAt = (env: DrawEnv<Scroll>): number => (liesFlat(env) ? 0.25 : 0.2)

/** The colours of what a scroll is made of. */
const mountColours = (sc: Scheme, mount: string) => {
  const { accent, accent2, ink, sub } = sc
  // A mount name outside these three falls back to the accent pair.
  const wanted = { accent: [accent, ink], ink: [ink, accent], sub: [sub, ink] }[mount] ?? [accent, ink]
  const cloth = mix(plateCol(wanted, sc), darkestOf(sc), 0.3)
  // The cloth has to be settled first, because the gold is chosen against it. The seal is chosen
  // against the paper, where it lies.
  return {
    cloth,
    gold: mix(plateCol([accent, accent2, sub], sc, cloth, 1.5), cloth, 0.25),
    rod: mix(darkestOf(sc), sub, 0.35),
    seal: plateCol([accent, accent2], sc, paperOf(sc).fill),
  }
}
type Colours = ReturnType<typeof mountColours>

/** A square seal is pressed on the paper, beside the lyric's foot. */
const pressSeal = (
  { sc, lt }: DrawEnv,
  brush: Brush,
  [left, top, pw, ph]: Rect,
  lyric: TextItem,
  colour: string,
) => {
  const { fill } = paperOf(sc)
  const { x0, y1 } = restBox(lyric)
  // On paper 400 px wide the seal stays between 40 and 64 px; a lyric of size 120 gives 50.4.
  const wanted = clamp(0.42 * lyric.size, 0.1 * pw, 0.16 * pw)
  const beside = x0 - 1.1 * wanted > left + 0.3 * wanted // else it goes under the lyric
  // Under the lyric the seal starts 0.4 of its side down, so it uses at most 0.84 of the room
  // left. With 50 px free the side is at most 30 and it ends 42 px below the lyric.
  const side = beside ? wanted : Math.min(wanted, 0.6 * (top + ph - y1))
  // Beside the lyric the seal reaches 0.4 of its side below the foot, but the minimum keeps 0.3 of
  // a side of paper under it.
  const [sealX, sealY] = beside
    ? [x0 - 1.1 * side, Math.min(top + ph - 1.3 * side, y1 - 0.6 * side)]
    : [x0, y1 + 0.4 * side]
  const pressed = ramp(lt, 0.7, 0.25)
  // The inset on both sides plus the inner square must add up to one side: 2 × 0.18 + 0.64.
  const inner = 0.18 * side
  brush.rects([[sealX, sealY, side, side]], colour, pressed)
  brush.rects(
    [[sealX + inner, sealY + inner, 0.64 * side, 0.64 * side]],
    mix(colour, fill, 0.35),
    0.5 * pressed,
  )
}

/** Unrolls from a rod on a cord, its roller going down with the end. */
const unrollDown = (env: DrawEnv<Scroll>, brush: Brush, open: number, colours: Colours): BBox | null => {
  const { ctx, W, H, cut, sc } = env
  const { font, seal } = cut.params
  const { fill, text } = paperOf(sc)
  const port = isPort(env)
  const short = shortSide(env)
  // In a 1920 × 1080 frame the height decides: 0.42 × 1080 = 453.6, less than 0.32 × 1920 = 614.4.
  const w = port ? 0.6 * W : Math.min(0.32 * W, 0.42 * H)
  const h = (port ? 0.8 : 0.86) * H
  const [x, y] = [W / 2, (H - h) / 2 + 0.03 * H]
  // At least 3% of the height is open, so the roller starts a little below the top rod and not on
  // it.
  const end = y + h * Math.max(0.03, open)

  const hook = y - 0.06 * H
  brush.stroke(
    [
      [x - 0.28 * w, y],
      [x, hook],
      [x + 0.28 * w, y],
    ],
    sc.sub,
    Math.max(1.5, 0.0025 * short),
  )
  brush.dots([[x, hook, 0.006 * short]], sc.fg)

  // Nothing inside moves: only the clip's lower edge follows `end`. The rod, roller and knobs come
  // after it, as they would otherwise be cut off at that edge.
  const shown = clipped(ctx, x - w, y - 2, 2 * w, end - y + 2, () => {
    const [pw, ph] = [0.78 * w, 0.64 * h]
    const [left, top] = [x - pw / 2, y + 0.2 * h]
    const bands = [left - 0.02 * w, top - 0.03 * h, pw + 0.04 * w, ph + 0.06 * h] as const
    brush.rects([[x - w / 2, y, w, h]], colours.cloth)
    brush.rects([bands], colours.gold)
    brush.rects([[left, top, pw, ph]], fill)

    const set = { text: cut.text, font, lead: 1.35, track: 0.08, color: text, plate: fill }
    const columns = fittedColumns(set, 0.82 * pw, 0.86 * ph, 2, 0.5 * pw)
    // Only 40% of the free height lies above the lyric, which leaves more paper at its foot, where
    // the seal may go.
    const lyric = { ...columns.block, x, y: top + 0.4 * (ph - columns.h) }
    const written = mainDraw(env, { ...lyric, mi: miAt(env, writtenAt(env)), noHold: plateHold(env) })
    if (seal) pressSeal(env, brush, [left, top, pw, ph], lyric, colours.seal)
    return written
  })

  const rod = 0.06 * w
  // The knobs span 0.54 to 0.62 of `w` on either side of the centre, so they overlap the ends of
  // the roller at 0.55.
  const knobs = [-0.62, 0.54].map(
    (at) => [x + at * w, end - 0.45 * rod, 0.08 * w, 1.6 * rod, 0.3 * rod] as const,
  )
  brush.rects([[x - 0.53 * w, y - 0.5 * rod, 1.06 * w, rod, 0.4 * rod]], colours.rod)
  brush.rects([[x - 0.55 * w, end - 0.3 * rod, 1.1 * w, 1.3 * rod, 0.5 * rod]], colours.rod)
  brush.rects(knobs, colours.gold)
  // The box is that of the whole scroll at full length, even while it is still opening; null from
  // the lyric is passed on.
  return shown && boxAbout(x, y + h / 2, w, h)
}

/** Unrolls to the left, from a roller that stays. */
const unrollLeft = (env: DrawEnv<Scroll>, brush: Brush, open: number, colours: Colours): BBox | null => {
  const { ctx, W, H, cut, sc, lt } = env
  const { font, seal } = cut.params
  const { fill, text } = paperOf(sc)
  const w = 0.86 * W
  const h = Math.min(0.56 * H, 0.4 * w)
  const [left, right, y] = [(W - w) / 2, (W + w) / 2, (H - h) / 2]
  const end = right - w * open
  const roller = 0.07 * h

  // The clip is three times as high as the scroll, so only its moving left edge hides anything.
  const shown = clipped(ctx, end, y - h, right - end + roller, 3 * h, () => {
    const [px, py, pw, ph] = [left + 0.08 * w, y + 0.12 * h, 0.84 * w, 0.76 * h]
    const band = 0.02 * h
    brush.rects([[left, y, w, h]], colours.cloth)
    brush.rects([[px - band, py - band, pw + 2 * band, ph + 2 * band]], colours.gold)
    brush.rects([[px, py, pw, ph]], fill)

    const set = { text: cut.text, font, lead: 1.4, track: 0.06, color: text, plate: fill }
    const columns = fittedColumns(set, 0.8 * pw, 0.86 * ph, 4, 0.4 * ph)
    const { size } = columns.block
    const [middle, top] = [px + pw / 2, py + (ph - columns.h) / 2]
    // The lyric sits a tenth of its width right of the middle, to make room for the seal on its
    // left.
    const lyric = { ...columns.block, x: middle + 0.1 * columns.w, y: top }
    const written = mainDraw(env, { ...lyric, mi: miAt(env, writtenAt(env)), noHold: plateHold(env) })
    const [sealX, sealY] = [middle - columns.w / 2 - 0.7 * size, top + columns.h - 0.55 * size]
    if (seal) brush.rects([[sealX, sealY, 0.45 * size, 0.45 * size]], colours.seal, ramp(lt, 0.6, 0.25))
    return written
  })
  brush.rects([[right, y - 0.8 * roller, roller, h + 1.6 * roller, 0.4 * roller]], colours.rod)
  // This roller reaches from one `roller` left of `end` to 0.3 right of it and so covers the cut
  // edge of the cloth.
  brush.rects([[end - roller, y - 1.4 * roller, 1.3 * roller, h + 2.8 * roller, 0.5 * roller]], colours.rod)
  return shown
}

/**
 * A mounted scroll unrolls, down from its hook or to the left, with the lyric on its paper and a seal beside
 * it.
 */
export const kakejiku = layout<Scroll>({
  name: '掛け軸',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 14,
  portrait: 1.3,
  treat: 'safe',
  enterBias: { blur: 1.4, wipe: 1.3, cut: 1.2, slice: 0.4, stretch: 0.4 },

  // The fields draw from one `rng` in turn, so adding or moving a call changes what later fields
  // get. A portrait frame makes no draw for the variant.
  plan: (rng, input, style) => ({
    font: rng.chance(0.5) ? 'brush' : rng.pick(fontsOf(style, ['serif'])),
    variant: isPort(input) ? 'kake' : rng.pick(['kake', 'kake', 'yoko']), // down, or to the left
    mount: rng.pick(['accent', 'ink', 'sub']), // the colour of its cloth
    seal: rng.chance(0.7),
  }),

  buildUp: (env) => Math.max(uncoveredAt(UNROLLS_AT, UNROLLS), writtenAt(env) + env.cut.inDur),

  render(env) {
    const { cut, sc, lt, pOut } = env
    const brush = furniture(env).fainter(E.outCubic(ramp(lt, 0, 0.2)) * (1 - ramp(pOut, 0.8, 0.2)))
    // This leaves before the lyric is drawn too, so nothing appears at the very start, when the
    // fade is still zero.
    if (brush.a <= 0.01) return null
    const open = openness(env, UNROLLS_AT, UNROLLS, [0, 0.85])
    return (liesFlat(env) ? unrollLeft : unrollDown)(env, brush, open, mountColours(sc, cut.params.mount))
  },
})
