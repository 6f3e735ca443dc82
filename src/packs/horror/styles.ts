/*
 * Describes three looks for the same mood as plain data: colour schemes, font lists by role,
 * texture amounts and a weighted list of preferred parts. Each look hands preferences one text, in
 * which the shared HAUNTED lines come first and the look's own lines follow, so a section such as
 * layout can occur twice in it. The result is spread last into the object, so a key that it
 * returns replaces one of the same name written above it.
 */
import type { StylePack } from '../../contract'
import { preferences, scheme } from '../../styles'

/** What all three like and avoid. */
const HAUNTED = `
  layout  hrFlashlight 1.6, hrDoorGap 1.3, hrWallScrawl 1.2, hrOuija 0.9, hrMissing 1, hrWrongOne 1.5,
          hrRisingDark 1.3, hrRedacted 1, hrStaticTv 1, hrSpiritPhoto 1, hrWrongShadow 1.3, center 1.1,
          vcols 1.2
  enter   hrBlinkCreep 1.3, hrJumpScare 0.9, hrUneasy 1.6, hrVhold 1.1, hrMirrorSnap 1, hrManifest 1.6,
          hrClawReveal 1, blur 1.2, flicker 1.2, pop 0.2, bounceBig 0.1, bubbles 0.1
  exit    hrPulledDown 1.4, hrLookBack 1.3, hrTurnAway 1.2, hrShiver 1.2, hrSwallow 1.3, hrFlickerDie 1.3,
          hrDrain 1.2, blur 1.1, popOut 0.1, balloonOff 0.1
  bg      polka 0.1
  fx      hrPassingShadow 1, starGlint 0.1
  decor   hrCracks 0.8, confetti 0.05
`

/**
 * Some names stand in both parts of the text with different weights: hrPassingShadow is 1 in the
 * shared lines and 1.2 here, hrCracks 0.8 and 1.2. When tuning such a name, look at both places,
 * since a change in HAUNTED reaches the other two looks as well.
 */
export const hrRuin: StylePack = {
  name: '廃墟',
  desc: '褪せた緑灰色・錆の赤・明朝の残響',
  moods: ['horror'],
  set: 'horror',
  schemes: [
    scheme('#161B18 #D3DACF #7D887E #B0473A #6E8B6B #D3DACF #1F2621 #5E7A62 #8A3A30'),
    scheme('#8C958A #141814 #2E362F #6A1A14 #E4E8DF #141814 #848D82 #3F4D41 #6A1A14'),
    scheme('#0C0F0D #A9B8A6 #5D6B5E #C24A3A #A9B8A6 #A9B8A6 #161B17 #2F4A36 #5E1E18'),
  ],
  fonts: {
    display: ['mincho_black', 'shippori'],
    serif: ['mincho', 'mincho_light'],
    body: ['mincho_light'],
    mono: ['mono'],
  },
  texture: { grain: 1, paper: 0.15, scan: 0.1 },
  ghost: 0.55,
  glow: 0.4,
  ...preferences(`
    ${HAUNTED}
    layout  hrCctv 1.2
    treat   hrEroded 1.6, hrInkBleed 1.2, hrDoubleExp 1.2, hrRedact 0.6, rainbow 0.1, sticker 0.1
    bg      hrFailingLamp 1.6, hrCorridor 1.4, hrMold 1.4
    cam     hrNervous 1.4, hrDutchSnap 1.1, handheld 1.2, bounce 0.1, jelly 0.1
    fx      hrPassingShadow 1.2, hrSubliminal 1, hrSignalLoss 0.8, dustScratches 1.2
    decor   hrDustBeam 1.6, hrCracks 1.2, hrSigil 0.8, hrScratches 1, hrWatchEye 0.6, hrDrips 0.8,
            heartsStars 0.05
  `),
}

/**
 * Of the three looks, this one alone sets hud and glitchBoost, and it has the strongest scan with
 * no paper at all. hrCctv is left out of HAUNTED because its weight differs widely by look: 2.2
 * here, 1.2 in hrRuin and 0.5 in hrCurse.
 */
