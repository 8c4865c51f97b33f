import { OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { getLayers, setCurrentLayer, store as state } from '@/store'
import { FileTools } from '@/utils/FileTools'
import { Toast } from '@/utils/toast'
import { tellFailure, whyNotDrawn } from '@/utils/whyFailed'
import { sayPlots } from '../../../strip/sayPlots'
import type { ToolHooks } from '../../FunctionModule'
import type { ToolbarRow } from '../../list/section'
import { loadPlots } from '../../symbols/loadPlots'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { keepOnMap } from '../collection/keepOnMap'
import { isSettled } from '../edit/isSettled'
import { saveEdit } from '../edit/saveEdit'

interface PickedPlot {
  libId: number
  symbolCode: number
}
export interface PlotNotes {
  /** The symbol in the hand. */
  plot: PickedPlot
}

/** Draws with a plot symbol, and stores one after another. */
export const plotAction = {
  /** Fingers draw this symbol until another is picked. */
  async showCollection(type, plot) {
    if (!plot) return
    await OMap.setPlotSymbol(plot.libId, plot.symbolCode)
    ToolbarDispatcher.addData<PlotNotes>({ plot })
    await sayPlots(type ?? '', await OMap.showPlotLayer())
    const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
    showFullMap?.(true)
    const content = await ToolbarDispatcher.getData().getData?.(type ?? '')
    await setToolbarVisible?.(true, type, { ...content, isFullScreen: false })
  },

  /** Back to the choice of symbols. */
  async showSymbol(): Promise<void> {
    const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
    showFullMap?.(true)
    await setToolbarVisible?.(true, ConstToolType.MAP_SYMBOL, { isFullScreen: true, containerType: 'tabs' })
  },

  /**
   * Stores what was drawn. Settles as soon as the next touch can begin another one; `stored` tells later whether it is on
   * the device. What can't be stored stays on the map.
   */
  async collectionSubmit({ libId, symbolCode }: PickedPlot): Promise<{ stored: Promise<boolean> }> {
    const stored = await new Promise<{ stored: Promise<boolean> }>((resolve) => {
      const work = store(() => resolve({ stored: work }))
      void work.then(() => resolve({ stored: work }))
    })
    await OMap.setPlotSymbol(libId, symbolCode)
    return stored
  },

  /** Drops what was drawn; the symbol stays in the hand. */
  async cancel({ libId, symbolCode }: PickedPlot): Promise<void> {
    await OMap.cancel()
    await OMap.setPlotSymbol(libId, symbolCode)
  },

  /** A plot library was tapped in a list. Its symbols come in place of the last library's, or all stays as it was. */
  async changePlotLib({ path = '' }: ToolbarRow): Promise<void> {
    const { setContainerLoading, setToolbarVisible } = ToolbarDispatcher.getParams()
    const { SWITCHING_PLOT_LIB, SWITCHING_SUCCESS } = words().Prompt
    setContainerLoading?.(true, SWITCHING_PLOT_LIB)
    try {
      await loadPlots(await FileTools.appendingHomeDirectory(path))
      Toast.show(SWITCHING_SUCCESS)
      await setToolbarVisible?.(false)
    } catch (error) {
      tellFailure(words().Application.PLOT_LIBRARY_NOT_CHANGED, error)
    } finally {
      setContainerLoading?.(false)
    }
  },

  async close() {
    return (await isSettled(saveEdit)) ? false : 'asks'
  },
} satisfies ToolHooks & Record<string, unknown>

async function store(onTaken: () => void): Promise<boolean> {
  try {
    let isWritten = false
    await keepOnMap(async () => {
      const written = OMap.submit()
      // The engine answers this only after it has taken the drawing out of the fingers' way.
      await Promise.race([OMap.getAction(), written])
      onTaken()
      isWritten = await written
    })
    if (!isWritten && (await OMap.hasUnsavedEdit())) {
      Toast.show(words().Application.PLOT_SECOND_PLACE)
      return false
    }
    const path = await OMap.showPlotLayer()
    const plots = (await state.dispatch(getLayers(-1))).find((layer) => layer.path === path)
    if (plots) await state.dispatch(setCurrentLayer(plots))
    return true
  } catch (error) {
    tellFailure(words().Prompt.SAVE_FAILED, error, whyNotDrawn(error))
    return false
  }
}
