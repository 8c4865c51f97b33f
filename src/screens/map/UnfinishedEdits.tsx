/*
 * Offers the edits that the engine still holds as unfinished, one after the other, in a menu.
 * `offer` loads the list, its first entry is the one asked about, and an effect opens the menu for
 * it. An edit that is saved or dropped makes room for the next, whereas going on with one ends the
 * questions.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import { PopMenu, type PopMenuHandle } from '@/components'
import { words } from '@/components/words'
import { getLayers, store } from '@/store'
import { Toast } from '@/utils/toast'
import { selectionHandlers } from './selection'
import { functionModule } from './toolbar/registry'
import { ToolbarDispatcher } from './toolbar/ToolbarDispatcher'
import { goOnDrawing } from './toolbar/tools/mark/goOnDrawing'

type Edit = Awaited<ReturnType<typeof OMap.getUnfinishedEdits>>[number]

export interface UnfinishedEditsHandle {
  /** Asks about each edit that was cut off. Whoever cancels is asked again at the next map. */
  offer(): Promise<void>
}

/** Objects that were being changed or drawn when the application ended: nothing of that is lost. */
export function UnfinishedEdits({ ref }: { ref?: Ref<UnfinishedEditsHandle> }) {
  const menu = useRef<PopMenuHandle>(null)
  const [edits, setEdits] = useState<readonly Edit[]>([])
  const [edit, ...others] = edits

  useEffect(() => {
    // The menu is mounted only while there is an edit, so `offer` can't open it itself: its ref
    // may still be null then. The effect runs after mounting, and again for each next edit.
    if (edit) menu.current?.setVisible(true)
  }, [edit])
  useImperativeHandle(ref, () => ({ offer: async () => setEdits(await OMap.getUnfinishedEdits()) }), [])
  if (!edit) return null

  /** The tool shows the edit, which is pending again. What can't be written stays there, to be tried once more. */
  async function takeUp({ id }: Edit, thenSave: boolean) {
    const { SAVE_SUCCESSFULLY, SAVE_FAILED, EDIT_FAILED } = words().Prompt
    try {
      const edited = await OMap.resumeEdit(id)
      await store.dispatch(getLayers())
      // A submit that throws counts like one that answers false. Without `thenSave` nothing is
      // submitted, and no message appears.
      const isSaved = thenSave && (await OMap.submit().catch(() => false))
      if (thenSave) Toast.show(isSaved ? SAVE_SUCCESSFULLY : SAVE_FAILED)
      if (isSaved) {
        await OMap.clearSelection()
        // Returning here skips the emptying below: of edits A and B, saving A leaves [B].
        return setEdits(others)
      }
      // `drawnOn` tells a drawing from a change to an existing object, which needs the edit module
      // set up before its geometry is handed over as selected.
      if ('drawnOn' in edited) await goOnDrawing(edited.drawnOn)
      else {
        ;(await functionModule('editModule'))?.setModuleData()
        ToolbarDispatcher.getParams().showFullMap?.(true)
        await selectionHandlers.geometrySelected?.(edited)
      }
    } catch (error) {
      console.error(`An edit can't be taken up: ${error}`)
      Toast.show(EDIT_FAILED)
    }
    // Also reached after a failed save or an error. The list is emptied so that no further
    // question covers the tool; the other edits aren't discarded.
    setEdits([])
  }
  async function drop({ id }: Edit) {
    await OMap.discardEdit(id)
    setEdits(others)
  }
  const { Application, Prompt } = words()
  const { EDIT_UNFINISHED, EDIT_GO_ON, DRAWING_UNFINISHED, DRAWING_GO_ON } = Application
  return (
    <PopMenu
      ref={menu}
      title={`${edit.isDrawing ? DRAWING_UNFINISHED : EDIT_UNFINISHED}\n${edit.dataset}, ${new Date(edit.begun).toLocaleString()}`}
      data={[
        { title: edit.isDrawing ? DRAWING_GO_ON : EDIT_GO_ON, action: () => void takeUp(edit, false) },
        { title: Prompt.SAVE_YES, action: () => void takeUp(edit, true) },
        { title: Prompt.SAVE_NO, action: () => void drop(edit) },
      ]}
    />
  )
}
