import { words } from '@/language'
import { Toast } from '@/utils/toast'

/** A page asks for several files at once, and all of them are missing. */
const pause = 5000

/**
 * The code of scenes and of the camera's picture reaches the device last. Says so to whoever opens one before that without a
 * network. Answers how to end it.
 */
export function tellMissingParts(): () => void {
  let last = Number.NEGATIVE_INFINITY
  const tell = () => {
    if (performance.now() - last < pause) return
    last = performance.now()
    Toast.show(words().Application.PART_NOT_HERE, { duration: Toast.DURATION.TOAST_LONG })
  }
  addEventListener('vite:preloadError', tell)
  return () => removeEventListener('vite:preloadError', tell)
}
