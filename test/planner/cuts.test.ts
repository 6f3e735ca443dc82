/*
 * Checks how `T.plan` fills a song with cuts: cards in the silences, recipes chosen by hand, joins
 * between cuts, the limits of typeset mode and the two halves about an empty centre. Where exact
 * times matter, `timed` gives the lines; otherwise many seeds are planned and a rule must hold for
 * each. The first import is there only for its side effects, so it must stay although no name is
 * taken from it.
 */
import './recipes'
import { describe, expect, it, test } from 'vitest'
import * as T from '../../src'
import { cutsOf, MODES, projectOf, SONGS, timed } from './songs'

const LINE = '終わらない歌を何度でも'

describe('between the lines', () => {
  const titled = projectOf({ title: '題', artist: '名' })

  // The card ends 0.04 s before the line: with a line at 1.1 it runs from 0.1 to 1.06. At 1.05
  // there is none.
  test.each([
    [1.05, []],
    [1.1, [[0.1, 1.06]]],
  ])('the title comes first when the song begins at %f s', (start, times) => {
    const { cuts } = T.plan(titled, null, timed([LINE, start, 4]))
    const cards = cuts.filter(({ layout }) => layout === 'title')
    expect(cards.map((card) => [card.start, Number(card.end.toFixed(4))])).toEqual(times)
    expect(cards.every(({ text, note, line }) => text === '題' && note === '名' && line === -1)).toBe(true)
  })

  // The silence must be longer than 1.3 s; exactly 1.3 is not enough. The card then fills the gap
  // to both ends and counts as part of the line before it.
  test.each([
    [1.3, 0],
    [1.31, 1],
  ])('a silence of %f s has %i interludes', (silence, count) => {
    const { cuts } = T.plan(titled, null, timed(['あ', 0, 2], [LINE, 2 + silence, 6]))
    const gaps = cuts.filter(({ layout }) => layout === 'interlude')
    expect(gaps).toHaveLength(count)
    for (const gap of gaps) expect(gap).toMatchObject({ line: 0, start: 2, end: 2 + silence, text: '題' })
  })

  test.each([
    [5.9, ''],
    [6, '題  /  名'],
  ])('a marked interlude of %f s says "%s"', (secs, titleText) => {
    const timing = { ...titled.timing, offset: 0 }
    const { cuts } = T.plan({ ...titled, lyrics: `[間奏 ${secs}]\n${LINE}`, timing })
    // The title and the name appear from 6 s on. Below that the card stays, with an empty text.
    expect(cuts[0].params).toEqual({ variant: 'quiet', showTitle: titleText !== '', titleText })
  })

  it('an empty song lasts as long as its silence', () => {
    const silence = { lines: [], cuts: [], events: [], duration: 3.9 }
    expect(T.plan(projectOf({ lyrics: '' }))).toMatchObject(silence)
  })

  it('typeset lyric leads the voice', () => {
    const { lines } = T.plan(projectOf({ typeset: true }), null, timed([LINE, 0.1, 0.4], [LINE, 3, 5]))
    // The lead is 0.2 s, so 3 to 5 becomes 2.8 to 4.8. The first line can move only 0.1 s before
    // it meets 0, and ends at 0.3 rather than 0.2.
    expect(lines.map(({ start, end }) => [start, end])).toEqual([
      [0, 0.3],
      [2.8, 4.8],
    ])
  })
})

