import { OCollector, OMap } from '@/bridge/EngineBridge'
import { setSelection, store } from '@/store'

/**
 * Deletes the selected objects, layer by layer. False: a layer refused, and what it and the later ones hold is still
 * there and still selected. What an edit has made of them counts: of an object that was just split one part goes.
 */
export async function removeSelected(): Promise<boolean> {
  const { selection } = store.getState().layers
  try {
    await OMap.submit()
  } catch (error) {
    console.warn(`The edit can't be written, so nothing is deleted: ${error}`)
    return false
  }
  for (const [place, { layerInfo, ids }] of selection.entries()) {
    if (ids.length === 0) continue
    const isRemoved = await OCollector.removeByIds(ids, layerInfo.path ?? '').catch((error: unknown) => {
      console.warn(`The objects of ${layerInfo.path} can't be deleted: ${error}`)
      return false
    })
    if (isRemoved === true) continue
    await store.dispatch(setSelection(selection.slice(place)))
    return false
  }
  await store.dispatch(setSelection())
  return true
}
