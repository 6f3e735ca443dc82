export const TAU = Math.PI * 2

/** Degrees to radians. */
export const DEG = Math.PI / 180

export const clamp = (x: number, lo = 0, hi = 1): number => (x < lo ? lo : Math.min(x, hi))

/** From a (t = 0) to b (t = 1), and on past both. */
export const lerp = (a: number, b: number, t: number): number => a + (b - a) * t

/** Where x lies between a (0) and b (1); 0 when they are equal. */
export const inv = (a: number, b: number, x: number): number => (a === b ? 0 : (x - a) / (b - a))

/** 0 up to a, 1 from b on, a soft step in between; a may be the larger. */
export const smooth = (a: number, b: number, x: number): number => {
  const t = clamp(inv(a, b, x))
  return t * t * (3 - 2 * t)
}

export const sum = (numbers: readonly number[]): number => numbers.reduce((a, b) => a + b, 0)
