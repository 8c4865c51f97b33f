/*
 * Keeps elements, which are lists of positions with a form and some notes, and receivers, which
 * stand for a running watch on the device's position. Positions enter an element one by one or
 * from a whole shape, and a geometry is made from them anew at each reading. What the device tells
 * goes out as a session event and isn't put into an element here. Elements are let go when the map
 * is replaced, receivers are not.
 */
import { GeometryType } from '@/engine/codes/GeometryType'
import { boundsOf } from '@/engine/geometry/bounds'
import { isClosed, linesOf } from '@/engine/geometry/lines'
import type { Geometry, Line } from '@/engine/geometry/types'
import type { Position as Receiver } from '@/platform/position'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'

type Form = 'point' | 'line' | 'region'

/** An object that is put together out of its points. */
interface Element {
  form: Form
  positions: Line
  name: string
  notes: string
  userData: unknown
  number: number
}

const types: Record<Form, number> = {
  point: GeometryType.GEOPOINT,
  line: GeometryType.GEOLINE,
  region: GeometryType.GEOREGION,
}

/**
 * Null as long as there are too few positions: a line needs two, a region three. A region's ring
 * is closed here, so (0,0), (4,0), (4,4) becomes a ring of four positions that ends in (0,0).
 */
const shapeOf = ({ form, positions }: Element): Geometry | null => {
  const first = positions[0]
  if (!first) return null
  if (form === 'point') return { type: 'Point', coordinates: first }
  if (form === 'line') return positions.length > 1 ? { type: 'LineString', coordinates: positions } : null
  return positions.length > 2 ? { type: 'Polygon', coordinates: [[...positions, first]] } : null
}

/** Positions as the device tells them, and objects that are being collected. */
export function createCollectingObjects(held: HeldObjects, position: Pick<Receiver, 'watch'>) {
  const { session, points, shapes, rectangles } = held
  const elements = new Handles<Element>('element')
  const receivers = new Handles<{ stop?: () => void }>('receiver')
  session.events.on('mapReplaced', () => elements.letGo())
  // Shared by points, lines and regions, so the first element is 1 and no number comes twice, even
  // after the map was replaced.
  let count = 0

  // Clearing stop matters as much as calling it: getLocationInfo takes a missing stop as a sign
  // that the device isn't open.
  const close = (id: string) => {
    const receiver = receivers.of(id)
    receiver.stop?.()
    receiver.stop = undefined
  }
  const open = (id: string) => {
    // Otherwise a second opening would overwrite stop, and the first watch could no longer be
    // ended.
    close(id)
    receivers.of(id).stop = position.watch(
      (fix) => session.events.emit('com.orvane.RN.JSLocationManager.location_changed_event', fix),
      ({ code }) => console.warn(`The device tells no position: ${code}`),
    )
  }
  /** False when the element can't hold all of the shape: then it stays as it was. */
  const fromGeometry = async (id: string, shape: string): Promise<boolean> => {
    const element = elements.of(id)
    const geometry = held.laidIn(shapes.of(shape))
    const [line = [], ...others] = geometry ? linesOf(geometry) : []
    // shapeOf adds the closing position itself, so a closed line loses its last one here. Either
    // way the list is a copy, and a later addPoint doesn't reach into the held shape.
    const positions = element.form === 'region' && isClosed(line) ? line.slice(0, -1) : [...line]
    // A hole or a further part would be lost, so such shapes are refused, as is a line of several
    // positions for a point.
    const isWhole = others.length === 0 && (element.form !== 'point' || positions.length === 1)
    // The new positions are tried on a copy of the element first. A shape without geometry arrives
    // as an empty list and fails here too.
    if (!isWhole || !shapeOf({ ...element, positions })) return false
    element.positions = positions
    return true
  }
  const made = (form: Form) => ({
    createObj: async () =>
      elements.hold({ form, positions: [], name: '', notes: '', userData: null, number: ++count }),
    fromGeometry,
  })
  const get = (key: keyof Element) => async (id: string) => elements.of(id)[key]
  // The keys are limited to these three, so form, positions and number can't be set from outside.
  const set = (key: 'name' | 'notes' | 'userData') => async (id: string, value: unknown) => {
    Object.assign(elements.of(id), { [key]: value })
  }
  const typeOf = async (id: string) => types[elements.of(id).form]

  return {
    JSLocationManager: {
      createObj: async () => ({ _locationManagePluginId_: receivers.hold({}) }),
      openGpsDevice: async (id: string) => open(id),
      closeGpsDevice: async (id: string) => close(id),
      /** Whoever asks for positions gets them, also without having opened the device. */
      getLocationInfo: async (id: string) => {
        // A running watch is left alone. The call itself answers nothing, as positions arrive
        // through the event.
        if (!receivers.of(id).stop) open(id)
      },
    },
    JSCollectorElement: {
      addPoint: async (id: string, point: string) => void elements.of(id).positions.push(points.of(point)),
      fromGeometry,
      getBounds: async (id: string) => {
        const shape = shapeOf(elements.of(id))
        // An element with too few positions, such as a line of one point, gets a rectangle of
        // zeros instead of an error.
        return rectangles.hold(shape ? boundsOf(shape) : { left: 0, right: 0, bottom: 0, top: 0 })
      },
      getGeometry: async (id: string) =>
        shapes.hold({ id: 0, geometry: shapeOf(elements.of(id)), crs: null }),
      getGeometryType: typeOf,
      getType: typeOf,
      getGeoPoints: async (id: string) => elements.of(id).positions.map(([x, y]) => ({ x, y })),
      getID: get('number'),
      getName: get('name'),
      getNotes: get('notes'),
      /** They consist of one part. */
      getPart: async (id: string) => elements.of(id) && 0,
      getUserData: get('userData'),
      setName: set('name'),
      setNotes: set('notes'),
      setUserData: set('userData'),
    },
    JSElementPoint: made('point'),
    JSElementLine: made('line'),
    JSElementPolygon: made('region'),
  }
}
