/*
 * Offers to open a scene or save the open one, and answers taps in the list of scenes. That list
 * is shown in the same toolbar under a type of its own, by which the hooks here tell it from the
 * menu.
 */
import { getThemeAssets, getToolAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { saveScene } from '@/screens/scene/leaveScene'
import { FunctionModule } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { openFrom, showScenes } from './sceneList'

/** Opens scenes, and saves the open one. */
export const start3DModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_3D_START,
    image: getThemeAssets().functionBar.icon_tool_start,
    getData: (type) => ({ data: type === ConstToolType.MAP_3D_START ? items() : [], buttons: ['cancel'] }),
    actions: {
      // Rows of other types are left without an answer.
      listAction: (type, { item }) =>
        type === ConstToolType.MAP3D_WORKSPACE_LIST ? openFrom(item) : undefined,
    },
    // Called with the list's type, it goes straight to the scenes and skips the menu.
    action(type) {
      return type === ConstToolType.MAP3D_WORKSPACE_LIST ? showScenes() : this.open()
    },
  })

function items() {
  const { open, save } = getToolAssets().start
  const { START_OPEN_SENCE } = words().Map_Main_Menu
  return [
    { key: 'OPEN', title: START_OPEN_SENCE, image: open, action: showScenes },
    {
      key: 'SAVE',
      title: words().Profile.SAVE,
      image: save,
      // A falsy answer from `saveScene` leaves the menu open, so saving can be tried again.
      async action() {
        if (await saveScene()) await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
      },
    },
  ]
}
