import { hex, toHex } from '../../core'

/** A colour where light of another falls on it: brighter, and never greyer as a mixture would be. */
export const lit = (ground: string, light: string): string => {
  const falling = hex(light)
  const [red, green, blue] = hex(ground).map((v, i) => v + (falling[i] * (255 - v)) / 255)
  return toHex(red, green, blue)
}
