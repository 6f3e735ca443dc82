/** Candy colours, and gold leaf on black. */
import type { StylePack } from '../../contract'
import { preferences, scheme } from '../../styles'

/**
 * Each scheme string holds nine colours with no labels, so only position tells them apart: keep
 * the count and the order when changing one. The first three schemes set dark colours second after
 * a pale first, and the fourth turns this round, with near-white #FFF3FA after purple #6A33B0. In
 * the preferences text a row begins with its group, then come pairs of name and number, and an
 * indented line carries on the row above. `bubbles` and `bubble` are two separate layout names.
 * The result is spread last, so a key it shares with the fields above would replace theirs.
 */
export const candy: StylePack = {
  name: 'キャンディ',
  desc: 'ミント/いちご/レモン/ぶどうのパステル・丸く弾む文字',
  moods: ['pop'],
  schemes: [
    scheme('#BDF0E2 #3E2A8C #5A4A9A #EE3A88 #FFB020 #3E2A8C #AEE8D8 #FF5FA2 #8A6BFF'),
    scheme('#FFDDEB #7A2BB8 #A2468E #EE3A88 #2FC2B8 #7A2BB8 #FDD0E2 #FF5FA2 #3FB8FF'),
    scheme('#FFF0A0 #B01E5E #9A4A2A #3F8FFF #FF5FA2 #B01E5E #F8E68C #FF5FA2 #3FB8FF'),
    scheme('#6A33B0 #FFF3FA #E3C8FF #FF8FC8 #7FF0E0 #7FF0E0 #7439BD #FF8FC8 #7FF0E0'),
  ],
  fonts: {
    display: ['potta', 'pop', 'round'],
    serif: ['kiwi'],
    body: ['round', 'kiwi'],
    mono: ['mono'],
  },
  texture: { grain: 0.15, paper: 0, scan: 0 },
  ghost: 0.4,
  glow: 0.4,
  ...preferences(`
    layout  bubbles 1.8, bounceLine 1.6, elastic 1.4, stickerBomb 1.4, bubble 1.4, keycaps 1.2, zigzag 1.2,
            wave 1.2, hanging 1.1, slotMachine 1, justified 0.3, genkou 0.3, tunnel 0.3, rain 0.3
    enter   bounceBig 1.6, squashDrop 1.6, rubber 1.5, pop 1.4, waveIn 1.2, spiralIn 1.1, magnet 1,
            glitchIn 0.2, scramble 0.3, inkBleed 0.3
    exit    popOut 1.6, gravity 1.3, collapse 1.2, spinOut 1.1, scatter 1.1, burn 0.2, glitchDissolve 0.2,
            melt 0.4
    treat   outlineFill 1.5, doubleOutline 1.5, extrude 1.2, hardShadow 1.1, alternate 1.1, strike 0.2,
            hatch 0.3
    bg      polka 1.7, checker 1, bigStripes 1, splitDiag 0.9, tvBars 0.2, noiseField 0.2, scanBars 0.3
    cam     bounce 1.4, beatPunch 1.2, stepZoom 1, dutch 0.4, shakeHard 0.4
    fx      zoomPunch 1.2, whiteFrame 1.1, gridRepeat 1.1, panelWipe 1, pixelDrift 0.3, crtOff 0.2,
            trackingNoise 0.2
    decor   confetti 1.6, heartsStars 1.6, dots 1, twinkle 1, shapes 1, sparks 0.8, bokeh 0.5,
            glitchRects 0.1, barcode 0.1
  `),
}

/**
 * Unlike the candy schemes, these carry a `grad` pair each, which goes with `useGrad`, so a scheme
 * added here needs its own. The pair has to suit the scheme's first colour: three dark schemes run
 * from pale to deep gold, while the second, which starts from gold #C9A24A, runs from dark brown
 * to near-black. A name in the preferences counts only within its row's group: `blur` stands under
 * both enter and exit, and `outlineFill` is an entrance here but a treatment in candy. The numbers
 * pull against candy's, as with `polka`, 0.1 here and 1.7 there.
 */
export const gold: StylePack = {
  name: '金夜',
  desc: '漆黒と金箔・象牙の明朝・きらめく光',
  moods: ['emotional', 'calm', 'editorial'],
  schemes: [
    scheme('#0A0907 #F3E7C4 #B39A62 #D4AF37 #F3E7C4 #D4AF37 #17140E #D4AF37 #7A5230', {
      grad: ['#FFE9A8', '#B8862B'],
    }),
    scheme('#C9A24A #0A0907 #3A2C12 #0A0907 #FFF4D6 #0A0907 #BD9740 #8A5A1A #3A2C12', {
      grad: ['#2A1E08', '#0A0907'],
    }),
    scheme('#0B1024 #F3E7C4 #A89A78 #D4AF37 #F3E7C4 #D4AF37 #141A33 #D4AF37 #3A5AA8', {
      grad: ['#FFE9A8', '#B8862B'],
    }),
    scheme('#2B0A14 #F6EBD0 #C9A987 #D4AF37 #F6EBD0 #D4AF37 #38101F #D4AF37 #9A2A4E', {
      grad: ['#FFE9A8', '#B8862B'],
    }),
  ],
  fonts: {
    display: ['shippori', 'mincho_light'],
    serif: ['shippori', 'mincho_light'],
    body: ['mincho_light'],
    mono: ['mono'],
  },
  texture: { grain: 0.6, paper: 0, scan: 0 },
  ghost: 0.5,
  glow: 1.7,
  useGrad: true,
  ...preferences(`
    layout  frameBox 1.6, center 1.4, kanjiFocus 1.4, curtain 1.3, credits 1.2, circle 1.2, quote 1.2,
            orbit 1.1, justified 1, stickerBomb 0.2, bubbles 0.3, keycaps 0.2, slotMachine 0.3
    enter   trackIn 1.6, blur 1.4, blurStagger 1.3, outlineFill 1.2, iris 1.1, riseMask 1.1, squashDrop 0.2,
            rubber 0.2, glitchIn 0.3
    exit    trackOutWide 1.5, blur 1.4, echoOut 1.2, zoomFar 1.1, dissolve 1.1, popOut 0.3, gravity 0.3
    treat   gradientV 1.6, glow 1.5, doubleOutline 1, softShadow 1, tall 1, halftone 0.3, stripes 0.3
    bg      spotlight 1.5, bokehBg 1.3, letterbox 1.2, particlesBg 1.1, polka 0.1, checker 0.2
    cam     dollyIn 1.4, pullOut 1.2, driftDiag 1.1, shakeHard 0.2, bounce 0.3
    fx      lightSweep 1.7, filmBurn 1.1, whiteFrame 0.8, pixelDrift 0.2, posterize 0.2
    decor   twinkle 1.4, bokeh 1.2, lightLeak 1, constellation 1, concentricSquares 0.8, cropMarks 0.5,
            glitchRects 0.1, qrBlock 0.1
  `),
}
