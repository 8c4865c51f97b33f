import { type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { sectionsOf } from './sections'

export type Move = 'up' | 'down' | 'top' | 'bottom'

const operations = {
  up: 'moveUpLayer',
  down: 'moveDownLayer',
  top: 'moveToTop',
  bottom: 'moveToBottom',
} as const

/** Moves a layer past the rows that the user sees beside it; false when there are none on that side. */
export async function moveLayer(
  { path, groupName }: LayerRecord,
  move: Move,
  layers: readonly LayerRecord[],
): Promise<boolean> {
  const rows = groupName ? await OMap.getLayersByGroupPath(groupName) : sectionsOf(layers).layers
  const place = rows.findIndex((row) => row.path === path)
  const target = { up: place - 1, down: place + 1, top: 0, bottom: rows.length - 1 }[move]
  const passed = rows[target]
  if (!passed || target === place) return false
  await OMap[operations[move]](path, passed.name)
  return true
}
