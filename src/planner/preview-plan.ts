/*
 * Builds a small plan of 2.4 seconds around a single recipe, with no lyric timing or song history.
 * One generator, seeded from the group, the key and the seed option, feeds all draws, so the same
 * input gives the same preview. Most groups show one cut in which the other groups rest; a
 * registered transition gets two cuts, and a screen effect is added as an event over the resting
 * cut. Recipes that fail on the sample text fall back to plain values.
 */
import { decorParams } from '../choices'
import type { Cut, Group, Params, Plan, Project, Rng, StylePack } from '../contract'
import { clamp, h, rng as seeded, sid } from '../core'
import { detectLang } from '../fonts'
import { chunkText } from '../lyrics'
import { entryOf } from '../registry'
import { resolveStyle } from '../styles'
import { glyphCount } from '../text'
import { makeCut } from './cut'
import { FRAME } from './effects'
import { layoutParams, paramsOf, registered } from './entries'
import { DEFAULT_FX, designSize } from './project'

/**
 * Each list runs from short to long, which the search for a fitting text relies on.
 */
const SAMPLES = {
  ja: { lyrics: ['蒼環', '夜明けの色を', '夜明けの色を覚えてる'], before: '前のカット', after: '蒼環' },
  en: {
    lyrics: ['Lyric', 'color of dawn', 'I remember the color of dawn'],
    before: 'BEFORE',
    after: 'AFTER',
  },
}

const DUR = 2.4

/** What may fail for a sample text; the preview goes on without it. */
const attempt = <T>(make: () => T | undefined, otherwise: T): T => {
  // Covers both a throw and an undefined result, so a recipe without its own length function also
  // ends up with the fallback.
  try {
    return make() ?? otherwise
  } catch {
    return otherwise
  }
}

/** What a preview's cuts draw from and are laid out in. */
interface PreviewSetting {
  rng: Rng
  style: StylePack
  W: number
  H: number
}

/**
 * A layout that cannot plan this text leaves the cut with empty params instead of stopping the
 * preview.
 */
const layoutFor = ({ rng, style, W, H }: PreviewSetting, layout: string, text: string, dur: number): Params =>
  attempt(() => layoutParams(layout, rng, { text, n: glyphCount(text), W, H, dur }, style), {})

/** A cut at rest but for what is given. */
const restingCut = (given: Pick<Cut, 'text' | 'start' | 'end' | 'seed'> & Partial<Cut>): Cut =>
  makeCut({
    lineText: given.text,
    words: chunkText(given.text),
    line: 0,
    layout: 'center',
    enter: 'cut',
    exit: 'cut',
    inDur: 0.12,
    outDur: 0,
    ...given,
  })

/** One cut with the recipe in its own group; the other groups rest. */
const oneCut = (stage: PreviewSetting, group: Group, key: string, texts: string[], seed: number): Cut => {
  const { rng, style } = stage
  const shown = registered(group, key)
  // Gives the shown recipe for its own group only. For any other group, or for a key that is not
  // registered, the resting name is used.
  const pick = (of: Group, resting: string): string => (group === of && shown) || resting

  const wanted = entryOf('layout', pick('layout', ''))
  // The first sample that fits the layout wins, and the longest is taken if none does. Without a
  // layout to test, the shortest is used.
  const text = texts.find((sample) => !wanted || wanted.fits(glyphCount(sample))) ?? texts[texts.length - 1]
  const n = glyphCount(text)
  // A special layout is not shown as such; its preview uses the centred one.
  const layout = wanted?.special ? 'center' : pick('layout', 'center')
  let enter = pick('enter', 'cut')
  let hold = pick('hold', 'still')
  if (['layout', 'decor', 'treat', 'bg'].includes(group)) {
    // A little life, so that one sees how it moves with the text.
    enter = registered('enter', 'pop') ?? enter
    // Falls through to the next name if a recipe is not registered, and at last to the resting
    // hold.
    hold = registered('hold', 'breathe') ?? registered('hold', 'drift') ?? hold
  }
  const exit = pick('exit', 'cut')
  const treat = pick('treat', 'none')
  const bg = pick('bg', 'none')
  const cam = pick('cam', 'push')

  const params = layoutFor(stage, layout, text, DUR)
  const inDur = attempt(() => entryOf('enter', enter)?.inDur?.(DUR, n), enter === 'cut' ? 0.12 : 0.5)
  const outDur = attempt(() => entryOf('exit', exit)?.outDur?.(DUR, n), exit === 'cut' ? 0 : 0.5)
  // Entrance and exit together take at most 0.85 of the cut, or 2.04 seconds: lengths of 1.5 and 1
  // are scaled by 0.816. The floor of 0.2 avoids a division by zero.
  const scale = Math.min(1, (0.85 * DUR) / Math.max(0.2, inDur + outDur))
  const decor = group === 'decor' && shown ? [decorParams(rng, shown)] : []
  const treatP = paramsOf('treat', treat, rng, style)
  const bgP = paramsOf('bg', bg, rng, style)
  const camP = paramsOf('cam', cam, rng, style)
  const lyric = { text, layout, params, enter, exit, hold, inDur: inDur * scale, outDur: outDur * scale }
  const around = { decor, treat, treatP, bg, bgP, cam, camP }
  // The spread values come last in the resting cut and so replace its defaults.
  return restingCut({ start: 0, end: DUR, seed: h(sid(key), 9, seed), ...lyric, ...around })
}

