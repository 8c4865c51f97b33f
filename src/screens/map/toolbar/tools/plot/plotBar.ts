/*
 * Fills the bar that is open while a plot symbol is drawn. The symbol comes from the notes that
 * plotAction.showCollection leaves with the dispatcher, so it must be noted before the bar is
 * built. The entries then work on the engine directly or through plotAction.
 */
import { getToolAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import type { ToolbarContent, ToolbarItem } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { isSettled } from '../edit/isSettled'
import { saveEdit } from '../edit/saveEdit'
import { type PlotNotes, plotAction } from './plotAction'

/** What can be done while a plot symbol is drawn. */
export function plotBar(): ToolbarContent {
  // The entries below hold on to this symbol. Another pick needs a new bar, which showCollection
  // builds after it has noted the symbol.
  const { plot } = ToolbarDispatcher.getData<PlotNotes>()
  if (!plot) return {}
  const texts = words().Map_Main_Menu
  const { undo, redo, cancel, submit, symbol } = getToolAssets().collection
  const items: ToolbarItem[] = [
    { key: 'UNDO', title: texts.COLLECTION_UNDO, image: undo, action: () => OMap.undo() },
    { key: 'REDO', title: texts.COLLECTION_REDO, image: redo, action: () => OMap.redo() },
    { key: 'CANCEL', title: texts.COLLECTION_CANCEL, image: cancel, action: () => plotAction.cancel(plot) },
    {
      key: 'SUBMIT',
      title: texts.COLLECTION_SUBMIT,
      image: submit,
      action: () => plotAction.collectionSubmit(plot),
    },
  ]
  // The choice opens from here only if isSettled answers true.
  const chooseAnother = async () => {
    if (await isSettled(saveEdit, plotAction.showSymbol)) await plotAction.showSymbol()
  }
  // Waits twice: first until the drawing is taken, then until it is stored. If storing fails, the
  // bar stays open. The submit entry above doesn't wait for the second answer.
  const complete = async () => {
    const { stored } = await plotAction.collectionSubmit(plot)
    if (await stored) GLOBAL.toolBox?.close()
  }
  return {
    data: items.map((item) => ({ ...item, size: 'large' })),
    buttons: [
      ToolbarBtnType.CANCEL,
      {
        type: ToolbarBtnType.MAP_SYMBOL,
        title: texts.COLLECTION_SYMBOL,
        image: symbol,
        action: chooseAnother,
      },
      { type: ToolbarBtnType.COMPLETE, action: complete },
    ],
  }
}
