import { ConstPath } from '@/constants/ConstPath'
import { setCurrentMap, store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { sidecarPath } from '@/utils/mapSidecar'

/** Where the account keeps its templates, with a closing "/". */
export const templateFolder = () =>
  accountFolder(store.getState().user.currentUser.userName) + ConstPath.RelativePath.Template

export const baseName = (path = '') => path.slice(path.lastIndexOf('/') + 1).replace(/\.[^.]*$/, '')

/**
 * Has the open map collect with a template, also when it is opened again. The path starts below the folder of all
 * accounts; an empty one stands for no template.
 */
export async function setMapTemplate(template: string): Promise<void> {
  const { currentMap } = store.getState().map
  const sidecar = sidecarPath(currentMap.path ?? '')
  if (currentMap.path && (await FileTools.fileIsExist(sidecar))) {
    const { OwnTemplate: _, ...kept }: Record<string, unknown> = JSON.parse(await FileTools.readFile(sidecar))
    if (kept.Template !== template) {
      const isWritten = await FileTools.writeFile(sidecar, JSON.stringify({ ...kept, Template: template }))
      if (!isWritten) throw new Error(`${sidecar} can't be written`)
    }
  }
  await store.dispatch(setCurrentMap({ ...currentMap, Template: template }))
}
