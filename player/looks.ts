import type { StyleEntry } from '../host/protocol'

const LOOK = 'ondel-'

/** The looks that the engine offers to hosts. It announces only its own styles: hosts name the looks. */
export const looks: StyleEntry[] = `
  mist      霞       #EAE4F6 #3A2C5E #8E6FD6
  night     夜       #0E1A38 #F4F1FF #F2C66B
  dusk      夕暮れ   #F6D4C0 #5A2A3A #AF4628
  paper     紙       #EFE9DB #242424 #A8553A
  aozora    青空     #4BA3F0 #FFFFFF #113788
  neon      ネオン   #0A0B18 #F5F2FF #FF64AA
  matsuri   祭り     #111C52 #FFF4DE #FF8E63
  kabuki    歌舞伎   #0B0A0B #F4ECDD #F58A45
  yuki      雪       #EDF3F9 #22364C #C74E58
  junkissa  純喫茶   #F1E5C8 #1E3B2E #C03A2B
  hokago    放課後   #FFE9EE #8A3B57 #DD2065
  mahou     魔法     #3A2A7A #FFF7FF #FFB2E1
  neko      猫       #FFF1E0 #6B3A2E #C35622
  dotto     ドット   #BFE9FF #2A2B5E #CD2F1F
  echoes    残響     #06202B #E6F7F5 #9AEDE8
  time      時       #17110A #FBEFD6 #DCA95A
  brick     煉瓦     #141212 #F1ECE6 #F0805A
  psyche    サイケ   #12002B #FFF3FF #FF5FC8
  code      コード   #0D1117 #E6EDF3 #79C0FF
  math      数学     #123026 #F3F1E6 #9AD0F0
  icpc      競プロ   #0B1E2D #EAF4FF #5CE08A
  block     ブロック #0B1130 #EAF4E6 #8FD45A
  rhythm    リズム   #0A1020 #F1F3FF #7CA8FF
`
  .trim()
  .split('\n')
  .map((row) => {
    const [id, label, bg, fg, accent] = row.trim().split(/\s+/)
    return { id: LOOK + id, label, description: id, palette: { bg, fg, accent, ghostB: accent } }
  })

/** The preferences by which a host asks for a look, or for a style of the engine's own. */
export const preferencesFor = (style: string) =>
  style.startsWith(LOOK) ? { look: style.slice(LOOK.length), originalStyle: '' } : { originalStyle: style }
