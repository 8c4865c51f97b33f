import { useState } from 'react'

/** In ms: until then a second press means the same wish. */
const repeat = 1500

/**
 * Lets a press through once, until its work is done and the page has had time to close. Work that answers false has left
 * the page open, to be pressed again at once.
 */
export function pressOnce(): (press: () => unknown) => Promise<void> {
  let last = Number.NEGATIVE_INFINITY
  return async (press) => {
    if (performance.now() - last < repeat) return
    last = Number.POSITIVE_INFINITY
    let isOpen = true
    try {
      isOpen = (await press()) === false
    } finally {
      last = isOpen ? Number.NEGATIVE_INFINITY : performance.now()
    }
  }
}

export const useOnce = () => useState(pressOnce)[0]
