import { defaultStyle } from '@/engine/document/defaultStyle'
import { layerSystem } from '@/engine/document/layerSystem'
import { styledBy } from '@/engine/document/styleRecord'
import { placedLook } from '@/engine/edit/looks'
import { transformer } from '@/engine/geometry/crs'
import { mapPositions } from '@/engine/geometry/mapPositions'
import type { Session } from '@/engine/session'
import { documentOf } from '@/engine/session/place'
import { trackingOf } from '@/engine/view/Tracking'
import type { HeldShape } from './HeldObjects'

/** The overlay with the shapes that callers have put on the map. */
const drawn = 'objects'

/** Draws a shape above the map until all of this is cleared. */
export function showShape(
  session: Session,
  { geometry, crs, look = '{}', text }: Omit<HeldShape, 'id'>,
): void {
  if (!geometry) throw new Error('This shape is empty')
  const way = crs && transformer(crs, layerSystem(documentOf(session)))
  const { marker, line, fill } = styledBy({ ...defaultStyle(0), ...placedLook }, look)
  trackingOf(session).add(drawn, {
    geometry: way ? mapPositions(geometry, way) : geometry,
    style: { marker, line, fill },
    ...(text !== undefined && { text }),
  })
}
