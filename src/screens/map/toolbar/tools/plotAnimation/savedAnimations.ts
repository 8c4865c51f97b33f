/*
 * Lists, saves and opens the animations of the open map, which lie in a folder named after that
 * map. Saving uses the list as well, to propose a free name and to notice one that is taken. Both
 * saving and opening ask the user before something is replaced.
 */
import { OMap } from '@/bridge/EngineBridge'
import { isMeant } from '@/components/isMeant'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { freeName } from '@/platform/files/freeName'
import { fileNameOf } from '@/platform/files/safeName'
import { proposedName } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import type { ToolbarRow } from '../../list/section'
import { folders } from '../start/account'

/** Each map has its own animations. */
async function place(): Promise<{ mapName: string; folder: string }> {
  // An empty name falls back too, so the path always ends in a folder for the map.
  const mapName = (await OMap.getMapName()) || 'Map'
  return {
    mapName,
    folder: `${folders.account}${ConstPath.RelativeFilePath.Animation}${fileNameOf(mapName)}`,
  }
}

const titleOf = (fileName: string) => fileName.split('.')[0]

/** The saved animations of the open map. */
export async function savedAnimations(): Promise<ToolbarRow[]> {
  const { folder } = await place()
  // A listing that fails counts as an empty one, so the list and the check for taken names go on
  // without it.
  const entries = await FileTools.getDirectoryContent(folder).catch(() => [])
  // Folders are dropped before the numbering, so the indexes run from 0 without gaps.
  return entries
    .filter(({ type }) => type === 'file')
    .map(({ name }, index) => ({ title: titleOf(name), index, path: `${folder}/${name}` }))
}

/** Asks for a name and saves the animation under it. */
export async function saveAnimation(): Promise<void> {
  const { mapName, folder } = await place()
  const taken = (await savedAnimations()).map(({ title = '' }) => title)
  const { Map_Main_Menu, Prompt } = words()
  NavigationService.navigate('InputPage', {
    headerTitle: Map_Main_Menu.PLOT_SAVE_ANIMATION,
    value: freeName(proposedName(mapName), taken),
    placeholder: Prompt.ENTER_ANIMATION_NAME,
    type: 'name',
    async cb(name: string) {
      // An empty name ends it silently. A taken one is saved only after the user agrees to replace
      // it; otherwise the page stays open for another name.
      if (!name || (taken.includes(name) && !(await isMeant(words().Application.NAME_REPLACE)))) return
      GLOBAL.Loading?.setLoading(true, Prompt.SAVEING)
      try {
        await OMap.animationSave(folder, name)
        // The page closes only after the engine has saved, so a failure leaves the typed name in
        // place for another try.
        NavigationService.goBack('InputPage')
        Toast.show(Prompt.SAVE_SUCCESSFULLY)
      } catch (error) {
        tellFailure(Prompt.SAVE_FAILED, error)
      } finally {
        // Runs after success and failure alike, or the loading sign would stay over the page.
        GLOBAL.Loading?.setLoading(false)
      }
    },
  })
}

/** Reads a saved animation in place of the present one. False: the user keeps that, or the file is damaged. */
export async function openAnimation(path: string): Promise<boolean> {
  const { ANIMATION_UNSAVED, FILE_UNREADABLE } = words().Application
  // The question comes before the file is read, because reading replaces the present animation.
  if ((await OMap.animationIsModified()) && !(await isMeant(ANIMATION_UNSAVED))) return false
  try {
    return await OMap.readAnimationXmlFile(path)
  } catch (error) {
    console.error(`The animation can't be read: ${error}`)
    Toast.show(FILE_UNREADABLE)
    return false
  }
}
