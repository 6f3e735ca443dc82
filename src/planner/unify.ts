import { decorParams, type Enabled, type Picked, pickCam, pickEnter } from '../choices'
import type { DecorParams, FxSettings, Groups, LyricLanguage, LyricLine, Rng, StylePack } from '../contract'
import { entryOf } from '../registry'
import type { Join, Picks } from './picks'

/** Moves with a direction take turns within a section. */
const DIR_PAIRS = {
  enter: ['slideL slideR', 'riseMask dropMask', 'trackIn trackOut', 'flipX flipY'],
  exit: ['slideOutL slideOutR', 'sinkMask riseOut', 'flipOutX flipOutY'],
  cam: ['panL panR', 'tiltUp tiltDown', 'dollyIn pullOut'],
}

const opposites = (pairs: string[]): Map<string, string> =>
  new Map(
    pairs.flatMap((pair) => {
      const [a, b] = pair.split(' ')
      return [[a, b] as const, [b, a] as const]
    }),
  )

const OPPOSITE = {
  enter: opposites(DIR_PAIRS.enter),
  exit: opposites(DIR_PAIRS.exit),
  cam: opposites(DIR_PAIRS.cam),
}

/** Moves kept for emphasised cuts. */
const STRONG = {
  enter: new Set(
    (
      'bounceBig whip spin slingshot crumple stamp zoom glitchIn scramble spiralIn rollIn shuffle ' +
      'windBlown matrixRain stopMotion splitFlap'
    ).split(' '),
  ),
  cam: new Set(
    (
      'earthquake shakeHard crashZoom barrelRoll whipIn snapPan vertigo roll spiralIn jelly bounce ' +
      'beatPunch stepZoom'
    ).split(' '),
  ),
}

/** What a line that lands hard is drawn with; a key listed more than once weighs more. */
const KIME = {
  layout: ['huge', 'huge', 'huge', 'columnsBig', 'columnsBig', 'halftoneBig', 'center'],
  enter: ['stamp', 'zoom', 'bounceBig', 'overexpose', 'slingshot', 'blur'],
  exit: ['zoomThrough', 'blur', 'shrink', 'zoomFar'],
  hold: ['still', 'pulse', 'heartbeat'],
  cam: ['beatPunch', 'crashZoom', 'dollyIn', 'push'],
}

/** Entrances quiet enough for lettering that grows in weight. */
const SOFT_ENTER = ['blur', 'fadeStagger', 'trackIn', 'blurStagger', 'cut']

/** How many keys a section gathers, and how often it comes back to them. */
const PALETTE = {
  layout: { size: 3, reuse: 0.9 },
  enter: { size: 2, reuse: 0.85 },
  exit: { size: 2, reuse: 0.85 },
  hold: { size: 1, reuse: 0.85 },
  cam: { size: 2, reuse: 0.85 },
  decor: { size: 2, reuse: 0.8 },
  treat: { size: 1, reuse: 0.75 },
  trans: { size: 2, reuse: 0.85 },
}
type PaletteGroup = keyof typeof PALETTE

