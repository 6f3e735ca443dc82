/**
 * Every record that the engine's rooms hand each other.
 *
 * Units, unless a field says otherwise: lengths in design pixels of the plan's `W` x `H` frame, times in
 * seconds, angles in degrees, colours as "#RRGGBB". Short names that recipes read all day:
 *
 *   W, H    size of the area the cut lives in: the frame, or a side band in centre-free mode
 *   lt      time since the cut began, as this pass sees it: the two colour-ghost passes lag a little
 *   ltb     the same without the lag, for backdrops that must not trail
 *   pIn     progress of the entrance, 0 to 1;  pOut  progress of the exit, 0 to 1
 *   mi      an item's place in the cut's stagger: it waits `mi` x `stagger`
 *   sc, st  the colour scheme and the style pack in force
 *   step    the animation step: what flickers is hashed with it
 */
import type { Scheme } from './core/palette'
import type { Rng } from './core/random'

export type { Rng, Scheme }

/** The 2D surface everything is drawn on. */
export type Ctx = CanvasRenderingContext2D
/** An offscreen picture, as `mk` makes it. */
export type Picture = HTMLCanvasElement

// ---------------------------------------------------------------------------------------------- styles

export type FontRole = 'display' | 'serif' | 'body' | 'mono'

/** A key of the font catalogue. */
export type FontKey = string

/** Entry key to pick weight; a listed weight replaces the entry's own, also when it is 0. */
export type Weights = Record<string, number>

export interface StylePack {
  /** Japanese display name and one-line description. */
  name: string
  desc: string
  /** At least one; the first is the main one. A cut stores an index, taken modulo their number. */
  schemes: Scheme[]
  /** In order of preference. */
  fonts: Record<FontRole, FontKey[]>
  /** Film grain, paper and scanlines, from 0 to 1.2. */
  texture: { grain: number; paper: number; scan: number }
  /** Strength of the colour ghosts, 1 when absent. */
  ghost?: number
  bias: { layout: Weights; enter: Weights; exit: Weights } & Partial<Record<Group, Weights>>
  decor: Weights
  /** Shows the HUD when the project leaves it to the style. */
  hud?: boolean
  /** Factor on the glitches that a cut starts with, 1 when absent. */
  glitchBoost?: number
  /** Bloom, 0.6 when absent. */
  glow?: number
  /** Layouts like to fill the lyric with `grad`. */
  useGrad?: boolean
  /** The moods that roll this style. */
  moods?: MoodTag[]
  set?: PartSet | null
  extra?: boolean
  wa?: boolean
}

// ------------------------------------------------------------------------------------------------ text

export interface Glyph {
  /** One code point. */
  ch: string
  /** Place in the whole item, in its line, and the line's number and length. */
  i: number
  ci: number
  li: number
  n: number
  /** Centre and box in the item's own space, before `sx` and `sy`. */
  x: number
  y: number
  w: number
  h: number
  /** Turned by 90 degrees, as ー is in vertical text. */
  r90: boolean
  /** Nudge of small kana and punctuation in vertical text. */
  vx: number
  vy: number
  /** Size factor of the typesetting, 1 without. */
  fs: number
}

/** The laid-out glyphs in reading order, spaces included, with the block's size and their number. */
export type GlyphLayout = Glyph[] & { W: number; H: number; N: number }

export interface Measure {
  w: number
  h: number
  lay: GlyphLayout
}

/** What a glyph function asks for one glyph. Everything left out stays as it is. */
export interface GlyphOp {
  /** Not drawn and without a box; use the shared `HIDDEN`. */
  hide?: boolean
  /** Not drawn, as a clip is to hide it, but in its place and with its box; use the shared `SPARED`. */
  spare?: boolean
  /** Offset in the item's axes. */
  dx?: number
  dy?: number
  rot?: number
  s?: number
  /** Extra scale per axis. */
  sx?: number
  sy?: number
  /** Alpha factor. */
  a?: number
  /** Text drawn in place of the glyph's own. */
  ch?: string
  /** On the main pass; ghosts keep their pass colour. */
  color?: string
  /** What the glyph's own colour or `paint` is dyed with, and how much: 0 to 1. Not a gradient or pattern. */
  tint?: [colour: string, share: number]
  /** The colour of a plate that the recipe puts under the glyph, in place of the item's `plate`. */
  plate?: string
  skew?: number
  blur?: number
  /** Stroked only. */
  outline?: boolean
  /** A mask in fractions of the glyph's box about its centre: -0.5 and 0.5 are the edges. */
  clipX?: [number, number]
  clipY?: [number, number]
}

