interface Span {
  top: number
  bottom: number
}

const gap = 12

/** On a lower screen, such as a phone's that lies across, messages begin higher: in its middle there are dialogs. */
const usualHeight = 700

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
  const start = top * Math.min(1, height / usualHeight)
  let free = start
  for (const each of subjects.toSorted((a, b) => a.top - b.top))
    if (each.top < free + room && each.bottom > free) free = each.bottom + gap
  return free < height * 0.45 ? free : start
}

/**
 * Where a message that would lie on an open question stands in place of that: above it, or below. It stays where neither
 * has room on `screen`, which ends at the device's own bars and at the keyboard.
 */
export function clearOfQuestion(top: number, room: number, question: Span | undefined, screen: Span): number {
  if (!question || question.top >= top + room || question.bottom <= top) return top
  const above = question.top - gap - room
  if (above >= screen.top) return above
  const below = question.bottom + gap
  return below + room <= screen.bottom ? below : top
}

/** Where messages begin that end on the `screen`. The newest is the last: of too many, the oldest leave first. */
export const newestInSight = (top: number, room: number, screen: Span): number =>
  Math.min(top, screen.bottom - gap - room)

const subjects = [
  ...['input', 'textarea', '[role="listitem"] [aria-pressed="true"]'],
  // The value over a map that a finger anywhere on it changes.
  '[role="slider"] + [role="group"]',
].join()

/** What a message is mostly about, on the page in front: values, and the row of a list that is chosen or was tapped. */
export function subjectsInSight(): readonly Span[] {
  const tapped = document.querySelector('button:focus')
  // A button that is no row has its answer elsewhere.
  const isRow = tapped && tapped.clientWidth > innerWidth / 2
  return [...document.querySelectorAll(subjects), ...(isRow ? [tapped] : [])]
    .filter((each) => !each.closest('[inert]'))
    .map((each) => each.getBoundingClientRect())
    .filter(({ width, height }) => width > 0 && height > 0)
}

/** The question in front, if one is open. Some are menus of their answers. */
export const questionInSight = (): Span | undefined =>
  [...document.querySelectorAll('[data-question], [aria-modal] [role="menu"]')]
    .findLast((each) => !each.closest('[inert]'))
    ?.getBoundingClientRect()
