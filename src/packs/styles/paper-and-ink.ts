/** What is printed, stamped or brushed on paper. */
import type { StylePack } from '../../contract'
import { preferences, scheme } from '../../styles'

/**
 * All three schemes carry the paper flag, and grain and paper are both at 0.9. The first two
 * schemes end in the magenta #E4007F and the cyan #00A0E9, the printing inks behind the shifted
 * plates that desc speaks of. The third opens with red, and ends in black and yellow instead,
 * which stand out better from it. Numbers run from 2 for justified down to 0.1 for bokeh and
 * confetti; what suits the style least is kept at a small number, not at zero.
 */
export const newsprint: StylePack = {
  name: '新聞',
  desc: '灰色の更紙・墨と赤・見出し明朝・CMYの版ズレと網点',
  moods: ['editorial', 'graphic'],
  schemes: [
    scheme('#E6E5E0 #111111 #4E4E4C #D8141B #0A82C8 #111111 #D8D7D1 #E4007F #00A0E9', { paper: true }),
    scheme('#111111 #F2F2EE #A5A5A0 #F5D300 #E4007F #F2F2EE #1F1F1F #E4007F #00A0E9', { paper: true }),
    scheme('#D8141B #FFFFFF #FFD6D0 #111111 #F5D300 #FFFFFF #C71118 #111111 #F5D300', { paper: true }),
  ],
  fonts: {
    display: ['mincho_black', 'gothic_bold'],
    serif: ['mincho_bold', 'mincho'],
    body: ['mincho'],
    mono: ['mono'],
  },
  texture: { grain: 0.9, paper: 0.9, scan: 0 },
  ghost: 0.45,
  ...preferences(`
    layout  justified 2, columnsBig 1.7, vcols 1.6, dropCap 1.5, quote 1.4, splitScreen 1.3,
            typeSpecimen 1.2, genkou 1.1, flipBoard 1.1, lowerThird 1, stack 1, bubbles 0.3, bounceLine 0.3,
            neon 0.3
    enter   type 1.5, cursorSweep 1.4, riseMask 1.3, shutter 1.3, stamp 1.2, wipe 1.2, spin 0.4,
            bounceBig 0.4
    exit    sweepCover 1.6, sinkMask 1.3, wipe 1.3, backspace 1.2, blindsClose 1, spinOut 0.3, popOut 0.4
    treat   underline 1.5, boxed 1.4, emphasisDots 1.4, halftone 1.3, marker 1.1, glow 0.3, gradientV 0.3
    bg      halftoneFade 1.5, bigChar 1.3, splitH 1.1, dotGrid 0.8, bokehBg 0.2, retroGrid 0.2
    cam     panL 1.3, panR 1.3, stepZoom 1.1, roll 0.3
    fx      posterize 1.2, blackFrame 1.2, panelWipe 1.1, hueShift 0.3, vhsRoll 0.3
    decor   halftonePatch 1.4, indexNum 1.2, rulerEdge 1, verticalStrip 1, cropMarks 0.9, dateStamp 0.8,
            crossOut 0.6, highlightMark 0.6, bokeh 0.1, confetti 0.1
  `),
}

/**
 * The brown #C49A6C ties the schemes together but changes its place: it opens the first, fills the
 * fifth, sixth and eighth places of the third, and is eighth in the fourth. It is written out each
 * time, so a new shade means five edits. The first scheme takes the deeper red #B8361B as its
 * fourth colour, where the cream one has #C33A1F, because a mid-brown gives red less contrast than
 * cream does. texture.paper is 1, the highest in this file, and tape leads twice, as a layout at 2
 * and as tapePieces at 1.8.
 */
