/*
 * Draws the treatments, entrances, holds and exits that the registered packs supply, each on
 * several forms of lyrics and at many moments of a cut. The packs have to be registered before the
 * table of recipes is built, since that table is read from the registry while the module loads.
 * Pictures of the same moment are compared with each other, and entrances and exits also with a
 * plain picture of the text at rest.
 */
import { expect, test, vi } from 'vitest'
import { house } from '../../host/house'
import type { Cut, DrawEnv, TextItem } from '../../src/contract'
import { rng } from '../../src/core'
import { mainDraw } from '../../src/motion'
import { PACKS } from '../../src/packs'
import { registerPack } from '../../src/packs/pack'
import { entryOf, order } from '../../src/registry'
import { STYLES } from '../../src/styles'
import { difference, ink, shoot } from '../motion/stage'

for (const pack of [...PACKS, house]) registerPack(pack)

/** Lyrics as layouts draw them: every recipe must cope with each. */
const lyrics: Record<string, (env: DrawEnv) => Partial<TextItem>[]> = {
  'one line': () => [{}],
  columns: () => [{ text: '夜空にA\n響く、ー', size: 110, vertical: true }],
  'glyph by glyph': () => [...'夜空に響く'].map((text, mi) => ({ text, mi, x: 600 + 180 * mi })),
  'from the left, leaning': () => [
    { text: 'color of\ndawn', align: 'left', x: 300, rot: -8, skew: 10, sx: 1.2, track: 0.1 },
  ],
  'hollow and faint': () => [{ fill: false, stroke: 3, alpha: 0.4 }],
  'in a tall frame': (env) => {
    // Changes the env in place, so the `mainDraw` that follows in `draw` sees the tall frame as
    // well.
    Object.assign(env, { W: 486, H: 1080 })
    return [{ x: 243, size: 80 }]
  },
  'without a glyph': () => [{ text: '' }, { text: ' 　' }],
}

const draw = (lyric: string) => (env: DrawEnv) =>
  lyrics[lyric](env).map((fields) => {
    const { sc } = env
    // The fields of the lyric come last and so replace these defaults.
    return mainDraw(env, {
      text: '夜空に響く',
      font: 'gothic_bold',
      size: 160,
      x: 960,
      y: 540,
      color: sc.fg,
      ...fields,
    })
  })

const groups = ['treat', 'enter', 'hold', 'exit'] as const
const recipes = groups.flatMap((group) =>
  order(group)
    .filter((key) => entryOf(group, key)?.pack)
    .map((key) => [group, key] as const),
)

/** A cut with this recipe, its treatment as a plan without any params gives it. */
const cutWith = (group: string, key: string): Partial<Cut> => ({
  text: '夜空に響く',
  enter: 'blur',
  hold: 'still',
  exit: 'scatter',
  [group]: key,
})

// Items arrive until 0.6 s and leave from 3.5 s to 4 s.
test.each(recipes)('%s %s draws at any moment, each time alike, and leaves no trace', (group, key) => {
  // Spying again on the same method yields the spy that is there already, so the calls of the
  // previous recipe must be cleared or they would count against this one.
  const warned = vi.spyOn(console, 'warn').mockClear()
  const cut = cutWith(group, key)
  for (const lt of [0, 0.02, 0.2, 0.5, 0.65, 1.7, 2.9, 3.51, 3.75, 3.99, 4]) {
    const once = shoot(cut, lt, draw('one line')).pixels
    // A difference here means that a recipe draws by chance or that its first shot left some state
    // behind.
    expect(difference(once, shoot(cut, lt, draw('one line')).pixels)).toBe(0)
  }
  for (const lyric of Object.keys(lyrics)) {
    for (const lt of [0.25, 1.7, 3.75]) {
      const { result } = shoot(cut, lt, draw(lyric))
      if (lyric === 'without a glyph') expect(result).toEqual([null, null])
    }
    // The result is not looked at; these shots fail the test by throwing or through the warning
    // that is checked at the end.
    for (const lt of [0.3, 3.7]) shoot(cut, lt, draw(lyric), 'A')
  }
  const plan = group === 'treat' ? entryOf('treat', key)?.plan : undefined
  // Without a plan the loop does not run. With one, eight seeds give the treatment different
  // params while the items are still arriving.
  for (let seed = 0; plan && seed < 8; seed++) {
    const treatP = plan(rng(seed), STYLES.noir)
    for (const lyric of ['one line', 'columns']) shoot({ ...cut, treatP }, 0.5, draw(lyric))
  }
  // The error is the last argument of the warning. Without a call the chain ends in undefined, as
  // wanted.
  expect((warned.mock.calls[0]?.at(-1) as Error)?.stack).toBeUndefined() // treatments and hooks that fail are only reported
})

const keysOf = (group: string) => recipes.filter(([of]) => of === group).map(([, key]) => key)
const plain = shoot({}, 0, draw('one line')).pixels

/** Entrances whose text lies in wait from the first moment: faint, scattered or still rolling. */
const LYING_IN_WAIT = ['hrBlinkCreep', 'hrJumpScare', 'hrUneasy', 'hrVhold', 'knInertia']

test.each(keysOf('enter'))('%s starts from nothing and ends at rest', (enter) => {
  const at = (lt: number) => shoot({ ...cutWith('enter', enter), exit: 'cut' }, lt, draw('one line'))
  const first = at(0)
  // With no text at all, a cursor may be there already.
  if (first.result[0] && !LYING_IN_WAIT.includes(enter)) expect(ink(first.pixels)).toBe(0)
  expect(difference(at(0.25).pixels, plain)).toBeGreaterThan(50)
  // Just after the arrival has ended, not a single pixel may differ, so an entrance has to take
  // back all that it changed.
  expect(difference(at(0.61).pixels, plain)).toBe(0)
})

test.each(keysOf('exit'))('%s changes the text and leaves nothing', (exit) => {
  const at = (lt: number) => shoot({ enter: 'cut', exit, text: '夜空に響く' }, lt, draw('one line')).pixels
  expect(difference(at(3.8), plain)).toBeGreaterThan(50)
  expect(ink(at(4))).toBe(0)
})