/** Called for glyph `i` of `n` on every pass; nothing means no change. */
export type GlyphFn = (i: number, g: Glyph, n: number) => GlyphOp | null | undefined

/** Where one connected piece of a glyph is. The shared `PID` means at rest, by identity. */
export interface PieceTransform {
  dx: number
  dy: number
  rot: number
  s: number
  /** Stretch along `sdir`; the other way the piece narrows, so that its area stays. */
  st: number
  sdir: number
  a: number
}

/** What a piece function is told of a piece: lengths in em, from the glyph's centre. */
export interface PieceShape {
  cx: number
  cy: number
  w: number
  h: number
  area: number
}

/** Asked for piece `j` of glyph `i`, whose centre lies at (ox, oy) of the item; null hides the piece. */
export type PieceFn = (
  i: number,
  j: number,
  piece: PieceShape,
  ox: number,
  oy: number,
  g: Glyph,
) => PieceTransform | null

export interface Shadow {
  color?: string
  blur?: number
  dx?: number
  dy?: number
}

/** Stacked copies behind every glyph; (dx, dy) is the farthest one's offset. */
export interface Extrusion {
  n: number
  dx: number
  dy: number
  color?: string
  a?: number
  /** The farther, the fainter. */
  fade?: boolean
}

/** Stepped copies behind the item; `decay` is the alpha factor from copy to copy. */
export interface Echo {
  n: number
  dx?: number
  dy?: number
  scale?: number
  rot?: number
  a?: number
  decay?: number
  color?: string
  outline?: boolean
}

/** One run of text: made afresh for every draw and pass, changed in place by treatments and motion. */
export interface TextItem {
  /** Line feeds part lines; in vertical text, columns from right to left. */
  text: string
  font?: FontKey
  /** The em. */
  size: number
  /** The origin: each line's centre, or its end when aligned left or right. */
  x: number
  y: number
  /** Vertical text aligned "left" hangs from the origin. */
  align?: 'left' | 'right' | 'center'
  vertical?: boolean
  sx?: number
  sy?: number
  /** Letter spacing and line pitch in em (0 and 1.3). */
  track?: number
  lead?: number

  rot?: number
  skew?: number
  blend?: GlobalCompositeOperation
  color?: string
  alpha?: number
  fill?: boolean
  fillAlpha?: number
  stroke?: number
  strokeColor?: string
  strokeDash?: number[]
  /** The fill covers the outline's inner half. */
  strokeUnder?: boolean
  /** The outline lies on the letter's edge, half within, also in faces whose strokes are then seen to cross. */
  strokeCentred?: boolean
  /** Write-on progress of the outline; at 1 the item draws normally. */
  dash?: number
  /** Down each glyph: two colours, or stops of [offset, colour]. */
  gradient?: [string, string] | [number, string][]
  pattern?: string
  patternColor?: string
  patternBg?: string
  /** Fills every glyph in place of its colour, laid out about the glyph's middle. */
  paint?: Paint
  shadow?: Shadow | null
  extrude?: Extrusion | null
  blur?: number
  /** False keeps the item out of the colour-ghost passes. */
  ghost?: boolean
  ghostAlpha?: number
  /** Keeps out of the weight growth. */
  noWeight?: boolean

  mi?: number
  seed?: number
  /** Keys that replace the cut's own. */
  enter?: string
  hold?: string
  exit?: string
  /** The colour it stands on, if not the ground. No treatment or hold makes a letter vanish on it. */
  plate?: string | null
  /** No text treatment: for lyric on a plate of the layout's own. */
  plain?: boolean
  noHold?: boolean

  /** Set by the pipeline: the stagger delay, and the functions that recipes add for this draw. */
  delay?: number
  charFns?: GlyphFn[]
  pieceFns?: PieceFn[]
  charFn?: GlyphFn | null
  pieceFn?: PieceFn | null
  /** Pieces break into polygons. */
  shatter?: boolean
  /** Stripes drawn shifted: [y0, y1, dx] and [x0, x1, dy]. */
  bands?: [number, number, number][] | null
  vbands?: [number, number, number][] | null
  clip?: [number, number] | null
  clipY?: [number, number] | null
  /** Adds a path to clip to. */
  clipFn?: ((ctx: Ctx, env: DrawEnv, it: TextItem) => void) | null
  /** Trailing copies, fading. */
  streak?: { n: number; dx: number; dy?: number; a: number } | null
  echo?: Echo | null
  pre?: ((env: DrawEnv, it: TextItem) => void) | null
  post?: ((env: DrawEnv, it: TextItem, box: BBox | null) => void) | null
  wipeBar?: { x: number; h: number } | null
  /** Glyph the typing cursor stands at; negative for none. */
  cursorAt?: number

