import { useRef } from 'react'

/** In ms: until then a second press means the same wish. */
const repeat = 1500

/** Lets a press through once, until the page has had time to close. */
export function useOnce(): (press: () => void) => void {
  const last = useRef(Number.NEGATIVE_INFINITY)
  return (press) => {
    const now = performance.now()
    if (now - last.current < repeat) return
    last.current = now
    press()
  }
}
