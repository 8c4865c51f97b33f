import type { View } from 'react-native'

type Tap = Pick<MouseEvent, 'timeStamp' | 'clientX' | 'clientY' | 'detail' | 'target'>

/** Two taps that belong together are at most so many ms and layout units apart. */
const pause = 300
const reach = 24

const control = ({ target }: Tap) => (target as Element | null)?.closest('button, [role], [tabindex]')

/**
 * Tells the second half of a double tap from a tap that is meant: what lies under the finger by then has only just come.
 * A tap without a finger, from a key or a screen reader, always counts.
 */
export function strayTaps(): (tap: Tap) => boolean {
  let last: { tap: Tap; on: ReturnType<typeof control> } | undefined
  return (tap) => {
    const on = control(tap)
    const before = last
    last = { tap, on }
    if (!before || tap.detail === 0 || on === before.on) return false
    const { timeStamp, clientX, clientY } = before.tap
    const distance = Math.hypot(tap.clientX - clientX, tap.clientY - clientY)
    return tap.timeStamp - timeStamp < pause && distance < reach
  }
}

/** Whoever taps a tool's button twice chooses nothing from the list that it opens. */
export function ignoreStrayTaps(area: View | null) {
  const element = area as unknown as HTMLElement | null
  const isStray = strayTaps()
  const listen = (event: MouseEvent) => isStray(event) && event.stopPropagation()
  element?.addEventListener('click', listen, true)
  return () => element?.removeEventListener('click', listen, true)
}
