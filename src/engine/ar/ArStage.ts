import { createListeners } from '@/platform/listeners'
import type { ArSession } from './types'

/** Where services that work in the camera's picture find the session that is on the screen. */
export class ArStage {
  /** Where somebody is to go who is led along a way. */
  ahead: { lon: number; lat: number } | undefined
  #session: ArSession | null = null
  readonly #listeners = createListeners<ArSession | null>()

  get session(): ArSession | null {
    return this.#session
  }

  /** Called by the view that hosts it, and with null as soon as it has ended. */
  set(session: ArSession | null): void {
    this.#session = session
    this.#listeners.tell(session)
  }

  /** Tells at once and at every change. The answer ends it. */
  follow(listener: (session: ArSession | null) => void): () => void {
    const end = this.#listeners.add(listener)
    listener(this.#session)
    return end
  }
}
