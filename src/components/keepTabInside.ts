const reachable =
  'a[href], button:not([disabled]), input:not([disabled]), textarea:not([disabled]), [tabindex="0"]'

/** Leads Tab round inside a box that covers what lies beside it. Other keys do what they do. */
export function keepTabInside(
  event: Pick<KeyboardEvent, 'key' | 'shiftKey' | 'preventDefault'>,
  element: Element,
): void {
  if (event.key !== 'Tab') return
  const stops = [...element.querySelectorAll<HTMLElement>(reachable)]
  const [first, last] = [stops.at(0), stops.at(-1)]
  const active = document.activeElement
  const isAtEnd = event.shiftKey ? active === first || active === element : active === last
  if (!isAtEnd && element.contains(active)) return
  event.preventDefault()
  const next = event.shiftKey ? last : first
  next?.focus()
}
