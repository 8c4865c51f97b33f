import { forgetDeletedMap, store } from '@/store'
import { FileTools } from '@/utils/FileTools'
import { ownTemplate, readMapSidecar, sidecarPath } from '@/utils/mapSidecar'
import { types } from '../list/MyData'
import { getRelatedMaps } from '../list/relatedMaps'

const userName = () => store.getState().user.currentUser.userName

/** Deletes a saved map with all that belongs to it. False: something of it is still there. */
export const deleteMap = async (path: string): Promise<boolean> =>
  (await FileTools.deleteFile(path)) && deleteBesideMap(path)

/** What stands beside a map goes last: as long as it is there, the next start goes on where the device has died. */
export async function deleteBesideMap(path: string): Promise<boolean> {
  const template = ownTemplate(await readMapSidecar(path))
  // The map on the screen goes on with its symbols, its animation and its template.
  const isOpen = store.getState().map.currentMap.path === path
  await store.dispatch(forgetDeletedMap(path))
  if (template && !isOpen) await deleteUnused(template)
  return FileTools.deleteFile(sidecarPath(path))
}

/** A copy of the map may still collect with its template. */
async function deleteUnused(template: string): Promise<void> {
  const maps = await getRelatedMaps(userName(), types.template, [{ path: template }])
  if (maps.length === 0) await FileTools.deleteFile(template)
}
