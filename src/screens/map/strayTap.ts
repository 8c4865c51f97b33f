import type { View } from 'react-native'

type Touch = Pick<PointerEvent, 'timeStamp' | 'clientX' | 'clientY' | 'target'>

/** Two taps that belong together begin at most so many ms and layout units apart. */
const pause = 300
const reach = 24

const control = ({ target }: Touch) => (target as Element | null)?.closest('button, [role], [tabindex]')

/**
 * Tells the second half of a double tap from a tap that is meant: what lies under the finger by then has only just come.
 */
export function strayTouches(): (touch: Touch) => boolean {
  let last: { touch: Touch; on: ReturnType<typeof control> } | undefined
  return (touch) => {
    const before = last
    last = { touch, on: control(touch) }
    if (!before || last.on === before.on) return false
    const { timeStamp, clientX, clientY } = before.touch
    const distance = Math.hypot(touch.clientX - clientX, touch.clientY - clientY)
    return touch.timeStamp - timeStamp < pause && distance < reach
  }
}

/** Whoever taps a tool's button twice neither chooses from the list that it opens nor draws on the map below. */
export function ignoreStrayTaps(area: View | null) {
  const element = area as unknown as HTMLElement | null
  const isStrayTouch = strayTouches()
  let isStray = false
  const touch = (event: PointerEvent) => {
    isStray = isStrayTouch(event)
    if (isStray) event.stopPropagation()
  }
  // A click without a finger, from a key or a screen reader, has no detail.
  const click = (event: MouseEvent) => isStray && event.detail > 0 && event.stopPropagation()
  element?.addEventListener('pointerdown', touch, true)
  element?.addEventListener('click', click, true)
  return () => {
    element?.removeEventListener('pointerdown', touch, true)
    element?.removeEventListener('click', click, true)
  }
}
