import { inOrder, type Pack } from '../pack'
import * as crests from './crests-and-patterns'
import * as festival from './festival'

export const motifAccents: Pack = {
  name: 'decorB',
  decor: inOrder(
    `
    kamon seigaiha asanoha hanabi chochin shimenawa sensu (tsukiKumo momiji namiGashira kasumi hexGrid
    spectrumRing dataColumns spinner headingTape glyphLock atomOrbit sonarArcs circuit swatches
    ruledLines registration punchHoles staple paperClip indexTabs vines cloudPuffs starField moonPhases
    sunRays rainRipples bubbles smoke dandelion fireflies memphis zigzagRibbon polkaPatch stripeCircle
    decoCorners halfCircles loopArrows starburst tally cursorClick windowChrome progressBar toggleSwitch
    notifBell likeCounter mediaControls volumeBars musicNotes)
    `,
    crests,
    festival,
  ),
}
