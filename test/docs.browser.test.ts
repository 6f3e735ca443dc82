/*
 * Runs the examples printed in the README and the reference, so that the documents cannot drift
 * from the program. The first test puts the README's HTML on the page with a generated sound file,
 * then judges from screenshots of the frame whether lettering appears at a given time and changes
 * while the audio plays. The second compares the looks named in the reference with the table in
 * the code and reads its JSON block as a scene pack.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import reference from '../docs/reference.md?raw'
import { ONDEL_TESSIK_LOOKS } from '../host/looks/looks-table'
import { readPack } from '../host/scene-packs/scene-format'
import readme from '../README.md?raw'

/**
 * Takes the text between the first fence of that language and the next fence. A document without
 * such a block makes this throw, which fails the test.
 */
const blockOf = (markdown: string, language: string) =>
  markdown.split(`\`\`\`${language}\n`)[1].split('```')[0]

/** A sound file of twelve silent seconds, 8,000 bytes each. */
const silence = (): string => {
  // Samples of 8 bits are unsigned in a WAV file, so silence is the midpoint 128 and not 0.
  const samples = new Uint8Array(12 * 8000).fill(128)
  // The chunk length 16 is followed by the format fields, with pairs of 16-bit fields packed into
  // one number, low half first: 0x10001 is PCM with one channel, 0x80001 is one byte per sample
  // frame with 8 bits per sample.
  const format = new Uint32Array([16, 0x10001, 8000, 8000, 0x80001])
  const size = (bytes: number) => new Uint32Array([bytes])
  const parts = ['RIFF', size(36 + samples.length), 'WAVEfmt ', format, 'data', size(samples.length), samples]
  return URL.createObjectURL(new Blob(parts, { type: 'audio/wav' }))
}

/** Where a screenshot is as bright as only lettering is on the example's dark ground. */
const letteringOf = async (element: Element): Promise<boolean[]> => {
  const png = await page.screenshot({ element, base64: true, save: false })
  const picture = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob())
  const ctx = new OffscreenCanvas(240, 135).getContext('2d')!
  ctx.drawImage(picture, -4, -4, 248, 143) // without the frame's border
  // Keeps the green byte of each RGBA pixel, which gives 240 × 135 = 32,400 answers in a fixed
  // order, so two pictures can be compared index by index.
  return [...ctx.getImageData(0, 0, 240, 135).data].filter((_, i) => i % 4 === 1).map((green) => green > 140)
}

test('the page in the README shows the lyric in step with its audio', async () => {
  const example = blockOf(readme, 'html')
    .replace('song.mp3', silence())
    .replace('engine.html', '/engine.html')
  document.body.append(document.createRange().createContextualFragment(example))
  const [frame, audio] = [document.querySelector('iframe')!, document.querySelector('audio')!]
  const lettered = async () => (await letteringOf(frame)).filter(Boolean).length
  const patiently = { timeout: 20_000 }

  await expect.poll(lettered, patiently).toBe(0) // the backdrop alone, where the empty frame was white
  audio.currentTime = 1.5
  await expect.poll(lettered, patiently).toBeGreaterThan(100)
  const paused = await letteringOf(frame)

  await page.elementLocator(frame).click() // browsers play nothing before that
  await audio.play()
  // Counts only pixels that are lit now and were dark in the paused picture, so lettering that
  // stands still adds nothing.
  const moved = async () => (await letteringOf(frame)).filter((lit, i) => lit && !paused[i]).length
  await expect.poll(moved, patiently).toBeGreaterThan(100)
  audio.pause()
})

test('the reference names every look, and all of its scene pack is drawn', () => {
  expect(reference).toContain(ONDEL_TESSIK_LOOKS.map(({ id }) => `\`${id}\``).join(' '))
  const [{ layers }] = readPack(blockOf(reference, 'json')).scenes
  expect(layers.map((layer) => layer?.type)).toEqual(['circle', 'particles'])
})
