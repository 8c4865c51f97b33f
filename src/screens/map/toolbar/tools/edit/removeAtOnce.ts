import { words } from '@/language'
import { store } from '@/store'
import { Toast } from '@/utils/toast'
import { removeSelected } from '../../../removeSelected'

/** Deletes what is selected without a question. Answers whether it is gone. */
export async function removeAtOnce(): Promise<boolean> {
  if (store.getState().layers.selection.length === 0) {
    Toast.show(words().Prompt.NON_SELECTED_OBJ)
    return false
  }
  return removeSelected()
}