describe('choices by hand', () => {
  const lyrics = SONGS.JAPANESE
  const everywhere = Array.from({ length: 40 }, (_, seed) => projectOf({ lyrics, seed, fx: { motion: 1 } }))

  it('one cut of its own leaves all others as they were', () => {
    const look = { layout: 'vcols', enter: 'type', hold: 'wave', bg: 'testLines', treat: 'none' }
    // The key here is the place of the cut within its line, while the key of `overrides` is the
    // line.
    const cutTech = { 1: { ...look, exit: 'fall', cam: 'push', decor: 'brackets', trans: 'none' } }
    for (const project of everywhere) {
      const [was, is] = [project, { ...project, overrides: { 1: { cutTech } } }].map((given) => T.plan(given))
      const chosen = cutsOf(is, 1)[1]
      expect(chosen).toMatchObject({ ...look, trans: null })
      expect(chosen.decor.map(({ id }) => id)).toEqual(['brackets'])

      const at = chosen.index
      // The cut before is left out as well, since its exit depends on whether a transition
      // follows. All others and the events must be equal, so a choice by hand must not shift what
      // is drawn for the rest. `toSpliced` works on a copy.
      const others = (plan: T.Plan) => plan.cuts.toSpliced(at - 1, 2)
      expect(others(is)).toEqual(others(was))
      expect(is.events).toEqual(was.events)
    }
  })

  it('undoes a drawn transition, and makes one', () => {
    // Counts the seeds that drew a transition. Without it the test could pass although there was
    // never one to undo.
    let undone = 0
    for (const project of everywhere) {
      const plans = [undefined, 'none', 'testCover'].map((trans) =>
        T.plan({ ...project, overrides: { 1: { cutTech: { 1: { trans } } } } }),
      )
      const [drawn, without, chosen] = plans.map((plan) => cutsOf(plan, 1))
      if (drawn[1].trans) undone++
      expect(without[1]).toMatchObject({ trans: null, transDur: 0 })
      // Without the transition the cut before has its own exit again, which takes no time only if
      // it is `cut`.
      expect(without[0].outDur === 0).toBe(without[0].exit === 'cut')
      // A cut of half a second or less may go without the transition even when it is asked for.
      if (drawn[1].dur > 0.5) {
        expect(chosen[0]).toMatchObject({ exit: 'cut', outDur: 0 })
        expect(chosen[1]).toMatchObject({ trans: 'testCover', enter: 'cut', inDur: 0.12 })
      }
    }
    expect(undone).toBeGreaterThan(0)
  })

  it('passes over recipes that are gone, and keeps the params of a layout that refuses the text', () => {
    // Throws so that the test fails if the planner of a layout is called for a text it does not
    // fit. The layout is still used, with the params planned without it.
    const plan = () => {
      throw new Error('not this text')
    }
    T.register('layout', 'testRefuses', { name: 'テスト', fits: () => false, plan, render: () => null })
    const cutTech = { 0: { layout: 'testRefuses' } }
    // The line's own layout is gone and is passed over, while the choice for its first cut holds.
    // Of the decor only the unknown name drops out.
    const own = { layout: 'gone', decor: ['gone', 'brackets'], cutTech }
    const [was, is] = [{}, own].map((line) => T.plan(projectOf({ overrides: { 0: line } })).cuts[0])
    expect(is.layout).toBe('testRefuses')
    expect(is.params).toEqual(was.params)
    expect(is.decor.map(({ id }) => id)).toEqual(['brackets'])
  })
})

test('joins: what touches joins, and the cut before stays for it', () => {
  const { timing, ...project } = projectOf({ lyrics: SONGS.JAPANESE, title: '題', fx: { motion: 1 } })
  const seen = new Set<string>()
  for (let seed = 0; seed < 60; seed++) {
    const { cuts } = T.plan({ ...project, seed, unify: seed % 2 === 1, timing: { ...timing, offset: 2 } })
    cuts.forEach((cut, i) => {
      if (!cut.trans && !cut.morph) return
      const previous = cuts[i - 1]
      seen.add(cut.morph ? 'morph' : previous.layout === 'title' ? 'title' : 'trans')
      // A join stands in for both motions: the cut before stops moving but stays visible, and the
      // new one has a bare 0.12 s entrance.
      expect([previous.exit, previous.outDur, cut.enter, cut.inDur]).toEqual(['cut', 0, 'cut', 0.12])
      expect(previous.layout).not.toBe('interlude')
      expect(cut.dur).toBeGreaterThan(0.5)
      // Touching allows for a small gap, such as the 0.04 s between a title card and the first
      // line.
      expect(Math.abs(previous.end - cut.start)).toBeLessThan(0.07)
      if (cut.morph) expect(previous.line).toBe(cut.line)
      else expect(cut.transDur).toBeLessThan(0.46 * cut.dur)
    })
  }
  // Shows that each kind of join came up among the 60 seeds, so that none of the checks above was
  // skipped throughout.
  expect([...seen].sort()).toEqual(['morph', 'title', 'trans'])
})

