/*
 * Supplies the planner tests with sample songs, project variants and small helpers. A test merges
 * its settings into a default project with projectOf, may replace the lyric parser and timing
 * through timed, and then picks a line's cuts out of the finished plan with cutsOf.
 */
import type { Cut, LyricSource, Plan, Project } from '../../src/contract'
import { defaultProject } from '../../src/planner'

const JAPANESE = `[ti:夜明け]
[ar:だれか]
# メモ
夜明けの色を/覚えてる
ほどけた声が遠くで鳴った　ずっと|遠くで

ねえ、まだ間に合うかな
*透明*なままじゃ終われない!
[間奏 8]
君とDanceして、Loveを叫ぶ「いまだ」と
夜明けの色を覚えてる
ほどけた声が遠くで鳴った　ずっと

あ
忘れられないままの約束をもう一度だけ確かめたくて走りだした朝に
*透明*なままじゃ終われない!`

const ENGLISH = `When I fall in love with a stranger
I'm unforgettable, rock 'n' roll & all (oh yes)
When I fall in love with a stranger

*Never* say “never” again!
A`

const KOREAN = `너를 사랑해 2024년의 봄날
우리 함께 걷던 그 길을 기억해?

그대여, 나의 노래를 들어줘
너를 사랑해 2024년의 봄날`

/**
 * The stamps are out of order, one lyric carries two of them, and the last two lines share both
 * time and text.
 */
const TAGGED = `[00:12.50][01:30.00]くり返す歌
[00:02.00]最初の言葉
[00:40.00][interlude]
[00:20.25]ここから先は見えない
[00:20.25]ここから先は見えない`

export const SONGS = { JAPANESE, ENGLISH, KOREAN, TAGGED, EMPTY: '' }

/** 512 lines, the most that a host sends. */
export const LONG_SONG = Array.from({ length: 512 }, (_, i) =>
  i % 7 ? `終わらない歌を何度でも${i % 40}` : 'もう一度',
).join('\n')

export const MODES: Record<string, Partial<Project>> = {
  plain: {},
  unified: { unify: true },
  typeset: { typeset: true },
  'centre-free': { centerFree: true },
  'all at once': { centerFree: true, typeset: true, unify: true, aspect: '9:16' },
}

/**
 * The merge is shallow: a given object such as overrides replaces the default one whole.
 */
export const projectOf = (given: Partial<Project>): Project => ({ ...defaultProject(), ...given })

/** Lines with their times, as a host gives them. */
export const timed = (...lines: [text: string, start: number, end: number][]): LyricSource => ({
  // Both functions ignore what they are passed, so the project's own lyrics play no part in a plan
  // made from this source.
  parseLyrics: () => ({
    meta: {},
    lines: lines.map(([text, lrc], src) => ({
      text,
      lrc,
      src,
      note: null,
      impact: false,
      emph: [],
      manual: null,
      gapBefore: false,
    })),
  }),
  // The leading 0 keeps the duration at 0 when there are no lines; Math.max of nothing would be
  // -Infinity.
  computeTiming: () => ({
    starts: lines.map(([, start]) => start),
    ends: lines.map(([, , end]) => end),
    duration: Math.max(0, ...lines.map(([, , end]) => end)),
  }),
})

/** The cuts that show a line's lyric. */
export const cutsOf = (made: Plan, line: number): Cut[] =>
  made.cuts.filter((cut) => cut.line === line && cut.utext !== undefined)
