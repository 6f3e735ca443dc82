import type { StylePack } from '../contract'
import { scheme } from './scheme'

/**
 * The twelve styles of the first version; a project whose style is unknown gets `noir`.
 * Colours stand in this order: bg, fg, sub, accent, accent2, ink, dim, ghostA, ghostB.
 */
export const CORE_STYLES: Record<string, StylePack> = {
  noir: {
    name: 'ノワール・クロマ',
    desc: '黒地・白文字・シアン/琥珀の色ズレ',
    schemes: [
      scheme('#060607 #F5EEEA #BDB6B2 #F5A50C #16F4D4 #F5EEEA #2A2A2E #F5A50C #16F4D4'),
      scheme('#F2EDE8 #0B0B0C #4A4644 #E0600C #0FAE98 #0B0B0C #D9D2CC #F5A50C #16C4B4'),
    ],
    fonts: {
      display: ['gothic_black', 'dela', 'zenkaku'],
      serif: ['mincho_light', 'mincho'],
      body: ['gothic_med'],
      mono: ['mono'],
    },
    texture: { grain: 0.9, paper: 0, scan: 0 },
    ghost: 1,
    bias: {
      layout: { vcols: 2, condensed: 2, marquee: 1.6, tile: 1.4, center: 1.2 },
      enter: { assemble: 2.2, slice: 1.8, stretch: 1.4 },
      exit: { explode: 1.8, fall: 1.2, drift: 1.4 },
    },
    decor: { rings: 0.8, slash: 0.6 },
  },
  crimson: {
    name: 'クリムゾン・シグナル',
    desc: '深紅地・白と黒の二段組み・データ破損',
    schemes: [
      scheme('#C8103F #FFFFFF #FFD9E2 #140509 #39F2C8 #140509 #B00D37 #FFFFFF #39F2C8'),
      scheme('#FF6F98 #FFFFFF #FFE3EB #1A0710 #39F2C8 #1A0710 #F25C87 #FFFFFF #1A0710'),
      scheme('#150509 #FF3D6E #FF9DB6 #FFFFFF #39F2C8 #FF3D6E #2A0B14 #FF3D6E #39F2C8'),
    ],
    fonts: {
      display: ['gothic_black', 'zenkaku'],
      serif: ['mincho'],
      body: ['gothic_med', 'sansui'],
      mono: ['mono'],
    },
    texture: { grain: 0.6, paper: 0, scan: 0.4 },
    ghost: 0.8,
    hud: true,
    glitchBoost: 1.4,
    bias: {
      layout: { huge: 2, marquee: 1.6, scatter: 1.5, stack: 1.3, type: 1.3 },
      enter: { scramble: 1.6, slice: 1.6, type: 1.3 },
      exit: { glitch: 2, slice: 1.6 },
    },
    decor: { arrows: 0.8, rings: 0.8 },
  },
  caution: {
    name: 'コーション',
    desc: '黄色地・赤と青のアクセント・計器UI',
    schemes: [
      scheme('#F4D21F #141414 #3A3510 #E0231C #1F3FD8 #141414 #E6C413 #E0231C #1F3FD8'),
      scheme('#E0231C #F4D21F #FFE9A0 #141414 #FFFFFF #141414 #C81E17 #141414 #F4D21F'),
      scheme('#18181A #F4D21F #DDD6B0 #E0231C #FFFFFF #F4D21F #26262A #E0231C #1F3FD8'),
    ],
    fonts: {
      display: ['mincho_black', 'gothic_black'],
      serif: ['mincho_black', 'mincho_bold'],
      body: ['gothic_bold'],
      mono: ['mono'],
    },
    texture: { grain: 0.5, paper: 0.25, scan: 0 },
    ghost: 0.55,
    hud: true,
    bias: {
      layout: { ring: 2.2, mixed: 2, circle: 1.4, gloss: 1.2 },
      enter: { pop: 1.6, spin: 1.5, wipe: 1.2 },
      exit: { scatter: 1.5, shrink: 1.2 },
    },
    decor: { rings: 1, arrows: 1, counter: 0.8, barcode: 0.8 },
  },
  magenta: {
    name: 'ポップ・マゼンタ',
    desc: 'ショッキングピンク×白・太丸ゴシック・引き出し線',
    schemes: [
      scheme('#FF0A8C #FFFFFF #FFD2EA #FFFFFF #2B2BD9 #FFFFFF #F0077F #FF8CC8 #2B2BD9'),
      scheme('#FFFFFF #FF0A8C #FF6DB6 #2B2BD9 #FF0A8C #FF0A8C #FFE4F2 #2B2BD9 #FF8CC8'),
      scheme('#2B2BD9 #FFFFFF #C9C9FF #FF0A8C #FFFFFF #FFFFFF #2424C4 #FF0A8C #FFFFFF'),
    ],
    fonts: {
      display: ['round', 'pop', 'gothic_black'],
      serif: ['mincho_bold'],
      body: ['round', 'gothic_bold'],
      mono: ['mono'],
    },
    texture: { grain: 0.3, paper: 0, scan: 0 },
    ghost: 0.35,
    bias: {
      layout: { wave: 2.2, gloss: 1.6, huge: 1.6, pill: 1.4, scatter: 1.2 },
      enter: { pop: 2, drop: 1.6, spin: 1.3, blur: 1.2 },
      exit: { scatter: 1.6, shrink: 1.4, blur: 1.2 },
    },
    decor: { leaders: 1, counter: 1, sparks: 0.8, shapes: 0.6 },
  },
  paper: {
    name: 'ペーパー・インク',
    desc: '紙の質感・藍とマゼンタ・明朝の残像',
    schemes: [
      scheme('#ECE9E3 #1B2350 #4D5270 #C2185B #111111 #111111 #DAD6CE #C2185B #1B2350', { paper: true }),
      scheme('#151515 #F0EDE7 #B8B4AC #C2185B #1B2350 #F0EDE7 #232323 #C2185B #3A4690', { paper: true }),
      scheme('#C2185B #FFFFFF #F6C6D8 #1B2350 #111111 #1B2350 #B5154F #1B2350 #FFFFFF', { paper: true }),
      scheme('#1B2350 #F0EDE7 #AEB2CC #C2185B #FFFFFF #F0EDE7 #1F2858 #C2185B #FFFFFF', { paper: true }),
    ],
    fonts: {
      display: ['mincho_black', 'tokumin'],
      serif: ['mincho_black', 'mincho_bold'],
      body: ['mincho'],
      mono: ['mono'],
    },
    texture: { grain: 0.7, paper: 1, scan: 0 },
    ghost: 0.5,
    bias: {
      layout: { stack: 2.2, mixed: 1.8, huge: 1.6, vcols: 1.4, circle: 1.2 },
      enter: { wipe: 1.6, stretch: 1.4, blur: 1.2, slice: 1.2 },
      exit: { drift: 1.6, wipe: 1.4 },
    },
    decor: { bars: 1, blobs: 0.8, shapes: 0.6, waveform: 0.4 },
  },
  hud: {
    name: 'ダークHUD',
    desc: '炭色地・細線フレーム・橙の差し色・日食',
    schemes: [
      scheme('#131315 #EFEDEA #8E8B88 #F25A2B #FFFFFF #EFEDEA #1E1E21 #F25A2B #7FD7FF'),
      scheme('#0B0B0C #FFFFFF #9A9796 #F25A2B #FFFFFF #F25A2B #18181A #F25A2B #FFFFFF'),
    ],
    fonts: {
      display: ['gothic_black', 'zenkaku'],
      serif: ['mincho_bold', 'mincho_light'],
      body: ['gothic_med'],
      mono: ['mono'],
    },
    texture: { grain: 1, paper: 0, scan: 0.2 },
    ghost: 0.6,
    hud: true,
    glow: 1.4,
    bias: {
      layout: { circle: 2, ring: 1.6, vcols: 1.4, center: 1.2, gloss: 1 },
      enter: { blur: 1.6, type: 1.4, assemble: 1.3 },
      exit: { blur: 1.4, drift: 1.4, explode: 1.2 },
    },
    decor: { rings: 1, arrows: 1, grid: 0.8, slash: 0.6 },
  },
  mint: {
    name: 'ミント・ターミナル',
    desc: '黒×青緑×ライム・ラベル貼り・スリットスキャン',
    schemes: [
      scheme('#0A0E0D #E6FFF5 #7FB9A8 #9CFF3A #2E8C74 #E6FFF5 #142420 #FF3B6B #2EE6C8'),
      scheme('#3FAE93 #0A0E0D #123A31 #FFFFFF #9CFF3A #0A0E0D #39A087 #FFFFFF #0A0E0D'),
      scheme('#F2F2EE #0A0E0D #40504B #2E8C74 #9CFF3A #0A0E0D #E2E4DE #2E8C74 #9CFF3A'),
    ],
    fonts: {
      display: ['gothic_black', 'dela'],
      serif: ['mincho'],
      body: ['gothic_med', 'sansui'],
      mono: ['mono', 'dot'],
    },
    texture: { grain: 0.8, paper: 0, scan: 0.6 },
    ghost: 0.9,
    hud: true,
    bias: {
      layout: { labels: 2.4, tile: 1.6, marquee: 1.4, type: 1.4, diag: 1.2 },
      enter: { scramble: 1.8, type: 1.6, flicker: 1.4 },
      exit: { glitch: 1.6, slice: 1.4 },
    },
    decor: { grid: 0.8, barcode: 0.8, sparks: 0.5 },
  },
  specimen: {
    name: 'スペシメン',
    desc: '墨色地・明朝・辞書の注釈と引き出し線',
    schemes: [
      scheme('#1B1A1C #F2F0EC #A19E99 #F2F0EC #C8B98C #F2F0EC #2A292C #6E6A66 #C8B98C'),
      scheme('#F2F0EC #1B1A1C #5E5B57 #1B1A1C #8A7A4E #1B1A1C #E3E0DA #B9B4AD #8A7A4E'),
    ],
    fonts: {
      display: ['mincho_bold', 'mincho_black'],
      serif: ['mincho', 'mincho_light'],
      body: ['mincho'],
      mono: ['mono'],
    },
    texture: { grain: 0.6, paper: 0.3, scan: 0 },
    ghost: 0.25,
    bias: {
      layout: { gloss: 2.6, vcols: 1.8, mixed: 1.4, center: 1.2, tile: 1 },
      enter: { type: 1.8, blur: 1.6, wipe: 1.2 },
      exit: { blur: 1.6, drift: 1.2, wipe: 1.2 },
    },
    decor: { leaders: 1, slash: 0.8, rings: 0.4 },
  },
  transit: {
    name: 'トランジット',
    desc: 'オリーブ×黄色・矢印と標識・網点',
    schemes: [
      scheme('#5B582B #FFFFFF #E6E2BC #E8C21A #1A1A1A #E8C21A #67633A #E8C21A #1A1A1A'),
      scheme('#1A1A1A #FFFFFF #B8B5A0 #E8C21A #FFFFFF #E8C21A #242424 #E8C21A #7C7A55'),
      scheme('#9C9A94 #FFFFFF #F0EEE6 #E8C21A #1A1A1A #1A1A1A #A6A49E #E8C21A #1A1A1A'),
    ],
    fonts: {
      display: ['zenkaku', 'gothic_black'],
      serif: ['mincho_bold'],
      body: ['gothic_bold'],
      mono: ['mono'],
    },
    texture: { grain: 0.8, paper: 0.2, scan: 0 },
    ghost: 0.5,
    bias: {
      layout: { mixed: 2, scatter: 1.6, diag: 1.4, huge: 1.2 },
      enter: { spin: 1.6, drop: 1.4, pop: 1.2, stretch: 1.2 },
      exit: { scatter: 1.4, stretch: 1.4 },
    },
    decor: { arrows: 1.4, shapes: 1, counter: 0.8, rings: 0.6 },
  },
  blueprint: {
    name: 'ブループリント',
    desc: '鮮青×白×黒・図形コラージュ・斜め帯',
    schemes: [
      scheme('#1B1BE8 #FFFFFF #C7C7FF #000000 #FFFFFF #000000 #2323F0 #000000 #8C8CFF'),
      scheme('#000000 #FFFFFF #9A9AFF #1B1BE8 #FFFFFF #1B1BE8 #0A0A30 #1B1BE8 #FFFFFF'),
      scheme('#FFFFFF #1B1BE8 #5A5AF0 #000000 #1B1BE8 #1B1BE8 #EDEDFF #000000 #8C8CFF'),
    ],
    fonts: {
      display: ['dela', 'gothic_black'],
      serif: ['mincho_bold'],
      body: ['gothic_bold'],
      mono: ['mono', 'dot'],
    },
    texture: { grain: 0.4, paper: 0, scan: 0 },
    ghost: 0.6,
    bias: {
      layout: { diag: 2.2, labels: 1.4, huge: 1.4, condensed: 1.2 },
      enter: { wipe: 1.6, slice: 1.6, stretch: 1.3 },
      exit: { wipe: 1.6, slice: 1.4, glitch: 1.2 },
    },
    decor: { shapes: 1.4, stripes: 1, slash: 1, grid: 0.6 },
  },
  rouge: {
    name: 'ルージュ・グラデ',
    desc: '明るいグレー地・赤のグラデーション・カプセル',
    schemes: [
      scheme('#E4E2E0 #141414 #6B6866 #D40F1C #141414 #141414 #D8D6D4 #D40F1C #6B6866', {
        grad: ['#E3141F', '#4A0005'],
      }),
      scheme('#140405 #FFFFFF #C98A8E #E3141F #FFFFFF #E3141F #220A0C #E3141F #FFFFFF', {
        grad: ['#FF4A52', '#6A0008'],
      }),
    ],
    fonts: {
      display: ['gothic_black', 'dela'],
      serif: ['mincho_black'],
      body: ['gothic_med'],
      mono: ['mono'],
    },
    texture: { grain: 0.4, paper: 0, scan: 0 },
    ghost: 0.4,
    hud: true,
    useGrad: true,
    bias: {
      layout: { huge: 2.2, pill: 2, mixed: 1.4, labels: 1.2, center: 1.2 },
      enter: { zoom: 1.6, wipe: 1.4, pop: 1.2 },
      exit: { shrink: 1.6, wipe: 1.2 },
    },
    decor: { leaders: 0.8, stripes: 0.6 },
  },
  mono: {
    name: 'モノ・RGB',
    desc: '灰色の空間・白い明朝・強いRGB分離・座標の円',
    schemes: [
      scheme('#3B3D41 #FFFFFF #B9BBBF #FFFFFF #FFE34D #1A1B1D #45474C #FF2A2A #2AA8FF'),
      scheme('#141517 #FFFFFF #9EA0A4 #FFE34D #FFFFFF #FFFFFF #1E1F22 #FF2A2A #2AFF7A'),
    ],
    fonts: {
      display: ['mincho_black', 'mincho_bold'],
      serif: ['mincho_bold'],
      body: ['mincho'],
      mono: ['mono'],
    },
    texture: { grain: 0.9, paper: 0, scan: 0.3 },
    ghost: 1.3,
    bias: {
      layout: { circle: 1.8, ring: 1.6, pill: 1.4, tile: 1.4, vcols: 1.3 },
      enter: { assemble: 1.4, blur: 1.4, zoom: 1.3 },
      exit: { explode: 1.4, glitch: 1.4, blur: 1.2 },
    },
    decor: { rings: 1.4, dots: 1 },
  },
}
