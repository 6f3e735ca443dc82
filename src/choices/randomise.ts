/*
 * Rolls a new look for a project: a mood first, then style, effect strengths, switched-on entries
 * and fonts to go with it, then colours from the style, and a seed. The project is only read; the
 * caller gets the replacement fields as a new record. One number source runs through all steps,
 * and some draw only under a condition, so an added or dropped draw shifts the results after it.
 */
import type { FxSettings, Group, MoodTag, PartSet, Project } from '../contract'
import { randomPalette } from '../core'
import { FONTS } from '../fonts'
import { entryOf, GROUP_KEYS, order, taggedWith } from '../registry'
import { STYLE_ORDER, STYLES } from '../styles'
import { MOODS, type Mood, type MoodKey } from './moods'
import { randomOk, setOn } from './selection-policy'

/** What a roll replaces in a project, each field whole. */
type Composition = Pick<
  Project,
  'mood' | 'style' | 'fx' | 'enabled' | 'fonts' | 'colors' | 'overrides' | 'seed'
>

/** Uniform in [0, 1). Everything below draws from it in a fixed order. */
type Source = () => number

/**
 * The modulo keeps the index in range should the source ever return 1. An empty list still costs a
 * draw and gives undefined.
 */
const pickBy = <T>(list: readonly T[], rnd: Source): T => list[Math.floor(rnd() * list.length) % list.length]

const MOOD_KEYS = Object.keys(MOODS) as MoodKey[]

const rollMood = (project: Project, rnd: Source): MoodKey => {
  const allowed = MOOD_KEYS.filter((key) => {
    const { set } = MOODS[key]
    return !set || setOn(project, set)
  })
  // Whoever switches the horror set on wants to see it.
  if (allowed.includes('horror') && rnd() < 0.55) return 'horror'
  // The current mood is left out here, whereas the horror roll above may repeat it.
  return pickBy(
    allowed.filter((key) => key !== project.mood),
    rnd,
  )
}

/** A set that has a mood of its own stays out of the others. */
const suits = (set: PartSet | null | undefined, mood: Mood): boolean =>
  !set || mood.set === set || !MOOD_KEYS.some((key) => MOODS[key].set === set)

const rollStyle = (project: Project, mood: MoodKey, rnd: Source): string => {
  const others = (styles: string[]): string[] => styles.filter((key) => key !== project.style)
  const qualifies = (key: string): boolean =>
    randomOk(project, 'style', key) && suits(STYLES[key].set, MOODS[mood])

  const all = STYLE_ORDER.filter(qualifies)
  const tagged = STYLE_ORDER.filter((key) => STYLES[key].moods?.includes(mood as MoodTag))
  const own = [...new Set([...(MOODS[mood].styles ?? []), ...tagged])].filter(qualifies)
  // The 0.72 roll is drawn only when the mood has qualifying styles of its own.
  const wanted = others(own.length && rnd() < 0.72 ? own : all)
  // If the mood's only style is the current one, `wanted` is empty and any other permitted style
  // serves; failing that, any other style, whatever the switches say.
  return pickBy(
    [wanted, others(all), others(STYLE_ORDER)].find((styles) => styles.length) ?? STYLE_ORDER,
    rnd,
  )
}

const rollFx = (project: Project, mood: Mood, rnd: Source): Partial<FxSettings> => {
  const fx = { ...project.fx }
  for (const [name, [low, high]] of Object.entries(mood.fx)) {
    // Rounded to two decimals: a range of 0.2 to 0.6 with a draw of 0.5 gives 0.4.
    fx[name as keyof Mood['fx']] = Math.round((low + (high - low) * rnd()) * 100) / 100
  }
  fx.koma = pickBy(mood.koma, rnd)
  // Kept in step with `koma`, so that the two settings never disagree.
  fx.onTwos = fx.koma > 0
  fx.flash = rnd() < 0.65
  fx.hud = pickBy(['auto', 'auto', 'on', 'off'] as const, rnd)
  return fx
}

/** So many entries of a group are on, if there are as many. */
const MIN: Record<Group, number> = {
  layout: 6,
  enter: 5,
  exit: 5,
  hold: 3,
  decor: 6,
  treat: 4,
  bg: 4,
  cam: 3,
  fx: 4,
  trans: 3,
}

/**
 * Entries that clash with the mood get an explicit false. Those that the project's switches forbid
 * get no key at all, and they neither take a draw nor count towards the minimum.
 */
