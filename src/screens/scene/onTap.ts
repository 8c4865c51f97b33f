import type { View } from 'react-native'

/** A finger that moves or stays longer steers the scene; in layout units and ms. */
const [reach, time] = [10, 400]

/** Tells the taps on a view, whatever lies in it does with them. As a `ref` it ends with the view. */
export function onTap(view: View | null, tapped: () => void) {
  const element = view as unknown as HTMLElement | null
  let start: PointerEvent | undefined
  const touch = (event: PointerEvent) => {
    start = event.isPrimary ? event : undefined
  }
  const lift = (event: PointerEvent) => {
    if (!start || event.timeStamp - start.timeStamp > time) return
    if (Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) <= reach) tapped()
  }
  element?.addEventListener('pointerdown', touch, true)
  element?.addEventListener('pointerup', lift, true)
  return () => {
    element?.removeEventListener('pointerdown', touch, true)
    element?.removeEventListener('pointerup', lift, true)
  }
}
