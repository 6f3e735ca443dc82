import type { DrawEnv, LyricItem } from '../../contract'

/** The accent that the text itself is not drawn in. */
export const otherAccent = ({ sc }: Pick<DrawEnv, 'sc'>, { color }: Pick<LyricItem, 'color'>): string =>
  color === sc.accent ? sc.accent2 : sc.accent
