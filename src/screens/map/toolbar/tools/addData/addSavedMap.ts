/*
 * Adds a saved map to the open one behind a loading sign, then tells the outcome and closes the
 * toolbar.
 */
import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { tellMissingData } from '../../../openMapData'
import type { ToolbarRow } from '../../list/section'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { makeNewestCurrent } from './makeNewestCurrent'

/** Lays the layers of another saved map over the open one. */
export async function addSavedMap({ name }: ToolbarRow): Promise<void> {
  const { setContainerLoading, setToolbarVisible } = ToolbarDispatcher.getParams()
  const { LOADING, ADD_SUCCESS, ADD_MAP_FAILED } = words().Prompt
  setContainerLoading?.(true, LOADING)
  try {
    // Anything but true counts as failure, and then no layer is made current.
    const isAdded = (await OMap.addMap(name)) === true
    if (isAdded) await makeNewestCurrent(false)
    Toast.show(isAdded ? ADD_SUCCESS : ADD_MAP_FAILED)
    if (isAdded) await tellMissingData()
  } catch (error) {
    tellFailure(ADD_MAP_FAILED, error)
  }
  // Reached after a failure as well, because the catch above doesn't throw again. Otherwise the
  // loading sign would stay.
  setContainerLoading?.(false)
  await setToolbarVisible?.(false)
}
