import type { FoundPlace, PlaceQuery } from '../data/types'
import { allLayers, changeSiblings, usedDatasources } from '../document/layerTree'
import { newTileLayer } from '../document/newLayer'
import type { DatasourceLink } from '../document/types'
import { lineLength } from '../geometry/lineLength'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import { documentOf } from '../session/place'
import { serviceDatasets } from '../workspace/serviceDatasets'

/** What is where, out of the open map's own data, and the traffic on its roads. */
export function createPlaceOperations(session: Session) {
  return {
    /** The nearest first. A dataset that can't be read hides no place of the others. */
    async findPlaces(query: PlaceQuery): Promise<FoundPlace[]> {
      const shown = allLayers(documentOf(session).layers).flatMap(({ layer }) =>
        layer.kind === 'vector' ? [[layer.alias, layer.dataset] as const] : [],
      )
      const datasets = new Map(shown.map((each) => [JSON.stringify(each), each]))
      const found = await Promise.all(
        [...datasets.values()].map(async ([alias, dataset]) => {
          try {
            return await session.data.findPlaces(await openedDataset(session, alias, dataset), query)
          } catch (error) {
            console.warn(`"${dataset}" can't be searched for places: ${(error as Error).message}`)
            return []
          }
        }),
      )
      return oncePerPlace(found)
        .sort((a, b) => a.distance - b.distance)
        .slice(0, query.limit)
    },

    /** Shows the traffic above the base map and below all else. It is a look at the moment: no change of the map. */
    async openTrafficMap(link: DatasourceLink): Promise<boolean> {
      const isThere = documentOf(session).layers.some(
        (each) => each.kind === 'tiles' && each.alias === link.alias,
      )
      if (isThere) return true
      const [dataset] = await serviceDatasets(link)
      if (dataset === undefined) return false
      session.change(
        (document) => {
          const place = document.layers.findLastIndex(({ kind }) => kind !== 'tiles') + 1
          return {
            ...document,
            datasources: [...document.datasources.filter(({ alias }) => alias !== link.alias), link],
            layers: document.layers.toSpliced(place, 0, newTileLayer(document, link.alias, dataset)),
          }
        },
        { silent: true },
      )
      return true
    },
    async removeTrafficMap(layer: string): Promise<boolean> {
      if (!documentOf(session).layers.some(({ name }) => name === layer)) return false
      session.change(
        (document) => {
          const next = changeSiblings(document, layer, (siblings, index) => siblings.toSpliced(index, 1))
          return { ...next, datasources: usedDatasources(next) }
        },
        { silent: true },
      )
      return true
    },
  }
}

/** A hotel can be a point of one dataset and a building of another: so near to each other, in metres, they are one. */
const sameSpot = 50

function oncePerPlace(found: readonly FoundPlace[][]): FoundPlace[] {
  const places: FoundPlace[] = []
  for (const dataset of found) {
    const others = [...places]
    for (const place of dataset) {
      const twin = others.find(
        ({ name, location }) => name === place.name && isNear(location, place.location),
      )
      if (!twin) places.push(place)
      else if (place.address.length > twin.address.length) twin.address = place.address
    }
  }
  return places
}

const isNear = (a: FoundPlace['location'], b: FoundPlace['location']) =>
  lineLength([
    [a.x, a.y],
    [b.x, b.y],
  ]) < sameSpot
