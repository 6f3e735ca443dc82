import type { AudioInfo, Cut, Group, LyricSource, Plan, Project } from '../../src/contract'
import { clamp, h, rng } from '../../src/core'
import { DEFAULT_FX, DESIGN_SIZES } from '../../src/planner'
import { paramsOf } from '../../src/planner/entries'
import { entryOf, GROUP_KEYS, order } from '../../src/registry'
import { STYLE_ORDER, STYLES } from '../../src/styles'
import type { Preferences } from '../protocol'
import { isReadable } from '../songs/readability'
import { ONDEL_TESSIK_LOOKS } from './looks-table'

/** A project as the host directs it. */
interface DirectedProject extends Project {
  /** Nothing but the scenery of the style itself: no scene packs. */
  ondelThemeScenesOnly?: boolean
}

export type Planner = (project: DirectedProject, audio?: AudioInfo | null, source?: LyricSource) => Plan

/** Calm, abstract backdrops that every lyric can be read on. Their order is part of every plan. */
const BACKDROPS = `
  duotoneSweep meshBlobs auroraRibbons seigaiha asanoha houndstooth herringbone argyle tartan chevron hexGrid
  triTess moire squareTunnel spiralArms topoLines ridgePlot starfield
  svGrooves svHalftoneWave svBlindLight svPaperHills svFlowLines svOrbits svSunsetSea svGlassOrbs svSilk
  svLanterns svMoonWater svPrism
`.match(/\w+/g)!

const WINDOW = 'ondel-window'

DESIGN_SIZES.set(WINDOW, () => [
  Math.round(1080 * clamp(innerWidth / Math.max(1, innerHeight), 0.45, 3)),
  1080,
])

const styleKeyOf = (look: string): string => `ondel-${look}`
const LOOK_STYLES = new Set(ONDEL_TESSIK_LOOKS.map(({ id }) => styleKeyOf(id)))

const poolFor = ({ style, ondelThemeScenesOnly }: DirectedProject): string[] => {
  const pool = BACKDROPS.filter((key) => entryOf('bg', key))
  const own = ondelThemeScenesOnly ? pool.filter((key) => (STYLES[style].bias.bg?.[key] ?? 0) > 0) : []
  return own.length ? own : pool
}

/**
 * Two lines share a backdrop: the number of the pair that a cut belongs to. The title goes with the first.
 */
export const linePair = ({ line }: Cut): number => Math.max(0, Math.floor(line / 2))

/** Plans a song with the looks' scenery: the next backdrop of the pool for every pair of lines. */
export const withBackdrops =
  (planSong: Planner): Planner =>
  (project, ...rest) => {
    const plan = planSong(project, ...rest)
    if (!LOOK_STYLES.has(project.style)) return plan
    const pool = poolFor(project)
    const { seed } = project
    for (const cut of plan.cuts) {
      if (cut.companion) continue
      const pair = linePair(cut)
      cut.bg = pool[(pair + seed) % pool.length] ?? 'none'
      cut.bgP = paramsOf('bg', cut.bg, rng(h(seed, pair, 71)), plan.style)
    }
    return plan
  }

/** Enters the look in the table of styles, as its base style in this variant's colours. Gives its key. */
const registerLookStyle = (id: string | undefined, variant: number): string => {
  const look = ONDEL_TESSIK_LOOKS.find((known) => known.id === id) ?? ONDEL_TESSIK_LOOKS[0]
  const { baseStyle, colorways } = look
  const count = colorways.length
  const key = styleKeyOf(look.id)
  STYLES[key] = {
    ...(STYLES[baseStyle] ?? STYLES.noir),
    extra: false,
    set: null,
    schemes: colorways[((variant % count) + count) % count],
  }
  return key
}

/** Turns the host's preferences into settings of the project. */
export const applyOndelDirection = (
  project: DirectedProject,
  preferences: Preferences,
  paletteVariant = 0,
): void => {
  const { fit, themeScenesOnly, randomComposition, unifiedComposition, originalStyle, look } = preferences
  project.aspect = fit === 'cinema' ? '16:9' : WINDOW
  project.ondelThemeScenesOnly = themeScenesOnly === true
  project.unify = randomComposition !== true && unifiedComposition !== false
  Object.assign(project.fx, DEFAULT_FX, { flash: false, hud: 'off' })
  if (originalStyle) {
    project.style = STYLE_ORDER.includes(originalStyle) ? originalStyle : 'noir'
  } else {
    project.style = registerLookStyle(look, paletteVariant)
    project.colors = { enabled: false }
  }

  const backgrounds = new Set(['none', ...poolFor(project)])
  const allowed = (group: Group, key: string) =>
    group === 'bg' ? backgrounds.has(key) : isReadable(group, key)
  for (const group of GROUP_KEYS) {
    project.enabled[group] = Object.fromEntries(order(group).map((key) => [key, allowed(group, key)]))
  }
}
