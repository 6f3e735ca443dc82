import type { FxSettings, Project } from '../contract'
import { GROUP_KEYS, order } from '../registry'

export const SAMPLE_LYRICS = `夜明けの色を/覚えてる
ほどけた声が遠くで鳴った
ねえ、まだ間に合うかな
*透明*なままじゃ終われない!`

export const DEFAULT_FX: FxSettings = {
  motion: 0.7,
  glitch: 0.55,
  chroma: 0.7,
  decor: 0.5,
  density: 0.55,
  texture: 0.6,
  flash: true,
  onTwos: true,
  koma: 12,
  hud: 'auto',
  bgSwitch: 0.35,
}

export const defaultProject = (): Project => ({
  version: 1,
  title: '',
  artist: '',
  lyrics: SAMPLE_LYRICS,
  style: 'noir',
  mood: null,
  extra: false,
  wa: true,
  horror: false,
  typo: true,
  kinetic: true,
  lang: 'auto',
  keyBg: 'off',
  unify: false,
  typeset: false,
  centerFree: false,
  centerDir: 'tb',
  seed: 20260922,
  aspect: '16:9',
  res: 1080,
  fps: 24,
  fx: { ...DEFAULT_FX },
  enabled: Object.fromEntries(
    GROUP_KEYS.map((group) => [group, Object.fromEntries(order(group).map((key) => [key, true]))]),
  ),
  timing: { bpm: 0, offset: 0.4, snap: true, tail: 0.9, lineTimes: {}, lineScale: 1 },
  overrides: {},
  colors: { enabled: false },
  fonts: {},
})

type Stepping = Partial<Pick<FxSettings, 'koma' | 'onTwos'>>

/** Drawings a second on a timebase of 24; 0 draws every frame anew. */
export const komaOf = ({ koma, onTwos }: Stepping): number => {
  if (koma != null) return Number(koma)
  return onTwos === false ? 0 : 12
}

/** Seconds that one drawing stays. */
export const stepDur = (fx: Stepping, fps: number): number => {
  const koma = komaOf(fx)
  return koma > 0 ? 1 / koma : 1 / (fps || 24)
}

type Size = [W: number, H: number]

/** The frame of every aspect but 16:9. The host adds one that follows its window: hence functions. */
export const DESIGN_SIZES = new Map<string, () => Size>([
  ['9:16', () => [1080, 1920]],
  ['1:1', () => [1440, 1440]],
  ['4:5', () => [1440, 1800]],
  ['21:9', () => [2520, 1080]],
  ['4:3', () => [1440, 1080]],
  ['3:4', () => [1080, 1440]],
])

/** The frame in design pixels; 16:9 for an aspect that is not known. */
export const designSize = (aspect = '16:9'): Size => DESIGN_SIZES.get(aspect)?.() ?? [1920, 1080]

/** Pixels of the finished video: both sides even, as encoders want them. */
export const outputSize = ({ aspect, res }: Pick<Project, 'aspect' | 'res'>): Size => {
  const [W, H] = designSize(aspect)
  const k = (res || 1080) / Math.min(W, H)
  return [2 * Math.round((W * k) / 2), 2 * Math.round((H * k) / 2)]
}
