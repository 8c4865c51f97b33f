/** How near the left edge a finger has to begin. */
const edge = 28
/** A finger that moved less may still mean a tap or a scroll. */
const slack = 8
/** Closes at this share of the width, or with a quick flick. */
const enough = 0.35
const flick = 0.5

/** A map, an enlarged photo, or a list with more at its left: what a finger drags there isn't the card. */
function isDragged(touched: EventTarget | null, card: HTMLElement): boolean {
  for (let each = touched as Element | null; each && each !== card; each = each.parentElement)
    if (hasMoreAtLeft(each) || getComputedStyle(each).touchAction === 'none') return true
  return false
}

/** Lists from right to left begin at 0, too, and count on below it. */
function hasMoreAtLeft(list: Element): boolean {
  const { direction, overflowX } = getComputedStyle(list)
  const isRightToLeft = direction === 'rtl' && /auto|scroll/.test(overflowX)
  // Browsers round the widths.
  return isRightToLeft ? list.scrollLeft > list.clientWidth - list.scrollWidth + 1 : list.scrollLeft > 0
}

/**
 * Lets a finger pull a card off the screen to the right. `close` answers false when it stays: then it comes back. The
 * answer ends it.
 */
export function followSwipe(card: HTMLElement, close: () => boolean): () => void {
  let start: { x: number; y: number; time: number } | undefined
  let distance = 0

  const place = (x: number | undefined, isHeld: boolean) => {
    card.style.transition = isHeld ? 'none' : ''
    card.style.transform = x === undefined ? '' : `translateX(${x}px)`
  }
  const begin = ({ touches, target, timeStamp }: TouchEvent) => {
    const [finger] = touches
    const isAtEdge =
      finger && touches.length === 1 && finger.clientX - card.getBoundingClientRect().left < edge
    start =
      isAtEdge && !isDragged(target, card)
        ? { x: finger.clientX, y: finger.clientY, time: timeStamp }
        : undefined
    distance = 0
  }
  const move = (event: TouchEvent) => {
    const [finger] = event.touches
    if (!start || !finger) return
    const across = finger.clientX - start.x
    const isAlong = Math.abs(finger.clientY - start.y) > Math.abs(across)
    if (distance === 0 && (isAlong || across < slack)) {
      if (isAlong) start = undefined
      return
    }
    if (event.cancelable) event.preventDefault()
    distance = Math.max(1, across)
    place(distance, true)
  }
  const end = ({ type, timeStamp }: TouchEvent) => {
    if (!start || distance === 0) return
    const speed = distance / (timeStamp - start.time)
    const closes = type === 'touchend' && (distance > card.offsetWidth * enough || speed > flick)
    start = undefined
    place(closes ? card.offsetWidth : undefined, false)
    if (closes && !close()) place(undefined, false)
  }

  card.addEventListener('touchstart', begin, { passive: true })
  card.addEventListener('touchmove', move, { passive: false })
  for (const last of ['touchend', 'touchcancel'] as const) card.addEventListener(last, end)
  return () => {
    card.removeEventListener('touchstart', begin)
    card.removeEventListener('touchmove', move)
    for (const last of ['touchend', 'touchcancel'] as const) card.removeEventListener(last, end)
  }
}
