import { clamp } from '../../core'

// Steeper than the curves of `E`, and like them held to 0..1.

export const outQuart = (x: number): number => 1 - (1 - clamp(x)) ** 4
export const outQuint = (x: number): number => 1 - (1 - clamp(x)) ** 5
export const inOutQuart = (x: number): number =>
  x < 0.5 ? 8 * clamp(x) ** 4 : 1 - (2 - 2 * clamp(x)) ** 4 / 2
