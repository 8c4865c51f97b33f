import { words } from '@/language'
import { platform } from '@/platform/platform'
import { isolated } from '../isolated'

/** Drawings of CAD programs come in on iPhones and iPads alone. */
const onAppleOnly = ['dwg', 'dxf']

export const isTakenHere = (ending: string): boolean => platform.os === 'ios' || !onAppleOnly.includes(ending)

/** Tells which files can be imported on this device, as people call them. */
export function kindsTaken(): string {
  const drawings = onAppleOnly.filter(isTakenHere).map((ending) => ending.toUpperCase())
  const kinds = [
    'Shapefile (.shp, .dbf, .shx, .prj)',
    ...['GeoJSON', 'GeoPackage', 'KML', 'KMZ', 'GPX', 'MIF', 'GeoTIFF', 'IMG', ...drawings, 'ZIP'],
  ]
  return `${words().Application.KINDS_TAKEN}\n${isolated(kinds.join(', '))}`
}

export const nothingToImport = (): string => `${words().Application.NOTHING_TO_IMPORT}\n${kindsTaken()}`