  /** Kept layout and measure. Whoever changes what they depend on calls `resetLayout`. */
  _lay?: GlyphLayout | null
  _m?: Measure | null
}

/** An item of lyric as treatments and motion get it: what they build on is there. */
export type LyricItem = TextItem &
  Required<
    Pick<
      TextItem,
      | 'color'
      | 'alpha'
      | 'blur'
      | 'rot'
      | 'skew'
      | 'sx'
      | 'sy'
      | 'track'
      | 'seed'
      | 'delay'
      | 'charFns'
      | 'pieceFns'
    >
  >

/** What a draw covered, in the space in which the item's x and y were given. */
export interface BBox {
  x0: number
  y0: number
  x1: number
  y1: number
  /** The item's origin: the middle of centred text, the end of text aligned left or right. */
  cx: number
  cy: number
  /** The glyphs' boxes by their centres, from the origin; empty for a union of boxes. */
  boxes: { x: number; y: number; w: number; h: number }[]
  /** The edges of all that the layout has written, where that is more: accents with words keep off it. */
  around?: { x0: number; y0: number; x1: number; y1: number }
}

/** A drawn glyph as the morph remembers it. */
export interface GlyphLogEntry {
  ch: string
  /** From the glyph's own space to device pixels: a, b, c, d, e, f. */
  m: [number, number, number, number, number, number]
  /** CSS font description at `px`. */
  font: string
  px: number
  color: string
  a: number
  stroke: number
  strokeColor: string | null
  fill: boolean
}

// ------------------------------------------------------------------------------------------- the entries

export type MoodTag = 'glitch' | 'calm' | 'pop' | 'graphic' | 'editorial' | 'emotional' | 'horror'
export type PartSet = 'horror' | 'typo' | 'kinetic'

/** A parameter: plain data, since locked lines are stored with theirs. */
export type Param = string | number | boolean | null | Param[] | { [key: string]: Param }
export type Params = { [key: string]: Param }
// biome-ignore lint/complexity/noBannedTypes: the params of a recipe that plans none
export type NoParams = {}

export interface RegistryEntry {
  /** Japanese display label. */
  name: string
  tags?: MoodTag[]
  /** Pick weight. */
  w?: number
  /** Never picked at random. */
  special?: boolean
  /** Of the Japanese-motif kind. */
  wa?: boolean
  /** Added after the first version; set by the selection policy. */
  extra?: boolean
  set?: PartSet
  /** Set by `register`. */
  pack?: string
}

export interface LayoutPlanInput {
  text: string
  /** Glyphs, white space left out. */
  n: number
  W: number
  H: number
  dur: number
}

/** How a chunk of lyric is composed on screen. */
export interface LayoutEntry<P = Params> extends RegistryEntry {
  /** Whether n glyphs suit it. Only advice: it must draw any number, 0 and 40 included. */
  fits(n: number): boolean
  /** Trap: the order of the draws is part of every song. Never move one. */
  plan(rng: Rng, input: LayoutPlanInput, st: StylePack): P
  /** Draws the lyric through `mainDraw` and returns its box, around which the front accents stand. */
  render(env: DrawEnv<P>): BBox | null | undefined
  /**
   * Of a layout that brings its lyric bit by bit: the seconds until the last letter stands, its entrance
   * done. A cut that is too short for that runs the layout's clock faster; see `pace`.
   */
  buildUp?(env: DrawEnv<P>): number
  /** Weight factor on frames taller than wide; 0 keeps it out of them. */
  portrait?: number
  /** Weight factor on emphasised cuts. */
  emph?: number
  enterBias?: Weights
  /** Fills the frame: only `subtle` grounds and back accents go with it. */
  busy?: boolean
  treat?: false | 'safe'
  /** False: the camera hardly ever moves. */
  cam?: false
}

export interface CutTimes {
  dur: number
  inDur: number
  outDur: number
}

