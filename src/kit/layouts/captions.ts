import type { Cut, DrawEnv, FontKey, FontRole, StylePack, TextItem } from '../../contract'
import { clamp, padNumber } from '../../core'
import { measure } from '../../text'

const USUAL: Record<FontRole, FontKey> = {
  display: 'gothic_black',
  serif: 'mincho',
  body: 'gothic_med',
  mono: 'mono',
}

/** The style's first face of a kind, as captions are set in. Lyrics pick theirs with `fontsOf`. */
export const styleFont = ({ fonts }: StylePack, role: FontRole): FontKey => fonts[role]?.[0] ?? USUAL[role]

/** 3 for the song's third line. The title card counts as the first. */
export const lineN = ({ line }: Pick<Cut, 'line'>): number => Math.max(0, Math.trunc(line)) + 1

/** The same as it is printed: "03". */
export const lineNo = (cut: Pick<Cut, 'line'>): string => padNumber(lineN(cut))

/**
 * Small print around the lyric: upright, without motion or colour ghosts, in the style's body face unless
 * told otherwise. It is set smaller where it would run out of the frame.
 */
export const caption = (env: DrawEnv, print: TextItem): void => {
  if (env.pass !== 'main' || !print.text || print.alpha === 0) return
  const it = { font: styleFont(env.st, 'body'), ghost: false, ...print }
  const { w, h } = measure(it)
  const [length, at, end] = it.vertical ? [h, it.y, env.H] : [w, it.x, env.W]
  const after = end - at
  const room = it.align === 'left' ? after : it.align === 'right' ? at : 2 * Math.min(at, after)
  const fitting = Math.max(0, room - 0.02 * end) / length
  env.draw({ ...it, size: it.size * Math.min(1, fitting) })
}

/**
 * Small print in one row that keeps its size: where it would run out of the frame it moves inward. Only a
 * row that is longer than the frame is wide is set smaller.
 */
export const fixedCaption = (env: DrawEnv, print: TextItem): void => {
  if (env.pass !== 'main' || !print.text || print.alpha === 0) return
  const it = { font: styleFont(env.st, 'body'), ghost: false, ...print }
  const edge = 0.04 * env.W // what a camera that moves in takes away
  const full = measure(it).w
  const fitting = Math.min(1, (env.W - 2 * edge) / full)
  const width = full * fitting
  const before = it.align === 'left' ? 0 : it.align === 'right' ? width : width / 2
  const x = clamp(it.x, edge + before, env.W - edge - (width - before))
  env.draw({ ...it, x, size: it.size * fitting })
}
