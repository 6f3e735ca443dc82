import { inOrder, type Pack } from '../pack'

export const exitsAndHolds: Pack = {
  name: 'exitHold',
  hold: inOrder(`
    (float sway pulse shimmer colorRun rotateSlow trackBreathe skewWobble beatHop hWave heartbeat
    orbitSmall jelly scanBand noiseDrift tilt zoomSlow stretchPulse glitchJump echoTrail)
  `),
  exit: inOrder(`
    (sinkMask riseOut slideOutL slideOutR flipOutX flipOutY foldOut squash trackOutWide collapse
    zoomThrough zoomFar spinOut twist waveOut blurOutStagger undraw outlineOut irisClose blindsClose
    checkerOut splitApart vSliceDrop melt dissolve backspace scrambleOut glitchDissolve echoOut whipOut
    gravity popOut burn sweepCover shatterLite)
  `),
}
