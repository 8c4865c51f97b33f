/*
 * Projects figures from the session's metres to pixels and writes them as SVG over the room.
 * `show` merely stores the figures; the session's frames call `redraw`, which carries each spot
 * through `seen` into the camera's space, cuts or drops what is not before the lens, and places
 * the rest with `onScreen`.
 */
import type { Vector3 } from 'three'
import type { ArSession } from './types'

/** What is drawn into the camera's picture. Spots are those of the session. */
export interface Figure {
  /**
   * Also serves as the class of the drawn path: `area` gets a fill from the style, `line` keeps
   * the plain stroke, and `points` draws no path.
   */
  shape: 'points' | 'line' | 'area'
  spots: readonly Vector3[]
  texts?: readonly { at: Vector3; text: string; isTotal?: boolean }[]
  /** How spots are marked. */
  mark?: 'dot' | 'pin' | 'flag' | 'none'
}

/** Nearer to the lens than this, in metres, nothing is drawn. */
const near = 0.05
/**
 * Both begin at 0 0, the foot of the sign, so that it touches its spot.
 */
const marks = { pin: 'M0 0l-6-18a6 6 0 1 1 12 0z', flag: 'M0 0v-34l20 7-20 7' }

const style = `
  path { fill: none; stroke: #FFD54A; stroke-width: 4; stroke-linejoin: round; stroke-linecap: round }
  .edge { stroke: rgba(0, 0, 0, 0.55); stroke-width: 7 }
  .area { fill: rgba(255, 213, 74, 0.3) }
  .mark { fill: #E53935; stroke: #FFFFFF; stroke-width: 2 }
  circle { fill: #FFFFFF; stroke: #1E6FFF; stroke-width: 4 }
  text { fill: #FFFFFF; stroke: rgba(0, 0, 0, 0.75); stroke-width: 5; paint-order: stroke; stroke-linejoin: round;
    font: 600 18px system-ui, sans-serif; text-anchor: middle; direction: ltr; unicode-bidi: isolate }
  .total { fill: #FFD54A; font-size: 22px }`

/** Draws figures over the picture, as they lie in the room. The answer's `end` takes the ink away. */
export function inkPicture(session: ArSession) {
  const { room, camera, world } = session
  const host = document.createElement('div')
  // Without `pointerEvents: 'none'` the layer would catch the taps meant for what lies beneath.
  Object.assign(host.style, { position: 'absolute', inset: '0', overflow: 'hidden', pointerEvents: 'none' })
  const inner = host.attachShadow({ mode: 'open' })
  room.append(host)
  let figures: readonly Figure[] = []

  // In the camera's space the lens looks along negative z. The clone matters, as both steps change
  // the vector in place.
  const seen = (spot: Vector3) => world.localToWorld(spot.clone()).applyMatrix4(camera.matrixWorldInverse)
  const onScreen = (spot: Vector3) => {
    // The projection gives −1 to 1 with y upwards, while pixels count downwards. The centre, 0 and
    // 0, becomes `200.0 400.0` in a room of 400 by 800.
    const { x, y } = spot.clone().applyMatrix4(camera.projectionMatrix)
    return `${(((x + 1) / 2) * room.clientWidth).toFixed(1)} ${(((1 - y) / 2) * room.clientHeight).toFixed(1)}`
  }
  const draw = ({ shape, spots, texts = [], mark = 'dot' }: Figure) => {
    const all = spots.map(seen)
    const line = shape === 'points' ? '' : path(all, shape === 'area', onScreen)
    const inFront = (spot: Vector3) => spot.z < -near
    const marked = mark === 'none' ? [] : all.filter(inFront)
    const signs = marked.map((spot) => {
      const place = `transform="translate(${onScreen(spot)})"`
      if (mark === 'pin' || mark === 'flag') return `<path class="mark" d="${marks[mark]}" ${place}/>`
      return `<circle r="7" ${place}/>`
    })
    const words = texts.flatMap(({ at, text, isTotal }) => {
      const spot = seen(at)
      const look = isTotal ? 'class="total" dy="34"' : 'dy="-14"'
      return inFront(spot) ? [`<text transform="translate(${onScreen(spot)})" ${look}>${text}</text>`] : []
    })
    const lines = line && `<path class="edge" d="${line}"/><path class="${shape}" d="${line}"/>`
    return lines + signs.join('') + words.join('')
  }
  const redraw = () => {
    const next = figures.map(draw).join('')
    // Coordinates are rounded to a tenth of a pixel, so a still camera mostly yields the same text
    // and the elements need not be built anew.
    if (next === last) return
    last = next
    inner.innerHTML = `<style>${style}</style><svg width="100%" height="100%">${next}</svg>`
  }
  // Must be set before `onFrame` gets `redraw`, which reads it.
  let last = ''
  const stopDrawing = session.onFrame(redraw)
  return {
    /** Texts are numbers with their units: nothing that a user has typed. */
    show(next: readonly Figure[]) {
      figures = next
    },
    end() {
      stopDrawing()
      host.remove()
    },
  }
}

/** Only what lies before the lens can be drawn: a line that runs past it is cut there. */
function path(spots: readonly Vector3[], isClosed: boolean, onScreen: (spot: Vector3) => string): string {
  let text = ''
  let isDown = false
  for (const [place, spot] of spots.entries()) {
    // In an area the first spot follows the last, so the closing side is cut at the lens like the
    // others.
    const before = place > 0 ? spots[place - 1] : isClosed ? spots.at(-1) : undefined
    const [isSeen, wasSeen] = [spot.z < -near, before !== undefined && before.z < -near]
    if (before && isSeen !== wasSeen) {
      // From z −1.05 to 0.95 the share is 1 / 2, halfway. The divisor cannot be 0, since the two
      // lie on different sides of the limit.
      const cut = before.clone().lerp(spot, (-near - before.z) / (spot.z - before.z))
      text += `${isDown ? 'L' : 'M'}${onScreen(cut)}`
      // Where a line leaves the view the pen lifts, and its next part starts with `M`. An area
      // keeps the pen down, so its cuts are joined and it stays one outline.
      isDown = isSeen || isClosed
    }
    if (!isSeen) continue
    text += `${isDown ? 'L' : 'M'}${onScreen(spot)}`
    isDown = true
  }
  return isClosed && text ? `${text}Z` : text
}
