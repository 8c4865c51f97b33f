/*
 * Asks a coverage server about what its capabilities offer and turns each usable coverage into a
 * map with an address for pictures. The names go out in one second question, and its answer tells
 * the formats, systems and bounds of each. A coverage that the answer leaves out, or for which no
 * format or system is found, gives no map.
 */
import { pictureFormat, question } from './address'
import { geographicBounds } from './bounds'
import type { Ask, ServiceMap } from './ServiceMap'
import { drawnIn } from './systems'
import { type Element, inside, textIn, textsIn, xmlDocument } from './xmlDocument'

/** Grids of values. The map shows those that the server gives as pictures. */
export async function readWcs(capabilities: Element, server: string, ask: Ask): Promise<ServiceMap[]> {
  const offered = inside(capabilities, 'ContentMetadata', 'CoverageOfferingBrief')
  const names = offered.map((each) => textIn(each, 'name'))
  if (!names.length) return []
  const terms = { service: 'WCS', version: '1.0.0' }
  // All names share this question, so if it fails, the whole reading is rejected.
  const asked = question(server, { ...terms, request: 'DescribeCoverage', coverage: names.join(',') })
  const described = inside(xmlDocument(await ask(asked)), 'CoverageOffering')
  return names.flatMap((name) => {
    const coverage = described.find((each) => textIn(each, 'name') === name)
    if (!coverage) return []
    const format = pictureFormat(
      textsIn(coverage, 'supportedFormats', 'formats').flatMap((text) => text.split(/\s+/)),
    )
    const systems = ['requestResponseCRSs', 'requestCRSs'].flatMap((kind) =>
      textsIn(coverage, 'supportedCRSs', kind),
    )
    // One element may hold several systems, such as "EPSG:4326 EPSG:3857", so texts are split
    // before one is chosen.
    const drawn = drawnIn(systems.flatMap((text) => text.split(/\s+/)))
    if (!format || !drawn) return []
    const { grid, system } = drawn
    const address = question(server, {
      ...{ ...terms, request: 'GetCoverage', coverage: name, crs: system, format },
      ...{ width: 256, height: 256, bbox: '{bbox}' },
    })
    const bounds = geographicBounds(coverage)
    return [{ name, source: { address, grid, ...(bounds && { bounds }) } }]
  })
}
