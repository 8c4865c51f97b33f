type Touch = Pick<PointerEvent, 'timeStamp' | 'clientX' | 'clientY'>

/** Two taps that belong together begin at most so many ms and layout units apart. */
const pause = 300
const reach = 24

/** So far apart are the places around a tap that are remembered. No control is smaller than two such steps. */
const step = 12
const steps = [-2, -1, 0, 1, 2].map((each) => each * step)

/**
 * Tells the second half of a double tap from a tap that is meant: what lies under the finger by then has only just come.
 * `controlAt` answers the control at a place; nothing where the map lies open.
 */
export function strayTouches(controlAt: (x: number, y: number) => unknown): (touch: Touch) => boolean {
  let last: { touch: Touch; around: { x: number; y: number; control: unknown }[] } | undefined
  return (touch) => {
    const { clientX: x, clientY: y } = touch
    const before = last
    const places = steps.flatMap((right) => steps.map((down) => ({ x: x + right, y: y + down })))
    last = { touch, around: places.map((place) => ({ ...place, control: controlAt(place.x, place.y) })) }
    if (!before || touch.timeStamp - before.touch.timeStamp >= pause) return false
    if (Math.hypot(x - before.touch.clientX, y - before.touch.clientY) >= reach) return false
    const control = controlAt(x, y)
    const near = before.around.filter((each) => Math.max(Math.abs(each.x - x), Math.abs(each.y - y)) <= step)
    return near.every((each) => each.control !== control)
  }
}

const shownAt = (x: number, y: number) =>
  document.elementFromPoint(x, y)?.closest('button, [role], [tabindex]') ?? null

/** Whoever taps a button twice neither presses what it has opened, nor what a closed page has left under the finger. */
export function ignoreStrayTaps(): void {
  const isStrayTouch = strayTouches(shownAt)
  let isStray = false
  const touch = (event: PointerEvent) => {
    isStray = isStrayTouch(event)
    if (isStray) event.stopPropagation()
  }
  const click = (event: MouseEvent) => {
    // A click without a finger, from a key or a screen reader, has no detail.
    if (!isStray || event.detail === 0) return
    event.stopPropagation()
    event.preventDefault()
  }
  document.addEventListener('pointerdown', touch, true)
  document.addEventListener('click', click, true)
}
