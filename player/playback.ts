/**
 * Where the song stands, in seconds. There is no sound here: time itself runs. Another host asks its audio.
 */
export const createPlayback = (duration: number) => {
  let playing = false
  let position = 0 // when it was last played, paused or moved
  let since = 0

  const now = (): number => Math.min(duration, position + (playing ? (performance.now() - since) / 1000 : 0))

  const seek = (seconds: number): void => {
    position = Math.min(duration, Math.max(0, seconds))
    since = performance.now()
  }

  return {
    now,
    seek,
    isPlaying: () => playing,
    play(on: boolean): void {
      seek(on && now() === duration ? 0 : now())
      playing = on
    },
  }
}

export type Playback = ReturnType<typeof createPlayback>
