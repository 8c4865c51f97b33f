import { DatasetType } from '../codes/DatasetType'
import { united } from '../data/geopackage/geometryBlob'
import { movedBounds } from '../data/viewBlock'
import { mapSystem } from '../document/mapSystem'
import { newLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import type { MapDocument } from '../document/types'
import { isPlaced, transformer, unknownSystem } from '../geometry/crs'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import type { Session } from '../session'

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

/** A map of the chosen datasets, in the system of the first one that has any. */
export async function halfMap(session: Session, chosen: readonly ChosenDatasets[]): Promise<HalfMap> {
  const datasets = []
  for (const { datasourceName: alias, data } of chosen) {
    if (data.length === 0) continue
    await session.openDatasource(alias)
    const listed = (await session.data.datasource(session.path(alias)!)).datasets
    for (const place of data) if (listed[place]) datasets.push({ alias, info: listed[place] })
  }
  const placed = datasets.find(({ info }) => isPlaced(info.crs))
  const system = placed ? mapSystem(placed.info.crs) : unknownSystem
  const empty = newMap()
  let document: MapDocument = {
    ...empty,
    crs: placed ? system : empty.crs,
    settings: { ...empty.settings, magnifier: true },
  }
  let bounds: Bounds | null = null
  for (const { alias, info } of datasets) {
    if (info.type === DatasetType.TABULAR) continue
    document = { ...document, layers: [...document.layers, newLayer(document, alias, info)] }
    if (info.bounds) bounds = united(bounds, movedBounds(info.bounds, transformer(info.crs, system)))
  }
  return { document, system, bounds }
}
