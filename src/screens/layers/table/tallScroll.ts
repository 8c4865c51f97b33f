/**
 * Browsers lay nothing out beyond some ten million units. A table that is taller scrolls in a view of this height: a
 * finger moves the rows one to one, a jump of the scroll bar goes to the same share of the whole.
 */
const highest = 4_000_000

export interface Measures {
  /** Of all rows. */
  full: number
  /** Of what is in sight of them. */
  view: number
}

export interface ScrollPlace {
  /** What the scrolling view says. */
  top: number
  /** What lies above its content besides. The rows are scrolled by the sum of both. */
  above: number
}

export const contentHeight = (full: number) => Math.min(full, highest)

/** The place that shows the rows from this height on. */
export function placeFor(height: number, { full, view }: Measures): ScrollPlace {
  const wanted = Math.max(0, Math.min(height, full - view))
  if (full <= highest) return { top: wanted, above: 0 }
  const top = Math.round((wanted * (highest - view)) / (full - view))
  return { top, above: wanted - top }
}

/** Where the rows are after the view has scrolled from `last` to `top`. */
export function scrolledTo(top: number, last: ScrollPlace, measures: Measures): ScrollPlace {
  const { full, view } = measures
  if (full <= highest) return { top, above: 0 }
  if (Math.abs(top - last.top) > view) {
    const share = Math.max(0, Math.min(1, top / (highest - view)))
    return { top, above: share * (full - view) - top }
  }
  return { top, above: Math.max(-top, Math.min(last.above, full - view - top)) }
}