/** Two cuts with a transition between them. */
const twoCuts = (stage: PreviewSetting, trans: string, before: string, after: string): Cut[] => {
  // Each cut gets 1.2 seconds, and its layout is planned for that length, not for the whole
  // preview.
  const half = DUR / 2
  const transDur = clamp(entryOf('trans', trans)?.dur ?? 0.35, 0.18, 0.7)
  const transP = paramsOf('trans', trans, stage.rng, stage.style)
  const first = layoutFor(stage, 'center', before, half)
  const second = layoutFor(stage, 'center', after, half)
  // The second cut takes the style's second colour scheme, so that the change is easier to see;
  // with a single scheme the index stays 0.
  const scheme = Math.min(1, stage.style.schemes.length - 1)
  const join = { trans, transP, transDur }
  // The transition belongs to the arriving cut. The first one keeps its resting 'cut' exit and so
  // stays until the join takes it away, as in a planned song.
  return [
    restingCut({ text: before, start: 0, end: half, seed: 1, params: first }),
    restingCut({
      text: after,
      start: half,
      end: DUR,
      seed: 2,
      params: second,
      line: 1,
      index: 1,
      scheme,
      ...join,
    }),
  ]
}

interface PreviewOptions {
  /** Language of the page that shows it. */
  ui?: keyof typeof SAMPLES
  /** A lyric in place of the sample. */
  text?: string
  /** Another composition than the thumbnail's. */
  seed?: number
}

/** A short plan that shows one recipe by itself, for a thumbnail; transitions between two cuts. */
export const previewPlan = (
  project: Project,
  group: Group,
  key: string,
  { ui = 'ja', text, seed = 0 }: PreviewOptions = {},
): Plan => {
  const { lyrics, before, after } = SAMPLES[ui]
  // The seed option changes the draws here and, through the single cut, that cut's own seed as
  // well.
  const rng = seeded(h(sid(`${group}:${key}`), 11, 22, seed))
  const style = resolveStyle(project)
  const [W, H] = designSize(project.aspect)
  const stage = { rng, style, W, H }

  // Made even when two cuts replace it. It shares the generator with them, so leaving it out could
  // change how a transition's preview looks.
  const cut = oneCut(stage, group, key, text ? [text] : lyrics, seed)
  const trans = group === 'trans' && registered(group, key)
  const effect = group === 'fx' ? entryOf(group, key) : undefined
  // An effect without values of its own runs for 6 frames, a quarter of a second, at a strength of
  // 1.2 times 1.15, or 1.38.
  const { amp = 1.15, dur = 6 } = effect ?? {}
  return {
    version: 1,
    generator: 'TESSIK-preview',
    title: '',
    artist: '',
    W,
    H,
    fps: 24,
    duration: DUR,
    styleKey: project.style,
    style,
    fx: {
      ...DEFAULT_FX,
      ...project.fx,
      glitch: group === 'fx' ? 0.85 : 0,
      chroma: group === 'fx' ? 0.9 : 0.22,
      decor: group === 'decor' ? 1 : 0,
      motion: 0.75,
      texture: 0.3,
      bgSwitch: 0,
      flash: false,
      hud: 'off',
    },
    seed: 0,
    lines: [],
    cuts: trans ? twoCuts(stage, trans, before, after) : [cut],
    events: effect ? [{ t: 0.04, type: key, amp: 1.2 * amp, dur: dur * FRAME }] : [],
    beats: [],
    hud: false,
    keyBg: null,
    centerFree: false,
    zones: null,
    typeset: false,
    unify: false,
    lang: text ? detectLang(text) : 'ja',
    energy: null,
    energyRate: 0,
  }
}
