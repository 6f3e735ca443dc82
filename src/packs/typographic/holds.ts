/** The line rests but for one glyph, or for the space between its letters. */

import type { DrawEnv, LyricItem } from '../../contract'
import { E, h, isKanji, lerp, r, TAU } from '../../core'
import { accentOn, byLine, cutN, isSingle, lineExtent, motionK, wrap } from '../../kit'
import { resizeText } from '../../motion'
import { hold } from '../../recipe'
import { itemBox, measured } from '../../text'
import { keyGlyph, lettersOf } from './motion-kit'

/**
 * The key glyph alone beats with the music; where every glyph is an item of its own, all kanji do so a
 * little.
 */
export const tyKeyPulse = hold({
  name: '一字の鼓動',
  tags: ['emotional', 'pop', 'calm'],
  w: 1,
  apply(env, it, amount) {
    const { beat, ltb } = env
    const [first, ...others] = lettersOf(it)
    if (!first || (!others.length && !isKanji(first.ch))) return
    const pulse = beat
      ? Math.exp(-beat.since / Math.max(0.12, 0.35 * beat.len))
      : (0.5 + 0.5 * Math.sin(0.95 * TAU * ltb)) ** 4
    const growth = 0.1 * amount * motionK(env) * pulse * (others.length ? 1 : 0.7)
    const key = keyGlyph(it)
    if (growth > 0.002) it.charFns.push((i) => (i === key.i ? { s: 1 + growth } : null))
  },
})

/** The line is read glyph by glyph: each in its turn is lifted in the accent. Then there is a short rest. */
export const tyReadCursor = hold({
  name: '読み送り',
  tags: ['calm', 'editorial', 'pop'],
  w: 1,
  apply(env, it, amount) {
    const letters = lettersOf(it)
    if (amount < 0.3 || !letters.length) return
    const single = letters.length === 1
    const steps = env.ltb * (env.beat ? 1 / Math.max(0.2, env.beat.len) : 4)
    const round = (single ? cutN(env) : letters.length) + 2
    const turn = wrap(Math.floor(steps), round)
    const reader = letters[single ? turn - wrap(Math.round(it.mi ?? 0), round) : turn]
    if (!reader) return
    const u = wrap(steps, 1)
    const lifted = E.outCubic(4 * u) * (1 - E.inCubic((u - 0.6) / 0.4))
    const below = -0.07 * it.size * Math.min(1, motionK(env)) * lifted
    const color = accentOn(env.sc)
    it.charFns.push((i, g) => (i === reader.i ? { ...byLine(it.vertical, g, { below }), color } : null))
  },
})

/** Now and then a glyph is hollow for a moment. */
export const tyOutlineBlink = hold({
  name: '白抜き明滅',
  tags: ['glitch', 'graphic', 'pop'],
  w: 0.9,
  apply(env, it, amount) {
    const { seed } = it
    const letters = lettersOf(it)
    const n = letters.length
    const moment = Math.floor(env.step / 2)
    const others = isSingle(env, it) ? Math.max(1, 0.5 * cutN(env)) : 1 // which blink as well
    if (!n || r(seed, moment, 41) > (0.28 * amount * (0.5 + 0.5 * motionK(env))) / others) return
    const hollow = [letters[h(seed, moment, 42) % n].i]
    if (n > 3 && r(seed, moment, 43) < 0.3) hollow.push(letters[h(seed, moment, 44) % n].i)
    it.charFns.push((i) => (hollow.includes(i) ? { outline: true } : null))
  },
})

const TRACKS = [0, 1, 2, 1] // × 0.05 em

/**
 * How much more tracking a text in the frame takes, in em: the many letters of a wide English line would push
 * its ends out. No bound for one that is turned, or stands partly outside as it is.
 */
const trackRoom = ({ W, H }: DrawEnv, it: LyricItem): number => {
  const { vertical, align, rot, size, sx, sy } = it
  const side = vertical ? H : W
  const { u0, u1 } = lineExtent(vertical, itemBox(it))
  if (rot || u0 < 0 || u1 > side) return Number.POSITIVE_INFINITY
  const edge = 0.015 * side // the camera comes that much closer
  const [before, behind] = [u0 - edge, side - edge - u1]
  const room = align === 'left' ? behind : align === 'right' ? before : 2 * Math.min(before, behind)
  const gaps = Math.max(1, ...measured(it).lay.map(({ ci }) => ci))
  return Math.max(0, room) / (gaps * size * (vertical ? sy : sx))
}

/** The letters are set a little wider with every beat, then closer again, as if somebody tried them out. */
export const tyTrackStep = hold({
  name: '字間ステップ',
  tags: ['graphic', 'editorial', 'pop'],
  w: 0.8,
  apply(env, it, amount) {
    if (lettersOf(it).length < 2) return
    const time = env.ltb / (env.beat ? Math.max(0.25, env.beat.len) : 0.55)
    const k = Math.floor(time)
    const next = E.outExpo((time - k - 0.85) / 0.15)
    const step = lerp(TRACKS[wrap(k, 4)], TRACKS[wrap(k + 1, 4)], next)
    resizeText(it, 1, Math.min(trackRoom(env, it), 0.05 * step * amount * Math.min(1.2, motionK(env))))
  },
})
