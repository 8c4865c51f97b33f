import { DatasetType, type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { type BaseMap, ConstOnline } from '@/constants/ConstOnline'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** How many layers at the bottom of the open map are base maps. */
    BaseMapSize?: number
  }
}

const knownNames = [
  'roadmap@GoogleMaps',
  'satellite@GoogleMaps',
  'terrain@GoogleMaps',
  'hybrid@GoogleMaps',
  'TrafficMap@BaiduMap',
  'Standard@OpenStreetMaps',
  'CycleMap@OpenStreetMaps',
  'TransportMap@OpenStreetMaps',
  'quanguo@OrvaneCloud',
  'roadmap_cn@bingMap',
  'baseMap',
  'vec@tianditu',
  'cva@tiandituCN',
  'eva@tiandituEN',
  'img@tiandituImg',
  'cia@tiandituImgCN',
  'eia@tiandituImgEN',
  'ter@tiandituTer',
  'cta@tiandituTerCN',
  ConstOnline.Sentinel2.DSParams.alias,
  ConstOnline.OpenTopoMap.DSParams.alias,
]

/** Without the number that a second layer of one name gets: "vec#1@tianditu". */
const unnumbered = (name: string) => name.replace(/#\d+(?=@|$)/, '')
const plain = (name: string) => unnumbered(name).toUpperCase()

let names = new Set(knownNames.map(plain))

/** Says which layers are the user's own base maps, besides those that the application knows. */
export function setBaseMap(own: string | string[]): void {
  names = new Set([...knownNames, ...[own].flat().filter(Boolean)].map(plain))
}

type Layer = Pick<LayerRecord, 'name' | 'type'>

export function isBaseLayer(layer?: Partial<Layer> | null): boolean {
  const isPicture = layer?.type === DatasetType.IMAGE || layer?.type === DatasetType.MBImage
  return isPicture && names.has(plain(layer.name ?? ''))
}

/** The map under a new map, from the top down. */
export function getDefaultBaseMapData(language: string | undefined = GLOBAL.language): BaseMap | BaseMap[] {
  if (language === 'CN') return [ConstOnline.tiandituCN, ConstOnline.tianditu]
  return { ...ConstOnline.Google, layerIndex: 1 }
}

/** Lays a base map under the open map, unless `layers` show that it has one. */
export async function addBaseMap(
  layers: Pick<Layer, 'name'>[] = [],
  source: BaseMap | BaseMap[] = ConstOnline.Google,
  layerIndex?: number,
  flag = true,
): Promise<void> {
  GLOBAL.BaseMapSize = layers.filter(({ name }) => names.has(plain(name))).length
  if (GLOBAL.BaseMapSize > 0) return
  const sources = [source].flat()
  for (const { DSParams, layerIndex: usual } of sources)
    await OMap.openDatasource(DSParams, layerIndex ?? usual, false, flag)
  GLOBAL.BaseMapSize = sources.length
}

export const openDefaultBaseMap = () => addBaseMap([], getDefaultBaseMapData())

/**
 * Puts another base map under the open map. The old one goes only when the new one is there: false means that the map
 * is as it was, and the user has been told.
 */
export async function OpenData(
  source: BaseMap | BaseMap[],
  layerIndex: number,
  done?: () => void,
): Promise<boolean> {
  const sources = [source].flat()
  const before = await OMap.getLayersByType()
  const newLayers = async () => {
    const paths = new Set(before.map(({ path }) => path))
    return (await OMap.getLayersByType()).filter(({ path }) => !paths.has(path))
  }
  try {
    let isReachable = false
    for (const { DSParams } of sources) isReachable = (await OMap.isDatasourceOpen(DSParams)) === true
    if (!isReachable) throw new Error('no answer')
    for (const { DSParams } of sources)
      if ((await OMap.openDatasource(DSParams, layerIndex, false)) !== true) throw new Error('it was refused')
  } catch (error) {
    console.warn(`The base map can't be opened: ${error}`)
    for (const { path } of await newLayers()) await OMap.removeLayer(path)
    Toast.show(words().Prompt.NETWORK_REQUEST_FAILED)
    return false
  }

  const added = await newLayers()
  const old = before.filter(isBaseLayer)
  for (const { path } of old) await OMap.removeLayer(path)
  const inUse = new Set(added.map(({ datasourceAlias }) => datasourceAlias))
  for (const { datasourceAlias } of old)
    if (!inUse.has(datasourceAlias)) await OMap.closeDatasource(datasourceAlias)
  for (const { path, caption } of added)
    if (caption !== unnumbered(caption)) await OMap.renameLayer(path, unnumbered(caption))
  GLOBAL.BaseMapSize = sources.length
  done?.()
  return true
}
