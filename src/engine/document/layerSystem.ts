import { unknownSystem } from '../geometry/crs'
import type { CoordinateSystem } from '../geometry/types'
import type { MapDocument } from './types'

/** The system into which a map brings its layers. Without dynamic projection their numbers are taken as they are. */
export const layerSystem = ({ crs, settings }: Pick<MapDocument, 'crs' | 'settings'>): CoordinateSystem =>
  settings.dynamicProjection ? crs : unknownSystem
