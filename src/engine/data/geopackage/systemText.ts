import { systemOf } from '../../geometry/crs'
import type { CoordinateSystem } from '../../geometry/types'

const quoted = (text: string) => `"${text.replaceAll('"', "'")}"`

/**
 * The well-known text that a file gives for a system. One defined by a proj text keeps it word for word inside,
 * where other programs look for it too.
 */
export function systemText({ name, definition }: CoordinateSystem): string {
  if (!definition.trimStart().startsWith('+')) return definition
  const base =
    'DATUM["unknown",SPHEROID["WGS 84",6378137,298.257223563]],PRIMEM["Greenwich",0],UNIT["degree",0.0174532925199433]'
  const extension = `EXTENSION["PROJ4",${quoted(definition)}]`
  if (/\+proj=(longlat|latlong)\b/.test(definition)) return `GEOGCS[${quoted(name)},${base},${extension}]`
  return `PROJCS[${quoted(name)},GEOGCS["unknown",${base}],PROJECTION["custom_proj4"],UNIT["metre",1],${extension}]`
}

/** The system that a file describes; null when it names none that can be used. */
export function readSystem(organization: string, code: number, name: string, text: string) {
  const known = organization.toUpperCase() === 'EPSG' ? systemOf(code) : null
  if (known) return known
  const proj = /EXTENSION\["PROJ4",\s*"([^"]+)"/i.exec(text)?.[1]
  const read = text === 'undefined' ? null : systemOf(proj ?? text)
  return read && { ...read, name }
}
