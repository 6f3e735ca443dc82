/**
 * How long the engine takes. `npm run bench` prints what `bench()` returns: the frames of a whole song, its
 * dearest moments, the dearest recipes, and the planning. Whatever else the machine does counts too: compare
 * within one run.
 */
import { house } from '../host/house'
import * as T from '../src'
import { registerPack } from '../src/packs/pack'
import { recorded } from './recorded'
import { SAMPLE_SONG, sampleLines } from './sample-song'

registerPack(house)

const STYLES = ['noir', 'paper', 'crimson', 'mint', 'hud', 'rouge']
const DRAWING = 1 / 12 // seconds that a drawing stays

const project = { ...T.defaultProject(), extra: true }
const renderer = new T.Renderer()

const surfaceOf = (width: number): T.Ctx =>
  T.mk(width, (width * 9) / 16).getContext('2d', { willReadFrequently: true })!

const draw = (ctx: T.Ctx, plan: T.Plan, t: number) => {
  renderer.frame(ctx, plan, t, { scale: ctx.canvas.width / plan.W })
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

/** A frame in the course of its song: the drawing before has filled the caches. */
const frameTime = (ctx: T.Ctx, plan: T.Plan, t: number): number => {
  draw(ctx, plan, t - 2 * DRAWING)
  return fastest(2, (run) => draw(ctx, plan, t - DRAWING + run * DRAWING))
}

const quantile = (values: number[], share: number): number =>
  values.toSorted((a, b) => a - b)[Math.floor(share * (values.length - 1))]
const median = (values: number[]): number => quantile(values, 0.5)
const inMs = (value: number): string => `${value.toFixed(1)} ms`

// -------------------------------------------------------------------------------------------- the song

interface Moment {
  plan: T.Plan
  t: number
  took: number
}

/** Moments of the sample song, evenly spread, in several styles and compositions. */
const playSong = (ctx: T.Ctx, count: number): Moment[] =>
  STYLES.flatMap((style, seed) => {
    const plan = T.plan({ ...project, style, seed, lyrics: SAMPLE_SONG })
    const share = count / STYLES.length
    return Array.from({ length: share }, (_, i) => {
      const t = (plan.duration * (i + 0.5)) / share
      return { plan, t, took: frameTime(ctx, plan, t) }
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
  const shares = middle.map(({ plan, t }) => {
    const frame = () => draw(ctx, plan, t)
    frame()
    const replay = recorded(frame)
    const pairs = Array.from({ length: 8 }, () => [timed(frame), timed(replay)])
    return Math.min(...pairs.map(([whole]) => whole)) / Math.min(...pairs.map(([, bare]) => bare))
  })
  return median(shares)
}

const songReport = (width: number, count: number): string[] => {
  const ctx = surfaceOf(width)
  const moments = playSong(ctx, count)
  const times = moments.map(({ took }) => took)
  const dearest = moments.toSorted((a, b) => b.took - a.took).slice(0, 12)
  const [middle, slow] = [median(times), quantile(times, 0.95)].map(inMs)
  return [
    `A frame of ${width} x ${ctx.canvas.height}: median ${middle}, 95th percentile ${slow}`,
    `  median frame / bare canvas calls: ${engineShare(ctx, moments).toFixed(2)}`,
    ...dearest.map(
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
  const groups = T.GROUP_KEYS.filter((group) => T.order(group).length)
  return groups.map((group) => {
    const costs = Object.keys(T.registry(group)).map((key) => {
      return { key, took: frameTime(ctx, T.previewPlan(project, group, key), AT[group] ?? 1.2) }
    })
    const dearest = costs.toSorted((a, b) => b.took - a.took).slice(0, 8)
    const list = dearest.map(({ key, took }) => `${key} ${took.toFixed(0)}`).join(', ')
    return `  ${group} (median ${median(costs.map(({ took }) => took)).toFixed(0)}): ${list}`
  })
}

const planTime = (lines: number): number => {
  const lyrics = sampleLines(lines)
  return median(
    Array.from({ length: 15 }, (_, seed) => timed(() => void T.plan({ ...project, lyrics, seed }))),
  )
}

const bench = (): string =>
  [
    ...songReport(1280, 300),
    ...songReport(1920, 180),
    'The dearest recipes, each in its preview of 1280 x 720, in ms',
    ...recipeReport(),
    `Planning: 60 lines ${inMs(planTime(60))}, 512 lines ${inMs(planTime(512))}`,
  ].join('\n')

Object.assign(window, { bench, __ready: true })
