/*
 * Turns the named feature types of a server into maps of objects, asked for in Web Mercator. One
 * format, found among the parameters of the GetFeature operation, serves them all; without it the
 * list stays empty.
 */
import { question } from './address'
import { geographicBounds } from './bounds'
import type { ServiceMap } from './ServiceMap'
import { attributeOf, type Element, inside, textIn, textsIn } from './xmlDocument'

/** More objects in one square are left out: they couldn't be told apart. */
const most = 5000

/** Objects, drawn here as what they are. Only servers that give them as GeoJSON can be read. */
export function readWfs(capabilities: Element, server: string): ServiceMap[] {
  // JSONP wraps its answer in a script call, which is no plain JSON: "application/json" is taken,
  // "text/jsonp" passed over.
  const format = formatsOf(capabilities).find((each) => /json/i.test(each) && !/callback|jsonp/i.test(each))
  if (!format) return []
  return inside(capabilities, 'FeatureTypeList', 'FeatureType').flatMap((type) => {
    const name = textIn(type, 'Name')
    if (!name) return []
    const bounds = geographicBounds(type)
    const address = question(server, {
      ...{ service: 'WFS', request: 'GetFeature', version: '1.1.0', typename: name, outputformat: format },
      ...{ srsname: 'EPSG:3857', maxfeatures: most, bbox: '{bbox}' },
    })
    // The system belongs behind the four numbers of the box, so `bbox` must stay the last term of
    // the question.
    const source = { address: `${address},EPSG:3857`, grid: 'mercator' as const, isObjects: true }
    return [{ name, source: { ...source, ...(bounds && { bounds }) } }]
  })
}

function formatsOf(capabilities: Element): string[] {
  const operations = inside(capabilities, 'OperationsMetadata', 'Operation')
  const asked = operations.filter((each) => attributeOf(each, 'name') === 'GetFeature')
  const parameters = asked.flatMap((each) => inside(each, 'Parameter'))
  const formats = parameters.filter((each) => /^outputformat$/i.test(attributeOf(each, 'name')))
  return formats.flatMap((each) => [...textsIn(each, 'Value'), ...textsIn(each, 'AllowedValues', 'Value')])
}
