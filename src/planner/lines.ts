import { pickBg } from '../choices'
import { h, rng as seeded } from '../core'
import { glyphCount } from '../text'
import { planCut } from './cut-step'
import { paramsOf, registered } from './entries'
import { lockedCutsFor, lockedUnits } from './locked-cuts'
import type { BareLine, Line, Song } from './song'
import { boundsOf, chunksOf, groupIntoUnits } from './units-and-times'

/** Every line draws from a generator of its own, so that a change in one moves no draw of another. */
export const openLine = ({ project, lines, plan }: Song, index: number): BareLine => {
  const own = project.overrides?.[index] ?? {}
  const kept = own.lock ? own.lockedSeed : undefined
  const seed = kept ?? h(plan.seed, index + 1, own.seed)
  return { index, lyric: lines[index], own, seed, rng: seeded(seed) }
}

/** The background that the line begins with: chosen by hand or drawn. */
export const lineBackground = (song: Song, { own, rng }: BareLine): string => {
  const { plan, enabled, bgHistory } = song
  const bg = registered('bg', own.bg) ?? pickBg(rng, plan.style, enabled, plan.fx, bgHistory)
  bgHistory.push(bg)
  return bg
}

/** Choices that leave a line within the grammar of a unified song; any other takes it out. */
const UNIFIED = new Set(['lock', 'lockedSeed', 'seed', 'cutTech', 'cutLayouts', 'cutQuiet'])

/** Now and then a line brings another colour scheme, which the song then stays in. */
const turnScheme = (song: Song, { index, lyric, rng }: BareLine): void => {
  const { plan, unifier } = song
  const count = plan.style.schemes.length
  if (count < 2 || index === 0 || (unifier && !unifier.sectionStart(index))) return
  const { bgSwitch } = plan.fx
  const odds = unifier ? 0.25 + bgSwitch : bgSwitch * (lyric.impact ? 1.8 : 1)
  if (rng.chance(odds)) song.scheme = (song.scheme + 1 + rng.int(0, count - 2)) % count
}

/** Cuts a line of lyric into units by the time it has, and plans a cut for each. */
export const addLyricLine = (song: Song, index: number): void => {
  const { plan, unifier } = song
  const bare = openLine(song, index)
  const { lyric, own, seed, rng } = bare
  const { text, src, note, impact, emph } = lyric
  const start = song.starts[index]
  const end = song.ends[index]
  const visEnd = Math.min(end, start + Math.max(3.6, 0.5 * glyphCount(text) + 1.2))
  const chunks = chunksOf(lyric, plan.lang)
  plan.lines.push({ index, src, text, start, end, visEnd, note, impact, emph, chunks, seed })

  const kime = !own.cuts && unifier !== null && unifier.kime.has(index)
  const cutting = { span: visEnd - start, density: plan.fx.density, own, kime, centerFree: plan.centerFree }
  const units = lockedUnits(own, text) ?? groupIntoUnits(text, chunks, cutting)
  const beats = song.project.timing?.snap === false ? [] : plan.beats

  turnScheme(song, bare)
  const bg = lineBackground(song, bare)
  const line: Line = {
    ...bare,
    units,
    bounds: boundsOf(units, start, visEnd, beats),
    locked: lockedCutsFor(own, units),
    hooks: Object.keys(own).every((field) => UNIFIED.has(field)) ? unifier : null,
    kime,
    bg,
    bgP: paramsOf('bg', bg, rng, plan.style),
  }
  for (const k of units.keys()) planCut(song, line, k)
}
