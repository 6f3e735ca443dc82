/*
 * Holds the moods that can steer a whole video, and writes them onto the registry's core entries
 * as tags. The data run two ways: MOODS lists entry keys under each mood, CORE_TAGS lists moods
 * under each entry key, and tagCoreEntries walks both and hands every pair to tag. The tags go
 * onto the entries that the registry returns, so the core has to be registered before that; a key
 * that is not found is passed over silently.
 */
import type { FxSettings, Group, MoodTag, PartSet } from '../contract'
import { entryOf } from '../registry'

type Range = readonly [low: number, high: number]
/**
 * The keys are picked from FxSettings, so a setting renamed there no longer compiles here, and
 * every mood has to give all seven ranges. In the table they lie within 0 and 1, the lower end
 * first.
 */
type Strengths = Record<
  keyof Pick<FxSettings, 'motion' | 'glitch' | 'chroma' | 'decor' | 'density' | 'texture' | 'bgSwitch'>,
  Range
>

/** A direction for a whole video. Without lists, everything suits it. */
export interface Mood {
  name: string
  fx: Strengths
  layout: string[] | null
  enter: string[] | null
  exit: string[] | null
  styles: string[] | null
  /** Drawings a second to choose from, 0 for every frame; one listed twice is twice as likely. */
  koma: number[]
  /** Holds that would break it. */
  noHold?: string[]
  /** The part set that comes with this mood, and with no other. */
  set?: PartSet
  /** How likely an entry that doesn't suit it comes along, 0.22 when absent. */
  sprinkle?: number
}

export type MoodKey = MoodTag | 'chaos'

/**
 * Splits at single spaces only: a doubled space would give an empty key, and a line break would
 * stay inside one.
 */
const keys = (text: string): string[] => text.split(' ')

/** Their order is the order in which they are rolled. */
const strengths = (
  motion: Range,
  glitch: Range,
  chroma: Range,
  decor: Range,
  density: Range,
  texture: Range,
  bgSwitch: Range,
): Strengths => ({ motion, glitch, chroma, decor, density, texture, bgSwitch })

/**
 * The ranges go by position and share one type, so two that are swapped still compile. Calm's
 * second, 0.05 to 0.25, is its glitch, and its last, 0.1 to 0.3, its bgSwitch.
 */
export const MOODS: Record<MoodKey, Mood> = {
  glitch: {
    name: 'グリッチ',
    fx: strengths([0.6, 0.9], [0.75, 1], [0.75, 1], [0.3, 0.6], [0.6, 0.9], [0.5, 0.9], [0.3, 0.6]),
    layout: keys('center condensed huge tile marquee vcols scatter stack'),
    enter: keys('slice scramble assemble flicker zoom stretch'),
    exit: keys('glitch slice explode fall'),
    styles: keys('noir crimson mint mono hud'),
    koma: [12, 12, 8],
  },
  calm: {
    name: 'しっとり',
    fx: strengths([0.3, 0.55], [0.05, 0.25], [0.2, 0.5], [0.2, 0.5], [0.25, 0.45], [0.5, 0.85], [0.1, 0.3]),
    layout: keys('center vcols gloss stack circle type mixed'),
    enter: keys('blur type wipe assemble'),
    exit: keys('blur drift wipe shrink'),
    styles: keys('specimen paper hud noir'),
    koma: [0, 0, 12],
    noHold: ['glitchtick', 'jitter'],
  },
  pop: {
    name: 'ポップ',
    fx: strengths([0.7, 1], [0.1, 0.35], [0.3, 0.6], [0.6, 1], [0.5, 0.8], [0.2, 0.5], [0.4, 0.8]),
    layout: keys('mixed scatter wave labels pill ring huge diag center'),
    enter: keys('pop drop spin stretch zoom'),
    exit: keys('scatter shrink stretch blur'),
    styles: keys('magenta caution transit blueprint rouge'),
    koma: [12, 12, 8, 0],
  },
  graphic: {
    name: 'グラフィック',
    fx: strengths([0.5, 0.8], [0.2, 0.5], [0.4, 0.7], [0.7, 1], [0.5, 0.8], [0.4, 0.7], [0.3, 0.7]),
    layout: keys('diag labels marquee tile condensed huge circle pill'),
    enter: keys('wipe slice stretch zoom'),
    exit: keys('wipe slice stretch'),
    styles: keys('blueprint caution rouge mint transit'),
    koma: [12, 12, 0],
  },
  editorial: {
    name: 'エディトリアル',
    fx: strengths([0.4, 0.65], [0.1, 0.3], [0.2, 0.45], [0.4, 0.7], [0.35, 0.6], [0.6, 0.9], [0.2, 0.4]),
    layout: keys('gloss vcols mixed stack type center circle'),
    enter: keys('type blur wipe assemble'),
    exit: keys('blur drift wipe'),
    styles: keys('specimen paper noir mono hud'),
    koma: [0, 12],
  },
  emotional: {
    name: 'エモーショナル',
    fx: strengths([0.55, 0.85], [0.3, 0.6], [0.5, 0.85], [0.3, 0.6], [0.4, 0.7], [0.6, 1], [0.2, 0.5]),
    layout: keys('huge center vcols stack condensed mixed circle'),
    enter: keys('assemble blur zoom wipe slice'),
    exit: keys('drift explode fall blur'),
    styles: keys('noir paper hud mono crimson'),
    koma: [12, 0],
  },
  horror: {
    name: 'ホラー',
    fx: strengths([0.35, 0.65], [0.3, 0.7], [0.2, 0.5], [0.3, 0.6], [0.3, 0.55], [0.7, 1], [0.1, 0.3]),
    layout: keys('center vcols stack huge type'),
    enter: keys('flicker blur type scramble'),
    exit: keys('blur glitch fall drift'),
    styles: keys('noir mono crimson'),
    koma: [12, 8, 0],
    noHold: ['wave'],
    set: 'horror',
    sprinkle: 0.1,
  },
  chaos: {
    name: '全部入り',
    fx: strengths([0.5, 1], [0.3, 1], [0.4, 1], [0.4, 1], [0.45, 0.9], [0.3, 1], [0.3, 0.9]),
    layout: null,
    enter: null,
    exit: null,
    styles: null,
    koma: [12, 8, 0],
  },
}

