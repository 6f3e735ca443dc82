/**
 * How long the engine takes. `npm run bench` prints what `bench()` returns: the frames of a whole song as a
 * host gets them, its slowest moments, the slowest recipes, and the planning. Whatever else the machine does
 * counts too: compare within one run.
 */
import { house } from '../host/house'
import { ONDEL_TESSIK_LOOKS } from '../host/looks/looks-table'
import { direct, planSong, type Show } from '../host/songs/plan-song'
import { songIn } from '../player/song'
import * as T from '../src'
import { registerPack } from '../src/packs/pack'
import { recorded } from './recorded'

registerPack(house)
T.glyphs.maxRes = 128

const FPS = 60
const SONG = songIn('ja')
const renderer = new T.Renderer()

/** The sample song as the host plans it, for every other seed with the extra recipes. */
const hosted = (look: string, seed: number, lines = SONG.lines): Show => {
  const project = T.defaultProject()
  const input = { ...SONG, lines, seed }
  const preferences = { look, fit: 'cinema', extraExpressions: seed % 2 === 1 }
  direct(project, input, { preferences, paletteVariant: 0, settings: { fps: FPS, steppedMotion: false } })
  return planSong(project, input)
}

const surfaceOf = (width: number): T.Ctx =>
  T.mk(width, (width * 9) / 16).getContext('2d', { willReadFrequently: true })!

/** Draws the moment `t` of a song or of a preview. */
type Film = (ctx: T.Ctx, t: number) => void

const songFilm =
  ({ plan, framePlan, backdrop }: Show): Film =>
  (ctx, t) => {
    const scale = ctx.canvas.width / plan.W
    if (!backdrop.draw(renderer, ctx, t, { scale, motion: true }))
      renderer.frame(ctx, framePlan(t), t, { scale })
  }

const previewFilm =
  (plan: T.Plan): Film =>
  (ctx, t) =>
    renderer.frame(ctx, plan, t, { scale: ctx.canvas.width / plan.W })

const draw = (ctx: T.Ctx, film: Film, t: number) => {
  film(ctx, t)
  ctx.getImageData(0, 0, 1, 1) // surfaces paint when somebody looks
}

const timed = (work: () => void): number => {
  const began = performance.now()
  work()
  return performance.now() - began
}

/** The fastest of several runs: those that the rest of the machine left alone. */
const fastest = (runs: number, work: (run: number) => void): number =>
  Math.min(...Array.from({ length: runs }, (_, run) => timed(() => work(run))))

/** A frame in the course of its song: the one before has filled the caches. */
const frameTime = (ctx: T.Ctx, film: Film, t: number): number => {
  draw(ctx, film, t - 2 / FPS)
  return fastest(2, (run) => draw(ctx, film, t + (run - 1) / FPS))
}

const quantile = (values: number[], share: number): number =>
  values.toSorted((a, b) => a - b)[Math.floor(share * (values.length - 1))]
const median = (values: number[]): number => quantile(values, 0.5)
const inMs = (value: number): string => `${value.toFixed(1)} ms`

// -------------------------------------------------------------------------------------------- the song

interface Moment {
  plan: T.Plan
  film: Film
  t: number
  took: number
}

/** Moments of the sample song, evenly spread, `each` in every look. */
const playSong = (ctx: T.Ctx, each: number): Moment[] =>
  ONDEL_TESSIK_LOOKS.flatMap(({ id }, seed, looks) => {
    const show = hosted(id, seed)
    const { plan } = show
    const film = songFilm(show)
    return Array.from({ length: each }, (_, i) => {
      const t = (plan.duration * (i + (seed + 0.5) / looks.length)) / each
      return { plan, film, t, took: frameTime(ctx, film, t) }
    })
  })

/** What a group comes to when it does nothing. */
const IDLE = new Set(['none', 'still', 'cut', 'push'])

