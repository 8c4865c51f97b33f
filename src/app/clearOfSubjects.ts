interface Span {
  top: number
  bottom: number
}

const gap = 12

/**
 * Where a message of `room` in height that wants to be at `top` covers none of what it may speak of. On a page full of that
 * it stays where it is: further below lies the keyboard.
 */
export function clearOfSubjects(
  top: number,
  room: number,
  subjects: readonly Span[],
  height: number,
): number {
  let free = top
  for (const each of subjects.toSorted((a, b) => a.top - b.top))
    if (each.top < free + room && each.bottom > free) free = each.bottom + gap
  return free < height * 0.45 ? free : top
}

/** What a message is mostly about, on the page in front: text fields, the chosen row of a list, and what was tapped last. */
const subjects = 'input, textarea, [role="listitem"] [aria-pressed="true"], button:focus'

export function subjectsInSight(): readonly Span[] {
  return [...document.querySelectorAll(subjects)]
    .filter((each) => !each.closest('[inert]'))
    .map((each) => each.getBoundingClientRect())
    .filter(({ width, height }) => width > 0 && height > 0)
}
