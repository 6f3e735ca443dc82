/** Tubes, tapes and broken pictures. */
import type { StylePack } from '../../contract'
import { preferences, scheme } from '../../styles'

/**
 * The sixth colour follows the lightness of the scheme: in the two dark ones it repeats the fifth,
 * a bright tint, and in the two pastel ones it repeats the second, a deep violet that stays
 * readable on a light colour. The grad pairs turn the same way. The first is simply the fourth and
 * fifth colours, pink and light cyan, on dark violet, whereas the pastel pink needs the darker
 * pair #7A3BFF and #0B7FB0. A new scheme should keep both in step, since useGrad holds for the
 * whole style and not for one scheme.
 */
export const vapor: StylePack = {
  name: 'ヴェイパー',
  desc: '薄紫とパステルのピンク/水色・明朝・VHSのにじみ',
  moods: ['pop', 'emotional', 'glitch'],
  schemes: [
    scheme('#3A2A6E #FFFFFF #D6C8FF #FF8FD8 #7DF9FF #7DF9FF #45347C #FF71CE #01CDFE', {
      grad: ['#FF8FD8', '#7DF9FF'],
    }),
    scheme('#FFC6EC #3A2A6E #74489A #7A3BFF #0F9FC8 #3A2A6E #F7B8E2 #2EC8F0 #B04BFF', {
      grad: ['#7A3BFF', '#0B7FB0'],
    }),
    scheme('#8FEAF2 #35246A #4A3C8A #35246A #FF4FC0 #35246A #82E0EA #FF5CC8 #8A5CFF', {
      grad: ['#D0249A', '#5A2BD0'],
    }),
    scheme('#1A1030 #FFFB96 #B9A6E0 #05FFA1 #FF71CE #FF71CE #241840 #FF71CE #01CDFE', {
      grad: ['#FFFB96', '#FF71CE'],
    }),
  ],
  fonts: {
    display: ['mincho', 'dot', 'mincho_black'],
    serif: ['mincho_light', 'mincho'],
    body: ['sansui'],
    mono: ['dot', 'mono'],
  },
  texture: { grain: 0.5, paper: 0, scan: 0.55 },
  ghost: 0.95,
  glow: 1.2,
  useGrad: true,
  ...preferences(`
    layout  mirror 1.7, perspective 1.5, sideways 1.3, arcTop 1.3, filmstrip 1.2, wave 1.2, center 1.2,
            tile 1.1, pill 1.1, genkou 0.3, justified 0.4
    enter   echoIn 1.6, zoomOut 1.3, flicker 1.2, trackOut 1.2, blur 1.2, stretch 1.1, strokeDraw 0.4
    exit    echoOut 1.5, zoomFar 1.4, stretch 1.2, melt 1.2, blur 1.1, burn 0.4
    treat   gradientV 1.6, echoOutline 1.4, italic 1.4, wide 1.3, glow 1.1, emphasisDots 0.3
    bg      retroGrid 1.7, checker 1.3, gradientSweep 1.3, scanBars 1.1
    cam     roll 1.3, driftDiag 1.2, dutch 1.1, pullOut 1
    fx      vhsRoll 1.7, trackingNoise 1.5, hueShift 1.3, rgbSplit 1.2, smear 1.1, blackFrame 0.5
    decor   checkerStrip 1.3, twinkle 1.1, triangleSpin 1, shapes 0.9, lightLeak 0.7, halftonePatch 0.6,
            orbitDots 0.5
  `),
}

/**
 * The first two schemes share the near-black #0B0414 and trade magenta and cyan: #FF4FD8 is second
 * and #22E6FF sixth in one, and the other way round in the next. The fourth scheme turns the
 * near-black into the second, fourth and sixth colours, because bright neon would be lost on its
 * hot pink. Glow at 1.9 and scan at 0.75 are the highest in this file, and the number 2 goes to
 * neon, neonOn and retroGrid. The glitchBoost of 1.15 is slight beside the 1.6 of acid.
 */
