/*
 * Gathers the accents of twelve modules into a single pack named `decor`. Each module is passed
 * whole, as a namespace, beside one list of names, and `inOrder` makes the pack's accents from
 * both. The list mixes the modules, so its order does not depend on that of the imports.
 */
import { inOrder, type Pack } from '../pack'
import * as brushAndTape from './brush-and-tape'
import * as figures from './figures'
import * as lights from './lights'
import * as measuring from './measuring-marks'
import * as numbers from './numbers-and-codes'
import * as particles from './particles'
import * as patterns from './patterns'
import * as gauges from './progress-gauges'
import * as rays from './rays-and-orbits'
import * as scribbles from './scribbles'
import * as targeting from './targeting-marks'
import * as type from './type-ornaments'

/**
 * The words in the list are export names such as `plusGrid`, so an accent that is renamed in its
 * module must be renamed here too.
 */
export const accents: Pack = {
  name: 'decor',
  decor: inOrder(
    `
    crosshair cropMarks reticle radar progressRing timecodeBar rulerEdge dimension indexNum dateStamp
    qrBlock glitchRects concentricSquares triangleSpin lineBurst plusGrid guides waveLine spiralLine
    halftonePatch checkerStrip beatRing orbitDots constellation confetti petals rainStreaks snow
    lightLeak bokeh speedCorner risingParticles twinkle brushStroke tapePieces scribbleCircle
    scribbleUnder crossOut highlightMark heartsStars watermarkKanji verticalStrip romajiLine bracketsJP
    seal
    `,
    targeting,
    gauges,
    measuring,
    numbers,
    figures,
    rays,
    patterns,
    particles,
    lights,
    scribbles,
    brushAndTape,
    type,
  ),
}
