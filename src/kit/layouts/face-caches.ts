import { cache } from '../../core'
import { onLangChange } from '../../fonts'

/**
 * Keeps what was found by measuring text, or by the lyric's language. It is emptied when the faces or the
 * language change. The key names everything else that the value hangs on: text, face, size of the room.
 */
export const faceCache = <V>(most: number) => {
  const found = cache<string, V>(most)
  onLangChange(() => found.clear())
  return found
}
