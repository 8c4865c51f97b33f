import { words } from '@/components/words'
import { GLOBAL } from '@/utils/GLOBAL'

/** Asks whether a position is to be taken that may be wrong by so many metres. */
export function wantsRoughPosition(accuracy = 0): Promise<boolean> {
  const { ROUGH_QUESTION, ROUGH_TAKE } = words().Application
  return new Promise((answer) => {
    GLOBAL.SimpleDialog?.set({
      text: `${ROUGH_QUESTION}\n\u2068±${Math.round(accuracy)} m\u2069`,
      confirmText: ROUGH_TAKE,
      cancelText: words().Prompt.CANCEL,
      confirmAction: () => answer(true),
      cancelAction: () => answer(false),
    })
    GLOBAL.SimpleDialog?.setVisible(true)
  })
}
