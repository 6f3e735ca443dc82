import { expect, test } from 'vitest'
import type { TextItem } from '../../src/contract'
import { drawFx, resize } from '../../src/motion'
import { looks } from '../../src/packs/looks'
import { after, envAt, lyricItem } from '../kit/lyric-item'

const treat = looks.treat!

test('what only goes with the lyric is not dressed up', () => {
  const dressed = (fields: Partial<TextItem>) =>
    Object.keys(treat).filter((key) => {
      const changed = Object.entries(after(treat[key], 0, fields))
      return (
        JSON.stringify(changed) !== JSON.stringify(Object.entries(lyricItem(fields))) ||
        changed.some(([, value]) => typeof value === 'function')
      )
    })
  expect(dressed({ fill: false })).toEqual([])
  expect(dressed({ alpha: 0.6 })).toEqual(['outline', 'dotted'])
  expect(dressed({})).toEqual(Object.keys(treat))
})

test('hollow letters fill while their strokes fly, since those know flat colour only', () => {
  const fill = (lt: number) => after(treat.outline, 0, {}, envAt(lt, { enter: 'assemble' })).fill
  expect([0, 0.8, 0.9].map(fill)).toEqual([undefined, undefined, false])
})

test('an outline follows the size that the motion leaves', () => {
  const env = envAt(1)
  const it = after(treat.outlineFill, 0, {}, env)
  const { stroke } = it
  resize(it, 3)
  drawFx(env, it)
  expect(it.stroke).toBeCloseTo(3 * stroke!)
})

test('a block is as deep in long lines as in short ones, in fewer copies', () => {
  const copies = (text: string) => after(treat.extrude, 0, { text, size: 900 }).extrude?.n
  expect([copies('夜空に響く歌 夜空に響'), copies('夜空に響く歌 夜空に響く')]).toEqual([22, 12])
})

test('dashes crawl along the outline without a jump', () => {
  const dashes = (ltb: number) => after(treat.dotted, 0, {}, envAt(0, {}, { ltb })).strokeDash!
  const period = 0.086 / 0.22
  const usual = after(treat.dotted, 0, {}, envAt(0, {}, { ltb: 0 })).strokeDash!
  expect(usual).toEqual([expect.closeTo(5), expect.closeTo(3.6), 0, 0])
  for (const lt of [0, 0.1, 0.2, 0.3, period - 0.001]) {
    expect(dashes(lt).reduce((sum, part) => sum + part)).toBeCloseTo(8.6)
    expect(Math.min(...dashes(lt))).toBeGreaterThanOrEqual(0)
  }
})

test('outlines ring out after the text has begun to arrive, and are gone with it', () => {
  const echo = (lt: number) => after(treat.echoOutline, 0, { delay: 1 }, envAt(lt, { outDur: 0.5 })).echo
  expect([1.04, 2, 4].map((lt) => Boolean(echo(lt)))).toEqual([false, true, false])
})
