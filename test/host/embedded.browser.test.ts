import { afterEach, expect, test } from 'vitest'
import html from '../../dist/engine.html?raw'
import { Embedded } from './embed'

let page: Embedded
afterEach(() => page.remove())

const words = [
  '夜明けの色を覚えてる',
  'ほどけた声が遠くで鳴った',
  'Stay with me tonight',
  '*透明*なまま/終われない!',
]
const lines = words.map((text, i) => ({ text, start: 1 + 3 * i, end: 3.5 + 3 * i }))
const project = { lines, title: '夜明け', artist: '', seed: 7, style: 'noir', duration: 14 }

/** How much of one picture differs from another. */
const change = (a: Uint8ClampedArray, b: Uint8ClampedArray) => {
  let different = 0
  for (let i = 0; i < a.length; i += 4)
    if (Math.abs(a[i] - b[i]) + Math.abs(a[i + 1] - b[i + 1]) > 24) different++
  return (4 * different) / a.length
}

const started = async (options = {}) => {
  page = new Embedded(html, options)
  await page.next('ondel:tessik:ready')
}

const playing = async (fields: object = {}) => {
  await started()
  page.clock(2)
  page.say('project', { project: { ...project, ...fields } })
  await page.next('ondel:tessik:rendered')
}

test('a sandboxed page says that it is ready, builds a song and paints it as long as it plays', async () => {
  await started({ sandbox: true })
  const { styles } = await page.next('ondel:tessik:ready')
  expect(styles[0]).toEqual({
    id: 'noir',
    label: expect.any(String),
    description: expect.any(String),
    palette: {
      bg: '#060607',
      fg: expect.any(String),
      accent: expect.any(String),
      ghostB: expect.any(String),
    },
  })
  page.say('project', { project })
  await page.next('ondel:tessik:rendered')
  page.clock(1, { playing: true, frameIntervalMs: 40 })
  const { stats } = await page.next('ondel:tessik:stats')
  expect(stats.fps).toBeGreaterThan(5)
  page.say('hello')
  expect(await page.next('ondel:tessik:ready', 2)).toEqual(page.heard[0])
})

test('the picture follows the clock', async () => {
  await playing()
  const picture = page.picture()
  expect(change(picture, new Uint8ClampedArray(picture.length))).toBeGreaterThan(0.5)
  page.clock(8)
  await expect.poll(() => change(page.picture(), picture)).toBeGreaterThan(0.01)
  page.clock(2)
  await expect.poll(() => change(page.picture(), picture)).toBe(0)
})
