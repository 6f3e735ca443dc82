import { expect } from 'vitest'
import type { PageMessage } from '../../host/protocol'

type Heard<T> = Extract<PageMessage, { type: `ondel:tessik:${string}` & T }>

/** The built document as a host embeds it, and what it says. */
export class Embedded {
  readonly heard: PageMessage[] = []
  readonly frame = document.createElement('iframe')
  private readonly listen = ({ source, data }: MessageEvent) => {
    if (source === this.frame.contentWindow) this.heard.push(data)
  }

  /** Without `sandbox` the test can look inside. */
  constructor(html: string, { width = 960, height = 540, sandbox = false } = {}) {
    addEventListener('message', this.listen)
    this.frame.style.cssText = `border: 0; width: ${width}px; height: ${height}px`
    if (sandbox) this.frame.sandbox.add('allow-scripts')
    this.frame.srcdoc = html
    document.body.append(this.frame)
  }

  get canvas(): HTMLCanvasElement {
    return this.frame.contentDocument!.querySelector('canvas')!
  }

  say(type: string, fields: object = {}): void {
    this.frame.contentWindow!.postMessage({ type: `ondel:tessik:${type}`, ...fields }, '*')
  }

  /** The clock at a moment of the song; standing still unless it says otherwise. */
  clock(seconds: number, fields: object = {}): void {
    const clock = {
      positionMs: seconds * 1000,
      sampledAtMs: Date.now(),
      offsetMs: 0,
      playbackRate: 1,
      playing: false,
      frameIntervalMs: 0,
      motion: true,
    }
    this.say('clock', { clock: { ...clock, ...fields } })
  }

  types(): string[] {
    return this.heard.map(({ type }) => type.slice('ondel:tessik:'.length))
  }

  /** Waits until a message of this type has come `times` times, and gives the last. */
  async next<T extends PageMessage['type']>(type: T, times = 1): Promise<Heard<T>> {
    await expect
      .poll(() => this.heard.filter((message) => message.type === type).length, { timeout: 30_000 })
      .toBe(times)
    return this.heard.findLast((message) => message.type === type) as Heard<T>
  }

  /** What stands on the canvas now, four bytes a pixel. */
  picture(): Uint8ClampedArray {
    const { width, height } = this.canvas
    return this.canvas.getContext('2d')!.getImageData(0, 0, width, height).data
  }

  remove(): void {
    removeEventListener('message', this.listen)
    this.frame.remove()
  }
}
