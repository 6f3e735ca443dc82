/*
 * Compares the player's own tables with what they must match: its looks with the engine's list, in
 * order and colour, and its translated songs with the Japanese one, line by line.
 */
import { expect, test } from 'vitest'
import { ONDEL_TESSIK_LOOKS } from '../../host/looks/looks-table'
import { looks } from '../../player/looks'
import { duration, songIn } from '../../player/song'

test('the player offers every look in its own colours', () => {
  const ofEngine = ONDEL_TESSIK_LOOKS.map(({ id, palette: { bg, fg, accent } }) => [
    `ondel-${id}`,
    bg,
    fg,
    accent,
  ])
  expect(looks.map(({ id, palette: { bg, fg, accent } }) => [id, bg, fg, accent])).toEqual(ofEngine)
})

test.each(['en', 'ko', 'zh'])('the song in "%s" has a line of its own for each Japanese one', (language) => {
  const { lines } = songIn(language)
  for (const [i, { text }] of songIn('ja').lines.entries()) {
    // A line that starts with a Latin capital stays the same in each language; any other must
    // contain no kana once translated.
    const isEnglish = /^[A-Z]/.test(text)
    expect(lines[i].text).toEqual(isEnglish ? text : expect.not.stringMatching(/[ぁ-ヶ]/))
  }
})

test('the lines follow one another within the song', () => {
  let last = 0
  for (const { start, end } of songIn('ja').lines) {
    // A line may begin exactly where the last one ended, but it must have a length of its own.
    expect(start).toBeGreaterThanOrEqual(last)
    expect(end).toBeGreaterThan(start)
    last = end
  }
  expect(last).toBeLessThan(duration)
})
