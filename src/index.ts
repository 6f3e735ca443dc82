/** The engine's namespace: `import * as T from './index'`. Loading it fills the registries. */
import { registerRecipes } from './start'

export * from './choices'
export type * from './contract'
export * from './core'
export * from './fonts'
export * from './glyphs'
export * from './lyrics'
export * from './motion'
export * from './params'
export * from './planner'
export * from './recipe'
export * from './registry'
export * from './render'
export * from './styles'
export * from './text'

registerRecipes()
