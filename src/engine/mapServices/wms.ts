import type { Bounds } from '../geometry/types'
import { pictureFormat, question } from './address'
import { geographicBounds } from './bounds'
import type { ServiceMap } from './ServiceMap'
import { drawnIn } from './systems'
import { attributeOf, type Element, inside, textIn, textsIn } from './xmlDocument'

interface Inherited {
  systems: string[]
  bounds?: Bounds
}

/** Every layer with a name of its own, at any depth. Systems and bounds hold for the layers inside as well. */
export function readWms(capabilities: Element, server: string): ServiceMap[] {
  const format = pictureFormat(textsIn(capabilities, 'Capability', 'Request', 'GetMap', 'Format'))
  const isNew = attributeOf(capabilities, 'version').startsWith('1.3')
  const visit = (layer: Element, above: Inherited): ServiceMap[] => {
    const own = [...textsIn(layer, 'CRS'), ...textsIn(layer, 'SRS')].flatMap((text) => text.split(/\s+/))
    const now = { systems: [...above.systems, ...own], bounds: geographicBounds(layer) ?? above.bounds }
    const name = textIn(layer, 'Name')
    // Old servers that say nothing know the system of all web maps.
    const drawn = drawnIn(now.systems.length ? now.systems : ['EPSG:3857'])
    const inner = inside(layer, 'Layer').flatMap((each) => visit(each, now))
    if (!name || !drawn || !format) return inner
    const { grid, system } = drawn
    // The newer version counts degrees from the north.
    const asked: Record<string, string> =
      isNew && grid === 'mercator' ? { version: '1.3.0', crs: system } : { version: '1.1.1', srs: system }
    const address = question(server, {
      ...{ service: 'WMS', request: 'GetMap', ...asked, layers: name, styles: '' },
      ...{ format, transparent: 'true', width: 256, height: 256, bbox: '{bbox}' },
    })
    return [{ name, source: { address, grid, ...(now.bounds && { bounds: now.bounds }) } }, ...inner]
  }
  return inside(capabilities, 'Capability', 'Layer').flatMap((layer) => visit(layer, { systems: [] }))
}
