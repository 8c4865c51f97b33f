import { type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { userName } from '@/screens/map/toolbar/tools/start/account'

export type Move = 'up' | 'down' | 'top' | 'bottom'

/** Moves a layer. The user's marks stay above all others and the layers of the base map below. */
export async function moveLayer(
  { path, groupName }: LayerRecord,
  move: Move,
  baseLayers: number,
): Promise<void> {
  if (move === 'up') await OMap.moveUpLayer(path)
  if (move === 'down') await OMap.moveDownLayer(path)
  if (move === 'top') {
    await OMap.moveToTop(path)
    const marks = groupName ? 0 : await OMap.getTaggingLayerCount(userName())
    for (let step = 0; step < marks; step++) await OMap.moveDownLayer(path)
  }
  if (move === 'bottom') {
    await OMap.moveToBottom(path)
    for (let step = 0; step < (groupName ? 0 : baseLayers); step++) await OMap.moveUpLayer(path)
  }
}
