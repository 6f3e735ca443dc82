import { accentsOf, lyricBoxes } from '../../kit'

/**
 * The way to write an accent of this pack. It stays where it is while the lyric leaves, and an accent colour that
 * hardly shows on the ground gives way to the lyric's.
 */
export const motif = accentsOf({ boxOf: lyricBoxes(true), contrast: 1.5 })