const rollGroup = (project: Project, group: Group, key: MoodKey, rnd: Source): Record<string, boolean> => {
  const mood = MOODS[key]
  const on: Record<string, boolean> = {}
  const may: string[] = []
  for (const entry of order(group)) {
    if (!suits(entryOf(group, entry)?.set, mood)) on[entry] = false
    else if (randomOk(project, group, entry)) may.push(entry)
  }

  const own = group === 'layout' || group === 'enter' || group === 'exit' ? mood[group] : null
  const preferred = key === 'chaos' ? [] : [...(own ?? []), ...taggedWith(group, key)]
  const chance = key === 'chaos' ? 0.8 : (mood.sprinkle ?? 0.22)
  // A preferred entry is on without a draw; the others each take one.
  for (const entry of may) on[entry] = preferred.includes(entry) || rnd() < chance

  const off = may.filter((entry) => !on[entry])
  // Tops up at random: with 20 permitted layouts and 3 on, three more are switched on to reach 6.
  // With only 4 permitted, it ends once all are on.
  while (off.length && may.length - off.length < MIN[group]) {
    const [entry] = off.splice(Math.floor(rnd() * off.length), 1)
    on[entry] = true
  }
  return on
}

const rollEnabled = (project: Project, mood: MoodKey, rnd: Source): Project['enabled'] => {
  const enabled = {} as Record<Group, Record<string, boolean>>
  for (const group of GROUP_KEYS) enabled[group] = rollGroup(project, group, mood, rnd)

  // Whatever else is off, there is a plain way to show a line.
  enabled.enter.cut = true
  enabled.exit.cut = true
  enabled.treat.none = true
  enabled.bg.none = true
  enabled.cam.push = true
  // Runs before `still` is set, so a mood cannot take that hold away.
  for (const hold of MOODS[mood].noHold ?? []) if (hold in enabled.hold) enabled.hold[hold] = false
  enabled.hold.still = true
  return enabled
}

const rollFonts = (project: Project, mood: MoodKey, rnd: Source): Project['fonts'] => {
  const faces = Object.keys(FONTS).filter((key) => {
    const { user, kind } = FONTS[key]
    return !user && kind !== 'mono' && kind !== 'pixel' && randomOk(project, 'font', key)
  })
  const loud = faces.filter((key) => FONTS[key].weight >= 700 || /display|round/.test(FONTS[key].kind))
  const serif = faces.filter((key) => /mincho|brush/.test(FONTS[key].kind))

  // Starts empty, so earlier font choices are dropped and a role that is not rolled has no project
  // font.
  const fonts: Project['fonts'] = {}
  if (rnd() < 0.4) fonts.display = pickBy(loud, rnd)
  if (rnd() < 0.3) fonts.serif = pickBy(serif, rnd)
  // Replaces a display face rolled above; the extra draw happens in chaos only.
  if (mood === 'chaos' && rnd() < 0.2) fonts.display = 'dot'
  return fonts
}

const rollColours = (project: Project, style: string, rnd: Source): Project['colors'] => {
  const colors = { ...project.colors, enabled: false, accentOn: false }
  // In 62 of 100 rolls the stored colours are kept but switched off.
  if (rnd() >= 0.38) return colors
  // The palette is built from the background of the style's first scheme and laid over the stored
  // colours; `mode` is dropped.
  const { mode: _, ...rolled } = { ...colors, ...randomPalette(STYLES[style].schemes[0].bg, rnd) }
  return { ...rolled, accentOn: true }
}

/**
 * おまかせ: rolls a mood and, from it, everything that gives a video its look. The lyric, its timing and the
 * frame stay as they are, and so do locked lines.
 */
export const omakase = (project: Project, rnd: Source = Math.random): Composition => {
  // The mood has to come first, as style, effects, entries and fonts read it; colours need the
  // style.
  const mood = rollMood(project, rnd)
  const style = rollStyle(project, mood, rnd)
  const fx = rollFx(project, MOODS[mood], rnd)
  const enabled = rollEnabled(project, mood, rnd)
  const fonts = rollFonts(project, mood, rnd)
  const colors = rollColours(project, style, rnd)
  // Only locked lines keep their overrides; all others lose theirs.
  const overrides = Object.fromEntries(Object.entries(project.overrides).filter(([, { lock }]) => lock))
  const seed = Math.floor(rnd() * 1e9)
  return { mood, style, fx, enabled, fonts, colors, overrides, seed }
}
