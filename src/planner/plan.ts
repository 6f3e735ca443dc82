import { version as appVersion } from '../../package.json'
import { type Enabled, randomOk } from '../choices'
import type { AudioInfo, Group, LineTiming, LyricSource, Plan, Project } from '../contract'
import { resolveLang, setLang } from '../fonts'
import { computeTiming, parseLyrics } from '../lyrics'
import { GROUP_KEYS, order } from '../registry'
import { keyMode, resolveStyle } from '../styles'
import { setTypeset } from '../text'
import { addLyricLine } from './lines'
import { DEFAULT_FX, designSize } from './project'
import { sideZones } from './side-bands'
import type { Song } from './song'
import { addGapInterlude, addInterlude, addTitleCard } from './title-and-interludes'
import { makeUnify } from './unify'

/** What random picks may use: all that neither the project nor its switches leave out. */
const enabledIn = (project: Project): Enabled => {
  const allowed = (group: Group) =>
    order(group).map((key) => [
      key,
      project.enabled?.[group]?.[key] !== false && randomOk(project, group, key),
    ])
  return Object.fromEntries(GROUP_KEYS.map((group) => [group, Object.fromEntries(allowed(group))])) as Enabled
}

/** Typeset lyric leads the voice a little, as captions do. */
const leading = ({ starts, ends, duration }: LineTiming): LineTiming => {
  const early = starts.map((start) => Math.max(0, start - 0.2))
  return { starts: early, ends: ends.map((end, i) => Math.max(early[i] + 0.3, end - 0.2)), duration }
}

/** Reads the lyric and settles all that holds for the whole song. */
const openSong = (project: Project, audio: AudioInfo | null, source: LyricSource): Song => {
  const parsed = source.parseLyrics(project.lyrics)
  const timing = source.computeTiming(project, parsed, audio)
  const { starts, ends, duration } = project.typeset ? leading(timing) : timing
  const [W, H] = designSize(project.aspect)
  const style = resolveStyle(project)
  const fx = { ...DEFAULT_FX, ...project.fx }
  const plan: Plan = {
    version: 1,
    generator: 'TESSIK',
    appVersion,
    title: project.title || parsed.meta.ti || '',
    artist: project.artist || parsed.meta.ar || '',
    W,
    H,
    fps: project.fps || 24,
    duration,
    styleKey: project.style,
    style,
    fx,
    seed: project.seed,
    lines: [],
    cuts: [],
    events: [],
    beats: [...(audio?.beats ?? [])],
    hud: fx.hud === 'on' || (fx.hud !== 'off' && !!style.hud),
    keyBg: keyMode(project),
    centerFree: !!project.centerFree,
    zones: project.centerFree ? sideZones(W, H, project.centerDir) : null,
    typeset: !!project.typeset,
    unify: !!project.unify,
    lang: resolveLang(project),
    energy: audio?.energy ?? null,
    energyRate: audio?.energyRate ?? 0,
  }

  // Chunks and measures below follow both.
  setLang(plan.lang)
  setTypeset(plan.typeset)

  const enabled = enabledIn(project)
  // It paints the lyric across the very middle that should stay free.
  if (plan.centerFree) enabled.bg.bigChar = false

  return {
    project,
    lines: parsed.lines,
    starts,
    ends,
    plan,
    enabled,
    history: [],
    bgHistory: [],
    fxHistory: [],
    scheme: 0,
    unifier: null,
  }
}

/** Puts everything in the order of time, and cuts without lyric where centre-free mode wants them. */
const closeSong = (song: Song): Plan => {
  const { cuts, events, zones } = song.plan
  cuts.sort((a, b) => a.start - b.start)
  events.sort((a, b) => a.t - b.t)
  for (const [index, cut] of cuts.entries()) {
    cut.index = index
    if (typeof cut.companion === 'object') cut.companion.index = index
    if (!zones || cut.zone) continue
    if (cut.layout === 'interlude') cut.params = { ...cut.params, showTitle: false }
    else cut.zone = { ...zones[0] }
  }
  return song.plan
}

/**
 * Plans a song: its lines, the cuts that show them and the effects that go with these. The same project gives
 * the same plan. `source` gives the lines and their times, if not the project's lyric does.
 */
export const plan = (
  project: Project,
  audio: AudioInfo | null = null,
  source: LyricSource = { parseLyrics, computeTiming },
): Plan => {
  const song = openSong(project, audio, source)
  const { lines, enabled, history } = song
  const { style: st, fx, lang } = song.plan

  addTitleCard(song)
  if (project.unify) song.unifier = makeUnify(lines, { st, en: enabled, fx, history, lang })
  for (const [index, { interlude }] of lines.entries()) {
    if (interlude) addInterlude(song, index)
    else {
      addLyricLine(song, index)
      addGapInterlude(song, index)
    }
  }
  return closeSong(song)
}
