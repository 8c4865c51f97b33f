/*
 * Listens for keys on the whole document while a box is mounted, and turns them into its two
 * answers.
 */
import { type RefObject, useEffect, useRef } from 'react'
import type { View } from 'react-native'
import { keepTabInside } from '../keepTabInside'
import { useOwnKeyboard } from '../useOwnKeyboard'

interface Answers {
  confirm(): void
  cancel(): void
}

/** While the box is drawn it has the keyboard: Tab stays inside, Enter confirms, Escape cancels. */
export function useModalKeys(box: RefObject<View | null>, answers: Answers): void {
  const latest = useRef(answers)
  // Renewed on every render, so the listener, attached once, calls the current answers and not
  // those of the first render.
  latest.current = answers
  useOwnKeyboard(box)

  useEffect(() => {
    const element = box.current as unknown as HTMLElement
    function onKey(event: KeyboardEvent) {
      const active = document.activeElement
      const isElsewhere = active !== document.body && !element.contains(active)
      if (isElsewhere || event.isComposing || event.defaultPrevented) return
      if (event.key === 'Tab') return keepTabInside(event, element)
      // With a button or field focused, Enter is left to that element.
      const confirms = event.key === 'Enter' && (active === element || active === document.body)
      if (!confirms && event.key !== 'Escape') return
      event.preventDefault()
      // A held key is swallowed but answers nothing, so it can't run through several questions.
      if (event.repeat) return
      if (confirms) latest.current.confirm()
      else latest.current.cancel()
    }
    document.addEventListener('keydown', onKey)
    return () => document.removeEventListener('keydown', onKey)
  }, [box])
}
