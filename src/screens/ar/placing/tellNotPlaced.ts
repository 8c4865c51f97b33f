import { words } from '@/language'
import { showOutcome, whyNotKept } from '@/utils/whyFailed'

/** Something can't be placed, moved or removed: what stood there before still does. */
export function tellNotPlaced(error: unknown): void {
  console.warn(`The camera's picture stays as it was: ${error}`)
  showOutcome(words().Application.NOT_PLACED, whyNotKept(error))
}
