import type { FoundPlace, PlaceQuery } from '../data/types'
import { firstBaseMap, withLayerAt } from '../document/layerOrder'
import { allLayers, withoutLayers } from '../document/layerTree'
import { newTileLayer } from '../document/newLayer'
import { knownTileDatasets } from '../document/tileSources'
import type { DatasourceLink } from '../document/types'
import { findPlacesIn } from '../places/findPlacesIn'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import { documentOf } from '../session/place'

/** What is where, out of the open map's own data, and the traffic on its roads. */
export function createPlaceOperations(session: Session) {
  return {
    /** The nearest first. A dataset that can't be read hides no place of the others. */
    async findPlaces(query: PlaceQuery): Promise<FoundPlace[]> {
      const shown = allLayers(documentOf(session).layers).flatMap(({ layer }) =>
        layer.kind === 'vector' ? [[layer.alias, layer.dataset] as const] : [],
      )
      const datasets = new Map(shown.map((each) => [JSON.stringify(each), each]))
      const opened = [...datasets.values()].map(([alias, dataset]) => openedDataset(session, alias, dataset))
      return findPlacesIn(session.data, opened, query)
    },

    /** Shows the traffic above the base map and below all else. It is a look at the moment: no change of the map. */
    async openTrafficMap(link: DatasourceLink): Promise<boolean> {
      const isThere = documentOf(session).layers.some(
        (each) => each.kind === 'tiles' && each.alias === link.alias,
      )
      if (isThere) return true
      const [dataset] = knownTileDatasets(link) ?? []
      if (dataset === undefined) return false
      session.change(
        (document) => {
          const traffic = newTileLayer(document, link.alias, dataset)
          return {
            ...document,
            datasources: [...document.datasources.filter(({ alias }) => alias !== link.alias), link],
            layers: withLayerAt(document.layers, traffic, firstBaseMap(document.layers)),
          }
        },
        { silent: true },
      )
      return true
    },
    async removeTrafficMap(layer: string): Promise<boolean> {
      if (!documentOf(session).layers.some(({ name }) => name === layer)) return false
      session.change((document) => withoutLayers(document, [layer]), { silent: true })
      return true
    },
  }
}
