/** Blossom, deep water, evening sky and woods. */
import type { StylePack } from '../../contract'
import { preferences, scheme } from '../../styles'

/**
 * A scheme string holds nine colours, and in these four the second comes back as the sixth, so
 * both have to change to keep the match. Paper is set at two levels: texture.paper gives 0.35 for
 * the whole style, while the paper flag belongs to a single scheme and stands on the two palest,
 * not on the plum or the strong pink one. A preferences row that ends in a comma runs on into the
 * next line, as layout does after circle 1.2.
 */
export const sakura: StylePack = {
  name: 'サクラ',
  desc: '淡い桜色・深い梅紫・夜桜・丸文字と明朝',
  moods: ['emotional', 'calm'],
  schemes: [
    scheme('#F8E4EB #4A1434 #8A4A69 #D93A74 #6F8F4E #4A1434 #F0D3DE #EC6A9A #9A8AE6', { paper: true }),
    scheme('#26091B #FCE8F0 #D69DB6 #FF86B0 #B9E0A2 #FCE8F0 #351127 #FF5C95 #8A78FF'),
    scheme('#E77FA3 #3A0B26 #65173F #3A0B26 #FFF3F7 #3A0B26 #DE7499 #B4205A #6A4CC8'),
    scheme('#FFFAF8 #A01E4A #B45F7E #E0457F #4A1434 #A01E4A #F8ECEE #F07AA4 #A898EA', { paper: true }),
  ],
  fonts: {
    display: ['kiwi', 'shippori'],
    serif: ['shippori', 'mincho_light'],
    body: ['kiwi'],
    mono: ['mono'],
  },
  texture: { grain: 0.35, paper: 0.35, scan: 0 },
  ghost: 0.45,
  glow: 0.9,
  ...preferences(`
    layout  vcols 1.8, columnsBig 1.6, hanging 1.5, center 1.3, arcTop 1.3, mirror 1.2, circle 1.2,
            kanjiFocus 1.2, huge 0.8, tile 0.4, condensed 0.5
    enter   blurStagger 1.8, fadeStagger 1.6, blur 1.4, trackIn 1.3, inkBleed 1.2, unroll 1.1, slice 0.5,
            scramble 0.3
    exit    dissolve 1.8, riseOut 1.5, drift 1.5, blurOutStagger 1.4, echoOut 1.1, glitch 0.3, explode 0.5
    treat   softShadow 1.5, emphasisDots 1.2, gradientV 1.2, echoOutline 0.4, hatch 0.4
    bg      bokehBg 1.4, particlesBg 1.3, gradientSweep 1.2, spotlight 1, tvBars 0.2, bigStripes 0.4,
            noiseField 0.4
    cam     driftDiag 1.4, pullOut 1.2, tiltUp 1.2, shakeHard 0.3
    fx      lightSweep 1.4, whiteFrame 1.2, filmBurn 1, pixelDrift 0.3, posterize 0.4
    decor   petals 1.6, bokeh 1, twinkle 0.8, lightLeak 0.7, waveLine 0.6, glitchRects 0.1, barcode 0.1
  `),
}

/**
 * A name in the preferences counts within its own row: blur is 1.5 under enter and 1.2 under exit,
 * and these are two separate entries. In the same way glow is both a field of the style and an
 * entry under treat; they are equal at 1.6, but changing one leaves the other as it is. No scheme
 * carries the paper flag and texture.paper is 0, so paper is absent at both levels.
 */
