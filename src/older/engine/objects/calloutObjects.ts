/*
 * Holds signs under ids and puts those that have a place and are to be shown on the map view.
 * Handles find a sign by its id, and a set beside them lists all signs for drawing. Both are
 * emptied when the map is replaced, and must stay in step. After each change to a sign the whole
 * list is sent again.
 */
import { DataError } from '@/engine/data/DataError'
import type { Position } from '@/engine/geometry/types'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'

interface Sign {
  at?: Position
  title: string
  isShown: boolean
  /** Layout units. Without them a sign is as large as what it says. */
  width?: number
  height?: number
}

/** Small signs that callers pin to places of the map, in the map's own numbers. */
export function createCalloutObjects({ session, points }: HeldObjects) {
  const signs = new Handles<Sign>('callout')
  const all = new Set<Sign>()
  session.events.on('mapReplaced', () => {
    signs.letGo()
    all.clear()
  })
  // Hands over the complete list each time, so a sign that was moved or resized needs no tracking
  // of its own. Without a view nothing is drawn.
  const draw = () => {
    const shown = [...all].filter(({ at, isShown }) => at && isShown)
    session.view?.setCallouts(
      'objects',
      shown.map(({ at, title, width, height }) => ({ place: at!, title, width, height })),
    )
  }
  // Refuses the id of a view that is not the present one. A new sign has no place and is not
  // shown, so there is nothing to draw yet.
  const make = async (view: number, size: Pick<Sign, 'width' | 'height'> = {}) => {
    if (session.view?.id !== view) throw new DataError('NotFound', 'This map is no longer on the screen')
    const sign: Sign = { title: '', isShown: false, ...size }
    all.add(sign)
    return { callOutId: signs.hold(sign) }
  }
  // `show` sets the place and turns the sign on; `place` leaves `isShown` out of the assignment,
  // so a hidden sign moves without appearing.
  const move = (isShown?: boolean) => async (id: string, at: Position) => {
    Object.assign(signs.of(id), { at, ...(isShown && { isShown }) })
    draw()
  }
  const [show, place] = [move(true), move()]
  // Text such as "40" is refused, not converted, and so are 0, NaN and Infinity.
  const checked = (size: unknown): number => {
    if (typeof size === 'number' && size > 0 && Number.isFinite(size)) return size
    throw new DataError('BadValue', 'A size is a number above 0')
  }
  const setSize = (side: 'width' | 'height') => async (id: string, size: number) => {
    signs.of(id)[side] = checked(size)
    draw()
  }

  return {
    JSCallOut: {
      createObj: async (view: number) => make(view),
      createObjWithStyle: async (view: number, width: unknown, height: unknown) =>
        make(view, { width: checked(width), height: checked(height) }),
      showAtPoint2d: async (id: string, point: string) => show(id, points.of(point)),
      showAtXY: async (id: string, x: number, y: number) => show(id, [x, y]),
      updataByPoint2d: async (id: string, point: string) => place(id, points.of(point)),
      updataByXY: async (id: string, x: number, y: number) => place(id, [x, y]),
      setLocation: async (id: string, point: string) => place(id, points.of(point)),
      setLocationByXY: async (id: string, x: number, y: number) => place(id, [x, y]),
      setHeight: setSize('height'),
      setWidth: setSize('width'),
      setCustomize: async (id: string, _isOwn: boolean) => void signs.of(id),
      setContentView: async (id: string, title: unknown) => {
        signs.of(id).title = String(title)
        draw()
      },
    },
  }
}
