/*
 * Tests the drawing environment without a canvas. A recorder takes the place of the context and
 * turns drawing calls into strings, which are compared for the main pass and for a ghost pass,
 * where one colour replaces the recipe's own. Further tests cover the progress of entrance and
 * exit, derived environments and the viewfinder texts.
 */
import { describe, expect, test } from 'vitest'
import type { Cut, DrawEnv, Plan, Scheme } from '../../src/contract'
import { drawHUD, makeEnv } from '../../src/render'

/** Writes down what is drawn, with the colours, the width and the alpha that it is painted in. */
const recorder = () => {
  const log: string[] = []
  // The odd starting alpha reveals a drawing method that relies on the surface's alpha in place of
  // setting its own.
  const state: Record<string, unknown> = { globalAlpha: 0.25 }
  const ctx = new Proxy(state, {
    // Assigned properties land in state and read back from there; any other name reads as a method
    // that logs its call.
    get: (_, key: string) => {
      if (key in state) return state[key]
      return (...args: number[]) => {
        const { globalAlpha, fillStyle, strokeStyle, lineWidth } = state
        if (key.startsWith('fill')) log.push([key, ...args, fillStyle, globalAlpha].join(' '))
        else if (key === 'stroke') log.push([key, strokeStyle, lineWidth, globalAlpha].join(' '))
        else if (key !== 'beginPath') log.push([key, ...args.map((x) => Math.round(x * 100) / 100)].join(' '))
      }
    },
  })
  return { ctx: ctx as unknown as CanvasRenderingContext2D, state, log }
}

const plan = {
  W: 1920,
  H: 1080,
  fps: 24,
  duration: 100,
  title: '夢',
  artist: '',
  lines: [],
} as unknown as Plan
const usual = { lt: 0, ltb: 0, t: 0, step: 0, scale: 1, allowFilter: true, energy: null, beat: null }

const drawn = (pass: DrawEnv['pass'], draw: (env: DrawEnv) => void) => {
  const { ctx, log, state } = recorder()
  const env = makeEnv(ctx, plan, null, {} as Scheme, {
    ...usual,
    pass,
    passColor: pass === 'main' ? null : 'ghost',
  })
  draw(env)
  return { log, alpha: state.globalAlpha }
}

const square = [
  [0, 0],
  [4, 0],
  [4, 4],
] as const

// Each row gives the log of the main pass and then of the ghost pass. The argument false keeps a
// shape out of the ghosts. The capsule's radius of 99 is limited to 2, half of its shorter side of
// 4.
test.each<[string, (env: DrawEnv) => void, string[], string[]]>([
  [
    'a rect',
    (env) => env.rect(1, 2, 3, 4, 'red', 0.5),
    ['fillRect 1 2 3 4 red 0.5'],
    ['fillRect 1 2 3 4 ghost 0.5'],
  ],
  [
    'a rect outside the ghosts',
    (env) => env.rect(1, 2, 3, 4, 'red', 1, false),
    ['fillRect 1 2 3 4 red 1'],
    [],
  ],
  [
    'an outlined circle',
    (env) => env.circle(0, 0, 5, null, 'red', 2),
    ['arc 0 0 5 0 6.28', 'stroke red 2 1'],
    ['arc 0 0 5 0 6.28', 'stroke ghost 2 1'],
  ],
  [
    'a circle outside the ghosts',
    (env) => env.circle(0, 0, 5, 'red', 'blue', 2, 1, false),
    ['arc 0 0 5 0 6.28', 'fill red 1', 'stroke blue 2 1'],
    [],
  ],
  [
    'a capsule outside the ghosts',
    (env) => env.rrect(0, 0, 9, 4, 99, 'red', 1, false, 'blue', 2),
    ['roundRect 0 0 9 4 2', 'fill red 1', 'stroke blue 2 1'],
    [],
  ],
  [
    'nothing to see',
    (env) => {
      // Each call lacks something: alpha, a valid radius, a width, a second point, a share of the
      // path, or points at all. On a real canvas a negative radius would make arc throw.
      env.rect(0, 0, 9, 9, 'red', 0)
      env.circle(0, 0, -1, 'red')
      env.rrect(0, 0, 0, 9, 2, 'red')
      env.line([[0, 0]], 'red')
      env.polyPartial(square, 0, 'red')
      env.blob([], 'red')
    },
    [],
    [],
  ],
])('%s', (_, draw, main, ghost) => {
  expect(drawn('main', draw).log).toEqual(main)
  expect(drawn('A', draw).log).toEqual(ghost)
  // Whatever paints must leave the alpha at 1, or the next drawing would inherit its fade.
  if (main.length) expect(drawn('main', draw).alpha).toBe(1)
})