export const ocean: StylePack = {
  name: '深海',
  desc: '濃紺の深海・シアンの発光・泡と細いゴシック',
  moods: ['calm', 'emotional'],
  schemes: [
    scheme('#031A2E #E4FAFF #7FB2C8 #1FD2E6 #4C7DFF #E4FAFF #0A2842 #1FD2E6 #3B5BFF'),
    scheme('#0B5566 #FFFFFF #A9E3EA #04182A #7FF3FF #E4FAFF #0E6173 #27E3F2 #031A2E'),
    scheme('#DCF1F2 #06243A #3E6A7C #0A7F98 #3B5BFF #06243A #CBE6E8 #16B4CC #5A6BFF'),
    scheme('#01060D #7FF6FF #3E9AAE #FFFFFF #2E6BFF #7FF6FF #081521 #2E6BFF #00FFC2'),
  ],
  fonts: {
    display: ['gothic_light', 'zenkaku'],
    serif: ['mincho_light', 'mincho'],
    body: ['sansui'],
    mono: ['mono'],
  },
  texture: { grain: 0.6, paper: 0, scan: 0 },
  ghost: 0.75,
  glow: 1.6,
  ...preferences(`
    layout  bubbles 1.8, depthStack 1.5, tunnel 1.3, rain 1.2, wave 1.3, center 1.3, vcols 1.2,
            perspective 1.2, orbit 1.1, labels 0.5, stickerBomb 0.3
    enter   riseMask 1.6, blur 1.5, waveIn 1.4, blurStagger 1.3, zoom 1.1, pop 0.5, stamp 0.4
    exit    riseOut 1.7, zoomFar 1.5, dissolve 1.3, melt 1.2, blur 1.2, popOut 0.5
    treat   glow 1.6, softShadow 1.2, gradientV 1.1, marker 0.4, boxed 0.5
    bg      ripples 1.6, particlesBg 1.4, gradientSweep 1.2, bokehBg 1, checker 0.3, polka 0.4
    cam     driftDiag 1.4, dollyIn 1.2, roll 1.1, tiltUp 1.1, bounce 0.4
    fx      waveWarp 1.6, lightSweep 1.1, rgbSplit 0.8, strobe 0.4
    decor   risingParticles 1.6, bokeh 1.1, waveLine 1.2, orbitDots 0.7, beatRing 0.6, rings 0.6, sparks 0.2
  `),
}

/**
 * With useGrad on, each scheme brings its own pair of grad colours, chosen to stand out from the
 * colour that opens the scheme. The dark violet #2A0F44 gets yellow to pink, while the orange
 * #FF8A3D gets violet to near-black, since a yellow would sink into it. A new scheme needs a pair
 * picked by the same rule. The violet #2A0F44 is written out in three of the schemes and in one
 * grad, so a change of that shade has to be made in each place.
 */
export const sunset: StylePack = {
  name: '夕焼けグラデ',
  desc: '橙から菫へのグラデーション・太い明朝・逆光',
  moods: ['emotional', 'pop'],
  schemes: [
    scheme('#2A0F44 #FFF0DC #E6A98F #FF7A30 #FF4A86 #FFB347 #361456 #FF7A30 #B84BFF', {
      grad: ['#FFC15E', '#FF4A7A'],
    }),
    scheme('#FF8A3D #2A0F44 #5A1F55 #2A0F44 #FFF0DC #2A0F44 #F57F32 #E0306A #7A2BC0', {
      grad: ['#6A1B9A', '#2A0F44'],
    }),
    scheme('#B8325F #FFF3E4 #FFC7A8 #FFC15E #2A0F44 #FFF3E4 #A92C56 #FFC15E #2A0F44', {
      grad: ['#FFF0B8', '#FFC46E'],
    }),
    scheme('#FFE4CF #3A1250 #8A4A6A #F2562E #8A3FD1 #3A1250 #F7D6BE #FF6A3D #9A4BE0', {
      grad: ['#E24A22', '#7A2BBF'],
    }),
  ],
  fonts: {
    display: ['tokumin', 'mincho_black', 'dela'],
    serif: ['mincho_black', 'shippori'],
    body: ['gothic_med'],
    mono: ['mono'],
  },
  texture: { grain: 0.55, paper: 0, scan: 0 },
  ghost: 0.6,
  glow: 1.3,
  useGrad: true,
  ...preferences(`
    layout  huge 1.8, pill 1.5, arcTop 1.5, center 1.3, mixed 1.3, curtain 1.3, lowerThird 1.2,
            depthStack 1.1, tile 0.5, dotMatrix 0.3
    enter   zoom 1.5, riseMask 1.4, blur 1.3, echoIn 1.2, wipe 1.2, trackIn 1.1, scramble 0.4, glitchIn 0.3
    exit    zoomThrough 1.4, blur 1.4, drift 1.3, riseOut 1.2, shrink 1.1, glitchDissolve 0.3
    treat   gradientV 1.8, longShadow 1.2, softShadow 1.1, glow 1, halftone 0.5, hatch 0.4
    bg      gradientSweep 1.8, spotlight 1.2, letterbox 1.1, halftoneFade 0.8, tvBars 0.3
    cam     dollyIn 1.3, pullOut 1.2, tiltUp 1.2, crashZoom 0.8
    fx      lightSweep 1.6, filmBurn 1.4, whiteFrame 1, hueShift 0.8, pixelDrift 0.4
    decor   lightLeak 1.4, lineBurst 1, bokeh 0.8, twinkle 0.7, halftonePatch 0.6, waveLine 0.5
  `),
}

