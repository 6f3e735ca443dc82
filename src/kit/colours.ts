import type { Scheme } from '../contract'
import { contrast, lum } from '../core'

/** Text on a plate shows the ground through it, as if cut out; where that would not read, another colour. */
export const knockout = (plate: string, { bg, fg }: Scheme): string => {
  const readable = [bg, fg].find((colour) => contrast(colour, plate) >= 3)
  return readable ?? (lum(plate) > 0.5 ? '#111111' : '#FFFFFF')
}
