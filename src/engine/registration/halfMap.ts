import { DatasetType } from '../codes/DatasetType'
import { united } from '../data/geopackage/geometryBlob'
import type { DatasetInfo } from '../data/types'
import { movedBounds } from '../data/viewBlock'
import { mapSystem } from '../document/mapSystem'
import { newLayer, newTileLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import { onlineMaps } from '../document/onlineMaps'
import type { MapDocument } from '../document/types'
import { isPlaced, transformer, unknownSystem } from '../geometry/crs'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import type { Session } from '../session'
import { mapBounds } from '../session/place'

/** Datasets of a datasource by their places in its list. */
export interface ChosenDatasets {
  datasourceName: string
  data: number[]
}

export interface HalfMap {
  document: MapDocument
  /** What its coordinates are in. A map needs some system, but the data may have none. */
  system: CoordinateSystem
  bounds: Bounds | null
}

interface Shown {
  alias: string
  info: DatasetInfo
}

/**
 * A map of the chosen datasets, in the system of the first one that has any. Pictures lie below all that they would hide,
 * and below them online maps, which show what the open map shows.
 */
export async function halfMap(session: Session, chosen: readonly ChosenDatasets[]): Promise<HalfMap> {
  const online = onlineMaps(session.document).flatMap(({ link, datasets }) => {
    const { data = [] } = chosen.find(({ datasourceName }) => datasourceName === link.alias) ?? {}
    return data.flatMap((place) => (datasets[place] ? [{ link, dataset: datasets[place] }] : []))
  })
  const datasets: Shown[] = []
  for (const { datasourceName: alias, data } of chosen) {
    if (data.length === 0 || online.some(({ link }) => link.alias === alias)) continue
    await session.openDatasource(alias)
    const listed = (await session.data.datasource(session.path(alias)!)).datasets
    for (const place of data) if (listed[place]) datasets.push({ alias, info: listed[place] })
  }

  const empty = newMap()
  const placed = datasets.find(({ info }) => isPlaced(info.crs))?.info.crs
  const system = placed ? mapSystem(placed) : online.length > 0 ? empty.crs : unknownSystem
  let document: MapDocument = {
    ...empty,
    crs: isPlaced(system) ? system : empty.crs,
    datasources: online.map(({ link }) => link),
  }
  let bounds: Bounds | null = null
  const isPicture = ({ info }: Shown) => Number(info.raster !== undefined)
  for (const { alias, info } of datasets.toSorted((one, other) => isPicture(one) - isPicture(other))) {
    if (info.type === DatasetType.TABULAR) continue
    document = { ...document, layers: [...document.layers, newLayer(document, alias, info)] }
    if (info.bounds) bounds = united(bounds, movedBounds(info.bounds, transformer(info.crs, system)))
  }
  for (const { link, dataset } of online)
    document = { ...document, layers: [...document.layers, newTileLayer(document, link.alias, dataset)] }
  if (!bounds && online.length > 0)
    bounds = movedBounds(mapBounds(session), transformer(session.document!.crs, system))
  return { document, system, bounds }
}
