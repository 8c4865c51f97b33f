/*
 * Makes the tool that stays open while the map shows an object of a table. Its type says which
 * table it came from, and closing it looks up the way back by that type. Both ways clear the
 * highlight, select again what was selected and hide the toolbar.
 */
import { OMap } from '@/bridge/EngineBridge'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { FunctionModule, type ToolCode } from '@/screens/map/toolbar/FunctionModule'
import { ToolbarDispatcher } from '@/screens/map/toolbar/ToolbarDispatcher'
import { copyFromStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { WayBack } from './showOnMap'

/** Stays on the map while it shows an object of an attribute table, and leads back to that table. */
export const relateModule = () =>
  new FunctionModule({
    getData: () => ({ buttons: [ToolbarBtnType.CANCEL] }),
    actions: { close: (type: ToolCode) => ways[type as WayBack]() },
  })

const ways: Record<WayBack, () => Promise<void> | void> = {
  async MAP_TOOL_ATTRIBUTE_RELATE() {
    NavigationService.navigate('LayerAttribute')
    await OMap.clearTrackingLayer()
    const { path } = copyFromStore((state) => state.layers.currentLayer)
    if (path) await OMap.selectObj(path)
    await hideToolbar()
  },
  MAP_TOOL_ATTRIBUTE_SELECTION_RELATE() {
    const { preType } = ToolbarDispatcher.getData<{ preType: string }>()
    // Copied before the screen opens, so preAction works with the selection as it was at closing.
    const selected = copyFromStore(({ layers }) => layers.selection).map(({ layerInfo, ids }) => ({
      layerPath: layerInfo.path ?? '',
      ids,
    }))
    NavigationService.navigate('LayerSelectionAttribute', {
      selectionAttribute: GLOBAL.SelectedSelectionAttribute,
      preType,
      // Left to the screen, which holds its table back until this has settled.
      async preAction() {
        await OMap.clearTrackingLayer()
        await OMap.selectObjs(selected)
        await hideToolbar()
      },
    })
  },
}

const hideToolbar = async () => void (await GLOBAL.toolBox?.setVisible(false))
