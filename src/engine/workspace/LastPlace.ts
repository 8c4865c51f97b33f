import type { KeyValueStore } from '@/platform/storage/keyValueStore'
import { EventConst } from '../codes/EventConst'
import type { MapViewState } from '../document/types'
import { viewIn } from '../document/viewIn'
import type { CoordinateSystem } from '../geometry/types'
import type { Session } from '../session'
import { lookFrom, mapPlace } from '../session/place'

interface Place extends Pick<MapViewState, 'center' | 'scale'> {
  /** File of the map. */
  path: string
  /** The one that the place is told in. Records of before don't say: nobody knows where they lie. */
  crs?: CoordinateSystem
}

const key = 'open map'
const warn = (error: unknown) => console.warn(`Where the map is looked at isn't remembered: ${error}`)

/**
 * Remembers where a saved map is looked at until it is closed. Its file knows only the place of its last saving: a page
 * that dies would take its user far away from their work.
 */
export class LastPlace {
  readonly #session: Session
  readonly #records: KeyValueStore
  #isListening = false

  constructor(session: Session, records: KeyValueStore) {
    this.#session = session
    this.#records = records
  }

  /** The first map that a page opens goes where a dead page has left it. From then on, each move is remembered. */
  async takeUp(): Promise<void> {
    if (this.#isListening) return
    this.#isListening = true
    const session = this.#session
    const last = await this.#records.get<Place>(key).catch(warn)
    if (last?.crs && session.document && last.path === session.mapPath)
      // The file may know nothing of the system that the map had got by then.
      lookFrom(session, viewIn(last, last.crs, session.document.crs) ?? {})
    session.events.on(EventConst.MAP_SCALEVIEW_CHANGE, () => this.#keep())
    session.events.on('mapReplaced', (next) => {
      if (!next) this.#records.remove(key).catch(warn)
    })
  }

  /** For a map whose file has gone. */
  async forget(path: string): Promise<void> {
    if ((await this.#records.get<Place>(key))?.path === path) await this.#records.remove(key)
  }

  #keep(): void {
    const { document, mapPath: path } = this.#session
    if (!document || !path) return
    const { center, scale } = mapPlace(this.#session)
    this.#records.set(key, { path, center, scale, crs: document.crs } satisfies Place).catch(warn)
  }
}
