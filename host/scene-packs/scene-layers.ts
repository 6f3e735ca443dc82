/*
 * Paints one scene of a pack for a single frame. Each layer has its origin moved and turned first;
 * its path or text is then laid about that origin, in colours looked up in the scheme. No state is
 * kept here between frames: the motion follows from the run's time, the scatter of particles from
 * the seed.
 */
import type { Ctx, DrawEnv, Scheme } from '../../src/contract'
import { clamp, r, saved, TAU } from '../../src/core'
import { bgT, fadeIn } from '../../src/kit/backdrops/run-clock'
import type { Layer, Scene } from './scene-format'

/**
 * Only the scheme's own strings count: an unknown name, or an inherited one such as "toString",
 * gives the accent.
 */
const tokenColour = (sc: Scheme, token: unknown): string => {
  if (typeof token !== 'string') return sc.accent
  if (token === 'transparent' || token.startsWith('#')) return token
  const colour = Object.hasOwn(sc, token) && sc[token as keyof Scheme]
  return typeof colour === 'string' ? colour : sc.accent
}

/**
 * Lays the layer's path about its origin. A negative radius or axis counts by its length, as a negative width
 * does.
 */
const tracePath = (ctx: Ctx, { W, H }: DrawEnv, layer: Layer, index: number, seed: number): void => {
  // A number that the layer's type does not take may be missing and give NaN here, so a case may
  // use only those that its type requires.
  const w = layer.width * W
  const h = layer.height * H
  const radius = Math.abs(layer.radius * Math.min(W, H))
  ctx.beginPath()
  switch (layer.type) {
    case 'circle':
      ctx.arc(0, 0, radius, 0, TAU)
      break
    case 'ellipse':
      ctx.ellipse(0, 0, Math.abs(w) / 2, Math.abs(h) / 2, 0, 0, TAU)
      break
    case 'rect':
      ctx.rect(-w / 2, -h / 2, w, h)
      break
    case 'line':
      ctx.moveTo(0, 0)
      ctx.lineTo(w, h)
      break
    case 'polygon':
      // On an empty path the first `lineTo` acts as a `moveTo`.
      for (const [x, y] of layer.points) ctx.lineTo(x * W, y * H)
      ctx.closePath()
      break
    case 'particles':
      for (let i = 0; i < layer.count; i++) {
        const x = (r(seed, index * 100 + i, 1) - 0.5) * w
        const y = (r(seed, index * 100 + i, 2) - 0.5) * h
        // Starts at the arc's first point, or a line would join this particle to the one before.
        ctx.moveTo(x + radius, y)
        ctx.arc(x, y, radius, 0, TAU)
        ctx.closePath()
      }
  }
}

const paint = (ctx: Ctx, env: DrawEnv, layer: Layer, index: number, seed: number): void => {
  const { W, H, sc } = env
  const short = Math.min(W, H)
  const { type, color, stroke } = layer
  ctx.fillStyle = tokenColour(sc, color)
  if (type === 'text') {
    ctx.font = `${layer.fontSize * short}px ui-monospace,Consolas,sans-serif`
    ctx.textAlign = 'center'
    ctx.fillText(layer.text, 0, 0)
    return
  }
  tracePath(ctx, env, layer, index, seed)
  if (type !== 'line') ctx.fill()
  if (type !== 'line' && !stroke) return
  ctx.strokeStyle = tokenColour(sc, stroke || color)
  ctx.lineWidth = layer.strokeWidth * short
  ctx.stroke()
}

/** Draws a scene on a ground of its own; its layers drift on for as long as the run lasts. */
export const drawScene = (env: DrawEnv, layers: Scene['layers'], seed: number): void => {
  const { ctx, W, H, sc } = env
  const time = bgT(env)
  const shown = fadeIn(env)
  env.rect(0, 0, W, H, sc.bg)
  for (const [index, layer] of layers.entries()) {
    if (!layer) continue
    const { x, y, rotation, opacity, motion } = layer
    const phase = time * motion.speed + motion.phase
    saved(ctx, () => {
      // At phase 0 the cosine is 1: with H 1000, y 0.5 and floatY 0.1, the layer stands at 600,
      // not 500.
      ctx.translate(W * (x + Math.sin(phase) * motion.floatX), H * (y + Math.cos(phase) * motion.floatY))
      ctx.rotate(rotation + time * motion.spin)
      ctx.globalAlpha = clamp(opacity) * shown
      paint(ctx, env, layer, index, seed)
    })
  }
}