/** How text arrives, rests or leaves: changes the item for this one draw. */
export interface MotionEntry extends RegistryEntry {
  /**
   * `p` is the entrance's progress on the item's own delayed clock, the hold's amount or the exit's
   * progress. During an entrance `env.lt` is that delayed clock.
   */
  apply(env: DrawEnv, it: LyricItem, p: number, times: CutTimes): void
  /** Moves pieces of glyphs; such an entrance is applied before and after its time as well. */
  pieces?: boolean
}

export interface EnterEntry extends MotionEntry {
  /** Shorter cuts and longer chunks hardly ever get it. */
  minDur?: number
  maxChars?: number
  /** Its own length in a cut of `dur` with n glyphs. */
  inDur?(dur: number, n: number): number
}

export type HoldEntry = MotionEntry

export interface ExitEntry extends MotionEntry {
  minDur?: number
  outDur?(dur: number, n: number): number
}

/** One pick of an accent with the choices that accents read, each in its own way. */
export interface DecorParams {
  id: string
  seed: number
  n: number
  right: boolean
  low: boolean
  accent: boolean
  corner: boolean
  big: boolean
  mode: 'count' | 'index'
  from: number
  to: number
  v: number
  r: number
}

/** A graphic accent behind or in front of the lyric. Back accents get no box. */
export interface DecorEntry extends RegistryEntry {
  layer: 'back' | 'front'
  /** Those behind get no box, but may ask where the letters come to rest, in design pixels. */
  draw(env: DrawEnv, bb: BBox | null, P: DecorParams, letters?: () => GlyphLogEntry[]): void
  /** Quiet enough for behind busy layouts. */
  subtle?: boolean
}

/** What the lettering looks like; changes the item before its motion. */
export interface TreatEntry<P = Params> extends RegistryEntry {
  plan?(rng: Rng, st: StylePack): P
  apply(env: DrawEnv, it: LyricItem, P: P): void
  safe?: boolean
}

/** A full-frame graphic behind everything, drawn once a frame. */
export interface BgEntry<P = Params> extends RegistryEntry {
  plan?(rng: Rng, st: StylePack): P
  draw(env: DrawEnv, P: P): void
  subtle?: boolean
}

/** A camera move; everything left out stays at rest. Turned, skewed and scaled about the centre. */
export interface CamResult {
  s?: number
  sx?: number
  sy?: number
  x?: number
  y?: number
  rot?: number
  skx?: number
  blur?: number
}

export interface CamEntry<P = Params> extends RegistryEntry {
  plan?(rng: Rng, st: StylePack): P
  get(env: DrawEnv, P: P): CamResult | null | undefined
  strong?: boolean
}

export interface FxEvent {
  t: number
  /** A key of the screen effects. */
  type: string
  amp: number
  dur: number
}

/** A screen effect over the finished frame, in device pixels. */
export interface FxEntry extends RegistryEntry {
  /** Drawn by the renderer itself, and placed by the planner's own rules. */
  builtin?: boolean
  /** `k` is the event's progress, 0 to 1. */
  draw?(ctx: Ctx, ev: FxEvent, k: number, info: FxInfo): void
  /** Wants a fresh copy of the frame in `info.S`. */
  scratch?: boolean
  /** Length, and how long before the cut it begins, in 24ths of a second. */
  dur?: number
  pre?: number
  amp?: number
  /** Suits a cut's edge (unless false), its middle. */
  edge?: boolean
  mid?: boolean
  glitchy?: boolean
}

/** The change from one cut to the next: from the pictures A and B, in device pixels. */
export interface TransEntry<P = Params> extends RegistryEntry {
  plan?(rng: Rng, st: StylePack): P
  draw(ctx: Ctx, A: Picture, B: Picture, p: number, info: TransInfo<P>): void
  /** Preferred length, 0.35 when absent. */
  dur?: number
}

/** The ten groups and the shape of their entries. */
export interface Groups {
  layout: LayoutEntry
  enter: EnterEntry
  hold: HoldEntry
  exit: ExitEntry
  decor: DecorEntry
  treat: TreatEntry
  bg: BgEntry
  cam: CamEntry
  fx: FxEntry
  trans: TransEntry
}
export type Group = keyof Groups

// --------------------------------------------------------------------------------------------- drawing

export interface BeatInfo {
  /** Since the last beat, and that beat's length (at least 0.2). */
  since: number
  len: number
  /** Its place in the plan's beats. */
  index: number
}

