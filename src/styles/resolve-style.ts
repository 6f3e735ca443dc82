import type { ColorOverrides, Project, Scheme, StylePack } from '../contract'
import { fitContrast, mix } from '../core'
import { hasFont } from '../fonts'
import { CORE_STYLES } from './core-styles'
import { scheme } from './scheme'

export const STYLES: Record<string, StylePack> = { ...CORE_STYLES }

/** The styles that are announced and picked, in this order. */
export const STYLE_ORDER: string[] = Object.keys(CORE_STYLES)

/** Adds a pack's styles after the others. A style that is already there stays as it is. */
export const addStyles = (styles: Record<string, StylePack>): void => {
  for (const [key, style] of Object.entries(styles)) {
    if (Object.hasOwn(STYLES, key)) continue
    STYLES[key] = style
    if (!STYLE_ORDER.includes(key)) STYLE_ORDER.push(key)
  }
}

/** Grounds that a video editor can key out. */
export const KEY_BG = { green: '#00FF00', black: '#000000' }

export const keyMode = ({ keyBg }: Partial<Pick<Project, 'keyBg'>>): keyof typeof KEY_BG | null =>
  keyBg === 'green' || keyBg === 'black' ? keyBg : null

/** White and greys on black, whatever the key: the finished frame is turned green, not its colours. */
const keyed = ({ grad }: Scheme): Scheme =>
  scheme(
    '#000000 #FFFFFF #D2D2D2 #FFFFFF #BDBDBD #FFFFFF #1E1E1E #9A9A9A #5E5E5E',
    grad && { grad: ['#FFFFFF', '#A8A8A8'] },
  )

/** One accent for all schemes, made to read on each one's ground. */
const recolour = (sc: Scheme, { accent, ghostA, ghostB }: ColorOverrides): void => {
  if (accent) {
    const fitted = fitContrast(accent, sc.bg, 2.4)
    if (sc.ink === sc.accent) sc.ink = fitted
    sc.accent = fitted
    if (sc.grad) sc.grad = [fitted, mix(accent, '#000000', 0.7)]
  }
  if (ghostA) sc.ghostA = fitContrast(ghostA, sc.bg, 1.35)
  if (ghostB) sc.ghostB = fitContrast(ghostB, sc.bg, 1.35)
}

/** The style a project is drawn in, with its own colours and faces; a copy that the plan may keep. */
export const resolveStyle = (
  project: Partial<Pick<Project, 'style' | 'colors' | 'fonts' | 'keyBg'>>,
): StylePack => {
  const { style: key = '', colors = {}, fonts = {} } = project
  const style = structuredClone(Object.hasOwn(STYLES, key) ? STYLES[key] : STYLES.noir)

  const [main] = style.schemes
  if (colors.enabled) for (const role of ['bg', 'fg', 'sub'] as const) main[role] = colors[role] || main[role]
  if (colors.accentOn) for (const sc of style.schemes) recolour(sc, colors)

  for (const role of ['display', 'serif', 'body'] as const) {
    const face = fonts[role]
    if (hasFont(face)) style.fonts[role] = [face]
  }

  if (keyMode(project)) {
    style.schemes = style.schemes.map(keyed)
    style.texture = { grain: 0, paper: 0, scan: 0 }
  }
  return style
}
