import { files as deviceFiles, type FileService } from '@/platform/files/files'
import type { Position } from '../geometry/types'
import type { Session } from '../session'
import { floorsOf } from './Floors'
import { networkPath } from './networkFiles'
import { type Building, openBuilding } from './openBuilding'
import { openNetwork } from './openNetwork'
import type { RoadNetwork } from './RoadNetwork'
import type { FindAnew, FoundWays, Way } from './types'
import { wayOf } from './wayOf'

/** A longitude and latitude, in a building with its floor. */
export interface Place {
  position: Position
  floor?: string
}
type Kind = keyof FoundWays

/** So far from a road or walkway, in metres, nobody can be led along it. */
export const besideRoads = 100
const beside = { outdoor: besideRoads, indoor: 30 }

/** Finds ways through the building and over the roads that were opened last, and keeps the last way of each. */
export class WayFinder {
  /** The map draws a way as soon as it is found; null: there is none any more. */
  onFound: (way: Way | null) => void = () => {}
  readonly #session: Session
  readonly #files: FileService
  readonly #networks: Partial<Record<Kind, RoadNetwork>> = {}
  readonly #goals: Partial<Record<Kind, Place>> = {}
  #doors: Building['doors'] = []

  constructor(
    session: Session,
    readonly found: FoundWays,
    files: FileService = deviceFiles,
  ) {
    this.#session = session
    this.#files = files
    session.events.on('mapReplaced', () => Object.assign(found, { indoor: null, outdoor: null }))
  }

  async building(alias: string): Promise<Building> {
    const { data } = this.#session
    if (!this.#session.path(alias)) await this.#session.openDatasource(alias)
    return openBuilding(data, this.#session.path(alias)!)
  }

  async openBuilding(alias: string): Promise<void> {
    this.#networks.indoor = undefined
    const { ways, doors } = await this.building(alias)
    this.#networks.indoor = ways
    this.#doors = doors
  }

  /** By the name of its file. */
  async openRoads(name: string): Promise<void> {
    this.#networks.outdoor = undefined
    this.#networks.outdoor = await openNetwork(networkPath(this.#session.account, name), this.#files)
  }

  /** False when there is no way, or one of the ends is beside all ways. */
  find(kind: Kind, start: Place, goal: Place): boolean {
    this.#goals[kind] = goal
    const way = this.#search(kind, start, goal)
    this.found[kind] = way
    this.onFound(way)
    return way !== null
  }

  readonly findAnew: FindAnew = async (kind, position) => {
    const goal = this.#goals[kind]
    const way = goal ? this.#search(kind, { position, floor: floorsOf(this.#session).shown }, goal) : null
    if (!way) return null
    this.found[kind] = way
    this.onFound(way)
    return way
  }

  #search(kind: Kind, start: Place, goal: Place): Way | null {
    const network = this.#networks[kind]
    if (!network) return null
    const [from, to] = [start, goal].map(({ position, floor = '' }) => {
      // Who says no floor, or one of another building, stands where people come in.
      const isKnown = floor !== '' && network.about.floors.includes(floor)
      const on = kind === 'indoor' ? (isKnown ? floor : this.#doors[0]?.floor) : undefined
      return network.nearest(position, beside[kind], on)
    })
    const path = from && to && network.path(from, to)
    return path && wayOf(path, network.about.isOnEarth)
  }
}
