import { words } from '@/language'
import { tellFailure } from '@/utils/whyFailed'

/** Says that something from the camera's picture couldn't be stored, and why. */
export function tellNotKept(error: unknown): void {
  tellFailure(words().Prompt.SAVE_FAILED, error)
}
