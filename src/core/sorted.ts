/** Place of the last entry of a sorted list at or before a time; -1 when all lie after it. */
export const lastAtOrBefore = <T>(list: readonly T[], t: number, timeOf: (entry: T) => number): number => {
  let lo = 0
  let hi = list.length
  while (lo < hi) {
    const mid = (lo + hi) >> 1
    if (timeOf(list[mid]) <= t) lo = mid + 1
    else hi = mid
  }
  return lo - 1
}