export const kraft: StylePack = {
  name: 'クラフト紙',
  desc: 'クラフト紙と生成り・スタンプの朱と藍・マステ',
  moods: ['pop', 'editorial', 'graphic'],
  schemes: [
    scheme('#C49A6C #1A1410 #46301E #B8361B #F3E9D2 #1A1410 #B98F62 #C33A1F #2E5E8C', { paper: true }),
    scheme('#F1E6CF #1A1410 #6A5540 #C33A1F #2E5E8C #1A1410 #E6D8BC #C33A1F #2E5E8C', { paper: true }),
    scheme('#1E1A17 #F1E6CF #B8A68A #D9642E #C49A6C #C49A6C #2A2521 #C49A6C #C33A1F', { paper: true }),
    scheme('#2E5E8C #F6EEDD #C9D6E2 #F1E6CF #C33A1F #F1E6CF #34669A #C49A6C #1A1410', { paper: true }),
  ],
  fonts: {
    display: ['dela', 'zenkaku'],
    serif: ['tokumin', 'mincho_bold'],
    body: ['klee'],
    mono: ['mono'],
  },
  texture: { grain: 0.7, paper: 1, scan: 0 },
  ghost: 0.5,
  ...preferences(`
    layout  tape 2, labels 1.6, stickerBomb 1.5, ticket 1.4, hanko 1.2, panels 1.2, frameBox 1.1, keycaps 1,
            mixed 1, neon 0.3, tunnel 0.3, rain 0.4
    enter   stamp 1.8, dropMask 1.3, squashDrop 1.2, slideL 1.1, pop 1.1, flipX 1, neonOn 0.3, glitchIn 0.3
    exit    popOut 1.2, flipOutY 1.2, slideOutL 1.1, sweepCover 1.1, foldOut 1.1, glitchDissolve 0.3,
            scrambleOut 0.4
    treat   boxed 1.4, hardShadow 1.3, marker 1.2, stripes 1, outlineFill 1, glow 0.3
    bg      halftoneFade 1.1, polka 1, checker 0.9, splitDiag 0.8, retroGrid 0.2, noiseField 0.3
    cam     handheld 1.3, stepZoom 1.1, bounce 1, roll 0.4
    fx      panelWipe 1.2, posterize 1, whiteFrame 0.8, vhsRoll 0.3, crtOff 0.2
    decor   tapePieces 1.8, seal 1.1, scribbleCircle 1, dateStamp 1, bracketsJP 0.8, cropMarks 0.6,
            qrBlock 0.5, arrows 0.6, glitchRects 0.1
  `),
}

/**
 * The vermilion is a different shade in each scheme, set against the colour that opens it: #D9402A
 * is bright enough for near-black, and #A82A18 dark enough for the grey sheet. In the third scheme
 * red becomes the sheet itself, so the fourth colour there is ink. The brush font heads both
 * display and serif, the two lists that a layout such as zipper asks for, while body keeps to
 * klee. The glow field is 0.4 and the glow entry under treat is 0.2; they are separate numbers,
 * both low to keep the ink dry.
 */
export const sumi: StylePack = {
  name: '墨と朱',
  desc: '和紙の生成り・墨の筆文字・朱の落款',
  moods: ['calm', 'emotional', 'editorial'],
  schemes: [
    scheme('#EFE5CF #16130F #5E574C #B83A22 #16130F #16130F #E3D8BF #9A9284 #CC4A2E', { paper: true }),
    scheme('#121110 #EFE8D8 #9A9286 #D9402A #EFE8D8 #EFE8D8 #1E1C1A #5C5750 #D9402A', { paper: true }),
    scheme('#B3301D #FFF6E8 #FFD2C0 #16130F #FFF6E8 #FFF6E8 #A42B1A #16130F #E8A070', { paper: true }),
    scheme('#BAB4A7 #16130F #3E3A33 #A82A18 #16130F #16130F #AFA99C #6E685E #B8321E', { paper: true }),
  ],
  fonts: {
    display: ['brush', 'mincho_black'],
    serif: ['brush', 'shippori'],
    body: ['klee'],
    mono: ['mono'],
  },
  texture: { grain: 0.6, paper: 0.8, scan: 0 },
  ghost: 0.35,
  glow: 0.4,
  ...preferences(`
    layout  hanko 2, vcols 1.8, kanjiFocus 1.6, columnsBig 1.4, halfVertical 1.2, genkou 1.1, center 1.2,
            huge 1.1, mirror 0.8, stickerBomb 0.2, keycaps 0.2, bubbles 0.2, neon 0.2, equalizer 0.3
    enter   inkBleed 2, strokeDraw 1.6, unroll 1.3, blur 1.2, fadeStagger 1.2, stamp 1, bounceBig 0.2,
            rubber 0.2, neonOn 0.2
    exit    dissolve 1.5, drift 1.4, undraw 1.3, burn 1.1, blurOutStagger 1.2, popOut 0.2, spinOut 0.2
    treat   emphasisDots 1.3, softShadow 1.1, tall 1.1, glow 0.2, extrude 0.3, alternate 0.3
    bg      bigChar 1.5, spotlight 0.9, splitH 0.9, ripples 0.8, retroGrid 0.1, polka 0.1, tvBars 0.1
    cam     handheld 1.3, tiltUp 1.2, dollyIn 1.2, bounce 0.3, beatPunch 0.4
    fx      blackFrame 1.2, filmBurn 1.1, whiteFrame 1, hueShift 0.2, posterize 0.3
    decor   brushStroke 1.8, seal 1.6, watermarkKanji 1.2, verticalStrip 1, blobs 0.9, petals 0.4,
            confetti 0.1, heartsStars 0.1, glitchRects 0.1
  `),
}
