interface Size {
  width: number
  height: number
}

/** Without a window (a unit test, a worker) a tablet lying across stands in. */
const NO_WINDOW: Size = { width: 1280, height: 800 }

let latest: Size | undefined
const forget = () => {
  latest = undefined
}
// Before all others hear of it: they ask for the new size.
const isFollowed = typeof addEventListener === 'function'
if (isFollowed) addEventListener('resize', forget, { capture: true })
globalThis.screen?.orientation?.addEventListener('change', forget)

/**
 * At this moment: lower while a keyboard is on the screen. The browser lays out the whole page before it tells, so it is
 * asked once for each size.
 */
export function windowSize(): Size {
  if (typeof window === 'undefined') return NO_WINDOW
  if (latest && isFollowed) return latest
  latest = { width: window.innerWidth, height: window.innerHeight }
  return latest
}

/** A device of fingers, whose keyboard slides into the window. */
export const isHeld = () => matchMedia('(pointer: coarse)').matches

const isTyping = () => /^(INPUT|TEXTAREA)$/.test(document.activeElement?.tagName ?? '') && isHeld()

let seen: Size = { width: 0, height: 0 }
let settled = seen

/**
 * Without the keyboard that slides in: sizes and orientation must not jump under the typing finger. Asked only when the
 * window has changed, since a field loses the focus a moment before its keyboard goes.
 */
export function settledSize(): Size {
  const size = windowSize()
  if (size.width === seen.width && size.height === seen.height) return settled
  seen = size
  const isKeyboard = size.width === settled.width && size.height < settled.height && isTyping()
  if (!isKeyboard) settled = size
  return settled
}
