import { expect, test } from 'vitest'
import type { LyricItem } from '../../src/contract'
import { HIDDEN } from '../../src/glyphs'
import { drawFx } from '../../src/motion'
import { entrances } from '../../src/packs/entrances'
import { after, envAt, opsOf } from '../kit/lyric-item'

const enter = entrances.enter!
const shown = (it: LyricItem) => opsOf(it).map((op) => op !== HIDDEN)

test('glyphs take their turns from the start, or from the middle', () => {
  expect(shown(after(enter.riseMask, 0.2))).toEqual([true, true, false, false, false])
  expect(shown(after(enter.flipY, 0.3))).toEqual([false, true, true, true, false])
})

test('a letter on its side fades in instead of sliding out from behind an edge', () => {
  const [upright, turned] = opsOf(after(enter.riseMask, 0.5, { text: '夜A', vertical: true }))
  expect(upright?.clipY).toBeDefined()
  expect(turned).toMatchObject({ dx: 0, a: expect.any(Number) })
  expect(turned?.clipY).toBeUndefined()
})

test('every other glyph unfolds from its foot, spaces counted', () => {
  const foot = (i: number, p: number) => opsOf(after(enter.fold, p, { text: '夜空 に響' }))[i]!.dy! > 0
  expect([foot(0, 0.1), foot(1, 0.2), foot(3, 0.45), foot(4, 0.6)]).toEqual([false, true, true, false])
})

test('a card has a back that tells it from its face', () => {
  const back = (color: string) => opsOf(after(enter.flipX, 0.12, { color }, env))[0]
  const env = envAt()
  expect(back('#FFFFFF')).toMatchObject({ ch: '■', color: env.sc.accent.toLowerCase() })
  expect(back(env.sc.accent)).toMatchObject({ ch: '■', color: env.sc.accent2.toLowerCase() })
})

test('a line slides in from farther than a glyph, along its direction', () => {
  const way = (text: string, vertical: boolean) => {
    const { x, y } = after(enter.slideWhole, 0, { text, vertical })
    return [Math.abs(x - 960), Math.abs(y - 540)]
  }
  expect(way('夜空', false)).toEqual([expect.closeTo(100 * 3.2 * 1.12), 0])
  expect(way('夜', true)).toEqual([0, expect.closeTo(100 * 1.3 * 1.12)])
})

test('an edge shines on each glyph that is being rolled out, and on no space', () => {
  const env = envAt()
  let edges = 0
  env.line = () => void edges++
  drawFx(env, after(enter.unroll, 0.4, { text: '夜 空に響' }, env))
  // The first four have begun; none has come to rest.
  expect(edges).toBe(3)
})
