import { OCollector, OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { setSelection, store } from '@/store'
import { succeeds, tellFailure } from '@/utils/whyFailed'

/**
 * Deletes the selected objects, layer by layer. False: a layer refused, and what it and the later ones hold is still
 * there and still selected, and the user has heard why. What an edit has made of them counts: of an object that was just
 * split one part goes.
 */
export async function removeSelected(): Promise<boolean> {
  const { selection } = store.getState().layers
  const { FAILED_TO_DELETE } = words().Prompt
  try {
    await OMap.submit()
  } catch (error) {
    tellFailure(FAILED_TO_DELETE, error)
    return false
  }
  for (const [place, { layerInfo, ids }] of selection.entries()) {
    if (ids.length === 0) continue
    if (await succeeds(OCollector.removeByIds(ids, layerInfo.path ?? ''), FAILED_TO_DELETE)) continue
    await store.dispatch(setSelection(selection.slice(place)))
    return false
  }
  await store.dispatch(setSelection())
  return true
}
