/*
 * Offers edits and drawings that were cut off, one after the other: go on, save or drop. Dropped
 * and saved ones lead to the next question. Waving a question aside, going on or a failure ends
 * the round, because the tool can hold just one edit.
 */
import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { getLayers, store } from '@/store'
import { Toast } from '@/utils/toast'
import { tellFailure, whyNotDrawn } from '@/utils/whyFailed'
import { datasetTitle } from '../datasetTitle'
import { selectionHandlers } from '../selection'
import { ToolbarDispatcher } from '../toolbar/ToolbarDispatcher'
import { toolNamed } from '../toolbar/toolNamed'
import { saveEdit } from '../toolbar/tools/edit/saveEdit'
import { goOnDrawing } from '../toolbar/tools/mark/goOnDrawing'
import { type Ask, questionAbout } from './ask'

/** Asks about objects that were being changed or drawn. Ends when one of them is in a tool again. */
export async function askForEdits(ask: Ask): Promise<void> {
  const { Application, Prompt } = words()
  const { EDIT_UNFINISHED, EDIT_GO_ON, DRAWING_UNFINISHED, DRAWING_GO_ON } = Application
  for (const { id, dataset, alias, isDrawing, begun } of await OMap.getUnfinishedEdits()) {
    const question = isDrawing ? DRAWING_UNFINISHED : EDIT_UNFINISHED
    const answer = await ask(questionAbout(question, datasetTitle(dataset, alias), begun), {
      goOn: isDrawing ? DRAWING_GO_ON : EDIT_GO_ON,
      save: Prompt.SAVE_YES,
      drop: Prompt.SAVE_NO,
    })
    // Only a successful save lets the loop go on to the next edit.
    if (answer === 'drop') await OMap.discardEdit(id)
    else if (!answer || !(await takeUp(id, answer === 'save'))) return
  }
}

/** The tool shows the edit, which is pending again. What can't be written stays there, to be tried once more. */
async function takeUp(id: string, thenSave: boolean): Promise<boolean> {
  const { SAVE_SUCCESSFULLY, EDIT_FAILED } = words().Prompt
  try {
    // The edit has to be pending in the engine before `saveEdit` can store it or a tool can show
    // it.
    const edited = await OMap.resumeEdit(id)
    await store.dispatch(getLayers())
    // A save that doesn't succeed falls through to the tool, just as if the user had chosen to go
    // on.
    if (thenSave && (await saveEdit())) {
      Toast.show(SAVE_SUCCESSFULLY)
      await OMap.clearSelection()
      return true
    }
    // `drawnOn` tells a drawing from a changed object; each has its own way back into a tool.
    if ('drawnOn' in edited) await goOnDrawing(edited.drawnOn)
    else {
      ;(await toolNamed('editModule'))?.setModuleData()
      ToolbarDispatcher.getParams().showFullMap?.(true)
      await selectionHandlers.geometrySelected?.(edited)
    }
  } catch (error) {
    tellFailure(EDIT_FAILED, error, whyNotDrawn(error))
  }
  // Also reached after a failure, so that no further question covers the message.
  return false
}
