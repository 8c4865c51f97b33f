/** Knows the calls that haven't ended yet, so that whoever ends the page can let them. */
export class WorkUnderWay {
  readonly #calls = new Set<Promise<unknown>>()

  follow<T>(call: Promise<T>): Promise<T> {
    this.#calls.add(call)
    const end = () => this.#calls.delete(call)
    call.then(end, end)
    return call
  }

  async over(): Promise<void> {
    while (this.#calls.size > 0) {
      await Promise.allSettled(this.#calls)
      // Who has waited for an answer may have more to write.
      await new Promise((next) => setTimeout(next))
    }
  }
}
