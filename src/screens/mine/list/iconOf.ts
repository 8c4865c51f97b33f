/*
 * Chooses a row's picture from the kind of list and, where that isn't enough, from the item: its
 * dataset type, its file ending or an image of its own.
 */
import { getThemeAssets } from '@/assets'
import { layerIcon } from '@/components/layerIcon'
import { extension } from '@/platform/files/path'
import { type MyDataItem, type MyDataType, types } from './MyData'

const icons = {
  [types.data]: 'my_data',
  [types.map]: 'my_map',
  [types.template]: 'my_map',
  [types.scene]: 'my_scene',
  [types.color]: 'my_color',
  [types.aimodel]: 'my_ai',
} as const

/** The picture in front of a row. */
export function iconOf(type: MyDataType, item: MyDataItem) {
  // These kinds, like symbols below, have no entry in icons, so they must be handled before the
  // lookup at the end.
  if (type === types.dataset || type === types.mark) return layerIcon(item.datasetType ?? 0)
  const { mine } = getThemeAssets()
  if (type === types.symbol) return symbolIcon(item.name ?? '')
  return item.img ?? mine[icons[type]]
}

const symbolIcon = (name: string) => {
  const { mine } = getThemeAssets()
  return { sym: mine.my_symbol, lsl: mine.my_plot, bru: mine.my_color }[extension(name)] ?? mine.my_local_data
}