export const synth80: StylePack = {
  name: 'シンセ80s',
  desc: '黒地にネオンのマゼンタ/シアン・立体文字・走査線',
  moods: ['pop', 'glitch', 'emotional'],
  schemes: [
    scheme('#0B0414 #FF4FD8 #A98BFF #22E6FF #FFE45C #22E6FF #1A0B2E #22E6FF #6A3BFF'),
    scheme('#0B0414 #22E6FF #8FA8FF #E62EBE #FFE45C #FF4FD8 #140A28 #FF4FD8 #FFE45C'),
    scheme('#1C0A3A #FFFFFF #FFB0E8 #E62EBE #22E6FF #FFE45C #26104C #FF2E88 #22E6FF', {
      grad: ['#FFE45C', '#FF2E88'],
    }),
    scheme('#FF2E88 #0B0414 #3A0A30 #0B0414 #22E6FF #0B0414 #F0287E #22E6FF #FFE45C'),
  ],
  fonts: {
    display: ['rampart', 'dela'],
    serif: ['mincho_bold'],
    body: ['gothic_bold'],
    mono: ['mono', 'dot'],
  },
  texture: { grain: 0.4, paper: 0, scan: 0.75 },
  ghost: 1,
  glow: 1.9,
  hud: true,
  glitchBoost: 1.15,
  ...preferences(`
    layout  neon 2, perspective 1.6, tunnel 1.4, equalizer 1.3, zoomRepeat 1.3, marquee 1.3, huge 1.3,
            sideways 1.1, crossBands 1.1, genkou 0.3, hanko 0.3, quote 0.4
    enter   neonOn 2, zoomOut 1.4, echoIn 1.3, whip 1.2, stretch 1.2, flicker 1.1, inkBleed 0.3,
            strokeDraw 0.5
    exit    zoomThrough 1.5, echoOut 1.3, stretch 1.2, whipOut 1.1, glitch 1.1, dissolve 0.4
    treat   glow 1.8, echoOutline 1.3, extrude 1.2, longShadow 1.1, italic 1, emphasisDots 0.3,
            underline 0.5
    bg      retroGrid 2, tvBars 1, speedLines 0.8, dotGrid 0.4, halftoneFade 0.5
    cam     beatPunch 1.4, stepZoom 1.2, dollyIn 1.1, whipIn 1, handheld 0.4
    fx      crtOff 1.5, strobe 1.3, rgbSplit 1.3, lightSweep 1.2, zoomPunch 1.2, filmBurn 0.3
    decor   triangleSpin 1.2, beatRing 1.1, lineBurst 1, twinkle 0.8, speedCorner 0.8, reticle 0.6,
            petals 0.1, tapePieces 0.1
  `),
}

/**
 * Black, acid green and magenta change places from scheme to scheme: each opens one of the first
 * three, and the other two supply the strongest contrasts. The third colour is a muted tone fitted
 * to the opening one, so green on black dims to #86A800, but on green it drops to the very dark
 * #2A3A00. Grain at 1, ghost at 1.25 and glitchBoost at 1.6 are the highest in this file, while
 * glow at 0.8 is the lowest. Broken entrances have partners under exit, such as scramble with
 * scrambleOut and checker with checkerOut, and each side has its own number.
 */
export const acid: StylePack = {
  name: 'アシッド',
  desc: '黒×酸性グリーン×マゼンタ・荒い書体と壊れた画面',
  moods: ['glitch', 'graphic'],
  schemes: [
    scheme('#050505 #C6FF00 #86A800 #FF2BD6 #FFFFFF #C6FF00 #111A00 #FF2BD6 #3D5BFF'),
    scheme('#C6FF00 #050505 #2A3A00 #050505 #FF2BD6 #050505 #B8F000 #FF2BD6 #2B3DFF'),
    scheme('#FF2BD6 #050505 #3A0030 #C6FF00 #050505 #050505 #F024C8 #C6FF00 #2B3DFF'),
    scheme('#0A0A0A #FFFFFF #9A9A9A #C6FF00 #FF2BD6 #FF2BD6 #171717 #C6FF00 #FF2BD6'),
  ],
  fonts: {
    display: ['reggae', 'dot', 'dela'],
    serif: ['mincho_black'],
    body: ['sansui'],
    mono: ['dot', 'mono'],
  },
  texture: { grain: 1, paper: 0, scan: 0.45 },
  ghost: 1.25,
  glow: 0.8,
  hud: true,
  glitchBoost: 1.6,
  ...preferences(`
    layout  dotMatrix 1.6, rain 1.5, crossBands 1.4, zoomRepeat 1.4, tile 1.4, splitHalves 1.3, huge 1.3,
            slotMachine 1.1, equalizer 1.1, condensed 1.1, hanging 0.3, bubble 0.3, quote 0.3, credits 0.4
    enter   glitchIn 1.8, resolve 1.5, flicker 1.4, checker 1.3, vSlice 1.3, scramble 1.3, randomOrder 1.2,
            slice 1.2, fadeStagger 0.3, unroll 0.3
    exit    glitchDissolve 1.7, scrambleOut 1.4, glitch 1.4, checkerOut 1.2, melt 1.2, vSliceDrop 1.1,
            dissolve 0.3, riseOut 0.4
    treat   echoOutline 1.5, hatch 1.3, halftone 1.2, hardShadow 1.2, strike 1.1, softShadow 0.3,
            gradientV 0.4
    bg      noiseField 1.5, tvBars 1.3, bigStripes 1, scanBars 1, bokehBg 0.2, gradientSweep 0.4
    cam     shakeHard 1.4, whipIn 1.2, stepZoom 1.2, crashZoom 1.1, handheld 0.5, tiltUp 0.5
    fx      pixelDrift 1.5, posterize 1.4, tileShift 1.4, smear 1.2, invert 1.2, strobe 1.1, filmBurn 0.2,
            lightSweep 0.3
    decor   glitchRects 1.6, qrBlock 1.2, reticle 1, barcode 1, bars 1, crosshair 0.8, timecodeBar 0.7,
            petals 0.1, heartsStars 0.1, confetti 0.1
  `),
}
