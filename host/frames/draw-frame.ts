import type { Cut, FrameOptions, Plan } from '../../src/contract'
import { komaOf, stepDur } from '../../src/planner'
import { cutAt } from '../../src/render'
import { schemeAt, stepAt } from '../../src/render/moment'
import { fail, type PageState } from '../page-state'
import type { ClockPacket, RenderSettings } from '../protocol'
import type { Show } from '../songs/plan-song'

/**
 * Paints the frame that the host's clock asks for. False when there was nothing to paint: no song, no wish
 * for frames, or the very picture that already stands there.
 */
export const draw = (page: PageState): boolean => {
  const { show, clock } = page
  if (!show || !clock || clock.frameIntervalMs === null || document.hidden || page.drawing) return false
  page.drawing = true
  try {
    return paint(page, show, clock)
  } catch (error) {
    fail(page, error)
    return false
  } finally {
    page.drawing = false
  }
}

const paint = (page: PageState, show: Show, clock: ClockPacket): boolean => {
  const { plan, framePlan, restingCuts, backdrop } = show
  const { canvas, ctx, renderer, settings } = page
  const { motion } = clock
  const time = page.anchor.time(clock)
  const cut = cutAt(plan, time)
  colourPage(page, plan, cut ?? backdrop.cutAt(time))

  const moment = stepped(plan, cut && !motion ? restingMoment(cut, plan.cuts[cut.index + 1]) : time)
  const key = cut?.ondelLyric ? (motion ? time : Math.floor(time * 30) / 30) : moment
  if (key === page.staticTime) return false

  const scale = Math.min(canvas.width / plan.W, canvas.height / plan.H)
  const options = { scale, ...optionsOf(settings, page.driver.tier(), motion) }
  if (settings.transparent || !backdrop.draw(renderer, ctx, moment, { ...options, motion })) {
    const view = motion ? framePlan(moment) : { ...plan, cuts: restingCuts, events: [] }
    renderer.frame(ctx, view, moment, options)
  }
  page.staticTime = key
  return true
}

/** What each quality tier leaves out. */
const optionsOf = ({ quality, transparent }: RenderSettings, tier: number, motion: boolean): FrameOptions => {
  const fast = !motion || quality === 'lite' || (quality === 'auto' && tier > 0)
  return { transparent, fast, noGhost: fast, noTrans: tier >= 2, noPost: tier >= 3, bare: tier >= 3 }
}

/** The moment at which all of a cut stands: the last before it leaves, or the next one takes its place. */
const restingMoment = ({ start, end, inDur, outDur, layout }: Cut, next: Cut | undefined): number => {
  const shown = Math.min(end, next?.start ?? end) - start
  const arrived = Math.min(shown / 2, Math.max(0.1, inDur || 0.3))
  const leaving = Math.min(shown, end - start - outDur)
  return start + (layout === 'interlude' ? arrived : Math.max(arrived, leaving - 1 / 24))
}

const stepped = ({ fx, fps }: Plan, time: number): number => {
  const step = stepDur(fx, fps)
  return komaOf(fx) > 0 ? stepAt(time, step) * step : time
}

/** Gives the page around the canvas the ground of the cut behind the picture. */
const colourPage = (page: PageState, { style }: Plan, cut: Cut | null | undefined): void => {
  const colour = page.settings.transparent ? '' : schemeAt(style, cut?.scheme).bg
  if (colour === page.colour) return
  document.documentElement.style.backgroundColor = colour
  page.colour = colour
}