/** Lines that differ in these only are the same line. */
const IGNORED = /[\s、。，．,.!！?？…・「」『』（）()"'“”‘’~〜ー―-]/gu

/** The song as its lines tell it: its parts, what comes back, and what lands hard. */
const readSong = (lines: LyricLine[]) => {
  const sectionStart = (i: number): boolean =>
    i === 0 || lines[i].gapBefore || !!lines[i].interlude || !!lines[i - 1].interlude

  const firsts = new Map<string, number>()
  const comesBack = new Set<string>()
  const section: number[] = []
  /** The first line with the same words, for lines that repeat one. */
  const source: (number | undefined)[] = []
  const words = lines.map(({ interlude, text }) => (interlude ? '' : text.replace(IGNORED, '')))

  words.forEach((text, i) => {
    section.push((section.at(-1) ?? -1) + (sectionStart(i) ? 1 : 0))
    if (Array.from(text).length < 2) return
    source[i] = firsts.get(text)
    if (source[i] === undefined) firsts.set(text, i)
    else comesBack.add(text)
  })

  const marked = [...lines.keys()].filter((i) => lines[i].impact && !lines[i].interlude)
  const refrains = () => [...lines.keys()].filter((i) => sectionStart(i) && comesBack.has(words[i]))
  return { section, sectionStart, source, kime: new Set(marked.length ? marked : refrains()) }
}

/** A cut as a later repeat of its line shows it again. */
export interface Remembered {
  text: string
  picks: Picks
  join: Join | null
}

/** What the hooks are told of the cut they bend. */
interface CutInfo {
  /** The line's generator: nothing else is drawn from. */
  rng: Rng
  kime: boolean
  emph: boolean
  /** Glyphs. */
  nn: number
  dur: number
  /** The cut's frame is taller than wide. */
  portrait: boolean
}

interface UnifyContext {
  st: StylePack
  en: Enabled
  fx: FxSettings
  /** The planner's own list, which grows while the song is planned. */
  history: Picked[]
  lang: LyricLanguage
}

/**
 * Gives a whole song one grammar. Each section comes back to a few picks, a repeated line is drawn as it was
 * the first time, directions alternate, strong moves are kept for what is emphasised, and the lines that land
 * hard (`kime`) get one big cut. Every hook takes what the planner picked and returns what to use.
 */
export const makeUnify = (lines: LyricLine[], { st, en, fx, history, lang }: UnifyContext) => {
  const { section, sectionStart, source, kime } = readSong(lines)

  const sections = Array.from({ length: (section.at(-1) ?? -1) + 1 }, () => ({
    palette: {} as Partial<Record<PaletteGroup, string[]>>,
    /** What the alternating hooks returned last. */
    last: {} as { enter?: string; exit?: string; cam?: string },
    wasStrong: { enter: false, cam: false },
  }))
  const paletteOf = (i: number, group: PaletteGroup): string[] => (sections[section[i]].palette[group] ??= [])

  const usable = (group: keyof Groups, key: string): boolean =>
    en[group][key] !== false && entryOf(group, key) !== undefined

  const add = (palette: string[], key: string, group: PaletteGroup): void => {
    if (palette.length < PALETTE[group].size && !palette.includes(key)) palette.push(key)
  }

  /** Mostly a pick that the section already knows; else the planner's own, which it may get to know. */
  const reuse = (
    group: PaletteGroup,
    i: number,
    picked: string,
    rng: Rng,
    suits: (key: string) => boolean = () => true,
  ): string => {
    const palette = paletteOf(i, group)
    if (palette.length >= PALETTE[group].size && rng.chance(PALETTE[group].reuse)) {
      const known = palette.filter((key) => usable(group, key) && suits(key))
      if (known.length) return rng.pick(known)
    }
    add(palette, picked, group)
    return picked
  }

  /** One of a pool's keys, or the planner's pick when none can be used. */
  const oneOf = (
    group: keyof Groups,
    pool: string[],
    picked: string,
    rng: Rng,
    suits: (key: string) => boolean = () => true,
  ): string => {
    const keys = pool.filter((key) => usable(group, key) && suits(key))
    return keys.length ? rng.pick(keys) : picked
  }

  /** A strong move on a quiet cut is picked again, up to four times: always after another strong one. */
  const calm = (group: 'enter' | 'cam', i: number, picked: string, o: CutInfo, again: () => string) => {
    const { wasStrong } = sections[section[i]]
    const strong = STRONG[group]
    let key = picked
    if (!o.emph && strong.has(key) && (wasStrong[group] || o.rng.chance(0.55))) {
      for (let tries = 0; tries < 4 && strong.has(key); tries++) key = again()
      if (strong.has(key)) key = picked
    }
    wasStrong[group] = strong.has(key)
    return key
  }

  /** Never twice in a row the same way along a pair of directions. */
  const alternate = (group: 'enter' | 'exit' | 'cam', i: number, picked: string): string => {
    const { last } = sections[section[i]]
    const other = OPPOSITE[group].get(picked)
    const key = other && last[group] === picked && usable(group, other) ? other : picked
    last[group] = key
    return key
  }

  const remembered = new Map<number, Remembered[]>()

  return {
    kime,
    sectionStart,

    layout(i: number, picked: string, o: CutInfo): string {
      const fits = (key: string): boolean => !!entryOf('layout', key)?.fits(o.nn)
      if (o.kime) return oneOf('layout', KIME.layout, picked, o.rng, fits)
      const suits = (key: string): boolean =>
        fits(key) && !(o.portrait && entryOf('layout', key)?.portrait === 0)
      return reuse('layout', i, picked, o.rng, suits)
    },

    enter(i: number, picked: string, o: CutInfo, layout: string): string {
      if (o.kime) return oneOf('enter', KIME.enter, picked, o.rng)
      const key = reuse('enter', i, picked, o.rng)
      const again = () => pickEnter(o.rng, st, en, layout, o.dur, history, false, o.nn)
      return alternate('enter', i, calm('enter', i, key, o, again))
    },

    exit(i: number, picked: string, o: CutInfo): string {
      if (o.kime) return oneOf('exit', KIME.exit, picked, o.rng)
      return alternate('exit', i, reuse('exit', i, picked, o.rng))
    },

    hold(i: number, picked: string, o: CutInfo): string {
      return o.kime ? oneOf('hold', KIME.hold, picked, o.rng) : reuse('hold', i, picked, o.rng)
    },

    cam(i: number, picked: string, o: CutInfo): string {
      if (o.kime) return oneOf('cam', KIME.cam, picked, o.rng)
      const key = reuse('cam', i, picked, o.rng)
      const again = () => pickCam(o.rng, st, en, fx, entryOf('layout', 'center'), false, history)
      return alternate('cam', i, calm('cam', i, key, o, again))
    },

    decor(i: number, picked: DecorParams[], o: CutInfo): DecorParams[] {
      if (o.kime) return []
      const palette = paletteOf(i, 'decor')
      if (palette.length >= PALETTE.decor.size && o.rng.chance(PALETTE.decor.reuse)) {
        const key = o.rng.pick(palette)
        return entryOf('decor', key) ? [decorParams(o.rng, key)] : picked
      }
      for (const { id } of picked) add(palette, id, 'decor')
      return picked
    },

    treat(i: number, picked: string, o: CutInfo): string {
      return o.kime ? 'none' : reuse('treat', i, picked, o.rng)
    },

    trans(i: number, picked: string, rng: Rng): string {
      return reuse('trans', i, picked, rng)
    },

    /** Whether the lettering grows from hairline to heavy. Only these languages have the weights. */
    weightGrow(o: CutInfo): boolean {
      if ((lang !== 'ja' && lang !== 'en') || o.nn > 16 || o.dur < 0.7) return false
      return o.rng.chance(o.kime ? 0.45 : 0.14)
    },

    softEnter(picked: string, rng: Rng): string {
      return oneOf('enter', SOFT_ENTER, picked, rng)
    },

    /** The cut that showed these words when the line was first sung. */
    again(i: number, k: number, text: string): Remembered | null {
      const first = source[i]
      const cut = first === undefined ? undefined : remembered.get(first)?.[k]
      return cut?.text === text ? cut : null
    },

    remember(i: number, k: number, cut: Remembered): void {
      const cuts = remembered.get(i) ?? []
      remembered.set(i, cuts)
      cuts[k] = cut
    },
  }
}

export type Unifier = ReturnType<typeof makeUnify>
