import { type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { countBaseLayers, isMarks } from './sections'

export type Move = 'up' | 'down' | 'top' | 'bottom'

/** Moves a layer. The marks above all `layers` of the map stay there, and those of the base map below. */
export async function moveLayer(
  { path, groupName }: LayerRecord,
  move: Move,
  layers: readonly LayerRecord[],
): Promise<void> {
  if (move === 'up') await OMap.moveUpLayer(path)
  if (move === 'down') await OMap.moveDownLayer(path)
  if (move === 'top') {
    const marks = layers.findIndex((layer) => !isMarks(layer))
    await OMap.moveToTop(path, groupName ? 0 : marks)
  }
  if (move === 'bottom') await OMap.moveToBottom(path, groupName ? 0 : countBaseLayers(layers))
}
