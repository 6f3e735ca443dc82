import type { Cut } from '../contract'

type Needed = 'text' | 'lineText' | 'line' | 'start' | 'end' | 'layout' | 'enter' | 'exit' | 'seed'

/**
 * A cut with a quiet default for everything that is not given. Its `index` follows when all cuts are sorted.
 */
export const makeCut = (given: Pick<Cut, Needed> & Partial<Omit<Cut, 'dur'>>): Cut => ({
  index: 0,
  words: [],
  note: null,
  params: {},
  hold: 'still',
  inDur: 0.3,
  outDur: 0.25,
  stagger: 0.04,
  decor: [],
  treat: 'none',
  treatP: {},
  bg: 'none',
  bgP: {},
  cam: 'push',
  camP: {},
  scheme: 0,
  emph: false,
  ...given,
  dur: given.end - given.start,
})
