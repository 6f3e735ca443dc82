import type { BgEntry } from '../../src/contract'
import { h } from '../../src/core'
import { backdrop } from '../../src/kit/backdrops/backdrops'
import { BG, register } from '../../src/registry'
import { linePair, type Planner } from '../looks/look-direction'
import { packText, readPack, type Scene } from './scene-format'
import { drawScene } from './scene-layers'

/** The pack of the last build: its text, by which it is known again, and a background for each scene. */
let installed: { text: string; everywhere: boolean; keys: string[] } | null = null

const keyOf = ({ id }: Scene): string => `ondelImported_${id}`

const backgroundOf = ({ title, layers }: Scene): BgEntry =>
  backdrop({
    name: title,
    tags: ['calm', 'graphic', 'emotional'],
    special: true, // only `withScenePacks` hands them out
    plan: () => ({}),
    draw: (env, { seed }) => drawScene(env, layers, seed),
  })

/** Installs the host's scene pack in place of the one before, or none. Throws when the pack is not sound. */
export const setSorvaneScenePack = (pack: unknown): void => {
  const text = pack == null ? undefined : packText(pack)
  if (installed && installed.text === text) return
  for (const key of installed?.keys ?? []) delete BG[key]
  installed = null
  if (pack == null) return

  const { everywhere, scenes } = readPack(text)
  for (const scene of scenes) register('bg', keyOf(scene), backgroundOf(scene), 'ondel')
  installed = { text: text!, everywhere, keys: scenes.map(keyOf) }
}

/** Plans a song with the installed scenes behind it: one for every pair of lines that gets any. */
export const withScenePacks =
  (planSong: Planner): Planner =>
  (project, ...rest) => {
    const plan = planSong(project, ...rest)
    if (!installed || project.ondelThemeScenesOnly) return plan
    const { everywhere, keys } = installed
    const { seed } = project
    for (const cut of plan.cuts) {
      const pair = linePair(cut)
      if (!everywhere && pair % 3 !== seed % 3) continue
      cut.bg = keys[(h(seed, 408) + pair) % keys.length]
      cut.bgP = { seed: h(seed, pair + 7, 405) }
    }
    return plan
  }
