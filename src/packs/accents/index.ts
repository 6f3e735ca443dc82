import { inOrder, type Pack } from '../pack'
import * as gauges from './progress-gauges'
import * as targeting from './targeting-marks'

export const accents: Pack = {
  name: 'decor',
  decor: inOrder(
    `
    crosshair cropMarks reticle radar progressRing timecodeBar (rulerEdge dimension indexNum dateStamp
    qrBlock glitchRects concentricSquares triangleSpin lineBurst plusGrid guides waveLine spiralLine
    halftonePatch checkerStrip beatRing orbitDots constellation confetti petals rainStreaks snow
    lightLeak bokeh speedCorner risingParticles twinkle brushStroke tapePieces scribbleCircle
    scribbleUnder crossOut highlightMark heartsStars watermarkKanji verticalStrip romajiLine bracketsJP
    seal)
    `,
    targeting,
    gauges,
  ),
}
