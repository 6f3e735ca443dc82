/** The whole part of a number in at least so many digits; 0 for one below 0. */
export const padNumber = (n: number, digits = 2): string =>
  String(Math.max(0, Math.floor(n))).padStart(digits, '0')

/** Seconds as 01:15:12 (minutes, seconds, frames) or, without `fps`, as 01:15.50 (hundredths). */
export const fmtTime = (t: number, fps = 0): string => {
  // The moment of frame n, n / fps, often lies a rounding error below it and would show frame n - 1.
  const time = Math.max(0, t) + 1e-7
  const clock = `${padNumber(time / 60)}:${padNumber(time % 60)}`
  const part = Math.floor((time % 1) * (fps || 100))
  return fps ? `${clock}:${padNumber(part, fps > 100 ? 3 : 2)}` : `${clock}.${padNumber(part)}`
}
