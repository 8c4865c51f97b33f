import type { History } from '../session'

/** What was done one after another, with the way back and forth. A new step ends the future. */
export class Steps<T> implements History {
  #all: T[] = []
  #done = 0
  readonly #changed: () => void

  constructor(changed: () => void = () => {}) {
    this.#changed = changed
  }

  /** The steps that stand, the first one first. */
  get done(): readonly T[] {
    return this.#all.slice(0, this.#done)
  }

  get count(): number {
    return this.#all.length
  }

  get index(): number {
    return this.#done - 1
  }

  add(step: T): void {
    this.#all.splice(this.#done++, Number.POSITIVE_INFINITY, step)
    this.#changed()
  }

  /** Takes over steps that were done before, all at once. */
  load(steps: readonly T[]): void {
    this.#all = [...steps]
    this.#done = steps.length
    this.#changed()
  }

  /** Puts other steps in the place of those that are there, without going anywhere. */
  rewrite(next: (step: T) => T): void {
    this.retell(next)
    this.#changed()
  }

  /** Says the same steps in other words: nothing has changed. */
  protected retell(next: (step: T) => T): void {
    this.#all = this.#all.map(next)
  }

  async undo(index = this.index - 1): Promise<boolean> {
    return index < this.index && this.#goTo(index)
  }

  async redo(index = this.index + 1): Promise<boolean> {
    return index > this.index && this.#goTo(index)
  }

  clear(): void {
    if (this.#all.length === 0) return
    this.#all = []
    this.#done = 0
    this.#changed()
  }

  #goTo(index: number): boolean {
    if (index < -1 || index >= this.#all.length) return false
    this.#done = index + 1
    this.#changed()
    return true
  }
}