export type Point = readonly [number, number]

/** What a shape is filled with. */
export type Paint = string | CanvasGradient | CanvasPattern

/**
 * What a recipe draws with: one record for one cut in one pass. Nothing of it outlives the call.
 *
 * The shortcuts draw in the pass colour during the two ghost passes; with `ghosts` false they leave those
 * passes out, as nearly every ornament should. They set the surface's alpha back to 1.
 */
export interface DrawEnv<P = Params> {
  ctx: Ctx
  W: number
  H: number
  sc: Scheme
  st: StylePack
  fx: FxSettings
  fps: number
  /** `cut.params` is complete: what a stored cut lacks has been filled in. */
  cut: Cut<P>
  plan: Plan
  pass: 'main' | 'A' | 'B'
  /** The ghost's colour; none in the main pass. */
  passColor?: string | null
  /** Song time of this pass. */
  t: number
  lt: number
  ltb: number
  step: number
  /** Device pixels per design pixel. */
  scale: number
  /** Blurs and colour filters may be used. */
  allowFilter: boolean
  /** The song's level now; null without audio analysis. */
  energy: number | null
  beat: BeatInfo | null
  pIn: number
  pOut: number
  /**
   * How much faster than the song `lt`, `ltb` and `pIn` run: 1, but for a layout whose cut is too short for
   * its `buildUp`. Trap: `lt` may then pass `cut.dur`; what goes by the cut's end takes `lt / pace`.
   */
  pace: number

  layer?: 'back' | 'front' | null
  zone?: SideBand | null
  /** The morph draws the lyric: items leave their boxes and paint nothing. */
  hideText?: boolean
  glyphLog?: GlyphLogEntry[] | null
  /** The environment of a background graphic. */
  bgOnly?: boolean

  /** A copy of this environment with some fields replaced, for drawing elsewhere or otherwise. */
  derive(changes: Partial<DrawEnv>): DrawEnv<P>

  draw(it: TextItem): BBox | null
  rect(x: number, y: number, w: number, h: number, c: Paint, a?: number, ghosts?: boolean): void
  line(pts: readonly Point[], c: string, lw?: number, a?: number, ghosts?: boolean): void
  /** The first `e` (0 to 1) of the line's length. */
  polyPartial(pts: readonly Point[], e: number, c: string, lw?: number, a?: number, ghosts?: boolean): void
  /** Trap: here `ghosts` comes last, in `rrect` it stands before `stroke`. */
  circle(
    cx: number,
    cy: number,
    r: number,
    fill?: Paint | null,
    stroke?: string | null,
    lw?: number,
    a?: number,
    ghosts?: boolean,
  ): void
  /** From a0 to a1 degrees, clockwise. */
  arc(
    cx: number,
    cy: number,
    r: number,
    a0: number,
    a1: number,
    c: string,
    lw?: number,
    a?: number,
    ghosts?: boolean,
  ): void
  rrect(
    x: number,
    y: number,
    w: number,
    h: number,
    r: number,
    fill?: Paint | null,
    a?: number,
    ghosts?: boolean,
    stroke?: string | null,
    lw?: number,
  ): void
  poly(pts: readonly Point[], c: Paint, a?: number, ghosts?: boolean): void
  /** A closed, rounded shape through the midpoints of the points. */
  blob(pts: readonly Point[], c: Paint, a?: number, ghosts?: boolean): void
}

export interface FrameOptions {
  /** Device pixels per design pixel. */
  scale?: number
  /** No filters and no bloom. */
  fast?: boolean
  /** No ground and no textures: only what the song draws, over nothing. */
  transparent?: boolean
  /** Of transparent output: the background graphic and back accents, or all the rest. */
  layer?: 'back' | 'front'
  noGhost?: boolean
  /** No transition and no morph. */
  noTrans?: boolean
  /** No screen effects, textures or key finish. */
  noPost?: boolean
  noHud?: boolean
  /** No background graphic and no accents, as from quality tier 3 on. */
  bare?: boolean
  /** Collects the glyphs that the main pass draws, and keeps the morph off. */
  glyphLog?: GlyphLogEntry[]
}

/** The renderer as effects see it. */
export interface FrameRenderer {
  /** The surface honours blur and colour filters. */
  readonly filterOK: boolean
  frame(ctx: Ctx, plan: Plan, t: number, opt?: FrameOptions): void
  paper(W: number, H: number): Picture
}

