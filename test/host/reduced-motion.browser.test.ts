/*
 * Checks in a browser that a frozen scene still shows its whole lyric, in place and lit, by
 * reading the glyphs that the layouts draw.
 */
import { expect, test } from 'vitest'
import * as T from '../../src'
import { drawn, type Scene } from '../layouts/read-layouts'

test.each<[string, string, Scene]>([
  ['ledScroll', '遠くの街の灯りが', { outDur: 0 }],
  ['ledScroll', 'ほどけた声が遠くで鳴った夜明けの色を覚えてる', {}],
  ['wave', 'ほどけた声が遠くで', { params: { travel: 0.5, trail: 0 }, outDur: 0 }],
  ['dominoes', '夜明けの色を', { outDur: 0 }],
])('%s, frozen at its end, shows all of %s in the frame', (key, text, scene) => {
  // The time is moved back by the length of the exit, 0.5 when the scene names none, so 3.95 is
  // read at 3.45 there. Glyphs that are not in the text, and those beyond its length, are left
  // out.
  const lyricOf = (frozen: boolean, at: number) =>
    drawn(T.LAYOUTS[key], text, { ...scene, frozen, at: at - (scene.outDur ?? 0.5) })
      .glyphs.filter(({ ch }) => text.includes(ch))
      .slice(0, text.length)
  const places = (frozen: boolean, at: number) => lyricOf(frozen, at).map(({ x }) => x)
  expect(
    lyricOf(true, 3.95)
      .map(({ ch }) => ch)
      .join(''),
  ).toBe(text)
  expect(places(true, 3.95).filter((x) => x < 100 || x > 1820)).toEqual([])
  expect(places(true, 3.95)).toEqual(places(true, 2.5))
  // Unfrozen, the same moment has to look different, or the frozen check would prove little.
  expect(places(false, 3.95)).not.toEqual(places(true, 3.95))
})

test('no tube of a frozen neon sign is dark', () => {
  const faintest = (frozen: boolean) => {
    const glyphLog: T.GlyphLogEntry[] = []
    const { neon } = T.LAYOUTS
    // The wrapper hands neon an env with this log, so the glyphs of all 60 seeds are gathered in
    // one list.
    const watched = { ...neon, render: (env: T.DrawEnv) => neon.render(env.derive({ glyphLog })) }
    for (let seed = 0; seed < 60; seed++)
      drawn(watched, '夜明けの色を', { params: { flick: true }, seed, frozen })
    return Math.min(...glyphLog.map(({ a }) => a))
  }
  expect(faintest(false)).toBeLessThan(0.5)
  expect(faintest(true)).toBeGreaterThan(0.5)
})
