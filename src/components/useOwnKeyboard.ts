import { type RefObject, useEffect, useRef } from 'react'
import type { View } from 'react-native'

/** While a box is open it has the keyboard. Afterwards the keyboard returns to where it was. */
export function useOwnKeyboard(box: RefObject<View | null>, isOpen = true): void {
  // A field in the box may take the keyboard as soon as it is drawn.
  const beforeDrawn = useRef<Element | null>(null)
  const wasOpen = useRef(false)
  if (isOpen && !wasOpen.current) beforeDrawn.current = document.activeElement
  wasOpen.current = isOpen
  /** The control inside that had the keyboard last. */
  const last = useRef<Element>(undefined)

  useEffect(() => {
    const element = box.current as unknown as HTMLElement | null
    if (!isOpen || !element) return
    const hasTaken = element.contains(document.activeElement)
    const before = hasTaken ? beforeDrawn.current : document.activeElement
    if (!hasTaken) element.focus({ preventScroll: true })
    const remember = ({ target }: FocusEvent) => {
      last.current = target as Element
    }
    element.addEventListener('focusin', remember)
    return () => {
      element.removeEventListener('focusin', remember)
      last.current = undefined
      const isFree = document.activeElement === document.body || element.contains(document.activeElement)
      if (isFree && before instanceof HTMLElement) before.focus({ preventScroll: true })
    }
  }, [box, isOpen])

  // What a press has replaced takes the keyboard along.
  useEffect(() => {
    if (last.current?.isConnected !== false || document.activeElement !== document.body) return
    ;(box.current as unknown as HTMLElement | null)?.focus({ preventScroll: true })
  })
}
