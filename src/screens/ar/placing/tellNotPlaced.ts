import { words } from '@/language'
import { tellFailure } from '@/utils/whyFailed'

/** Something can't be placed, moved or removed: what stood there before still does. */
export function tellNotPlaced(error: unknown): void {
  tellFailure(words().Application.NOT_PLACED, error)
}
