import type { Ctx, DrawEnv, Scheme } from '../../src/contract'
import { contrast, mix, pictureCache, rgba } from '../../src/core'
import {
  blit,
  cached,
  distinct,
  glow,
  isDark,
  linear,
  painted,
  plate,
  type Rect,
  stamped,
} from '../../src/kit'

/** The scheme's colours beside the lyric's own, as far as they can be told from the ground; at least one. */
export const sideColours = ({ bg, fg, accent, accent2, ghostA, ghostB }: Scheme, least = 1.25): string[] => {
  const found = distinct([accent, accent2, ghostA, ghostB], bg, least)
  return found.length ? found : [fg]
}

/** Light on a matt surface: nearly the lyric's colour in the dark, white by day. */
export const sheenOn = ({ bg, fg }: Scheme): string => (isDark(bg) ? mix(bg, fg, 0.9) : '#FFFFFF')

/** The contrast that letters keep on a sun or a moon. */
const READS = 2

/**
 * How much of a sun or a moon shows over what is behind it, from 0 to 1. They shine in the lyric's own
 * colours: letters would vanish on the full disc.
 */
export const discStrength = ({ fg, accent }: Scheme, behind: string, disc: string): number => {
  const bearable = (letters: string) => {
    const least = Math.min(READS, contrast(letters, behind))
    let step = 0
    while (step < 25 && contrast(letters, mix(behind, disc, (step + 1) / 25)) >= least - 0.02) step++
    return step / 25
  }
  return Math.min(bearable(fg), bearable(accent))
}

/** How much of its glow a disc of that strength keeps: never so much as to outshine it. */
export const glowAbout = (strength: number): number => Math.min(1, 2 * strength)

/** A soft light with a bright middle. */
export const shine = (pen: Ctx, x: number, y: number, r: number, colour: string, a = 1): void =>
  glow(pen, x, y, r, [
    [0, rgba(colour, a)],
    [0.4, rgba(colour, 0.35 * a)],
    [1, rgba(colour, 0)],
  ])

const halos = pictureCache(40, 64e6)

/** The same about things that move, as strong as the surface's alpha: a picture that is made once. */
export const halo = (env: DrawEnv, x: number, y: number, r: number, colour: string): void => {
  const half = Math.ceil(r * env.scale)
  const picture = halos.getOrMake(`${colour} ${half}`, () =>
    painted(2 * half, 2 * half, (pen) => shine(pen, half, half, half, colour)),
  )
  stamped(env, (stamp) => stamp(picture, x, y))
}

/** Adds the wedge between two angles to the path, in radians. */
export const wedge = (ctx: Ctx, x: number, y: number, reach: number, from: number, to: number): void => {
  ctx.moveTo(x, y)
  for (const side of [from, to]) ctx.lineTo(x + reach * Math.cos(side), y + reach * Math.sin(side))
}

/** Draws what stands still, as strong as the surface's alpha: a plate without margins. */
export const drawStill = (env: DrawEnv, key: string, paint: (pen: Ctx) => void): void =>
  blit(env, plate(env, key, 0, 0, paint))

/** Washes the middle of the frame out towards the ground, so that the lyric has it for itself. */
export const calm = (env: DrawEnv, a: number, reach = 0.5): void => {
  const { ctx, W, H, sc } = env
  ctx.globalAlpha = 1
  drawStill(env, `calm ${sc.bg} ${a} ${reach}`, (pen) => {
    glow(pen, W / 2, H / 2, reach * Math.max(W, H), [
      [0, rgba(sc.bg, a)],
      [1, rgba(sc.bg, 0)],
    ])
  })
}

/** How much light a thing holds back, at its upper left corner and at its lower right. */
export type Density = readonly [from: number, to: number]

/**
 * The soft shadow of something rectangular, which falls `depth` down and is as wide as `soft`. It has no
 * edges, so that a small picture of it will do.
 */
export const softShadow = (
  env: DrawEnv,
  thing: Rect,
  depth: number,
  soft: number,
  a: number,
  [from, to]: Density = [1, 1],
): void => {
  const { ctx, pass } = env
  if (pass !== 'main') return
  const [x, y, w, h, corner = 0] = thing
  const grain = soft / 6
  const [wide, high] = [w + 2 * soft, h + 2 * soft].map((length) => Math.ceil(length / grain))
  const picture = cached(`shadow|${wide}x${high}|${(corner / soft).toFixed(2)}|${from} ${to}`, () =>
    painted(wide, high, (pen) => {
      // The thing itself lies beside the picture.
      pen.shadowOffsetX = wide
      pen.shadowBlur = 6
      pen.shadowColor = '#000000'
      pen.fillStyle = linear(
        pen,
        [6 - wide, 6],
        [-6, high - 6],
        [
          [0, rgba('#000000', from)],
          [1, rgba('#000000', to)],
        ],
      )
      pen.roundRect(6 - wide, 6, wide - 12, high - 12, corner / grain)
      pen.fill()
    }),
  )
  ctx.globalAlpha = a
  ctx.drawImage(picture, x - soft, y - soft + depth, wide * grain, high * grain)
  ctx.globalAlpha = 1
}
