interface Span {
  top: number
  bottom: number
}

const gap = 12

/**
 * Where a message of `room` in height that wants to be at `top` covers no text field, for it is mostly about what stands
 * there. On a page full of fields it stays where it is: further below lies the keyboard.
 */
export function clearOfFields(top: number, room: number, fields: readonly Span[], height: number): number {
  let free = top
  for (const field of fields.toSorted((a, b) => a.top - b.top))
    if (field.top < free + room && field.bottom > free) free = field.bottom + gap
  return free < height * 0.45 ? free : top
}

/** Those in front, on the whole screen. */
export function fieldsInSight(): readonly Span[] {
  return [...document.querySelectorAll('input, textarea')]
    .filter((field) => !field.closest('[inert]'))
    .map((field) => field.getBoundingClientRect())
    .filter(({ width, height }) => width > 0 && height > 0)
}
