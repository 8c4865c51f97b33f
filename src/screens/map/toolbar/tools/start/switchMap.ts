/*
 * Puts a map picked from the list in place of the open one. The checks come first: a map that is
 * already open, a row without a path and a file that is gone each end in a toast, with the open
 * map untouched. The exchange is handed over as a callback, so that the question about saving
 * comes before it.
 */
import { words } from '@/language'
import {
  type CurrentMap,
  forgetDeletedMap,
  getMapSetting,
  setMap2Dto3D,
  setOpenOnlineMap,
  store,
} from '@/store'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { tellFailure, whyNotRead } from '@/utils/whyFailed'
import { askToSave } from '../../../saveOrLeave'
import type { ToolbarRow } from '../../list/section'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { replaceMap } from './replaceMap'

/**
 * Opens another saved map in place of the open one, which is saved or given up before. One that has gone leaves the list,
 * which `showList` shows anew.
 */
export async function switchMap({ name, path }: ToolbarRow, showList: () => Promise<void>): Promise<void> {
  if (path === store.getState().map.currentMap.path) return Toast.show(words().Prompt.THE_MAP_IS_OPENED)
  if (!path) return Toast.show(words().Application.MAP_NOT_SWITCHED)
  if (!(await FileTools.fileIsExist(path))) {
    await store.dispatch(forgetDeletedMap(path))
    Toast.show(words().Application.FILE_GONE)
    return showList()
  }
  await askToSave(() => exchange({ name, path }))
}

async function exchange(next: CurrentMap): Promise<void> {
  const { setContainerLoading, setToolbarVisible } = ToolbarDispatcher.getParams()
  const { SWITCHING, SWITCHING_SUCCESS } = words().Prompt
  setContainerLoading?.(true, SWITCHING)
  try {
    await store.dispatch(setMap2Dto3D(false))
    await store.dispatch(setOpenOnlineMap(true))
    // Rejects when the next map can't be read or shown, so the steps below, with the toast of
    // success, are skipped.
    await replaceMap(next)
    await store.dispatch(setMap2Dto3D(true))
    await store.dispatch(getMapSetting())
    await setToolbarVisible?.(false)
    Toast.show(SWITCHING_SUCCESS)
    // Not awaited: the loading text goes without waiting for the offer.
    void GLOBAL.unfinishedWork?.offer()
  } catch (error) {
    tellFailure(words().Application.MAP_NOT_SWITCHED, error, whyNotRead(error))
  } finally {
    setContainerLoading?.(false)
  }
}
