import type { Line } from '../../geometry/types'
import { selectionOf } from '../../selection'
import type { Session } from '../../session'
import type { ScreenPoint } from '../../view/types'
import { middleOf } from '../track'
import { actorsOf } from './actorsOf'
import { fromEarthWay, toEarthWay } from './earthWay'

const overlay = 'animationWay'

/** The way that is being tapped for an object, from its own place on. */
export class WayDraft {
  readonly #session: Session
  /** Longitude and latitude. */
  #points: Line = []

  constructor(session: Session) {
    this.#session = session
    session.events.on('mapReplaced', () => void this.end())
  }

  /** A touched point, or none to take the last one back. */
  async add(point: ScreenPoint | null): Promise<void> {
    const { view, document } = this.#session
    if (!view || !document) return
    this.#points = point
      ? [...this.#points, ...toEarthWay(document, [view.toMap(point)])]
      : this.#points.slice(0, -1)
    await this.show()
  }

  async show(): Promise<void> {
    const { view, document } = this.#session
    if (!view || !document) return
    const [[layerName, [geoId]] = ['', []]] = selectionOf(this.#session).layers
    const [actor] = (await actorsOf(this.#session, [{ layerName, geoId }])).values()
    const way = [...(actor ? [middleOf(actor.points)] : []), ...fromEarthWay(document, this.#points)]
    const geometry =
      way.length > 1
        ? { type: 'LineString' as const, coordinates: way }
        : { type: 'MultiPoint' as const, coordinates: way }
    view.setOverlay(overlay, this.#points.length ? [{ geometry, style: {}, handles: true }] : [])
  }

  /** Takes it off the map and answers it. */
  end(): Line {
    const way = this.#points
    this.#points = []
    this.#session.view?.setOverlay(overlay, [])
    return way
  }
}
