import { cache, lasting, mk, shrink } from '../core'

const SIDE = 256
const crossing = lasting(cache<string, boolean>(64))

/**
 * Whether a face draws each stroke of a character as a shape of its own, as variable faces do: outlined,
 * those cross within the letter. `css` is the font as the canvas has it.
 */
export const strokesCross = (css: string): boolean => {
  const families = css.slice(css.indexOf('px ') + 3)
  return crossing.getOrMake(families, () => {
    const pen = mk(SIDE, SIDE).getContext('2d', { willReadFrequently: true })!
    pen.font = `700 200px ${families}`
    pen.textAlign = 'center'
    pen.textBaseline = 'middle'
    pen.strokeText('十', SIDE / 2, SIDE / 2)
    // Down the middle, its outline has two ends; the edges of the other stroke are between them if that
    // crosses.
    const { data } = pen.getImageData(SIDE / 2, 0, 1, SIDE)
    shrink(pen.canvas)
    let lines = 0
    for (let at = 7; at < data.length; at += 4) if (data[at] > 40 && data[at - 4] <= 40) lines++
    return lines === 4
  })
}
