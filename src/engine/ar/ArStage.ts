import type { ArSession } from './types'

type Listener = (session: ArSession | null) => void

/** Where services that work in the camera's picture find the session that is on the screen. */
export class ArStage {
  /** Where somebody is to go who is led along a way. */
  ahead: { lon: number; lat: number } | undefined
  #session: ArSession | null = null
  readonly #listeners = new Set<Listener>()

  get session(): ArSession | null {
    return this.#session
  }

  /** Called by the view that hosts it, and with null as soon as it has ended. */
  set(session: ArSession | null): void {
    this.#session = session
    for (const listener of this.#listeners) listener(session)
  }

  /** Tells at once and at every change. The answer ends it. */
  follow(listener: Listener): () => void {
    this.#listeners.add(listener)
    listener(this.#session)
    return () => this.#listeners.delete(listener)
  }
}