// The path is 8 long, so 0.25 ends after 2 units, and 0.75 after 6, which is 2 down the second
// side. A share above 1 gives the whole path.
test.each([
  [
    0.25,
    [
      [0, 0],
      [2, 0],
    ],
  ],
  [
    0.75,
    [
      [0, 0],
      [4, 0],
      [4, 2],
    ],
  ],
  [7, square],
])('the first %d of a line', (e, points) => {
  const { log } = drawn('main', (env) => env.polyPartial(square, e, 'red'))
  expect(log).toEqual([...points.map((point) => `lineTo ${point.join(' ')}`), 'stroke red 1 1'])
})

describe('progress', () => {
  const at = (lt: number, cut: Partial<Cut>) => {
    const { ctx } = recorder()
    const { pIn, pOut } = makeEnv(
      ctx,
      plan,
      { dur: 2, inDur: 0.5, outDur: 0.5, ...cut } as Cut,
      {} as Scheme,
      { ...usual, pass: 'main', lt },
    )
    return [pIn, pOut]
  }
  // The exit counts back from the end: with a duration of 2 and an exit of 0.5 it starts at 1.5,
  // so 1.75 is halfway. Progress before the start is 0, an entrance of no length is complete at
  // once, and an exit of no length never advances.
  test.each<[number, Partial<Cut>, number[]]>([
    [-1, {}, [0, 0]],
    [0.25, {}, [0.5, 0]],
    [1.75, {}, [1, 0.5]],
    [2, { outDur: 0 }, [1, 0]],
    [0.5, { outDur: 2, inDur: 0 }, [1, 0.25]],
  ])('%d s into %j', (lt, cut, expected) => expect(at(lt, cut)).toEqual(expected))
})

test('an environment derived from another differs in what it is told', () => {
  const { ctx } = recorder()
  const env = makeEnv(ctx, plan, null, {} as Scheme, {
    ...usual,
    pass: 'A',
    passColor: 'ghost',
    hideText: true,
  })
  // The recording context answers unknown names with functions, so it is kept out of the deep
  // comparison and checked by identity.
  const { ctx: surface, ...rest } = env.derive({ lt: 3, bgOnly: true })
  const { ctx: _, ...before } = env
  expect(rest).toEqual({ ...before, lt: 3, bgOnly: true })
  expect(surface === ctx).toBe(true)
})

// At 24 frames a second, 75.5 s reads 01:15:12. Lines count from 1, so index 8 shows as 09 and -1
// as 00; numbers are padded to two digits but never cut, as 120 shows.
test.each<[Partial<Plan>, { line: number } | null, string[]]>([
  [{ title: '', artist: '' }, null, ['UNTITLED', 'REC', '01:15:12', 'LYRIC 00/00']],
  [{ artist: '誰か', lines: Array(12) }, { line: 8 }, ['夢 / 誰か', 'REC', '01:15:12', 'LYRIC 09/12']],
  [
    { title: '', artist: '誰か', lines: Array(120) },
    { line: -1 },
    ['UNTITLED / 誰か', 'REC', '01:15:12', 'LYRIC 00/120'],
  ],
])('the viewfinder of %#', (song, cut, texts) => {
  const written: string[] = []
  const lines: unknown[] = []
  const env = {
    ...plan,
    sc: { accent: 'accent' },
    st: { fonts: { mono: [], body: ['gothic'] } },
    cut,
    t: 75.5,
    step: 2,
    draw: ({ text }: { text: string }) => written.push(text),
    // Only the accent-coloured line is kept, by the x of its far end, which marks the progress
    // through the song.
    line: (points: number[][], colour: string) => colour === 'accent' && lines.push(points[1][0]),
    circle: () => expect.fail('the dot is lit for two steps of four'),
  }
  drawHUD(env as unknown as DrawEnv, { ...plan, ...song })
  expect(written).toEqual(texts)
  // The bar starts at 0.3 of the width and can grow by 0.4 of it; at 75.5 of 100 s it ends at
  // 0.602 of 1920, about 1156.
  expect(lines).toEqual([expect.closeTo(1920 * (0.3 + 0.4 * 0.755))])
})
