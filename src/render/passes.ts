import type { CamResult, Ctx, Cut, DrawEnv } from '../contract'
import { DEG, lastAtOrBefore, lum, rs, saved } from '../core'
import { paramsFor } from '../params'
import { entryOf } from '../registry'
import { drawCut } from './draw-cut'
import { makeEnv } from './environment'
import { cutAt, prevBeat } from './find-cut'
import { type Moment, mainEnv, schemeAt, stepAt } from './moment'
import { blank, drawBlurred, plain } from './pixels'
import type { Stage } from './surfaces'

interface Pass {
  name: DrawEnv['pass']
  /** Seconds behind the song. */
  lag: number
  /** Offset at full colour shift, × H / 1080. */
  x: number
  y: number
}

/** The two colour ghosts trail the lyric, which is drawn last. */
const PASSES: readonly Pass[] = [
  { name: 'B', lag: 1.6 / 24, x: -3.4, y: -1.3 },
  { name: 'A', lag: 0.8 / 24, x: 3.2, y: 1.9 },
  { name: 'main', lag: 0, x: 0, y: 0 },
]

const timeOf = ({ tq }: Moment, { lag }: Pass) => Math.max(0, tq - lag)

const eventTime = ({ t }: { t: number }) => t

/** What is left of the "chroma" and "shake" events: they fade within 14 24ths of a second. */
const jolts = ({ plan: { events }, t }: Moment) => {
  let chroma = 0
  let shake = 0
  for (let i = lastAtOrBefore(events, t, eventTime); i >= 0; i--) {
    const age = (t - events[i].t) * 24
    if (age > 14) break
    if (events[i].type === 'chroma') chroma += events[i].amp * 0.55 ** age
    if (events[i].type === 'shake') shake += events[i].amp * 0.62 ** age
  }
  return { chroma, shake }
}

/** Where the passes of a frame stand, in design pixels. */
interface Offsets {
  ghosts: boolean
  /** Every pass multiplies its own offset by it. */
  colourShift: number
  /** The shake that all have in common. */
  x: number
  y: number
}

const offsetsOf = (m: Moment): Offsets => {
  const { plan, opt, t, step } = m
  const unit = plan.H / 1080
  const { chroma, shake } = jolts(m)
  const beat = prevBeat(plan.beats, t)
  const pulse = beat !== null && t - beat < 0.25 ? 0.9 * Math.exp(-16 * (t - beat)) : 0
  const strength = plan.fx.chroma ?? 0.7
  const ghost = plan.style.ghost ?? 1
  return {
    ghosts: strength > 0.02 && ghost > 0.02 && !opt.noGhost,
    colourShift: strength * ghost * (1 + chroma + pulse) * unit,
    x: rs(step, 71) * shake * 16 * unit,
    y: rs(step, 72) * shake * 11 * unit,
  }
}

const cameraOf = (env: DrawEnv): CamResult => {
  const { cut, st } = env
  const entry = entryOf('cam', cut.cam) ?? entryOf('cam', 'push')
  try {
    return entry?.get(env, paramsFor(entry, cut.camP, st)) ?? {}
  } catch {
    return {} // a camera that fails stands still
  }
}

/** Looks at the area through the cut's camera, which turns and zooms about its centre. */
const lookThrough = (env: DrawEnv, dx: number, dy: number) => {
  const { ctx, W, H } = env
  const { s = 1, sx = 1, sy = 1, x = 0, y = 0, rot = 0, skx = 0 } = cameraOf(env)
  ctx.translate(W / 2 + dx + x, H / 2 + dy + y)
  if (rot) ctx.rotate(rot * DEG)
  if (skx) ctx.transform(1, 0, Math.tan(skx * DEG), 1, 0, 0)
  ctx.scale(s * sx, s * sy)
  ctx.translate(-W / 2, -H / 2)
}

/** Draws one cut in one pass, in its own scheme and through its own camera. */
const drawPass = (m: Moment, ctx: Ctx, cut: Cut, pass: Pass, offsets: Offsets, hideText: boolean) => {
  const { plan, clock, scale, allowFilter, energy, beat, layer, opt } = m
  const { name, lag } = pass
  const t = timeOf(m, pass)
  const sc = schemeAt(plan.style, cut.scheme)
  const lt = t - cut.start
  const zone = plan.centerFree ? cut.zone : null
  const env = makeEnv(ctx, plan, cut, sc, {
    pass: name,
    passColor: name === 'A' ? sc.ghostA : name === 'B' ? sc.ghostB : null,
    t,
    lt,
    ltb: lt + lag,
    step: stepAt(t, clock),
    scale,
    allowFilter,
    energy,
    beat,
    layer,
    zone,
    hideText,
    glyphLog: name === 'main' ? opt.glyphLog : null,
  })
  saved(ctx, () => {
    if (zone) {
      ctx.beginPath()
      ctx.rect(zone.x, zone.y, zone.w, zone.h)
      ctx.clip()
      ctx.translate(zone.x, zone.y)
    }
    const { x, y, colourShift } = offsets
    lookThrough(env, x + pass.x * colourShift, y + pass.y * colourShift)
    if (name !== 'main' && lum(sc.bg) > 0.55) ctx.globalCompositeOperation = 'multiply'
    drawCut(env, !opt.bare)
  })
}

const drawAllPasses = (m: Moment, ctx: Ctx, morphing: boolean) => {
  const { plan } = m
  const offsets = offsetsOf(m)
  for (const pass of PASSES) {
    const ghost = pass.name !== 'main'
    if (ghost && !offsets.ghosts) continue
    const cut = ghost ? cutAt(plan, timeOf(m, pass)) : m.cut
    if (!cut || (morphing && cut !== m.cut)) continue
    drawPass(m, ctx, cut, pass, offsets, morphing)
    const twin = plan.centerFree && cut.companion
    if (typeof twin === 'object') drawPass(m, ctx, twin, pass, offsets, morphing)
  }
}

/** How far the camera is out of focus, in design pixels; what is too little to see counts as 0. */
const blurOf = (m: Moment): number => {
  const { cut, allowFilter, tq } = m
  if (!allowFilter || !cut || cut.cam === 'push') return 0
  const { blur = 0 } = cameraOf(mainEnv(m, tq - cut.start))
  return blur > 0.4 ? blur : 0
}

/**
 * Draws the lyric with its accents: two colour ghosts, then the main pass. A camera out of focus blurs them
 * all at once, in a layer of their own.
 */
export const drawPasses = (stage: Stage, m: Moment, morphing: boolean): void => {
  const { ctx, cw, ch, scale } = m
  const blur = blurOf(m)
  if (!blur) {
    drawAllPasses(m, ctx, morphing)
    return
  }
  const layer = blank(stage.camLayer, cw, ch)
  saved(layer, () => {
    layer.scale(scale, scale)
    drawAllPasses(m, layer, morphing)
  })
  saved(ctx, () => drawBlurred(plain(ctx), stage.camLayer, blur * scale, stage.small))
}
