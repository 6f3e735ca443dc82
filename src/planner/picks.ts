import type { Cut, Params } from '../contract'

/** Everything that is picked for a cut by itself. */
export type Picks = Pick<
  Cut,
  | 'layout'
  | 'params'
  | 'enter'
  | 'exit'
  | 'hold'
  | 'inDur'
  | 'outDur'
  | 'decor'
  | 'treat'
  | 'treatP'
  | 'bg'
  | 'bgP'
  | 'cam'
  | 'camP'
  | 'scheme'
  | 'seed'
  | 'weightGrow'
>

/** How a cut follows from the one before: by a transition or by a morph of its glyphs. */
export interface Join {
  trans: string | null
  transP: Params
  transDur: number
  morph?: { dur: number }
}