/** Moods of the core entries that no mood lists by name. */
const CORE_TAGS: Partial<Record<Group, Record<string, string>>> = {
  hold: {
    still: 'calm editorial emotional graphic',
    drift: 'calm emotional editorial',
    breathe: 'calm emotional',
    wave: 'pop',
    jitter: 'glitch pop',
    glitchtick: 'glitch',
  },
  decor: {
    brackets: 'graphic editorial',
    rings: 'graphic emotional',
    dots: 'pop graphic',
    arrows: 'pop graphic',
    slash: 'glitch graphic',
    sparks: 'pop',
    leaders: 'editorial calm',
    waveform: 'emotional calm',
    barcode: 'glitch graphic',
    grid: 'graphic editorial',
    stripes: 'graphic pop',
    blobs: 'pop emotional',
    bars: 'graphic glitch',
    shapes: 'pop graphic',
    counter: 'graphic editorial',
  },
  fx: {
    chroma: 'glitch emotional pop graphic',
    shake: 'pop glitch emotional',
    slice: 'glitch',
    block: 'glitch',
    invert: 'glitch graphic',
    flash: 'pop emotional glitch',
    zoom: 'pop emotional',
    mosaic: 'glitch',
  },
}

const tag = (group: Group, key: string, mood: MoodTag): void => {
  const entry = entryOf(group, key)
  // A mood that is already there is not added again, so a second run changes nothing. The array is
  // replaced, not pushed to, so that entries sharing one do not get each other's moods.
  if (entry && !entry.tags?.includes(mood)) entry.tags = [...(entry.tags ?? []), mood]
}

/** Tags the core's entries with their moods. Called once, before the packs, whose entries bring their own. */
export const tagCoreEntries = (): void => {
  // The layout center stands in six of the lists: without tags before, it ends up with glitch,
  // calm, pop, editorial, emotional and horror, in the table's order.
  for (const [mood, lists] of Object.entries(MOODS)) {
    // The moods list styles too, but those get no tags here.
    for (const group of ['layout', 'enter', 'exit'] as const) {
      // Chaos has null for its lists and adds nothing, so the cast never turns it into a tag.
      for (const key of lists[group] ?? []) tag(group, key, mood as MoodTag)
    }
  }
  // These groups are none of the three above, so the two passes never meet on an entry. The hold
  // breathe, for one, gets calm and emotional. Horror is not named in this table, so it reaches
  // core entries through its own lists alone.
  for (const [group, entries] of Object.entries(CORE_TAGS)) {
    for (const [key, moods] of Object.entries(entries)) {
      for (const mood of keys(moods)) tag(group as Group, key, mood as MoodTag)
    }
  }
}
