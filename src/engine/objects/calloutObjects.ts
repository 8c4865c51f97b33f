/*
 * Keeps callouts under ids and hands the view the complete list of those to be seen after each
 * change. A caller creates one for the map on the screen, then gives it a title and a place in
 * either order. A replaced map ends them all.
 */
import { DataError } from '../data/DataError'
import type { Position } from '../geometry/types'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'

interface Sign {
  at?: Position
  title: string
  isShown: boolean
}

/** Small signs that callers pin to places of the map, in the map's own numbers. */
export function createCalloutObjects({ session, points }: HeldObjects) {
  const signs = new Handles<Sign>('callout')
  const all = new Set<Sign>()
  // The ids and the set that is drawn from must be emptied together, or signs of the old map would
  // turn up on the new one.
  session.events.on('mapReplaced', () => {
    signs.letGo()
    all.clear()
  })
  const draw = () => {
    // A title given before a place draws nothing yet: a sign needs both a place and the flag.
    const shown = [...all].filter(({ at, isShown }) => at && isShown)
    session.view?.setCallouts(
      'objects',
      shown.map(({ at, title }) => ({ place: at!, title })),
    )
  }
  const make = async (view: number) => {
    if (session.view?.id !== view) throw new DataError('NotFound', 'This map is no longer on the screen')
    const sign: Sign = { title: '', isShown: false }
    all.add(sign)
    return { callOutId: signs.hold(sign) }
  }
  const move = (isShown?: boolean) => async (id: string, at: Position) => {
    // Only showing sets the flag. Placing leaves it as it was, so a hidden sign moves unseen and a
    // shown one stays visible.
    Object.assign(signs.of(id), { at, ...(isShown && { isShown }) })
    draw()
  }
  const [show, place] = [move(true), move()]
  /** Signs are as large as what they say. */
  const size = async (id: string, _size: number) => void signs.of(id)

  return {
    JSCallOut: {
      createObj: make,
      createObjWithStyle: async (view: number, _width: unknown, _height: unknown) => make(view),
      showAtPoint2d: async (id: string, point: string) => show(id, points.of(point)),
      showAtXY: async (id: string, x: number, y: number) => show(id, [x, y]),
      updataByPoint2d: async (id: string, point: string) => place(id, points.of(point)),
      updataByXY: async (id: string, x: number, y: number) => place(id, [x, y]),
      setLocation: async (id: string, point: string) => place(id, points.of(point)),
      setLocationByXY: async (id: string, x: number, y: number) => place(id, [x, y]),
      setHeight: size,
      setWidth: size,
      setCustomize: async (id: string, _isOwn: boolean) => void signs.of(id),
      setContentView: async (id: string, title: unknown) => {
        signs.of(id).title = String(title)
        draw()
      },
    },
  }
}
