/*
 * Lists the account's scene files together with the scenes of servers, and opens the one that is
 * tapped. `showScenes` builds the rows anew each time, so it also serves to refresh the list after
 * `addOnlineScene` has put an entry into the shared `onlineScenes` array. A server's row carries
 * its `server` along to `openFrom`, while a row from a file has none.
 */
import { getToolAssets } from '@/assets'
import { ConstPath } from '@/constants/ConstPath'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { askToSaveScene } from '@/screens/scene/leaveScene'
import { type OnlineScene, onlineScenes } from '@/screens/scene/onlineScenes'
import { store } from '@/store'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { whyEmpty } from '@/utils/whyEmpty'
import type { ToolbarRow } from '../../list/section'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { folders } from '../start/account'

/** The account's scenes, and those of servers. */
export async function showScenes(): Promise<void> {
  const { scene, onlineScene, add } = getToolAssets().list
  // A failure here costs only the account's own rows: it is logged and told, and the online scenes
  // are still listed.
  const own = await ownScenes().catch((error: unknown) => {
    console.warn(`The scenes can't be listed: ${error}`)
    Toast.show(words().Prompt.NO_SCENE_LIST)
    return []
  })
  // Own scenes come first. Rows are copied to get their image, so the entries in `onlineScenes`
  // stay unchanged.
  const scenes: ToolbarRow[] = [
    ...own.map((row) => ({ ...row, image: scene })),
    ...onlineScenes.map((row) => ({ ...row, image: onlineScene })),
  ]
  const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
  showFullMap?.(true)
  await setToolbarVisible?.(true, ConstToolType.MAP3D_WORKSPACE_LIST, {
    containerType: 'list',
    data: [
      {
        title: words().Map_Label.SCENE,
        image: scene,
        data: scenes,
        emptyText: await whyEmpty(scenes, store.getState().user.currentUser, 'SCENE'),
        extraData: { title: words().Prompt.ADD_ONLINE_SCENE, image: add, action: addOnlineScene },
      },
    ],
    buttons: ['cancel'],
  })
}

/**
 * A scene's name is its file name without the ending, and the time of its last change becomes the
 * subtitle.
 */
async function ownScenes(): Promise<ToolbarRow[]> {
  const folder = await FileTools.appendingHomeDirectory(`${folders.account}${ConstPath.RelativePath.Scene}`)
  // An account without a scene folder has no scenes, which is not an error.
  if (!(await FileTools.fileIsExist(folder))) return []
  const files = await FileTools.getPathListByFilter(folder, { extension: 'pxp', type: 'file' })
  // Cutting at the last dot keeps earlier ones: "Harbour.v2.pxp" becomes "Harbour.v2".
  return files.map(({ name, mtime }) => ({ name: name.slice(0, name.lastIndexOf('.')), subTitle: mtime }))
}

/**
 * The scene must be in the array before `showScenes` runs, or the new list would lack it. The page
 * closes without waiting for that list.
 */
function addOnlineScene(): void {
  NavigationService.navigate('AddOnlineScense', {
    cb(scene: OnlineScene) {
      onlineScenes.push(scene)
      void showScenes()
      NavigationService.goBack('AddOnlineScense')
    },
  })
}

/** Opens what was chosen, once the open scene is saved or given up. When that fails, the list stays. */
export async function openFrom({ name = '', server }: ToolbarRow): Promise<void> {
  // Ends before the question about saving, since nothing would be replaced.
  if (name === GLOBAL.sceneName) return Toast.show(words().Prompt.THE_SCENE_IS_OPENED)
  await askToSaveScene(async () => {
    const { openScene, setToolbarVisible } = ToolbarDispatcher.getParams()
    if (await openScene?.(name, server as string | undefined)) await setToolbarVisible?.(false)
    else Toast.show(words().Prompt.NO_SCENE)
  })
}
