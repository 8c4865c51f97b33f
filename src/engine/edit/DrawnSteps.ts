import { layerSystem } from '../document/layerSystem'
import { wayBetweenMaps } from '../document/viewIn'
import type { CoordinateSystem } from '../geometry/types'
import type { MapSession } from '../session'
import { type DrawnStep, movedStep } from './drawing'
import { Steps } from './Steps'

interface Given {
  step: DrawnStep
  system: CoordinateSystem
}

/** Steps of a drawing, where they lie on the map by now: it may get another system while somebody draws or walks. */
export class DrawnSteps extends Steps<DrawnStep> {
  readonly #session: MapSession
  /** The one that the steps are told in. */
  #system: CoordinateSystem | null = null
  /** What steps were before they were told anew. A system may not reach as far as they do, and the next one does. */
  readonly #given = new WeakMap<DrawnStep, Given>()

  constructor(session: MapSession, changed: () => void) {
    super(changed)
    this.#session = session
  }

  override get done(): readonly DrawnStep[] {
    this.#follow()
    return super.done
  }

  override add(step: DrawnStep): void {
    this.#follow()
    super.add(step)
  }

  override load(steps: readonly DrawnStep[]): void {
    this.#follow()
    super.load(steps)
  }

  #follow(): void {
    const { document } = this.#session
    const system = document && layerSystem(document)
    const former = this.#system
    if (!system || system === former) return
    this.#system = system
    if (!former) return
    const ways = new Map<CoordinateSystem, ReturnType<typeof wayBetweenMaps>>()
    this.retell((step) => {
      const given = this.#given.get(step) ?? { step, system: former }
      if (!ways.has(given.system)) ways.set(given.system, wayBetweenMaps(given.system, system))
      const told = movedStep(given.step, ways.get(given.system)!)
      if (told !== given.step) this.#given.set(told, given)
      return told
    })
  }
}
