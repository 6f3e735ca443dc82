import type { Group, PartSet, Project } from '../contract'
import { FONTS } from '../fonts'
import { entryOf, GROUP_KEYS, order } from '../registry'
import { STYLE_ORDER, STYLES } from '../styles'

/** What random picks choose from: the registries, the styles and the faces. */
export type PolicyGroup = Group | 'style' | 'font'

/** The switches of a project that decide what random picks may use. */
type Switches = Partial<Pick<Project, 'extra' | 'wa' | PartSet>>

/** The part sets, and whether a project that says nothing has them on. */
export const SETS: Record<PartSet, boolean> = { horror: false, typo: true, kinetic: true }
export const SET_ORDER = Object.keys(SETS) as PartSet[]

/**
 * The first version's packs and styles; whatever came later is extra. The core's own entries have no pack.
 */
const BASE_PACKS = ['core', 'layoutsA', 'layoutsB', 'enter', 'exitHold', 'decor', 'looks']
const BASE_STYLES = 'noir crimson caution magenta paper hud mint specimen transit blueprint rouge mono'.split(
  ' ',
)

const EXTRA_FONTS = 'reggae rampart potta kiwi klee shippori'.split(' ')

/** Traditional Japanese things, patterns and motifs. */
const WA: Partial<Record<PolicyGroup, string>> = {
  layout: 'ema chochin noren tanzaku omikuji kakejiku shoji karuta origami postcard letterPaper genkou hanko',
  enter: 'fanOpen brushReveal',
  exit: 'fanClose',
  decor:
    'seal kamon seigaiha asanoha chochin shimenawa sensu tsukiKumo momiji namiGashira kasumi brushStroke petals',
  bg: 'seigaiha asanoha',
  treat: 'monoGrid',
  style: 'sakura sumi',
}

interface PolicyMarks {
  set?: PartSet | null
  extra?: boolean
  wa?: boolean
}

const find = (group: PolicyGroup, key: string): PolicyMarks | undefined => {
  if (group === 'style') return Object.hasOwn(STYLES, key) ? STYLES[key] : undefined
  if (group === 'font') return Object.hasOwn(FONTS, key) ? FONTS[key] : undefined
  return GROUP_KEYS.includes(group) ? entryOf(group, key) : undefined
}

const isSet = (name: string | undefined): name is PartSet => SET_ORDER.includes(name as PartSet)

/**
 * Marks what is registered so far as belonging to a set, as extra or as Japanese motif. Called once, after
 * the last pack: what comes later carries its own marks only, and random picks use it whatever the switches.
 */
export const markEntries = (): void => {
  for (const group of GROUP_KEYS) {
    for (const key of order(group)) {
      const entry = entryOf(group, key)
      if (!entry || entry.set) continue
      if (isSet(entry.pack)) entry.set = entry.pack
      else if (entry.pack && !BASE_PACKS.includes(entry.pack)) entry.extra = true
    }
  }
  for (const key of STYLE_ORDER) if (!BASE_STYLES.includes(key) && !STYLES[key].set) STYLES[key].extra = true
  for (const key of EXTRA_FONTS) if (FONTS[key]) FONTS[key].extra = true
  for (const [group, keys] of Object.entries(WA) as [PolicyGroup, string][]) {
    for (const key of keys.split(' ')) {
      const entry = find(group, key)
      if (entry) entry.wa = true
    }
  }
}

export const setOn = (project: Switches, set: PartSet): boolean =>
  isSet(set) && (typeof project[set] === 'boolean' ? project[set] : SETS[set])

/** Whether random picks may use an entry. What is chosen by hand need not ask. */
export const randomOk = (project: Switches, group: PolicyGroup, key: string): boolean => {
  const entry = find(group, key)
  if (!entry) return false
  if (entry.extra && project.extra !== true) return false
  if (entry.wa && project.wa === false) return false
  return !entry.set || setOn(project, entry.set)
}

export const isExtra = (group: PolicyGroup, key: string): boolean => !!find(group, key)?.extra
export const isWa = (group: PolicyGroup, key: string): boolean => !!find(group, key)?.wa
export const setOf = (group: PolicyGroup, key: string): PartSet | null => find(group, key)?.set ?? null
