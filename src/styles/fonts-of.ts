import type { FontKey, FontRole, StylePack } from '../contract'
import { hasFont } from '../fonts'

/** The style's faces for these roles, to pick from. A role named twice is twice as likely. */
export const fontsOf = ({ fonts }: Pick<StylePack, 'fonts'>, roles: readonly FontRole[]): FontKey[] => {
  const keys = roles.flatMap((role) => fonts[role] ?? []).filter(hasFont)
  if (keys.length) return keys
  return fonts.display ?? ['gothic_black']
}
