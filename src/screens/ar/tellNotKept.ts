import { words } from '@/language'
import { showOutcome, whyNotKept } from '@/utils/whyFailed'

/** Says that something from the camera's picture couldn't be stored, and why. */
export function tellNotKept(error: unknown): void {
  console.error(`What the camera's picture gave can't be stored: ${error}`)
  showOutcome(words().Prompt.SAVE_FAILED, whyNotKept(error))
}
