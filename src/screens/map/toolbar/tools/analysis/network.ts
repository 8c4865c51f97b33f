/*
 * Offers the tools for one network analysis: its touch modes with undo, redo and clear as items,
 * and cancel, analyse and done as buttons. The type given to the module goes along with each mode,
 * the analysis and the clearing. A tap on a mode opens the toolbar again with the same type and
 * that mode's touchType. Clear, commit and close share `end`, and cancel passes through it on its
 * way back to the list of analyses.
 */
import { getThemeAssets, getToolAssets } from '@/assets'
import { OTransportationAnalyst } from '@/bridge/EngineBridge'
import { look } from '@/components/look'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { AnalystTools } from '@/screens/analysis/AnalystTools'
import { findWay } from '@/screens/analysis/findWay'
import { networkModes } from '@/screens/analysis/networkModes'
import { GLOBAL } from '@/utils/GLOBAL'
import { FunctionModule, type ToolbarItem } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

/** What the page that has loaded the network notes. */
export interface NetworkNotes {
  /** Leads back to that page. */
  backAction(): void
}

/** Plans a way through the network on the map: stations and barriers are tapped there. */
export const networkAnalysis = (type: string) =>
  new FunctionModule({
    type,
    getData: () => ({
      data: items(type),
      buttons: [
        { type: ToolbarBtnType.CANCEL, action: chooseAnother },
        {
          type: ToolbarBtnType.ANALYST,
          title: words().Analyst_Labels.ANALYST,
          image: getThemeAssets().analyst.analysis_analyst,
          action: () => findWay(type),
        },
        ToolbarBtnType.TOOLBAR_DONE,
      ],
    }),
    actions: { commit: () => end(type), close: () => end(type) },
  })

function items(type: string): ToolbarItem[] {
  const { Analyst_Labels, Map_Main_Menu } = words()
  const { analyst, publicAssets } = getThemeAssets()
  // The type has to be a key of networkModes: the `!` only quiets the compiler, and `map` would
  // throw on undefined.
  const modes = networkModes[type]!.map(({ label, image, touch }): ToolbarItem => {
    // Read while the items are built, so the mark moves only when they are built again.
    const isSelected = GLOBAL.TouchType === touch
    return {
      ...{ key: label, title: Analyst_Labels[label], size: 'large', image: analyst[image] },
      ...{ selected: isSelected, background: isSelected ? look.held : undefined },
      action: () =>
        ToolbarDispatcher.getParams().setToolbarVisible?.(true, type, {
          isFullScreen: false,
          touchType: touch,
        }),
    }
  })
  return [
    ...modes,
    {
      ...{ key: 'UNDO', title: Map_Main_Menu.COLLECTION_UNDO, image: publicAssets.icon_undo, size: 'large' },
      action: () => OTransportationAnalyst.undo(),
    },
    {
      ...{ key: 'REDO', title: Map_Main_Menu.COLLECTION_REDO, image: publicAssets.icon_redo, size: 'large' },
      action: () => OTransportationAnalyst.redo(),
    },
    {
      ...{ key: 'CLEAR', title: Analyst_Labels.CLEAR, image: getToolAssets().buttons.clear, size: 'large' },
      action: () => end(type),
    },
  ]
}

/** Nothing of the analysis stays on the map. */
async function end(type: string): Promise<false> {
  // The bubbles go at once, the rest when the engine is done. Commit, close and Clear all hand on
  // this false.
  GLOBAL.bubblePane?.clear()
  await AnalystTools.clear(type)
  return false
}

async function chooseAnother(type: string | number): Promise<void> {
  // Taken out before the first wait, because the toolbar call below asks for the module's data to
  // be reset.
  const { backAction } = ToolbarDispatcher.getData<NetworkNotes>()
  await end(String(type))
  await ToolbarDispatcher.getParams().setToolbarVisible?.(true, ConstToolType.MAP_ANALYSIS, {
    resetToolModuleData: true,
  })
  // Comes last, when the list of analyses has been asked for and the old analysis is cleared.
  backAction?.()
}
