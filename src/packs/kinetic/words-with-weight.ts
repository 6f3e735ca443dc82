/** The words are things: they weigh down a plank, roll in like boxes, crash into each other. */
import type { DrawEnv, FontKey, TextItem } from '../../contract'
import { clamp, E, lerp, r, rs, sum, wordSpaced } from '../../core'
import {
  fitted,
  furniture,
  isPort,
  linePoint,
  miAt,
  placed,
  placedPts,
  ray,
  rectPts,
  remaining,
  type Segment,
  shortSide,
  standsAt,
  textOnPlate,
  toD,
  turned,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { spring, stressColour } from './kit'
import { flowUnits } from './word-flow'
import { spaceIn, timedWords, unitsOf } from './word-timing'

const FALL = 0.24 // seconds

const fallingWords = (env: DrawEnv) => timedWords(env, { most: 6, frac: 0.45, gap: 0.4 })

/** A plank about (x, y), `half` long to either side. */
interface Plank {
  x: number
  y: number
  rot: number
  half: number
  thick: number
}

/** The plank grows from its middle, on a ball or a wedge that is about `foot` high. */
const drawSeesaw = (env: DrawEnv, { x, y, rot, half, thick }: Plank, foot: number, round: boolean) => {
  const { sc, lt } = env
  const brush = furniture(env).fainter(remaining(env))
  const grown = E.outExpo(lt / 0.35)
  const under = y + thick / 2
  if (round) brush.dots([[x, under + 0.45 * foot, 0.45 * foot * grown]], stressColour(sc))
  else {
    const [aside, low] = [0.62 * foot * grown, under + foot * grown]
    const corners = [[x, under] as const, [x + aside, low] as const, [x - aside, low] as const]
    brush.polys([corners], stressColour(sc))
  }
  const plank = rectPts(-half * grown, -thick / 2, 2 * half * grown, thick)
  brush.polys([placedPts(plank, x, y, rot)], sc.sub, 0.9)
}

/** The words land one by one on a plank, which tips from side to side until the last one levels it. */
export const knSeesaw = layout({
  name: 'シーソー',
  tags: ['pop', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 2 && n <= 14,
  portrait: 0.4,
  enterBias: { cut: 3, pop: 0.6, blur: 0.5, slice: 0.2, wipe: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    order: rng.pick(['lr', 'lr', 'out']), // as they are read, or from the middle
    acc: rng.chance(0.5), // the longest words in the accent's colour
    fulc: rng.pick(['tri', 'tri', 'round']),
  }),

  buildUp: (env) => standsAt(env, fallingWords(env).end, FALL),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, order, acc, fulc } = cut.params
    const { words, times } = fallingWords(env)
    const track = 0.03
    const space = wordSpaced(cut.text) ? 0.4 : 0.22
    const line = flowUnits(words, 0.78 * W, 0.2 * H, { font, track, space, maxLines: 1, maxSize: 0.17 * H })
    const { size, places } = line
    const thick = Math.max(4, 0.1 * size)
    const half = line.w / 2 + 0.6 * size
    const pivot = { x: W / 2, y: (isPort(env) ? 0.55 : 0.6) * H }

    const landing = words.map((_, i) => i)
    if (order === 'out') landing.sort((a, b) => Math.abs(places[a].x) - Math.abs(places[b].x))

    const weights = words.map(glyphCount)
    const total = sum(weights)
    /** Where the plank comes to rest after so many landings, in degrees. */
    const leant = (count: number) => {
      if (count === words.length) return 0
      const torque = sum(landing.slice(0, count).map((i) => weights[i] * places[i].x))
      return clamp((30 * torque) / (total * half), -11, 11)
    }
    const landed = times.filter((time) => lt >= time + FALL).length
    let rot = leant(landed)
    if (landed) rot += (leant(landed - 1) - rot) * spring(lt - times[landed - 1] - FALL, 3.6, 10)

    drawSeesaw(env, { ...pivot, rot, half, thick }, 0.62 * size, fulc === 'round')

    const boxes = landing.map((i, rank) => {
      const since = lt - times[rank]
      if (since < 0) return null
      const high = 1 - clamp(since / FALL)
      const squash = since > FALL ? 0.22 * Math.exp(-11 * (since - FALL)) : 0
      const up = thick / 2 + (0.54 - 0.5 * squash) * size
      const [x, y] = toD({ ...pivot, rot }, places[i].x, -up)
      return mainDraw(env, {
        text: words[i],
        font,
        size,
        track,
        x,
        y: y - 0.55 * H * high ** 2,
        rot: rot * (1 - high),
        sx: 1 + 0.6 * squash,
        sy: 1 - squash,
        color: acc && weights[i] === Math.max(...weights) ? stressColour(sc) : sc.fg,
        mi: miAt(env, times[rank]),
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

/**
 * A box of w x h that rolls to the left over its corners. `q` counts the quarter turns; x is the middle of
 * its way.
 */
const tumbling = (w: number, h: number, q: number, turns: number) => {
  const step = Math.min(turns - 1, Math.floor(q))
  const lying = step % 2 === 0
  const [wide, high] = lying ? [w, h] : [h, w]
  const corner = -Math.ceil(step / 2) * h - Math.floor(step / 2) * w
  const phase = -90 * E.inOutSine(q - step)
  const [x, y] = turned(wide / 2, -high / 2, phase)
  return { x: corner + x, y, rot: phase - 90 * step }
}

/**
 * The words in their boxes, `pad` larger all round and `h` high. Each is `w` wide, comes to rest with its
 * left edge at `rest`, and from its onset rolls there in `length` seconds, turning `rounds` times.
 */
const boxedWords = (env: DrawEnv, font: FontKey) => {
  const { W, H, cut } = env
  const { words, times } = timedWords(env, { most: 5, frac: 0.42, gap: 0.36 })
  const { size, places } = flowUnits(words, 0.82 * W, (isPort(env) ? 0.4 : 0.3) * H, {
    font,
    track: 0.02,
    lead: 1.6,
    maxSize: 0.2 * H,
    space: wordSpaced(cut.text) ? 0.5 : 0.3,
  })
  const pad = 0.14 * size
  const h = size + 2 * pad
  const crates = places.map((place, i) => {
    const w = place.w + 2 * pad
    const rest = W / 2 + place.x - w / 2
    const rounds = clamp(Math.ceil((W - rest) / (2 * (w + h))), 1, 3)
    const roll = { onset: times[i], rounds, length: 0.5 * (0.7 + 0.3 * rounds) }
    return { text: words[i], li: place.li, w, rest, ground: (H + h) / 2 + place.y, ...roll }
  })
  return { size, pad, h, crates }
}

/** The words come rolling in from the right, corner over corner, and settle on their line. */
export const knTumble = layout({
  name: '箱転がし',
  tags: ['pop', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 2 && n <= 16,
  enterBias: { cut: 3.5, pop: 0.3, blur: 0.4, slice: 0.1, wipe: 0.1 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    box: rng.pick(['plate', 'frame', 'none']),
    acc: rng.int(0, 5), // the word in the accent's colour, counted round and round
    floor: rng.chance(0.7),
  }),

  buildUp(env) {
    const { crates } = boxedWords(env, env.cut.params.font)
    return Math.max(...crates.map(({ onset, length }) => standsAt(env, onset, length)))
  },

  render(env) {
    const { ctx, cut, sc, lt } = env
    const { font, box, acc, floor } = cut.params
    const { size, pad, h, crates } = boxedWords(env, font)
    const thin = Math.max(1.5, 0.0025 * shortSide(env))
    const left = remaining(env)

    if (floor) {
      const grown = E.outExpo(lt / 0.4) * left
      const firsts = crates.filter(({ li }, i) => crates[i - 1]?.li !== li)
      const lasts = crates.filter(({ li }, i) => crates[i + 1]?.li !== li)
      const floors = firsts.map(({ rest, ground }, li): Segment => {
        const [x0, x1] = [rest - 2 * pad, lasts[li].rest + lasts[li].w + 2 * pad]
        return [lerp(x1, x0, grown), ground + thin, x1, ground + thin]
      })
      furniture(env).segs(floors, sc.sub, thin, 0.8)
    }

    const boxes = crates.map(({ text, w, rest, ground, onset, rounds, length }, i) => {
      const since = lt - onset
      if (since < 0) return null
      const squash = since > length ? 0.1 * Math.exp(-14 * (since - length)) : 0
      const roll = tumbling(w, h, 4 * rounds * clamp(since / length), 4 * rounds)
      const x = rest + 2 * rounds * (w + h) + roll.x
      const y = ground + roll.y + 0.5 * squash * h
      const rot = since < length ? roll.rot : 0
      const [sx, sy] = [1 + 0.5 * squash, 1 - squash]

      const bright = i === acc % crates.length
      const plate = bright ? stressColour(sc) : sc.ink
      if (box !== 'none') {
        placed(ctx, x, y, rot, 1, () => {
          const area = [(-w / 2) * sx, (-h / 2) * sy, w * sx, h * sy] as const
          if (box === 'plate') env.rect(...area, plate, left, false)
          else env.rrect(...area, 2, null, left, false, sc.fg, thin)
        })
      }
      const colour = bright ? stressColour(sc) : sc.fg
      return mainDraw(env, {
        text,
        font,
        size,
        track: 0.02,
        x,
        y,
        rot,
        sx,
        sy,
        color: box === 'plate' ? textOnPlate(plate, sc, 2.6) : colour,
        plate: box === 'plate' ? plate : undefined,
        plain: box === 'plate',
        noHold: since < length,
        mi: miAt(env, onset),
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

/** The words in two halves, as even as can be. Of a single word the second one is empty. */
const evenHalves = (text: string, words: readonly string[]): string[] => {
  const weights = words.map(glyphCount)
  const off = (joint: number) => Math.abs(sum(weights.slice(0, joint)) - sum(weights) / 2)
  const joints = words.map((_, i) => i).slice(1)
  const at = joints.reduce((a, b) => (off(b) < off(a) ? b : a), 1)
  return [words.slice(0, at), words.slice(at)].map((half) => half.join(spaceIn(text)))
}

interface Half extends Pick<TextItem, 'text' | 'font' | 'size'> {
  w: number
  /** It comes from the left or from above: -1, or from the other end: 1. */
  side: number
  /** Its middle at rest. */
  x: number
  y: number
}

/** Both halves as they stand at last: side by side, in a tall frame one over the other. */
const halvesAtRest = (env: DrawEnv, texts: string[], font: FontKey): Half[] => {
  const { W, H, cut } = env
  const set = { font, track: 0.02 }
  const space = spaceIn(cut.text)
  const sizeOf = (text: string, high: number, most: number) =>
    fitted({ ...set, text }, 0.86 * W, high * H, most).size
  const tall = isPort(env)
  const size = tall
    ? Math.min(...texts.map((text) => sizeOf(text, 0.2, 0.3 * W)))
    : sizeOf(texts.join(space), 0.3, 0.24 * H)
  const widths = texts.map((text) => widthOf({ ...set, text, size }))
  const whole = sum(widths) + (space ? 0.35 : 0.14) * size
  return texts.map((text, i) => {
    const side = i ? 1 : -1
    const half = { text, font, size, w: widths[i], side }
    if (tall) return { ...half, x: W / 2, y: H / 2 + 0.62 * size * side }
    return { ...half, x: W / 2 + (side * (whole - widths[i])) / 2, y: H / 2 }
  })
}

/** From a half's middle to its ends, without its tracking. */
const halfWidthOf = ({ text, font, size }: Half) => widthOf({ text, font, size }) / 2

/** Five speed lines behind a half on its way. */
const trailOf = (env: DrawEnv, half: Half): Segment[] => {
  const { x, y, size, side } = half
  const tall = isPort(env)
  const from = side * (tall ? 0.7 * size : halfWidthOf(half) + 0.2 * size)
  return Array.from({ length: 5 }, (_, j): Segment => {
    const aside = -side * ((j - 2) / 2.2) * 0.42 * size * (tall ? 1.6 : 1)
    const to = from + side * size * (1.2 + 1.6 * r(env.cut.seed, j, 7))
    const [x0, y0] = linePoint(tall, from, aside)
    const [x1, y1] = linePoint(tall, to, aside)
    return [x + x0, y + y0, x + x1, y + y1]
  })
}

/** Sparks fly from where the halves touch, for a moment after they have met. */
const drawSparks = (env: DrawEnv, [a, b]: Half[], since: number, width: number) => {
  const { W, H, cut, sc } = env
  const left = 1 - since / 0.45
  if (since <= 0 || left <= 0) return
  const there = remaining(env)
  const x = isPort(env) ? W / 2 : (a.x + halfWidthOf(a) + b.x - halfWidthOf(b)) / 2
  const from = a.size * (0.25 + 2.2 * since)
  const to = from + 0.5 * a.size * left * there
  const sparks = Array.from({ length: 12 }, (_, j) =>
    ray(x, H / 2, 30 * j + 18 * r(cut.seed, j, 9), from, to),
  )
  furniture(env).fainter(there).segs(sparks, stressColour(sc), width, left)
}

const meetingTime = ({ cut }: DrawEnv, at: number) => clamp(0.65 * at * cut.dur, 0.25, 0.55)

/** The two halves of the line race at each other from opposite edges and crash, and sparks fly. */
export const knCollide = layout({
  name: '正面衝突',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 16,
  enterBias: { cut: 3.5, pop: 0.3, blur: 0.4, slice: 0.2, wipe: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    acc: rng.pick(['A', 'B', 'none']), // the half in the accent's colour
    spark: rng.chance(0.8),
    at: rng.range(0.28, 0.36), // when they meet
  }),

  buildUp: (env) => standsAt(env, 0, meetingTime(env, env.cut.params.at)),

  render(env) {
    const { W, H, cut, sc, lt, step } = env
    const { font, acc, spark, at } = cut.params
    const { seed } = cut
    const tall = isPort(env)
    const halves = halvesAtRest(env, evenHalves(cut.text, unitsOf(cut, 8, 2)), font)
    const { size } = halves[0]
    const meet = meetingTime(env, at)
    const since = lt - meet
    const q = clamp(lt / meet)
    const thin = Math.max(1.5, 0.0028 * shortSide(env))
    const brush = furniture(env).fainter(remaining(env))

    // So far that both start beyond the frame.
    const way = Math.max(
      ...halves.map(({ x, y, w, side }) => {
        const [from, length, reach] = tall ? [y, H, 0.7 * size] : [x, W, w / 2 + 0.2 * size]
        return (side < 0 ? from : length - from) + reach
      }),
    )
    const off = since < 0 ? way * (1 - q ** 1.6) : 0.28 * size * Math.exp(-6 * since) * Math.sin(15 * since)
    const squash = since < 0 ? 1 : 1 - 0.22 * Math.exp(-14 * since)
    const tremble = since > 0 ? 0.05 * size * Math.exp(-9 * since) : 0

    const boxes = halves.map((half, i) => {
      const { text, side } = half
      if (!text) return null
      const [dx, dy] = linePoint(tall, side * off, 0)
      const [x, y] = [half.x + dx, half.y + dy]
      if (since < 0 && lt > 0.02) brush.segs(trailOf(env, { ...half, x, y }), sc.sub, thin, 0.7 * q)
      return mainDraw(env, {
        text,
        font,
        size,
        track: 0.02,
        x: x + tremble * rs(seed, step, -side, 1),
        y: y + tremble * rs(seed, step, -side, 2),
        sx: tall ? 1 : squash,
        sy: tall ? squash : 1,
        color: acc === 'AB'[i] ? stressColour(sc) : sc.fg,
        mi: 0,
      })
    })

    if (spark) drawSparks(env, halves, since, 1.4 * thin)
    return boxes.reduce(unionBB, null)
  },
})
