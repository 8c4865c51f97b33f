import { layerSystem } from '../document/layerSystem'
import { wayBetweenMaps } from '../document/viewIn'
import type { CoordinateSystem } from '../geometry/types'
import type { MapSession } from '../session'
import { type DrawnStep, movedStep } from './drawing'
import { Steps } from './Steps'

/** Steps of a drawing, where they lie on the map by now: it may get another system while somebody draws or walks. */
export class DrawnSteps extends Steps<DrawnStep> {
  readonly #session: MapSession
  /** The one that the steps are told in. */
  #system: CoordinateSystem | null = null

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
    if (!system || system === this.#system) return
    const way = this.#system && wayBetweenMaps(this.#system, system)
    this.#system = system
    if (way) this.retell((step) => movedStep(step, way))
  }
}
