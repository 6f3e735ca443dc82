import type { FontKey } from '../contract'

/** The face's character; it decides which faces of another language stand in for it. */
export type FontKind =
  'gothic' | 'mincho' | 'display' | 'round' | 'pixel' | 'brush' | 'mono' | 'hand' | 'custom'

/** What a font key draws with: the first installed family of the list that has the glyph. */
export interface Typeface {
  /** Display name. */
  label: string
  /** The family alone, where the face stands in for the key's own in another language. */
  name?: string
  /** In double quotes, as the canvas wants it. */
  family: string
  weight: number
  kind: FontKind
  /** The families after it, ending with a generic one. */
  fb: string
}

export interface FontEntry extends Typeface {
  /** Brought by the user; `loaded` once its data is there. */
  user?: boolean
  loaded?: boolean
  /** Random picks leave it out unless the project wants extras. */
  extra?: boolean
}

export const familyList = (...families: string[]): string => families.map((name) => `"${name}"`).join()

const JP_SANS = ['Noto Sans JP', 'Noto Sans CJK JP', 'Hiragino Sans', 'Yu Gothic', 'Meiryo']
const JP_SERIF = ['Noto Serif JP', 'Noto Serif CJK JP', 'Hiragino Mincho ProN', 'Yu Mincho']
export const JP_SANS_FB = `${familyList(...JP_SANS)},sans-serif`
export const JP_SERIF_FB = `${familyList(...JP_SERIF)},serif`
const MONO_FB = `${familyList('IBM Plex Sans JP')},${JP_SANS_FB}`

const face = (family: string, weight: number, kind: FontKind, fb: string, label = family): FontEntry => ({
  label,
  family: familyList(family),
  weight,
  kind,
  fb,
})

/** Every face by its key. Random picks walk it in this order: add at the end. */
export const FONTS: Record<FontKey, FontEntry> = {
  gothic_black: face('Noto Sans JP', 900, 'gothic', JP_SANS_FB, 'Noto Sans JP Black'),
  gothic_bold: face('Noto Sans JP', 700, 'gothic', JP_SANS_FB, 'Noto Sans JP Bold'),
  gothic_med: face('Noto Sans JP', 500, 'gothic', JP_SANS_FB, 'Noto Sans JP Medium'),
  gothic_light: face('Noto Sans JP', 300, 'gothic', JP_SANS_FB, 'Noto Sans JP Light'),
  dela: face('Dela Gothic One', 400, 'display', JP_SANS_FB),
  zenkaku: face('Zen Kaku Gothic New', 900, 'gothic', JP_SANS_FB, 'Zen Kaku Gothic New Black'),
  mincho_black: face('Zen Old Mincho', 900, 'mincho', JP_SERIF_FB, 'Zen Old Mincho Black'),
  mincho_bold: face('Noto Serif JP', 700, 'mincho', JP_SERIF_FB, 'Noto Serif JP Bold'),
  mincho: face('Noto Serif JP', 500, 'mincho', JP_SERIF_FB, 'Noto Serif JP Medium'),
  mincho_light: face('Noto Serif JP', 300, 'mincho', JP_SERIF_FB, 'Noto Serif JP Light'),
  tokumin: face('Kaisei Tokumin', 800, 'mincho', JP_SERIF_FB),
  round: face('M PLUS Rounded 1c', 800, 'round', JP_SANS_FB),
  pop: face('Mochiy Pop One', 400, 'display', JP_SANS_FB),
  dot: face('DotGothic16', 400, 'pixel', JP_SANS_FB),
  brush: face('Yuji Syuku', 400, 'brush', JP_SERIF_FB),
  mono: face('IBM Plex Mono', 500, 'mono', MONO_FB),
  reggae: face('Reggae One', 400, 'display', JP_SANS_FB),
  rampart: face('Rampart One', 400, 'display', JP_SANS_FB),
  potta: face('Potta One', 400, 'brush', JP_SANS_FB),
  kiwi: face('Kiwi Maru', 500, 'round', JP_SANS_FB),
  klee: face('Klee One', 600, 'hand', JP_SERIF_FB),
  shippori: face('Shippori Mincho B1', 800, 'mincho', JP_SERIF_FB),
  sansui: face('IBM Plex Sans JP', 500, 'gothic', JP_SANS_FB),
}

/** Keys come from projects and stored cuts too: "constructor" is no face. */
export const hasFont = (key: unknown): key is FontKey => typeof key === 'string' && Object.hasOwn(FONTS, key)
