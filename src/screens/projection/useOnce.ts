import { useState } from 'react'
import { oneAtATime } from '@/platform/oneAtATime'

/** In ms: until then a second press means the same wish. */
const repeat = 1500

/**
 * Lets a press through once, until its work is done and the page has had time to close. Work that answers false has left
 * the page open, to be pressed again at once.
 */
export function pressOnce(): (press: () => unknown) => Promise<void> {
  const once = oneAtATime()
  let closed = Number.NEGATIVE_INFINITY
  return (press) =>
    once(async () => {
      if (performance.now() - closed < repeat) return
      if ((await press()) !== false) closed = performance.now()
    })
}

export const useOnce = () => useState(pressOnce)[0]
