/*
 * Fills the stretches of a song in which no lyric is sung, by pushing cuts onto the shared plan.
 * The title card needs only the first start time, while a marked interlude also enters itself as a
 * line of the plan and adds timed effect events. Filling a gap reads the preceding line back from
 * the plan, so that line has to be entered first.
 */
import { pickDecor, pickFx } from '../choices'
import { clamp, h, rng as seeded } from '../core'
import { entryOf } from '../registry'
import { makeCut } from './cut'
import { FRAME } from './effects'
import { decorByHand, layoutParams, paramsOf } from './entries'
import { lineBackground, openLine } from './lines'
import type { Song } from './song'

/** Opens the song with its title, if the first line leaves time for it. */
export const addTitleCard = ({ plan, starts }: Song): void => {
  const { title, artist, seed, W, H, style } = plan
  const first = starts[0] ?? 0
  // A first line at 1.1 s leaves a card from 0.1 to 1.06 s; anything earlier gets none.
  if (!title || first < 1.1) return
  const start = 0.1
  const end = first - 0.04

  // Entrance, exit and params draw from this one generator in turn, so reordering them changes the
  // card for the same seed.
  const rng = seeded(h(seed, 999))
  const enter = rng.pick(['blur', 'type', 'wipe', 'assemble'])
  const exit = rng.pick(['blur', 'drift', 'wipe'])
  const params = layoutParams('title', rng, { text: title, n: 0, W, H, dur: end - start }, style)
  plan.cuts.push(
    makeCut({
      text: title,
      lineText: title,
      note: artist,
      line: -1,
      start,
      end,
      layout: 'title',
      params,
      enter,
      exit,
      seed: h(seed, 999, 1),
    }),
  )
}

/** An interlude that the lyric marks: accents and effects on a quiet frame, with the title if it is long. */
export const addInterlude = (song: Song, index: number): void => {
  const { plan, enabled, history, fxHistory } = song
  const { style, fx } = plan
  const line = openLine(song, index)
  const { lyric, own, seed, rng } = line
  const start = song.starts[index]
  const end = song.ends[index]
  const dur = end - start
  plan.lines.push({
    index,
    src: lyric.src,
    text: '',
    start,
    end,
    visEnd: end,
    note: null,
    impact: false,
    emph: [],
    chunks: [],
    seed,
    interlude: true,
    secs: lyric.secs ?? null,
  })

  const bg = lineBackground(song, line)
  // Decor chosen by hand wins; otherwise the amount is raised to at least 0.6, as there are no
  // words to fill the frame.
  const decor = own.decor
    ? decorByHand(own.decor, rng)
    : pickDecor(rng, style, enabled, { ...fx, decor: Math.max(0.6, fx.decor) }, 'interlude', history)
  const bgP = paramsOf('bg', bg, rng, style)
  // Filtering drops an empty title or artist, so no separator is left dangling.
  const titleText = dur >= 6 ? [plan.title, plan.artist].filter(Boolean).join('  /  ') : ''
  plan.cuts.push(
    makeCut({
      text: '',
      lineText: '',
      line: index,
      start,
      end,
      layout: 'interlude',
      params: { variant: 'quiet', showTitle: titleText !== '', titleText },
      enter: 'blur',
      exit: 'blur',
      inDur: 0.4,
      outDur: 0.4,
      decor,
      bg,
      bgP,
      scheme: song.scheme,
      seed: h(seed, 405),
    }),
  )

  if (enabled.fx.chroma !== false) {
    plan.events.push({ t: start, type: 'chroma', amp: 1 + fx.chroma, dur: 0.25 })
  }
  // An interlude of 10 s gives a pause of 2.5 s, with tries at 1.2, 3.7, 6.2 and 8.7 s after its
  // start.
  const pause = clamp(dur / 4, 1.6, 3.2)
  for (let t = start + 1.2; t < end - 0.8; t += pause) {
    const type = pickFx(rng, style, enabled, fx, false, fxHistory, 'mid')
    // The loop still advances by a full pause, so a try without a pick leaves a longer rest.
    if (!type) continue
    const { amp = 1, dur: frames = 3 } = entryOf('fx', type) ?? {}
    plan.events.push({ t, type, amp: 0.6 * amp, dur: frames * FRAME })
    fxHistory.push(type)
  }
}

/** Fills a long silence between two lines of lyric. */
export const addGapInterlude = (song: Song, index: number): void => {
  const { plan, enabled, lines, starts } = song
  const { title, W, H, style, fx } = plan
  const { visEnd: start, seed } = plan.lines[index]
  const end = starts[index + 1]
  // The bounds test comes first because the last line has no successor to read.
  if (index + 1 >= lines.length || lines[index + 1].interlude || end <= start + 1.3) return

  const rng = seeded(h(seed, 404))
  const params = layoutParams('interlude', rng, { text: title, n: 0, W, H, dur: end - start }, style)
  // An empty history keeps earlier picks from influencing this one.
  const decor = pickDecor(rng, style, enabled, { ...fx, decor: 1 }, 'interlude', [])
  plan.cuts.push(
    makeCut({
      text: title,
      lineText: '',
      line: index,
      start,
      end,
      layout: 'interlude',
      params,
      enter: 'blur',
      exit: 'blur',
      decor,
      outDur: 0.3,
      scheme: song.scheme,
      seed: h(seed, 405),
    }),
  )
}
