import { DEG } from '../../core'
import { accentsOf, lyricBoxes } from '../../kit'

/** The way to write an accent of this pack. It goes along with a lyric that leaves. */
export const accent = accentsOf({ boxOf: lyricBoxes() })

/** How far it is in a direction from the middle to the edge of a box with round corners, 2a x 2b. */
export const superR = (a: number, b: number, angle: number): number => {
  const [x, y] = [Math.cos(angle * DEG) / a, Math.sin(angle * DEG) / b]
  return (x ** 4 + y ** 4) ** -0.25
}
