import type { FontKey } from '../contract'
import { FONTS, type FontKind, familyList, hasFont, JP_SANS_FB } from './catalogue'
import { forgetFaces } from './lyric-language'

/** What a user face's key must look like before it is taken from a stored project. */
export const SAFE_FONT_KEY = /^user_[\w-]{1,80}$/

/** A family name that is safe in a font description. */
export const safeFamily = (name?: unknown): string =>
  String(name ?? '')
    .replace(/[^\w -]/g, '_')
    .slice(0, 80)

/** Adds a face that the user brought, or replaces it. */
export const addUserFont = (
  key: FontKey,
  label: string,
  family: string,
  weight = 400,
  kind: FontKind = 'custom',
): void => {
  FONTS[key] = {
    label,
    family: familyList(family.replaceAll('"', '')),
    weight,
    kind,
    fb: JP_SANS_FB,
    user: true,
  }
  forgetFaces()
}

/** Labels of the user faces among `keys` whose data is not there yet. */
export const missingUserFonts = (keys: readonly FontKey[]): string[] =>
  keys.filter((key) => hasFont(key) && FONTS[key].user && !FONTS[key].loaded).map((key) => FONTS[key].label)
