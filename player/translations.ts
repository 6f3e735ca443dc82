/**
 * Holds the song's words by language, each text split once, at load, into a title and its lines.
 * songIn takes the first row as the title and lays the others over the sung lines by position, so
 * the order matters: 23 rows have to follow the title, one for each line with words. Rests have no
 * row, and the split swallows blank rows, so one cannot mark a gap. A row missing at the end
 * leaves the original words in place, and so does a language without an entry.
 */
const rowsOf = (text: string): string[] => text.trim().split(/\n\s*/)

/** The song in other languages: its title, then line for line. */
export const translations: Record<string, string[]> = {
  en: rowsOf(`
    Margins
    A half-written letter by the window
    Morning on the crumbs of the eraser
    “How are you” and then the words ran out
    Only the wind has read it through
    What we never say is what shines
    You are in the margins
    In the place where nothing is written
    Leave some room for me
    I keep the space beside the words
    You always turned round at the gate
    We waved and left the full stop out
    Two years on, that single line
    Is walking still, without an end
    Rain, rain, rain
    The ink has run into a sea
    I never found the word for you
    And I am glad I never did
    You are in the margins
    In the place where no voice goes
    Leave some room for me
    I leave the last line open
    I keep the letter, open the window
    Good morning
  `),
  ko: rowsOf(`
    여백
    쓰다 만 편지가 창가에 있어
    지우개 가루에 아침이 내려
    “잘 지내니” 다음 말이 안 나와
    바람이 먼저 읽고 지나갔어
    말 못 한 것일수록 더 빛나
    여백에 네가 있어
    아무것도 쓰지 않은 그곳에
    Leave some room for me
    말 한마디 곁을 비워 둘게
    개찰구에서 돌아보던 버릇
    마침표 없이 손을 흔들었지
    두 해가 지나도 그 한 줄은
    끝나지 않은 채 걷고 있어
    비 비 비
    번진 잉크가 바다가 되네
    I never found the word for you
    찾지 못해서 다행이야
    여백에 네가 있어
    소리가 되지 않는 그곳에
    Leave some room for me
    마지막 한 줄을 비워 둘게
    편지는 두고 창문을 열어
    안녕
  `),
  zh: rowsOf(`
    留白
    沒寫完的信 擱在窗邊
    橡皮屑上 落著晨光
    「你好嗎」之後 寫不下去
    只有風 先讀完了它
    越說不出口 越是發亮
    留白裡有你
    在沒有寫字的地方
    Leave some room for me
    我在字的旁邊 留個位置
    在閘口回頭 是你的習慣
    沒有畫上句號 就揮了手
    過了兩年 那一行字
    還沒結束 還在走著
    雨 雨 雨
    暈開的墨 變成了海
    I never found the word for you
    幸好一直沒有找到
    留白裡有你
    在不成聲音的地方
    Leave some room for me
    最後一行 我空著等你
    信不寄了 把窗打開
    早安
  `),
}
