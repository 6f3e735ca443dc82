import { markEntries, tagCoreEntries } from './choices'
import { clamp } from './core'
import { coreDecor } from './decor'
import { coreLayouts } from './layouts'
import { coreEntrances, coreExits, coreHolds } from './motion'
import { PACKS } from './packs'
import { registerPack } from './packs/pack'
import { bg, cam, treat } from './recipe'
import { registerCore } from './registry'
import { coreEffects } from './render'

/** The camera that every cut falls back on: it moves in by three in a hundred, and hardly shows. */
const push = cam({
  name: 'ゆっくり寄る',
  tags: ['calm', 'editorial', 'emotional', 'graphic', 'pop', 'glitch'],
  w: 5,
  get: ({ fx, lt, cut }) => ({ s: 1 + 0.03 * (fx.motion ?? 0.7) * clamp(lt / Math.max(0.3, cut.dur)) }),
})

/**
 * Fills the registries. The order is part of every plan: random picks walk the entries as they were
 * registered, and what comes after `markEntries` carries no marks.
 */
export const registerRecipes = (): void => {
  registerCore('layout', coreLayouts)
  registerCore('enter', coreEntrances)
  registerCore('hold', coreHolds)
  registerCore('exit', coreExits)
  registerCore('decor', coreDecor)
  registerCore('treat', { none: treat({ name: 'なし', apply() {} }) })
  registerCore('bg', { none: bg({ name: '無地', draw() {} }) })
  registerCore('cam', { push })
  registerCore('fx', coreEffects)
  tagCoreEntries()
  for (const pack of PACKS) registerPack(pack)
  markEntries()
}
