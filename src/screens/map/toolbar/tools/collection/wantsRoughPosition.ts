import { isMeant } from '@/components/isMeant'
import { words } from '@/language'
import { metres } from './positionText'

/** Asks whether a position is to be taken that may be wrong by so many metres. */
export function wantsRoughPosition(accuracy = 0): Promise<boolean> {
  const { ROUGH_QUESTION, ROUGH_TAKE } = words().Application
  return isMeant(`${ROUGH_QUESTION}\n${metres(accuracy)}`, ROUGH_TAKE, words().Prompt.CANCEL)
}
