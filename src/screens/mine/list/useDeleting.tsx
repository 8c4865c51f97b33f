/*
 * Asks before data is deleted, then deletes it row by row. Each unconfirmed request first looks up
 * the maps and scenes that use the rows: if there are any, the question lists them, otherwise the
 * usual question is shown. Confirming starts the removal, which ends with the list being read
 * again. The dialog, the loading display and the current rows all come from the page that uses the
 * hook.
 */
import type { RefObject } from 'react'
import { NameList, type SimpleDialogHandle } from '@/components'
import { words } from '@/language'
import { useStore } from '@/store'
import { Toast } from '@/utils/toast'
import { succeeds, tellFailure } from '@/utils/whyFailed'
import type { MyDataList, MyDataRow } from './MyData'
import { getRelatedMaps as mapsThatUse } from './relatedMaps'

interface Question {
  confirmAction: () => void
}

interface Related extends Question {
  relatedMaps: string[]
  relatedScenes?: string[]
}

interface Deleting {
  list: MyDataList
  dialog: RefObject<SimpleDialogHandle | null>
  itemInfo?: MyDataRow
  selectedRows: MyDataRow[]
  setLoading: (visible: boolean, text?: string) => void
  reload: () => Promise<void>
}

/** How a list of the user's data asks before it deletes, and deletes. */
export function useDeleting({ list, dialog, itemInfo, selectedRows, setLoading, reload }: Deleting) {
  const userName = useStore((state) => state.user.currentUser.userName)

  function ask(text: string, { confirmAction }: Question) {
    dialog.current?.set({ text, confirmAction })
    dialog.current?.setVisible(true)
  }
  const showDeleteConfirmDialog = (question: Question) => ask(words().Prompt.DELETE_CONFIRM, question)
  function showBatchDeleteConfirmDialog(question: Question) {
    if (selectedRows.length === 0) Toast.show(words().Prompt.SELECT_AT_LEAST_ONE)
    else ask(words().Prompt.BATCH_DELETE_CONFIRM, question)
  }
  function showRelatedMapsDialog({ confirmAction, relatedMaps, relatedScenes = [] }: Related) {
    const { Application, Prompt } = words()
    dialog.current?.set({
      text: relatedScenes.length > 0 ? Application.DATA_IN_SCENES : Prompt.DELETE_MAP_RELATE_DATA,
      // A scene may be called like its map.
      renderExtra: () => <NameList names={[...new Set([...relatedMaps, ...relatedScenes])]} />,
      confirmAction,
    })
    dialog.current?.setVisible(true)
  }
  // A list's own lookup takes precedence; the shared one, which reads the notes of saved maps,
  // serves lists that have none.
  function getRelatedMaps(rows: readonly MyDataRow[]): Promise<string[]> {
    const items = rows.map(({ item }) => item)
    return list.mapsThatUse?.(items) ?? mapsThatUse(userName, list.type, items)
  }

  async function askFor(
    rows: readonly MyDataRow[],
    usual: (question: Question) => void,
    work: () => Promise<void>,
  ): Promise<void> {
    // Both questions get the same action, so a warning about maps or scenes takes the place of the
    // usual question and isn't asked on top of it.
    const confirmAction = () => void work()
    setLoading(true)
    try {
      // Both lookups run at once, and a list without scenesThatUse counts as having no scenes. The
      // loading display is taken away before a question appears, also when a lookup fails; in that
      // case nothing is asked or deleted.
      const [relatedMaps, relatedScenes = []] = await Promise.all([
        getRelatedMaps(rows),
        list.scenesThatUse?.(rows.map(({ item }) => item)),
      ]).finally(() => setLoading(false))
      if (relatedMaps.length + relatedScenes.length > 0)
        showRelatedMapsDialog({ confirmAction, relatedMaps, relatedScenes })
      else usual({ confirmAction })
    } catch (error) {
      tellFailure(words().Prompt.FAILED_TO_DELETE, error)
    }
  }

  /** One after the other; the first that can't be deleted ends it. */
  async function remove(rows: readonly MyDataRow[]): Promise<void> {
    const { DELETING_DATA, DELETED_SUCCESS, FAILED_TO_DELETE } = words().Prompt
    setLoading(true, DELETING_DATA)
    const removeEach = async () => {
      // Rows removed before a failure stay removed: if the second of three fails, the first is
      // gone and the third is never tried.
      for (const row of rows) if (!(await list.deleteData(row))) return false
      return true
    }
    const isDone = await succeeds(removeEach(), FAILED_TO_DELETE)
    // Reads again after a failure too, since some rows may already be gone. The loading display
    // stays up until the list is current.
    await reload()
    setLoading(false)
    if (isDone) Toast.show(DELETED_SUCCESS)
  }

  return {
    showDeleteConfirmDialog,
    showBatchDeleteConfirmDialog,
    showRelatedMapsDialog,
    getRelatedMaps,
    /** Deletes the row that was touched last; unless that is confirmed, the user is asked first. */
    async _onDeleteData(isConfirmed = false): Promise<void> {
      if (!itemInfo) return Toast.show(words().Prompt.SELECT_AT_LEAST_ONE)
      // Holds on to the row that the question is about, even if another row is touched before the
      // answer.
      const rows = [itemInfo]
      const work = () => remove(rows)
      await (isConfirmed ? work() : askFor(rows, showDeleteConfirmDialog, work))
    },
    /** The same for all that are ticked. */
    async _batchDelete(isConfirmed = false): Promise<void> {
      async function work() {
        list.batchDelete?.(true)
        await remove(selectedRows)
      }
      // A confirmed call with nothing ticked goes the asking way as well, where
      // showBatchDeleteConfirmDialog shows the hint to select something. The list's batchDelete
      // hears false before the question and true once deleting starts.
      if (isConfirmed && selectedRows.length > 0) return work()
      list.batchDelete?.(false)
      await askFor(selectedRows, showBatchDeleteConfirmDialog, work)
    },
  }
}
