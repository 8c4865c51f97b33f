import { words } from '@/components/words'
import { GLOBAL } from '@/utils/GLOBAL'
import { metres } from './positionText'

/** Asks whether a position is to be taken that may be wrong by so many metres. */
export function wantsRoughPosition(accuracy = 0): Promise<boolean> {
  const { ROUGH_QUESTION, ROUGH_TAKE } = words().Application
  return new Promise((answer) => {
    GLOBAL.SimpleDialog?.set({
      text: `${ROUGH_QUESTION}\n${metres(accuracy)}`,
      confirmText: ROUGH_TAKE,
      cancelText: words().Prompt.CANCEL,
      confirmAction: () => answer(true),
      cancelAction: () => answer(false),
    })
    GLOBAL.SimpleDialog?.setVisible(true)
  })
}