/** The lyric and the recipes at work. */
const onScreen = ({ plan, t }: Moment): string => {
  const cut = T.cutAt(plan, t)
  if (!cut) return '(no cut)'
  const { text, layout, hold, treat, bg, cam, decor, trans } = cut
  const lt = t - cut.start
  const enter = lt < cut.inDur && cut.enter
  const exit = lt > cut.dur - cut.outDur && cut.exit
  const join = lt < (cut.morph?.dur ?? cut.transDur ?? 0.35) && (cut.morph ? 'morph' : trans)
  const effects = plan.events.filter((event) => t >= event.t && t < event.t + event.dur)
  const recipes = { layout, enter, hold, exit, treat, bg, cam, join }
  return [
    text,
    ...Object.entries(recipes).flatMap(([group, key]) => (key && !IDLE.has(key) ? `${group} ${key}` : [])),
    ...decor.map(({ id }) => `decor ${id}`),
    ...effects.map(({ type }) => `fx ${type}`),
  ].join('  ')
}

/** The engine's own share: the frames in the middle against nothing but their canvas calls. */
const engineShare = (ctx: T.Ctx, moments: Moment[]): number => {
  const from = moments.length / 2 - 8
  const middle = moments.toSorted((a, b) => a.took - b.took).slice(from, from + 16)
  const shares = middle.map(({ film, t }) => {
    const frame = () => draw(ctx, film, t)
    frame()
    const replay = recorded(frame)
    const pairs = Array.from({ length: 8 }, () => [timed(frame), timed(replay)])
    return Math.min(...pairs.map(([whole]) => whole)) / Math.min(...pairs.map(([, bare]) => bare))
  })
  return median(shares)
}

const songReport = (width: number, each: number): string[] => {
  const ctx = surfaceOf(width)
  const moments = playSong(ctx, each)
  const times = moments.map(({ took }) => took)
  const slowest = moments.toSorted((a, b) => b.took - a.took).slice(0, 12)
  const [middle, slow] = [median(times), quantile(times, 0.95)].map(inMs)
  return [
    `A frame of ${width} x ${ctx.canvas.height}: median ${middle}, 95th percentile ${slow}`,
    `  median frame / bare canvas calls: ${engineShare(ctx, moments).toFixed(2)}`,
    ...slowest.map(
      (moment) =>
        `  ${inMs(moment.took)}  ${moment.plan.styleKey} ${moment.t.toFixed(2)} s  ${onScreen(moment)}`,
    ),
  ]
}

// ----------------------------------------------------------------------------------- recipes and plans

/** When recipes are at work in their previews, where that is not always. */
const AT: Partial<Record<T.Group, number>> = { enter: 0.25, exit: 2.2, trans: 1.4, fx: 0.2 }

const recipeReport = (): string[] => {
  const ctx = surfaceOf(1280)
  const project = T.defaultProject()
  const groups = T.GROUP_KEYS.filter((group) => T.order(group).length)
  return groups.map((group) => {
    const costs = Object.keys(T.registry(group)).map((key) => {
      const film = previewFilm(T.previewPlan(project, group, key))
      return { key, took: frameTime(ctx, film, AT[group] ?? 1.2) }
    })
    const slowest = costs.toSorted((a, b) => b.took - a.took).slice(0, 8)
    const list = slowest.map(({ key, took }) => `${key} ${took.toFixed(0)}`).join(', ')
    return `  ${group} (median ${median(costs.map(({ took }) => took)).toFixed(0)}): ${list}`
  })
}

const planTime = (count: number): number => {
  const lines = Array.from({ length: count }, (_, i) => {
    return { text: SONG.lines[i % SONG.lines.length].text, start: 4 * i, end: 4 * i + 3.5 }
  })
  return median(Array.from({ length: 15 }, (_, seed) => timed(() => void hosted('mist', seed, lines))))
}

const bench = (): string =>
  [
    ...songReport(1280, 16),
    ...songReport(1920, 10),
    'The slowest recipes, each in its preview of 1280 x 720, in ms',
    ...recipeReport(),
    `Planning: 60 lines ${inMs(planTime(60))}, 512 lines ${inMs(planTime(512))}`,
  ].join('\n')

Object.assign(window, { bench, __ready: true })
