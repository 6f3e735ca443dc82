import { layoutText } from '../../text'

/** The `rot` of a character that stands by itself in a column: Latin letters, brackets and dashes lie. */
export const turnInColumn = (text: string): number =>
  layoutText({ text, size: 1, x: 0, y: 0, vertical: true })[0].r90 ? 90 : 0
