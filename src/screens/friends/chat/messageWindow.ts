/** The part of a conversation that is drawn: from `first` up to, without, `last`. */
export interface MessageWindow {
  first: number
  last: number
}

/** So many messages join at a time, */
const PORTION = 40
/** and never more than these are drawn. */
const MOST = 160

export const newest = (count: number): MessageWindow => ({ first: Math.max(0, count - PORTION), last: count })

export function earlier({ first, last }: MessageWindow): MessageWindow {
  const next = Math.max(0, first - PORTION)
  return { first: next, last: Math.min(last, next + MOST) }
}

export function later({ first, last }: MessageWindow, count: number): MessageWindow {
  const next = Math.min(count, last + PORTION)
  return { first: Math.max(first, next - MOST), last: next }
}

/** After messages have come or gone. Whoever reads older ones isn't moved. */
export function followed(
  window: MessageWindow,
  before: number,
  count: number,
  isAtEnd: boolean,
): MessageWindow {
  if (count < before || (isAtEnd && window.last === before)) {
    const first = Math.max(0, Math.min(window.first, count - PORTION), count - MOST)
    return { first, last: count }
  }
  return window.last === before && count - window.first <= MOST ? { ...window, last: count } : window
}
