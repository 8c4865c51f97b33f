/*
 * Builds the two share modules, for maps and for scenes, from one pattern. Each shows the possible
 * targets; a tap checks the account, closes the toolbar and runs the module's `begin`, which finds
 * what is open. From there `ask` gets a name and a consent, and only then does the packing and
 * sending start in `shareOpen`.
 */
import { getThemeAssets } from '@/assets'
import { OMap, OScene } from '@/bridge/EngineBridge'
import { isMeant } from '@/components/isMeant'
import { ConstToolType } from '@/constants/ConstToolType'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { store } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FunctionModule, type ToolbarItem } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { isSharing, shareMap, shareScene } from './shareOpen'

const { MAP_SHARE, MAP_SHARE_MAP3D } = ConstToolType

/** Sends the open map with its data to the account's cloud. */
export const shareModule = () =>
  module(MAP_SHARE, async () => {
    // Both are needed: the engine knows the map's name, while the path in the store shows that it
    // was saved. A map without a path leads to the request to save first.
    const name = (await OMap.getMapInfo())?.name
    if (name && store.getState().map.currentMap.path) ask(name, (wanted) => shareMap(name, wanted))
    else Toast.show(words().Application.SAVE_MAP_FIRST)
  })

/** The same for the open scene. */
export const share3DModule = () =>
  module(MAP_SHARE_MAP3D, async () => {
    // Only the first entry is shared; an empty list ends in the message that there is no data.
    const [scene] = await OScene.getMapList()
    if (scene) ask(scene.name, (wanted) => shareScene(scene.name, wanted))
    else Toast.show(words().Application.NO_DATA)
  })

const module = (type: string, begin: () => Promise<void>) =>
  new FunctionModule({
    type,
    image: getThemeAssets().share.share,
    // `targets` receives `begin`, so the same two buttons serve maps and scenes.
    getData: (code) => ({ data: code === type ? targets(begin) : [], buttons: [] }),
    action() {
      return this.open(type, { containerType: 'table', isFullScreen: true })
    },
  })

/** The account that is at work belongs to one of them. */
const targets = (begin: () => Promise<void>): ToolbarItem[] =>
  (
    [
      ['Online', 'online', UserType.isOnlineUser],
      ['Zandor', 'zandor', UserType.isZandorUser],
    ] as const
  ).map(([title, image, isOwn]) => ({
    key: title,
    title,
    image: getThemeAssets().share[image],
    size: 'large',
    // The account is checked before a running share, so whoever isn't logged in to this target
    // hears that first. Both refusals leave the toolbar open.
    async action() {
      const { PLEASE_LOGIN_AND_SHARE, SHARING } = words().Prompt
      if (!isOwn(store.getState().user.currentUser)) return Toast.show(PLEASE_LOGIN_AND_SHARE)
      if (isSharing()) return Toast.show(SHARING)
      // The toolbar goes before `begin`, which may navigate to the page for the name.
      await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
      await begin()
    },
  }))

/**
 * `value` is just the proposal; `share` gets the name that the page hands back.
 */
function ask(value: string, share: (name: string) => Promise<void>): void {
  const { Prompt, Map_Main_Menu, Application } = words()
  NavigationService.navigate('InputPage', {
    headerTitle: Map_Main_Menu.SHARE,
    value,
    placeholder: Prompt.ENTER_MAP_NAME,
    type: 'name',
    // The page closes before the question, so declining returns to the map or scene with nothing
    // sent.
    async cb(name: string) {
      NavigationService.goBack('InputPage')
      if (await isMeant(Application.SHARE_IS_PUBLIC, Prompt.SHARE, Prompt.CANCEL)) await share(name)
    },
  })
}