test('typeset mode keeps one accent and one effect more than the kicks', () => {
  for (let seed = 0; seed < 40; seed++) {
    const fx = { decor: 1, glitch: 1 }
    const { cuts, events } = T.plan(projectOf({ typeset: true, seed, fx }), null, timed([LINE, 0, 3]))
    for (const { decor, treat } of cuts) {
      expect(decor.length).toBeLessThan(2)
      if (decor.length) expect(treat).toBe('none')
    }
    // The `chroma` events are the kicks and are not counted; of all the others there may be one
    // for each cut on average.
    const others = events.filter(({ type }) => type !== 'chroma').length
    expect(others).toBeLessThanOrEqual(cuts.length)
  }
})

describe('an empty centre', () => {
  // Sizes are whole pixels: 36% of 1920 is 691.2, so 691, and the second zone begins at 1920 - 691
  // = 1229. `tb` gives left and right on a wide frame but top and bottom on a tall one, where `lr`
  // is needed for the sides.
  test.each([
    [1920, 1080, 'tb', { x: 0, y: 0, w: 691, h: 1080 }, { x: 1229, y: 0, w: 691, h: 1080 }],
    [2520, 1080, 'tb', { x: 0, y: 0, w: 756, h: 1080 }, { x: 1764, y: 0, w: 756, h: 1080 }],
    [1080, 1920, 'tb', { x: 0, y: 0, w: 1080, h: 634 }, { x: 0, y: 1286, w: 1080, h: 634 }],
    [1080, 1920, 'lr', { x: 0, y: 0, w: 367, h: 1920 }, { x: 713, y: 0, w: 367, h: 1920 }],
  ] as const)('%i x %i, %s', (W, H, dir, first, second) => {
    expect(T.sideZones(W, H, dir)).toMatchObject([first, second])
  })

  it('sets the two halves on both sides, the second a moment later', () => {
    const project = projectOf({ ...MODES['centre-free'], title: '題', fx: { density: 0 } })
    const plan = T.plan(project, null, timed([LINE, 2, 5], ['あ', 8, 10]))
    for (const cut of plan.cuts) {
      if (cut.layout === 'interlude') expect([cut.zone ?? null, cut.params.showTitle]).toEqual([null, false])
      else expect(cut.zone).toEqual(plan.zones?.[0])
    }
    for (const cut of [...cutsOf(plan, 0), ...cutsOf(plan, 1)]) {
      // On the first half `companion` is the other cut; on that other cut it is just `true`, so
      // the two do not refer to each other in a circle.
      const twin = cut.companion as T.Cut
      const { end, seed, index } = cut
      expect(twin).toMatchObject({ companion: true, end, seed, index, bg: 'none' })
      // The delay is 0.12 s from a cut length of 1.5 s on, and 8% of anything shorter.
      expect(twin.start - cut.start).toBeCloseTo(Math.min(0.12, 0.08 * cut.dur))
      expect(twin.zone).toEqual(plan.zones?.[1])
      // A single glyph cannot be halved, so both sides show it. Otherwise the two texts add up to
      // the text of the unit.
      expect(cut.text === 'あ' ? twin.text : cut.text + twin.text).toBe(cut.utext)
    }
  })
})
