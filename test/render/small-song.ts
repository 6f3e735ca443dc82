import type { Cut, FrameOptions, Param, Plan, StylePack } from '../../src/contract'
import { mk } from '../../src/core'
import { DEFAULT_FX, makeCut } from '../../src/planner'
import { layout } from '../../src/recipe'
import { register, registerCore } from '../../src/registry'
import { coreEffects, Renderer } from '../../src/render'

/** A song of coloured blocks on a small frame. Its surface has the size of the design frame. */
export const W = 160
export const H = 90

registerCore('fx', coreEffects)

/** A block of the scheme's colour, from (x, y). */
export const block = layout({
  name: 'ブロック',
  fits: () => true,
  plan: (): { x: Param; y: Param } => ({ x: 60, y: 30 }),
  render(env) {
    const { x, y } = env.cut.params as { x: number; y: number }
    env.rect(x, y, 40, 30, env.sc.fg)
    return { x0: x, y0: y, x1: x + 40, y1: y + 30, cx: x + 20, cy: y + 15, boxes: [] }
  },
})
register('layout', 'center', block, 'test')

const scheme = (bg: string, fg: string) => ({
  bg,
  fg,
  sub: fg,
  accent: '#FFCC00',
  accent2: '#00CCFF',
  ink: fg,
  dim: bg,
  ghostA: '#FF0000',
  ghostB: '#0000FF',
})

const style: StylePack = {
  name: '試験',
  desc: '',
  schemes: [scheme('#000000', '#FFFFFF'), scheme('#FFFFFF', '#000000')],
  fonts: { display: ['gothic_black'], serif: ['mincho'], body: ['gothic'], mono: ['mono'] },
  texture: { grain: 0, paper: 0, scan: 0 },
  bias: { layout: {}, enter: {}, exit: {} },
  decor: {},
}

/** Cuts of one second each, one after the other, unless they say otherwise. No ghosts and no textures. */
export const song = (cuts: Partial<Cut>[], more: Partial<Plan> = {}): Plan => ({
  version: 1,
  generator: 'TESSIK',
  title: '',
  artist: '',
  W,
  H,
  fps: 24,
  duration: cuts.length,
  styleKey: 'test',
  style,
  fx: { ...DEFAULT_FX, chroma: 0, texture: 0 },
  seed: 1,
  lines: [],
  cuts: cuts.map((cut, index) => ({
    ...makeCut({
      text: '夢',
      lineText: '夢',
      line: index,
      start: index,
      end: index + 1,
      layout: 'center',
      enter: 'cut',
      exit: 'cut',
      seed: index + 1,
      ...cut,
    }),
    index,
  })),
  events: [],
  beats: [],
  hud: false,
  keyBg: null,
  centerFree: false,
  zones: null,
  typeset: false,
  unify: false,
  lang: 'ja',
  energy: null,
  energyRate: 0,
  ...more,
})

const renderer = new Renderer()
const surface = mk(W, H).getContext('2d', { willReadFrequently: true })!

export interface Shot {
  pixels: Uint8ClampedArray
  /** Red, green, blue and alpha of a pixel. */
  at(x: number, y: number): number[]
}

export const shoot = (plan: Plan, t: number, opt?: FrameOptions): Shot => {
  renderer.frame(surface, plan, t, opt)
  const pixels = surface.getImageData(0, 0, W, H).data
  return { pixels, at: (x, y) => [...pixels.slice(4 * (y * W + x)).slice(0, 4)] }
}

/** In how many values two pictures differ by more than `by`. */
export const apart = (a: Shot, b: Shot, by = 0): number =>
  a.pixels.filter((value, i) => Math.abs(value - b.pixels[i]) > by).length
