import type { Scheme } from '../contract'

/**
 * A colour scheme, written in one line so that a style's schemes stand under each other:
 * bg, fg, sub, accent, accent2, ink, dim, ghostA, ghostB.
 */
export const scheme = (colours: string, extra?: Pick<Scheme, 'grad' | 'paper'>): Scheme => {
  const [bg, fg, sub, accent, accent2, ink, dim, ghostA, ghostB] = colours.split(' ')
  return { bg, fg, sub, accent, accent2, ink, dim, ghostA, ghostB, ...extra }
}
