import { getToolAssets } from '@/assets'
import { OMap, OScene } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { endMap, importWorkspace, openWorkspace, saveMap, store } from '@/store'
import { FileTools, NativeMethod } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { renamed, showOutcome, tellFailure, whyNotRead } from '@/utils/whyFailed'
import { dressMap } from '../../../dressMap'
import { mapWays } from '../../../mapModule'
import type { ToolbarRow } from '../../list/section'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { folders, userName } from './account'
import { askForName } from './askForName'
import { replaceMap } from './replaceMap'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Of a plotting map that has no file yet. */
    newPlotMapName?: string
  }
}

/** Begins a map. For collecting, it first asks what with. */
export async function createMap(): Promise<void> {
  const { newMap } = mapWays()
  if (newMap === 'fromTemplate') return showTemplates()
  if (!newMap) return
  GLOBAL.FUNCTIONTOOLBAR?.isMapIndoorNavigation()
  await askForNewMap('DefaultMap', begin)
}

/** Begins a map for collecting, on the account's own workspace and where the device is. */
export const createWithSymbols = () =>
  askForNewMap('DefaultMap', async (name) => {
    await begin(name)
    await ToolbarDispatcher.getParams().mapMoveToCurrent?.()
  })

const askForNewMap = (wanted: string, make: (name: string) => Promise<void>) =>
  askForName(words().Map_Main_Menu.START_NEW_MAP, wanted, (name) => void creating(name, make))

/** Says that a map was created once it was. What failed before leaves the page open, so that it can be tried again. */
async function creating(wanted: string, make: (name: string) => Promise<void>): Promise<void> {
  const { CREATING, CREATE_SUCCESSFULLY, CREATE_FAILED } = words().Prompt
  GLOBAL.Loading?.setLoading(true, CREATING)
  try {
    const name = await FileTools.getAvailableMapName(folders.maps, wanted)
    await make(name)
    NavigationService.goBack('InputPage')
    await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
    showOutcome(CREATE_SUCCESSFULLY, renamed(wanted, name))
  } catch (error) {
    const [failure, reason] = error instanceof Refused ? [error.message, error.cause] : [CREATE_FAILED, error]
    tellFailure(failure, reason, whyNotRead(reason))
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
}

/** It has no file until it is saved for the first time. The open map goes once nothing can keep the new one from coming. */
async function begin(name: string): Promise<void> {
  const home = await FileTools.appendingHomeDirectory(folders.account)
  await OMap.makeRoomForMap(name)
  for (const ending of ['bru', 'lsl', 'sym'])
    await OMap.importSymbolLibrary(
      name,
      `${home}${ConstPath.RelativeFilePath.DefaultWorkspaceDir}Workspace.${ending}`,
    )
  await store.dispatch(endMap())
  const { CN, EN } = ConstPath.RelativeFilePath.Workspace
  await store.dispatch(openWorkspace({ server: home + (GLOBAL.language === 'CN' ? CN : EN) }))
  await LayerUtils.openDefaultBaseMap()
  const { hasPlots } = mapWays()
  if (hasPlots) GLOBAL.newPlotMapName = name
  await dressMap(hasPlots ? name : undefined).catch((error: unknown) =>
    console.warn(`The new map isn't complete: ${error}`),
  )
  await store.dispatch(saveMap({ mapName: name, nModule: GLOBAL.Type, notSaveToXML: true }))
  await OMap.keepMapChanges(GLOBAL.Type ?? '', name)
}

async function showTemplates(): Promise<void> {
  const { CREATE_WITH_SYMBOLS, CREATE_WITH_TEMPLATE } = words().Map_Main_Menu
  const { template: image, add, markers } = getToolAssets().list
  const found = await NativeMethod.getTemplates(userName(), 'Collection')
  const templates: ToolbarRow[] = []
  for (const { name, path } of found) if (!(await hasScenes(path))) templates.push({ name, path, image })
  await ToolbarDispatcher.getParams().setToolbarVisible?.(true, ConstToolType.MAP_TEMPLATE, {
    containerType: 'list',
    data: [
      {
        title: CREATE_WITH_SYMBOLS,
        image: markers,
        data: [],
        emptyText: '',
        extraData: { title: CREATE_WITH_SYMBOLS, image: add, action: createWithSymbols },
      },
      { title: CREATE_WITH_TEMPLATE, image, data: templates },
    ],
    buttons: ['cancel'],
  })
}

/** Without the scenes' own service a workspace counts as one of maps. */
const hasScenes = (server: string): Promise<boolean> => OScene.is3DWorkspace({ server }).catch(() => false)

/** Makes a map of a template's workspace and opens it. */
export const createWithTemplate = ({ name = 'DefaultName', path = '' }: ToolbarRow) =>
  askForNewMap(name, async (mapName) => {
    const {
      mapsInfo,
      msg = words().Application.TEMPLATE_NOT_USED,
      error,
    } = await store.dispatch(importWorkspace({ path, module: '', mapName }))
    const made = mapsInfo[0]
    if (!made) throw new Refused(msg, { cause: error })
    await replaceMap({ name: made, path: `${folders.maps}${made}.xml` }).catch((cause: unknown) => {
      throw new Refused(msg, { cause })
    })
    await ToolbarDispatcher.getParams().mapMoveToCurrent?.()
    // Otherwise it would open the next time where the template lies.
    await store.dispatch(saveMap({ mapName: made, nModule: GLOBAL.Type }))
  })

/** Its text is for the user. */
class Refused extends Error {}
