/*
 * Paints a part of the stage, enlarged, on a round canvas that is added to the host once and from
 * then on only shown or hidden. Each call of show picks a side by the finger's place and paints
 * around the flat place. The picture stands still until the next call.
 */
import { drawCanvases } from './drawCanvases'
import type { ScreenPoint } from './types'

const size = 132
const zoom = 2

/** A round glass beside the finger that shows what the finger covers. */
export interface Magnifier {
  /** `flat` is the place on the stage, `finger` that on the screen; null puts the glass away. */
  show(at: { flat: ScreenPoint; finger: ScreenPoint } | null): void
}

export function createMagnifier(host: HTMLElement, stage: HTMLElement, ground: () => string): Magnifier {
  const glass = document.createElement('canvas')
  const ratio = Math.min(window.devicePixelRatio || 1, 2)
  glass.width = size * ratio
  glass.height = size * ratio
  glass.dataset.part = 'magnifier'
  Object.assign(glass.style, {
    position: 'absolute',
    top: '12px',
    width: `${size}px`,
    height: `${size}px`,
    borderRadius: '50%',
    boxShadow: '0 0 0 3px #FFFFFF, 0 2px 12px rgba(0, 0, 0, 0.5)',
    pointerEvents: 'none',
    display: 'none',
    zIndex: '2',
  })
  host.append(glass)

  const paint = ({ x, y }: ScreenPoint) => {
    const context = glass.getContext('2d')!
    context.setTransform(1, 0, 0, 1, 0, 0)
    context.fillStyle = ground()
    context.fillRect(0, 0, glass.width, glass.height)
    const scale = zoom * ratio
    // Brings the flat place to the middle of the glass: with a ratio of 2 the scale is 4 and the
    // canvas 264 wide, so x = 100 gives a shift of 132 - 400 = -268.
    const middle = new DOMMatrix([
      scale,
      0,
      0,
      scale,
      glass.width / 2 - x * scale,
      glass.height / 2 - y * scale,
    ])
    drawCanvases(context, stage, middle)
    context.setTransform(ratio, 0, 0, ratio, glass.width / 2, glass.height / 2)
    context.strokeStyle = '#E53935'
    context.lineWidth = 1.2
    context.beginPath()
    for (const [dx, dy] of [
      [1, 0],
      [-1, 0],
      [0, 1],
      [0, -1],
    ]) {
      // The cross leaves 4 pixels free around its middle, so that the place itself stays visible.
      context.moveTo(dx * 4, dy * 4)
      context.lineTo(dx * 16, dy * 16)
    }
    context.stroke()
  }

  return {
    show(at) {
      glass.style.display = at ? '' : 'none'
      if (!at) return
      // A finger less than 172 from the left and 192 from the top would cover the glass, which
      // then moves to the right.
      const near = at.finger.x < size + 40 && at.finger.y < size + 60
      glass.style.left = near ? '' : '12px'
      glass.style.right = near ? '12px' : ''
      paint(at.flat)
    },
  }
}
