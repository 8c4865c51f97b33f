import type { KeyboardEvent } from 'react'

const steps: Record<string, number> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

/** Lets the arrow keys lead to the next of the controls in a view, round at its ends. Answers where they led. */
export function arrowKeys(event: KeyboardEvent, controls: string): HTMLElement | undefined {
  const step = steps[event.key]
  if (!step || event.target instanceof HTMLInputElement) return
  const all = [...event.currentTarget.querySelectorAll<HTMLElement>(controls)]
  const next = all.at((all.indexOf(document.activeElement as HTMLElement) + step) % all.length)
  event.preventDefault()
  next?.focus()
  return next
}
