import { isInside } from '@/platform/files/path'

/** Ms without a call after which nobody seems to wait for data. */
const quiet = 3000

/** Knows which files are worth writing anew, and has that done while nobody needs them. */
export class RoomKeeper {
  readonly #compact: (path: string, signal: AbortSignal) => Promise<void>
  readonly #wanted = new Set<string>()
  #running: { path: string; stop: AbortController; over: Promise<void> } | undefined
  #timer: ReturnType<typeof setTimeout> | undefined

  constructor(compact: (path: string, signal: AbortSignal) => Promise<void>) {
    this.#compact = compact
  }

  want(path: string): void {
    this.#wanted.add(path)
    this.needs(path)
  }

  /** Somebody needs what lies at or below a path. Settles when it is free; the work on it begins anew another time. */
  async needs(path: string): Promise<void> {
    clearTimeout(this.#timer)
    if (this.#wanted.size > 0) this.#timer = setTimeout(() => this.#next(), quiet)
    const running = this.#running
    if (!running || !isInside(running.path, path)) return
    this.#wanted.add(running.path)
    running.stop.abort()
    await running.over
  }

  #next(): void {
    const [path] = this.#wanted
    if (path === undefined || this.#running) return
    this.#wanted.delete(path)
    const stop = new AbortController()
    const over = this.#compact(path, stop.signal)
      .catch((error: Error) => {
        if (!stop.signal.aborted) console.warn(`${path} keeps the room of deleted data: ${error.message}`)
      })
      .finally(() => {
        this.#running = undefined
        if (this.#wanted.size > 0) this.#timer = setTimeout(() => this.#next(), quiet)
      })
    this.#running = { path, stop, over }
  }
}
