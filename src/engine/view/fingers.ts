import type { ScreenPoint } from './types'

/** What two fingers did since their last report. */
export interface Pinch {
  /** The middle between both fingers, before and now. */
  from: ScreenPoint
  to: ScreenPoint
  /** Above 1: the fingers went apart. */
  spread: number
  /** Radians, clockwise. */
  turn: number
}

export interface FingerEvents {
  began(point: ScreenPoint): void
  ended(point: ScreenPoint): void
  /** Comes at once. */
  tap(point: ScreenPoint): void
  /** Follows the second `tap` of a quick pair. */
  doubleTap(point: ScreenPoint): void
  longPress(point: ScreenPoint): void
  dragStart(point: ScreenPoint): void
  drag(point: ScreenPoint): void
  /** `cut` when a second finger took over. */
  dragEnd(point: ScreenPoint, cut: boolean): void
  pinch(pinch: Pinch): void
  /** Two fingers went up side by side, by so many layout units. Comes only while `tilts` says so. */
  tilt(up: number): void
  tilts(): boolean
  pinchEnd(): void
  wheel(point: ScreenPoint, steps: number): void
}

const longPressTime = 550
const doubleTapTime = 320
const doubleTapReach = 30
/** A finger trembles more than a mouse. */
const steady = { touch: 9, pen: 6, mouse: 4 } as Record<string, number>

/** Turns pointers on an element into what fingers mean. Answers the way to stop it. */
export function watchFingers(
  element: HTMLElement,
  pointOf: (event: MouseEvent) => ScreenPoint,
  events: FingerEvents,
): () => void {
  const down = new Map<number, ScreenPoint>()
  let start: ScreenPoint | null = null
  let mode: 'idle' | 'pressed' | 'held' | 'dragging' | 'pair' | 'pinching' | 'tilting' | 'leaving' = 'idle'
  /** Where both fingers of a pair came down. */
  let pair: ScreenPoint[] = []
  let timer = 0
  let lastTap: { point: ScreenPoint; time: number } | null = null

  const press = (event: PointerEvent) => {
    if (event.pointerType === 'mouse' && event.button !== 0) return
    const point = pointOf(event)
    element.setPointerCapture?.(event.pointerId)
    down.set(event.pointerId, point)
    clearTimeout(timer)
    if (down.size === 1) {
      start = point
      mode = 'pressed'
      events.began(point)
      const hold = () => {
        if (mode !== 'pressed' || start !== point) return
        mode = 'held'
        events.longPress(point)
      }
      // Where pictures take long, the finger may be on its way already: its moves are told just before the next one.
      timer = window.setTimeout(() => requestAnimationFrame(hold), longPressTime)
    } else if (down.size === 2) {
      if (mode === 'dragging') events.dragEnd(point, true)
      mode = events.tilts() ? 'pair' : 'pinching'
      pair = [...down.values()]
      lastTap = null
    }
  }

  const move = (event: PointerEvent) => {
    const before = down.get(event.pointerId)
    if (!before || !start) return
    const point = pointOf(event)
    const other = [...down].find(([id]) => id !== event.pointerId)?.[1]
    down.set(event.pointerId, point)
    if (mode === 'pair') mode = meaningOf(pair, [...down.values()])
    else if (mode === 'tilting') events.tilt((before.y - point.y) / 2)
    else if (mode === 'pinching' && other) events.pinch(pinchOf(other, before, point))
    // A finger may rest on what it is about to drag.
    const rests = mode === 'pressed' || mode === 'held'
    if (rests && distance(start, point) > (steady[event.pointerType] ?? 6)) {
      clearTimeout(timer)
      mode = 'dragging'
      events.dragStart(start)
    }
    if (mode === 'dragging') events.drag(point)
  }

  const lift = (event: PointerEvent) => {
    if (!down.delete(event.pointerId)) return
    clearTimeout(timer)
    const point = pointOf(event)
    const was = mode
    if (was === 'pinching' || was === 'tilting') events.pinchEnd()
    // The finger that stays behind after a pinch is on its way out, it doesn't drag.
    mode = down.size ? 'leaving' : 'idle'
    if (was === 'dragging') events.dragEnd(point, event.type === 'pointercancel')
    if (was === 'pressed' && event.type === 'pointerup') tapped(point, event.timeStamp)
    if (!down.size) events.ended(point)
  }

  /** By the finger's own time: a busy device hears of several taps at once. */
  const tapped = (point: ScreenPoint, time: number) => {
    const second =
      lastTap && time - lastTap.time < doubleTapTime && distance(lastTap.point, point) < doubleTapReach
    lastTap = second ? null : { point, time }
    events.tap(point)
    if (second) events.doubleTap(point)
  }

  const wheel = (event: WheelEvent) => {
    event.preventDefault()
    const unit = event.deltaMode === 0 ? 1 : event.deltaMode === 1 ? 32 : 400
    // Touchpads report a pinch as a wheel with small steps and the control key.
    events.wheel(pointOf(event), (event.deltaY * unit * (event.ctrlKey ? 8 : 1)) / 100)
  }
  const noMenu = (event: Event) => event.preventDefault()

  const listeners: [string, (event: never) => void][] = [
    ['pointerdown', press],
    ['pointermove', move],
    ['pointerup', lift],
    ['pointercancel', lift],
    ['wheel', wheel],
    ['contextmenu', noMenu],
  ]
  for (const [name, listener] of listeners)
    element.addEventListener(name, listener as EventListener, { passive: false })
  return () => {
    clearTimeout(timer)
    for (const [name, listener] of listeners) element.removeEventListener(name, listener as EventListener)
  }
}

const distance = (a: ScreenPoint, b: ScreenPoint) => Math.hypot(a.x - b.x, a.y - b.y)
const middle = (a: ScreenPoint, b: ScreenPoint) => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 })

/** One finger went from `before` to `now` while the other one rested at `other`. */
function pinchOf(other: ScreenPoint, before: ScreenPoint, now: ScreenPoint): Pinch {
  const angle = (point: ScreenPoint) => Math.atan2(point.y - other.y, point.x - other.x)
  let turn = angle(now) - angle(before)
  if (turn > Math.PI) turn -= 2 * Math.PI
  if (turn < -Math.PI) turn += 2 * Math.PI
  return {
    from: middle(other, before),
    to: middle(other, now),
    spread: distance(other, now) / Math.max(1, distance(other, before)),
    turn,
  }
}

/** Two fingers that go up or down side by side tilt the map; whatever else they do moves, zooms and turns it. */
function meaningOf(start: ScreenPoint[], now: ScreenPoint[]): 'pair' | 'pinching' | 'tilting' {
  const [one, other] = now.map((point, place) => ({
    x: point.x - start[place].x,
    y: point.y - start[place].y,
  }))
  const upright = ({ x, y }: ScreenPoint) => Math.abs(y) > 2 * Math.abs(x)
  const [less, more] = [one, other].map(({ x, y }) => Math.hypot(x, y)).sort((a, b) => a - b)
  // Fingers are reported one after the other, and one may rest while the other turns about it.
  if (more < 12 || (less < 6 && more < 24)) return 'pair'
  const together = one.y * other.y > 0 && Math.abs(one.y - other.y) < 10
  return upright(one) && upright(other) && together ? 'tilting' : 'pinching'
}