/** What a transition knows. */
export interface TransInfo<P = Params> {
  /** Device size of the frame. */
  cw: number
  ch: number
  sc: Scheme
  scPrev: Scheme
  st: StylePack
  P: P
  step: number
  t: number
  scale: number
  allowFilter: boolean
  seed: number
  /** A spare picture of exactly this size. */
  tmp(w: number, h: number): Picture
}

/** What a screen effect knows. */
export interface FxInfo {
  cw: number
  ch: number
  /** A copy of the frame; there whenever any active event asks for one. */
  S: Picture | null
  sc: Scheme
  st: StylePack
  /** Changes 24 times a second, whatever the frame rate. */
  step: number
  t: number
  scale: number
  renderer: FrameRenderer
  allowFilter: boolean
  opt: FrameOptions
  transparent: boolean
  tmp(w: number, h: number): Picture
  tmp2(w: number, h: number): Picture
}

// ---------------------------------------------------------------------------------- project and plan

/** Effect strengths, from 0 to 1 where nothing else is said. */
export interface FxSettings {
  motion: number
  glitch: number
  chroma: number
  decor: number
  density: number
  texture: number
  flash: boolean
  /** Stepped motion, where `koma` is not set. */
  onTwos: boolean
  /** Drawings a second on a timebase of 24; 0 draws every frame anew. */
  koma?: number | null
  hud: 'auto' | 'on' | 'off'
  bgSwitch: number
}

export type LyricLanguage = 'ja' | 'zh-Hant' | 'zh-Hans' | 'ko' | 'en'

/** The user's palette over the style's. */
export interface ColorOverrides {
  enabled?: boolean
  bg?: string
  fg?: string
  sub?: string
  accentOn?: boolean
  accent?: string
  ghostA?: string
  ghostB?: string
  mode?: string
}

export interface Timing {
  /** Grid of estimated lines; 0 for none. */
  bpm: number
  offset: number
  snap: boolean
  tail: number
  /** Line index to start. */
  lineTimes: Record<number, number>
  lineScale: number
  useAudioLength?: boolean
}

/** One cut's own choices, over what was drawn for it. */
export interface CutTech {
  layout?: string
  enter?: string
  exit?: string
  hold?: string
  treat?: string
  bg?: string
  cam?: string
  /** One accent; empty, null or "none" for no accent. */
  decor?: string | null
  /** "none" for no join. */
  trans?: string
}

/** What a locked line keeps of each cut, so that planning again gives the same. */
export interface LockedCut
  extends Pick<
    Cut,
    | 'layout'
    | 'enter'
    | 'exit'
    | 'hold'
    | 'inDur'
    | 'outDur'
    | 'params'
    | 'decor'
    | 'treat'
    | 'treatP'
    | 'bg'
    | 'bgP'
    | 'cam'
    | 'camP'
    | 'scheme'
    | 'seed'
    | 'trans'
    | 'transP'
    | 'transDur'
  > {
  utext: string
  /** Where a stored line lacks it, it is drawn anew. */
  stagger?: number
  morph: { dur: number } | null
  weightGrow: boolean
  kime: boolean
  recap: boolean
  twinParams: Params | null
  /** `dt` counts from the cut's start. */
  events: { dt: number; type: string; amp: number; dur: number }[]
}

/** A line's own choices. Keys that no registry holds are passed over. */
export interface LineOverride {
  layout?: string
  enter?: string
  exit?: string
  hold?: string
  treat?: string
  cam?: string
  bg?: string
  trans?: string
  decor?: string[]
  /** Salt of the line's seed. */
  seed?: number
  /** One cut for the whole line; or exactly so many, at most 12. */
  single?: boolean
  cuts?: number
  lock?: boolean
  lockedSeed?: number
  lockedCuts?: LockedCut[]
  cutTech?: Record<number, CutTech>
  cutLayouts?: Record<number, string>
}

