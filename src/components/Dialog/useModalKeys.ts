import { type RefObject, useEffect, useRef } from 'react'
import type { View } from 'react-native'
import { useOwnKeyboard } from '../useOwnKeyboard'

interface Answers {
  confirm(): void
  cancel(): void
}

const reachable =
  'a[href], button:not([disabled]), input:not([disabled]), textarea:not([disabled]), [tabindex="0"]'

/** While the box is drawn it has the keyboard: Tab stays inside, Enter confirms, Escape cancels. */
export function useModalKeys(box: RefObject<View | null>, answers: Answers): void {
  const latest = useRef(answers)
  latest.current = answers
  useOwnKeyboard(box)

  useEffect(() => {
    const element = box.current as unknown as HTMLElement
    function onKey(event: KeyboardEvent) {
      const active = document.activeElement
      const isElsewhere = active !== document.body && !element.contains(active)
      if (isElsewhere || event.isComposing || event.defaultPrevented) return
      if (event.key === 'Tab') return keepInside(event, element)
      const confirms = event.key === 'Enter' && (active === element || active === document.body)
      if (!confirms && event.key !== 'Escape') return
      event.preventDefault()
      if (event.repeat) return
      if (confirms) latest.current.confirm()
      else latest.current.cancel()
    }
    document.addEventListener('keydown', onKey)
    return () => document.removeEventListener('keydown', onKey)
  }, [box])
}

function keepInside(event: KeyboardEvent, element: HTMLElement) {
  const stops = [...element.querySelectorAll<HTMLElement>(reachable)]
  const [first, last] = [stops.at(0), stops.at(-1)]
  const active = document.activeElement
  const isAtEnd = event.shiftKey ? active === first || active === element : active === last
  if (!isAtEnd && element.contains(active)) return
  event.preventDefault()
  const next = event.shiftKey ? last : first
  next?.focus()
}
