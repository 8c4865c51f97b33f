import { EventConst } from '../codes/EventConst'
import { movedBounds } from '../data/viewBlock'
import { layerSystem } from '../document/layerSystem'
import { allLayers, withProperties } from '../document/layerTree'
import type { MapDocument, MapLayer, VectorLayer } from '../document/types'
import { transformer } from '../geometry/crs'
import type { Bounds } from '../geometry/types'
import type { Session } from '../session'
import { flatLayers, seenAt } from '../view/flatLayers'
import { paced } from '../view/paced'
import { indoor } from './building'
import { levelOf } from './levelOf'

interface House {
  alias: string
  bounds: Bounds
  /** From the lowest to the highest. */
  floors: string[]
}

/** Smaller on the screen, a building has no floors to choose from. In layout units. */
const leastSize = 80
const onOneFloor = /^floor = '((?:[^']|'')*)'(?: and \((.*)\))?$/s

const isOfHouse = (layer: MapLayer): layer is VectorLayer =>
  layer.kind === 'vector' && layer.dataset.startsWith('Indoor ')

/**
 * The map shows one floor of a building at a time, by the filters of the building's layers. There is a floor to speak of
 * only while the building is seen.
 */
class Floors {
  /** Of the building in view; empty without one. */
  shown = ''
  /** Of which building, and what floors it had, when that was told last. */
  #told = ''
  #houses = new Map<string, Promise<House | null>>()
  #look = paced(() => void this.#lookAround(), 200)

  constructor(readonly session: Session) {
    session.events.on(EventConst.MAP_SCALEVIEW_CHANGE, this.#look)
    session.onDocument(this.#look)
    const lookAnew = () => {
      this.#houses.clear()
      this.#look()
    }
    session.events.on('dataChanged', ({ dataset }) => {
      if (dataset === indoor.floors) lookAnew()
    })
    // While no map was open, another building may have come in the place of one that was deleted.
    session.events.on('mapReplaced', lookAnew)
  }

  /** The building in view, else the first that the map has. */
  async house(): Promise<House | undefined> {
    const { document } = this.session
    if (!document) return undefined
    const aliases = allLayers(document.layers).flatMap(({ layer }) => (isOfHouse(layer) ? [layer.alias] : []))
    const houses = await Promise.all([...new Set(aliases)].map((alias) => this.#read(alias)))
    const known = houses.filter((house) => house !== null)
    return known.find((house) => this.#isSeen(house)) ?? known[0]
  }

  /** Answers the floor that is seen then; false where no building is, or it has no such floor. */
  async show(floor: string): Promise<string | false> {
    const house = await this.house()
    if (!house?.floors.includes(floor)) return false
    this.#filter(house.alias, floor)
    this.#tell(this.#isSeen(house) ? floor : '', house)
    return this.shown || false
  }

  async #lookAround(): Promise<void> {
    const house = await this.house().catch(() => undefined)
    const { document } = this.session
    if (!document || !house || !this.#isSeen(house)) return this.#tell('')
    const chosen = floorOf(document, house.alias)
    // Until somebody chooses one: people come in on the ground.
    const ground = house.floors.find((each) => levelOf(each) >= 0) ?? house.floors[0]
    const floor = house.floors.includes(chosen) ? chosen : ground
    this.#filter(house.alias, floor)
    this.#tell(floor, house)
  }

  #tell(floor: string, house?: House): void {
    const told = floor && `${house?.alias} ${house?.floors}`
    if (floor === this.shown && told === this.#told) return
    this.shown = floor
    this.#told = told
    this.session.events.emit(EventConst.IS_FLOOR_HIDDEN, { currentFloorID: floor })
  }

  #isSeen({ alias, bounds }: House): boolean {
    const { view, document } = this.session
    if (!view || !document) return false
    const layers = flatLayers(document.layers).filter((each) => seenAt(each, view.scale()))
    if (!layers.some(({ layer }) => isOfHouse(layer) && layer.alias === alias)) return false
    const seen = view.bounds()
    const size = Math.max(bounds.right - bounds.left, bounds.top - bounds.bottom) / view.pixel()
    return (
      size >= leastSize &&
      bounds.left < seen.right &&
      bounds.right > seen.left &&
      bounds.bottom < seen.top &&
      bounds.top > seen.bottom
    )
  }

  #read(alias: string): Promise<House | null> {
    const { session } = this
    const [path, document] = [session.path(alias), session.document]
    if (!path || !document) return Promise.resolve(null)
    const system = layerSystem(document)
    const key = `${path} ${system.definition}`
    const read = async (): Promise<House | null> => {
      const ref = { path, dataset: indoor.floors }
      const { bounds, crs } = await session.data.dataset(ref)
      const { fields, rows } = await session.data.records(ref, { page: 0, size: 1000 })
      const place = fields.findIndex(({ name }) => name === 'floor')
      const floors = [...new Set(rows.map((row) => String(row[place] ?? '')))].filter(Boolean)
      if (!bounds || !floors.length) return null
      floors.sort((one, other) => levelOf(one) - levelOf(other))
      return { alias, floors, bounds: movedBounds(bounds, transformer(crs, system)) }
    }
    const known = this.#houses.get(key) ?? read().catch(() => null)
    this.#houses.set(key, known)
    return known
  }

  /** Where somebody looks is no change of the map. */
  #filter(alias: string, floor: string): void {
    this.session.change(
      (document) => withProperties(document, { layers: filtered(document.layers, alias, floor) }),
      { silent: true },
    )
  }
}

/** The very same layers when they already show that floor. */
function filtered(layers: readonly MapLayer[], alias: string, floor: string): readonly MapLayer[] {
  const next = layers.map((layer) => {
    if (layer.kind === 'group')
      return withProperties(layer, { layers: filtered(layer.layers, alias, floor) as MapLayer[] })
    if (!isOfHouse(layer) || layer.alias !== alias) return layer
    const [, , own = ''] = onOneFloor.exec(layer.filter) ?? ['', '', layer.filter]
    const here = `floor = '${floor.replaceAll("'", "''")}'`
    return withProperties(layer, { filter: own ? `${here} and (${own})` : here })
  })
  return next.every((layer, place) => layer === layers[place]) ? layers : next
}

function floorOf({ layers }: MapDocument, alias: string): string {
  for (const { layer } of allLayers(layers)) {
    const found = isOfHouse(layer) && layer.alias === alias && onOneFloor.exec(layer.filter)
    if (found) return found[1].replaceAll("''", "'")
  }
  return ''
}

const known = new WeakMap<Session, Floors>()

export function floorsOf(session: Session): Floors {
  const floors = known.get(session) ?? new Floors(session)
  known.set(session, floors)
  return floors
}