/**
 * The paper flag does not follow lightness here: it stands on the cream scheme and also on the
 * dark bark brown one that opens with #4A3526, while the dark green and the sage green go without.
 * In that brown scheme the sixth colour repeats the fourth, #B7C95A, where the other three repeat
 * the second. The style sets no glow field, unlike the other three in this file. Drawn lines lead
 * in both directions, with strokeDraw at 1.7 under enter and undraw at 1.5 under exit, to go with
 * the pencil hand of klee.
 */
export const forest: StylePack = {
  name: '森の手帖',
  desc: '苔と生成り・樹皮の茶・鉛筆の手書き文字',
  moods: ['calm', 'editorial', 'emotional'],
  schemes: [
    scheme('#1D291B #EFE9D6 #A8B08A #B7C95A #C4833F #EFE9D6 #263423 #8FB04A #C4833F'),
    scheme('#EDE6D1 #22301F #5D6647 #4F7A35 #8A5A32 #22301F #E1D9C2 #6F9A45 #B0703A', { paper: true }),
    scheme('#4A3526 #F2EAD3 #CDB894 #B7C95A #EFE9D6 #B7C95A #55402F #8FB04A #D9A441', { paper: true }),
    scheme('#A9BC96 #1A2618 #34482F #1A2618 #F2EAD3 #1A2618 #9FB38C #4F7A35 #8A5A32'),
  ],
  fonts: {
    display: ['klee', 'shippori'],
    serif: ['shippori', 'mincho'],
    body: ['klee'],
    mono: ['mono'],
  },
  texture: { grain: 0.7, paper: 0.5, scan: 0 },
  ghost: 0.45,
  ...preferences(`
    layout  columnsBig 1.6, vcols 1.5, hanging 1.4, quote 1.3, dropCap 1.3, frameBox 1.2, lowerThird 1.2,
            justified 1.1, marquee 0.5, equalizer 0.3
    enter   strokeDraw 1.7, inkBleed 1.4, fadeStagger 1.4, riseMask 1.2, blur 1.2, unroll 1.1, scramble 0.3,
            glitchIn 0.2
    exit    dissolve 1.6, undraw 1.5, drift 1.4, sinkMask 1.2, blurOutStagger 1.1, glitch 0.3
    treat   underline 1.3, emphasisDots 1.2, dotted 1.2, softShadow 1, echoOutline 0.3
    bg      dotGrid 1.3, particlesBg 1.2, spotlight 1, splitH 0.8, noiseField 0.6, retroGrid 0.2, tvBars 0.2
    cam     handheld 1.5, driftDiag 1.2, tiltUp 1.2, whipIn 0.4
    fx      filmBurn 1.2, lightSweep 1, strobe 0.3, posterize 0.3
    decor   scribbleUnder 1.2, scribbleCircle 1, waveLine 1, risingParticles 0.9, tapePieces 0.7,
            constellation 0.6, plusGrid 0.5, guides 0.4
  `),
}
