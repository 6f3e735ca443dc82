import { BEAT } from './song'

/** A chord for every bar, in semitones above the A below middle C. The song ends on the last one. */
const CHORDS = [
  [-4, 3, 7, 12],
  [-2, 2, 5, 10],
  [-5, 2, 7, 10],
  [0, 3, 7, 15],
]
const HOME = [-9, 3, 7, 10]
const LAST_BAR = 51

/** Soft chords and a pulse under the song, so that its beat is felt. */
export const createSound = () => {
  const audio = new AudioContext()
  let struck = -1 // the last beat that has been given to it

  const tone = (note: number, at: number, seconds: number, level: number): void => {
    const source = new OscillatorNode(audio, { type: 'triangle', frequency: 220 * 2 ** (note / 12) })
    const volume = new GainNode(audio, { gain: 0 })
    volume.gain.setTargetAtTime(level, at, 0.02)
    volume.gain.setTargetAtTime(0, at + 0.06, seconds / 3)
    source.connect(volume).connect(audio.destination)
    source.start(at)
    source.stop(at + 2 * seconds)
  }

  const strike = (beat: number, at: number): void => {
    const bar = Math.floor(beat / 4)
    if (bar > LAST_BAR) return
    const [bass, ...chord] = bar < LAST_BAR ? CHORDS[bar % 4] : HOME
    tone(bass - 12, at, BEAT, beat % 4 ? 0.05 : 0.12)
    if (beat % 4) return
    for (const [i, note] of chord.entries()) tone(note, at + 0.03 * i, 5 * BEAT, 0.05)
  }

  return {
    /** Goes on from a moment of the song. Wants to be called every second at least. */
    follow(now: number, playing: boolean): void {
      if (!playing) return void audio.suspend()
      audio.resume()
      const next = Math.ceil(now / BEAT)
      if (Math.abs(next - struck) > 3) struck = next - 1 // it was moved
      while ((struck + 1) * BEAT < now + 1.1) {
        struck++
        strike(struck, Math.max(0, audio.currentTime + struck * BEAT - now))
      }
    },
    stop: () => void audio.close(),
  }
}

export type Sound = ReturnType<typeof createSound>
