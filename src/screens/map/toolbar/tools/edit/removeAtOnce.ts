import { words } from '@/language'
import { store } from '@/store'
import { Toast } from '@/utils/toast'
import { removeSelected } from '../../../removeSelected'

/** Deletes what is selected without a question. Answers whether it is gone. */
export async function removeAtOnce(): Promise<boolean> {
  const { NON_SELECTED_OBJ, FAILED_TO_DELETE } = words().Prompt
  if (store.getState().layers.selection.length === 0) {
    Toast.show(NON_SELECTED_OBJ)
    return false
  }
  const isGone = await removeSelected()
  if (!isGone) Toast.show(FAILED_TO_DELETE)
  return isGone
}
