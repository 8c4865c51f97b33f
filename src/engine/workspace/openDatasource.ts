/*
 * Makes a datasource known to the session and adds a layer for the dataset asked for. Online
 * sources are registered and then asked for their maps over the network, while files are opened
 * and their datasets listed. Either way pick turns an index or a name into a name that exists, or
 * throws, which leaves the source open without a new layer.
 */
import { cleanPath } from '@/platform/files/path'
import type { Http } from '@/platform/http'
import { EngineType } from '../codes/EngineType'
import type { DatasetInfo } from '../data/types'
import { openable } from '../document/tileSources'
import { mapsOfService } from '../mapServices/mapsOfService'
import type { Session } from '../session'
import { addDatasetLayer, addTileLayer, type LayerPlace } from './addLayer'
import { atTruePlace } from './atTruePlace'
import { type DatasourceConnection, linkOf } from './datasourceConnection'

/**
 * Opens a datasource and shows one of its datasets, by index or name. With −1 or an empty name it is only opened:
 * an online source then needs no network.
 */
export async function openDatasource(
  session: Session,
  http: Http,
  connection: DatasourceConnection,
  dataset: number | string,
  place: LayerPlace,
): Promise<void> {
  const link = linkOf(connection)
  const onlyOpen = dataset === -1 || dataset === ''
  if (link.engineType !== EngineType.PQB) {
    session.onlineSources.set(link.alias, link)
    if (onlyOpen) return
    const maps = await mapsOfService(link, http)
    const name = pick(
      maps.map((each) => each.name),
      dataset,
    )
    const map = openable({ link, dataset: name, source: maps.find((each) => each.name === name)?.source })
    if (!map) return
    // openable may answer another link than the one asked for, so the session has to know that one
    // before the layer refers to it.
    session.onlineSources.set(map.link.alias, map.link)
    addTileLayer(session, map, place)
    return
  }
  await session.openDatasource(link.alias, link.server)
  if (onlyOpen) return
  const { datasets } = await session.data.datasource(link.server)
  const name = pick(
    datasets.map((each) => each.name),
    dataset,
  )
  // pick answered one of these names, so find has a result.
  const info = datasets.find((each) => each.name === name)!
  addDatasetLayer(session, link, await atTruePlace(session, link.server, info), place)
}

function pick(names: string[], dataset: number | string): string {
  // Index 2 of two datasets gives undefined, just like an unknown name, and is refused below.
  const name = typeof dataset === 'number' ? names[dataset] : names.find((each) => each === dataset)
  if (name === undefined) throw new Error(`The datasource has no dataset ${dataset}`)
  return name
}

/** Datasets of a file, whether it is open or not. */
export async function fileDatasets(session: Session, server: string): Promise<DatasetInfo[]> {
  // One cleaned path serves both calls, so the close meets the datasource that was opened.
  const path = cleanPath(server)
  const { datasets } = await session.data.openDatasource(path, true)
  await session.data.closeDatasource(path)
  return datasets
}
