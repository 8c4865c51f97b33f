import { type RefObject, useEffect, useRef } from 'react'
import type { View } from 'react-native'

/** While a box is open it has the keyboard. Afterwards the keyboard returns to where it was. */
export function useOwnKeyboard(box: RefObject<View | null>, isOpen = true): void {
  // Read before the box is drawn: a field in it may take the keyboard at once.
  const before = useRef<Element | null>(null)
  const wasOpen = useRef(false)
  if (isOpen && !wasOpen.current) before.current = document.activeElement
  wasOpen.current = isOpen

  useEffect(() => {
    const element = box.current as unknown as HTMLElement | null
    if (!isOpen || !element) return
    if (!element.contains(document.activeElement)) element.focus({ preventScroll: true })
    return () => {
      const isFree = document.activeElement === document.body || element.contains(document.activeElement)
      if (isFree && before.current instanceof HTMLElement) before.current.focus({ preventScroll: true })
    }
  }, [box, isOpen])
}
