import { vi } from 'vitest'

interface Job {
  id: number
  at: number
  run: (now: number) => void
}

/**
 * A page's clocks, timers and display in place of the real ones. Time moves only here: by `run`, and by
 * `spend` while a job is busy.
 */
export class FakeDisplay {
  now = 1000
  hidden = false
  /** Frame callbacks and timers asked for so far. */
  wakes = 0
  private jobs: Job[] = []
  private readonly period: number

  constructor(hz = 60) {
    this.period = 1000 / hz
    vi.stubGlobal('performance', { now: () => this.now })
    vi.stubGlobal('document', Object.defineProperty({}, 'hidden', { get: () => this.hidden }))
    vi.stubGlobal('requestAnimationFrame', (run: Job['run']) => this.add(this.nextRefresh(), run))
    vi.stubGlobal('cancelAnimationFrame', (id: number) => this.cancel(id))
    vi.stubGlobal('setTimeout', (run: () => void, ms: number) => this.add(this.now + ms, run))
    vi.stubGlobal('clearTimeout', (id: number) => this.cancel(id))
    vi.spyOn(Date, 'now').mockImplementation(() => 1e12 + this.now)
  }

  /** Lets `ms` pass. */
  run(ms: number): void {
    const end = this.now + ms
    for (let job = this.next(); job && job.at <= end; job = this.next()) {
      this.cancel(job.id)
      this.now = Math.max(this.now, job.at)
      job.run(this.now)
    }
    this.now = Math.max(this.now, end)
  }

  /** The running job takes so long. */
  spend(ms: number): void {
    this.now += ms
  }

  get pending(): number {
    return this.jobs.length
  }

  private nextRefresh = () => (Math.floor(this.now / this.period + 1e-6) + 1) * this.period
  private next = () => this.jobs.toSorted((a, b) => a.at - b.at)[0]
  private add = (at: number, run: Job['run']): number => {
    this.jobs.push({ id: ++this.wakes, at, run })
    return this.wakes
  }
  private cancel = (id: number) => {
    this.jobs = this.jobs.filter((job) => job.id !== id)
  }
}