/** The editable description of one lyric video. */
export interface Project {
  version: number
  title: string
  artist: string
  lyrics: string
  style: string
  /** The mood rolled last; the planner does not read it. */
  mood: string | null
  /** Random picks may use entries added after the first version, and Japanese motifs. */
  extra: boolean
  wa: boolean
  /** Part sets, on or off. */
  horror?: boolean
  typo?: boolean
  kinetic?: boolean
  lang: LyricLanguage | 'auto'
  keyBg: 'off' | 'green' | 'black'
  unify: boolean
  typeset: boolean
  centerFree: boolean
  centerDir: 'tb' | 'lr'
  seed: number
  /** "16:9", "9:16" ... */
  aspect: string
  /** Short side of the output in pixels. */
  res: number
  fps: number
  fx: Partial<FxSettings>
  /** Only an explicit false switches an entry off. */
  enabled: Partial<Record<Group, Record<string, boolean>>>
  timing: Timing
  overrides: Record<number, LineOverride>
  colors: ColorOverrides
  fonts: Partial<Record<FontRole, FontKey>>
}

export interface AudioInfo {
  duration?: number
  beats?: number[]
  /** Levels, and how many a second. */
  energy?: number[]
  energyRate?: number
}

/** A line of lyric as written. */
export interface LyricLine {
  text: string
  note: string | null
  impact: boolean
  emph: string[]
  /** Chunks split by hand. */
  manual: string[] | null
  gapBefore: boolean
  /** Row of the lyric text. */
  src: number
  /** Time of the row's tag. */
  lrc: number | null
  interlude?: true
  secs?: number | null
}

export interface ParsedLyrics {
  lines: LyricLine[]
  meta: Record<string, string>
}

/** One start and one end for every parsed line. */
export interface LineTiming {
  starts: number[]
  ends: number[]
  duration: number
}

/** Where `plan` takes its lines and times from: the lyric text, or the host. */
export interface LyricSource {
  parseLyrics(text: string): ParsedLyrics
  computeTiming(project: Project, parsed: ParsedLyrics, audio: AudioInfo | null): LineTiming
}

export interface PlanLine {
  index: number
  src: number
  text: string
  start: number
  end: number
  /** Where the lyric stops showing: at most `end`. */
  visEnd: number
  note: string | null
  impact: boolean
  emph: string[]
  chunks: string[]
  seed: number
  interlude?: true
  secs?: number | null
}

/** One of the two bands that centre-free mode sets the lyric in. */
export interface SideBand {
  x: number
  y: number
  w: number
  h: number
  side: 'left' | 'right' | 'top' | 'bottom'
}

/** One timed chunk of lyric with everything picked for it. */
export interface Cut<P = Params> {
  text: string
  lineText: string
  words: string[]
  note: string | null
  /** -1 on the title card. */
  line: number
  index: number
  start: number
  end: number
  dur: number
  layout: string
  params: P
  enter: string
  hold: string
  exit: string
  inDur: number
  outDur: number
  /** Delay from item to item. */
  stagger: number
  decor: DecorParams[]
  treat: string
  treatP: Params
  bg: string
  bgP: Params
  /** When the backdrop came into view, if it was shown before the cuts that have it. */
  bgSince?: number
  cam: string
  camP: Params
  /** Taken modulo the number of the style's schemes. */
  scheme: number
  /** Root of every variation inside the cut. */
  seed: number
  emph: boolean
  /** Repeats the whole line after its parts. */
  recap?: boolean
  /** The text before any split into halves. */
  utext?: string
  /** The change from the previous cut. */
  trans?: string | null
  transP?: Params
  transDur?: number
  zone?: SideBand | null
  /** A cut of the song's high point. */
  kime?: boolean
  /** The lettering grows from hairline to heavy. */
  weightGrow?: boolean
  /** Frozen for reduced motion: a layout that moves its lyric on, or lets it flicker, shows it whole. */
  frozen?: boolean
  /** Grows out of the previous cut's glyphs. */
  morph?: { dur: number }
  /** Centre-free mode: the twin with the second half; true on the twin itself. */
  companion?: Cut | true
  /** The host's line that it shows, the very record. */
  ondelLyric?: { text: string; start: number; end: number }
}

export interface Plan {
  version: number
  generator: string
  appVersion?: string
  title: string
  artist: string
  W: number
  H: number
  fps: number
  duration: number
  styleKey: string
  style: StylePack
  fx: FxSettings
  seed: number
  lines: PlanLine[]
  /** Sorted by start; each one's `index` is its place. */
  cuts: Cut[]
  /** Sorted by time. */
  events: FxEvent[]
  beats: number[]
  hud: boolean
  keyBg: 'green' | 'black' | null
  centerFree: boolean
  zones: [SideBand, SideBand] | null
  typeset: boolean
  unify: boolean
  lang: LyricLanguage
  energy: number[] | null
  energyRate: number
}
