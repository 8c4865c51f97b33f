import { useCallback, useRef, useState } from 'react'

/** The visibility of what its owner shows and hides, such as a panel. */
export function useVisible() {
  const isOpen = useRef(false)
  const [visible, setShown] = useState(false)
  /** Toggles without a flag. `changed` is called at once, and not when all already is as wanted. */
  const setVisible = useCallback((next = !isOpen.current, changed?: () => void) => {
    if (next === isOpen.current) return
    isOpen.current = next
    setShown(next)
    changed?.()
  }, [])
  const getVisible = useCallback(() => isOpen.current, [])
  return { visible, setVisible, getVisible }
}
