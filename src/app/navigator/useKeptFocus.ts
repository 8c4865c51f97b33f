import { type RefObject, useEffect, useRef } from 'react'

/**
 * Whoever works with a keyboard or a screen reader is on a page as soon as it opens, and finds it again where another one
 * has covered it.
 */
export function useKeptFocus(page: RefObject<HTMLElement | null>, isCovered: boolean): void {
  const last = useRef<HTMLElement>(undefined)
  useEffect(() => {
    const element = page.current
    if (isCovered || !element) return
    const active = document.activeElement
    const isFree = !active || active === document.body || active.closest('[inert]')
    // In a field for text it would bring up a phone's keyboard that nobody asked for.
    if (isFree && !last.current?.matches(':read-write')) last.current?.focus({ preventScroll: true })
    if (isFree && !element.contains(document.activeElement)) element.focus({ preventScroll: true })

    const remember = ({ target }: FocusEvent) => {
      last.current = target as HTMLElement
    }
    element.addEventListener('focusin', remember)
    return () => element.removeEventListener('focusin', remember)
  }, [page, isCovered])
}
