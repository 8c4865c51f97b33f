import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'

/** Asks a question of two answers, and waits for one of them. Where nobody can give any more, it is no. */
export function isMeant(
  text: string,
  confirmText = words().Prompt.YES,
  cancelText = words().Prompt.NO,
): Promise<boolean> {
  return new Promise((resolve) => {
    GLOBAL.SimpleDialog?.set({
      text,
      confirmText,
      cancelText,
      confirmAction: () => resolve(true),
      cancelAction: () => resolve(false),
      goneAction: () => resolve(false),
    })
    GLOBAL.SimpleDialog?.setVisible(true)
  })
}
