import type { Position } from '../geometry/types'
import type { Stage } from './stage'
import type { ScreenPoint } from './types'

/** Part of the map's shorter side that one press moves it by. */
const stride = 0.25
/** The same while a place is sought, in layout units. */
const step = 8

const ways: Partial<Record<string, readonly [right: number, down: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}
const nearer: Partial<Record<string, number>> = { '+': 2, '=': 2, '-': 0.5 }

interface KeyEvents extends Pick<Stage, 'size' | 'toMap' | 'moveTo'> {
  /** Goes there at once, so that a key that is held down moves the map evenly. */
  nudge(right: number, down: number): void
  /** The next tap sets a place. */
  seeksPlace(): boolean
  tap(point: ScreenPoint): void
  /** The place in the middle of the map is now this one, or was tapped. */
  pointed(place: Position, isTapped: boolean): void
}

/**
 * While the map has the keyboard, arrows move it, plus and minus zoom, and Enter taps its middle. Arrows take small steps
 * where a place is sought; Shift changes to the others. Answers the way to stop it.
 */
export function watchKeys(host: HTMLElement, map: KeyEvents): () => void {
  const press = (event: KeyboardEvent) => {
    if (event.target !== host || event.ctrlKey || event.altKey || event.metaKey) return
    const way = ways[event.key]
    const zoom = nearer[event.key]
    const { width, height } = map.size()
    const middle = { x: width / 2, y: height / 2 }
    if (way && map.seeksPlace() !== event.shiftKey) {
      map.nudge(way[0] * step, way[1] * step)
      map.pointed(map.toMap(middle), false)
    } else if (way) {
      const far = Math.min(width, height) * stride
      const center = map.toMap({ x: middle.x + way[0] * far, y: middle.y + way[1] * far })
      map.moveTo({ center })
      map.pointed(center, false)
    } else if (zoom) map.moveTo({ zoom })
    else if (event.key === 'Enter' && !event.repeat) {
      map.tap(middle)
      map.pointed(map.toMap(middle), true)
    } else return
    event.preventDefault()
  }
  host.addEventListener('keydown', press)
  return () => host.removeEventListener('keydown', press)
}
