import { collectionName, GeoStyle, OMap } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { type RootState, store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { kinds, type Way } from './ways'

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

/** How a new layer draws what it takes: with the chosen symbol, when that one is for such objects. */
function symbolStyle({ kind }: Way, { currentSymbol }: RootState['symbol']): GeoStyle {
  const style = new GeoStyle()
  const { symbol, style: field } = kinds[kind]
  if (currentSymbol.id !== undefined && String(currentSymbol.type).toLowerCase() === symbol)
    style[field] = Number(currentSymbol.id)
  return style
}

/** Green, on a red ground: nothing on a map looks like what is still being collected. */
export function drawingStyle(): GeoStyle {
  const style = new GeoStyle()
  style.setPointColor(0, 255, 0)
  style.setLineColor(0, 255, 0)
  style.setFillForeColor(255, 0, 0)
  return style
}

/** Where collected objects go: to the layer of the template's kind, to the layer named, or to a dataset of their own. */
export async function collectionTarget(way: Way, layerPath?: string) {
  const { template, symbol, collection, map, user } = store.getState()
  const kind = template.currentTemplateInfo
  if (kind.layerPath) return { layerPath: kind.layerPath, purpose: template.latestTemplateSymbols[0] }
  if (layerPath) return { layerPath }
  const { type, id } = symbol.currentSymbol
  const folder = accountFolder(user.currentUser.userName) + ConstPath.RelativePath.Datasource
  return {
    datasourcePath: collection.datasourceParentPath || (await FileTools.appendingHomeDirectory(folder)),
    datasourceName: collection.datasourceName || (await nameAfterMap(map.currentMap.name)),
    datasetName: type ? `${type}_${id}` : '',
    datasetType: kinds[way.kind].dataset,
    style: symbolStyle(way, symbol),
  }
}

async function nameAfterMap(name?: string): Promise<string> {
  const known = name || (await OMap.getMapInfo())?.name
  return isText(known) ? collectionName(known) : `Collection-${Date.now()}`
}