export const hrNightRec: StylePack = {
  name: '深夜の録画',
  desc: '真っ黒な画面・監視映像の白と赤・砂嵐',
  moods: ['horror'],
  set: 'horror',
  schemes: [
    scheme('#050505 #EDEDED #8A8A8A #E3261E #FFFFFF #EDEDED #121212 #6E6E6E #E3261E'),
    scheme('#0B0E0B #D8F0D8 #6F866F #FF3A2A #D8F0D8 #D8F0D8 #141A14 #3E6B3E #FF3A2A'),
    scheme('#DADADA #0A0A0A #4A4A4A #C8140E #0A0A0A #0A0A0A #CCCCCC #8A8A8A #C8140E'),
  ],
  fonts: {
    display: ['gothic_bold', 'gothic_black'],
    serif: ['mincho'],
    body: ['gothic_med'],
    mono: ['mono', 'dot'],
  },
  texture: { grain: 1.2, paper: 0, scan: 0.7 },
  ghost: 0.8,
  glow: 0.5,
  hud: true,
  glitchBoost: 1.2,
  ...preferences(`
    ${HAUNTED}
    layout  hrCctv 2.2, hrRedacted 1.3, hrStaticTv 1.6, type 1.2
    enter   hrVhold 1.8, glitchIn 1
    exit    hrFlickerDie 1.8, glitch 1
    treat   hrDoubleExp 1.4, hrRedact 1.2, rainbow 0.1, glitchSplit 1
    bg      hrFailingLamp 1.4, hrCorridor 1.6, vhsBand 1.4, noiseField 1
    cam     hrNervous 1.8, hrDutchSnap 1, handheld 1.2, jelly 0.1
    fx      hrSubliminal 1.3, hrSignalLoss 1.6, tvStatic 1.4, trackingNoise 1.2, vhsRoll 1.2
    decor   hrScratches 0.8, hrWatchEye 1, hrStaticPatch 1.6, timecodeBar 1
  `),
}

/**
 * Paper is asked for in two places, by the option on each scheme and by a texture with paper 1 and
 * scan 0, so a new scheme here needs the option too. Its own lines raise several shared weights,
 * such as hrWallScrawl from 1.2 to 2.
 */
export const hrCurse: StylePack = {
  name: '呪いの手紙',
  desc: '黄ばんだ便箋・褪せた墨・暗い赤の書き込み',
  moods: ['horror'],
  set: 'horror',
  schemes: [
    scheme('#D8CBA4 #2A2017 #6B5B45 #7E1410 #3F3326 #2A2017 #CDBF97 #9A2A20 #8A7A5E', { paper: true }),
    scheme('#1C140E #E3D5B0 #9A8866 #B8261C #E3D5B0 #E3D5B0 #271D15 #6E1510 #5A4A34', { paper: true }),
    scheme('#C4B28A #3A0D0A #6E4A3A #1E1812 #7E1410 #3A0D0A #B9A67D #7E1410 #6E5E44', { paper: true }),
  ],
  fonts: {
    display: ['klee', 'brush', 'mincho_black'],
    serif: ['klee', 'mincho'],
    body: ['klee', 'mincho'],
    mono: ['mono'],
  },
  texture: { grain: 0.7, paper: 1, scan: 0 },
  ghost: 0.4,
  glow: 0.3,
  ...preferences(`
    ${HAUNTED}
    layout  hrWallScrawl 2, hrCctv 0.5, hrOuija 1.3, hrMissing 1.6, hrSpiritPhoto 1.5, letterPaper 1.2
    enter   hrClawReveal 1.4, inkBleed 1.4
    exit    hrDrain 1.8, burn 1
    treat   hrEroded 1.3, hrInkBleed 1.8, hrRedact 0.8, sticker 0.1, chrome 0.1
    bg      hrFailingLamp 1, hrMold 1.8, tornPaper 1
    cam     hrNervous 1, hrDutchSnap 1.2, driftDiag 1
    fx      hrSubliminal 1.2, dustScratches 1.4, filmBurn 1
    decor   hrSigil 1.2, hrScratches 1.2, hrDrips 1.6, crossOut 1, scribbleCircle 0.8
  `),
}
