import * as T from '../../src'

const nothing = () => undefined
const seeded = (rng: T.Rng) => ({ seed: rng.int(0, 999) })

/** Recipes that no pack may change under the tests, in the groups where a cut can join, move or flash. */
T.registerAll('trans', {
  testFade: T.trans({ name: 'テスト', dur: 0.5, plan: seeded, draw: nothing }),
  testCover: T.trans({ name: 'テスト', plan: seeded, draw: nothing }),
})
T.registerAll('fx', {
  testSmear: T.fx({ name: 'テスト', pre: 2, dur: 6, amp: 2, mid: true, draw: nothing }),
})
T.registerAll('bg', {
  testLines: T.bg({ name: 'テスト', plan: seeded, draw: nothing }),
})
