/*
 * Turns the layers of a tile server into maps with an address and a list of levels. Each layer is
 * joined to a tile matrix set by its identifier; the chosen set then decides the grid, the levels
 * and one part of the address. A layer without a name, a known grid, a usable level or an address
 * is left out.
 */
import type { TileLevel } from '../document/tileSources'
import { pictureFormat, question } from './address'
import { geographicBounds } from './bounds'
import type { ServiceMap } from './ServiceMap'
import { gridOf } from './systems'
import { attributeOf, type Element, inside, textIn, textsIn } from './xmlDocument'

/** Metres of a pixel by the standard's own screen, and of a degree at the equator. */
const screenPixel = 0.00028
const degree = 111_319.490_793_273_58

export function readWmts(capabilities: Element, server: string): ServiceMap[] {
  const sets = new Map(
    inside(capabilities, 'Contents', 'TileMatrixSet').map((set) => [textIn(set, 'Identifier'), set]),
  )
  return inside(capabilities, 'Contents', 'Layer').flatMap((layer) => {
    const name = textIn(layer, 'Identifier')
    const linked = textsIn(layer, 'TileMatrixSetLink', 'TileMatrixSet').flatMap((id) => {
      const set = sets.get(id)
      const grid = set && gridOf(textIn(set, 'SupportedCRS'))
      return grid ? [{ id, set, grid }] : []
    })
    // Mercator wins wherever it stands in the list; otherwise the first set with a known grid is
    // taken.
    const chosen = linked.find(({ grid }) => grid === 'mercator') ?? linked[0]
    if (!name || !chosen) return []
    const levels = levelsOf(chosen.set, chosen.grid === 'degrees')
    const address = addressOf(layer, name, chosen.id, server)
    if (!address || !levels.length) return []
    const bounds = geographicBounds(layer)
    return [{ name, source: { address, grid: chosen.grid, levels, ...(bounds && { bounds }) } }]
  })
}

function levelsOf(set: Element, isDegrees: boolean): TileLevel[] {
  // A system ending in "CRS84" puts longitude first, one ending in "4326" latitude.
  const byLatitude = isDegrees && !/84$/.test(textIn(set, 'SupportedCRS'))
  return inside(set, 'TileMatrix')
    .map((matrix) => {
      // With latitude first, "90 -180" gives left −180 and top 90, while "-180 90" fails the test
      // and is kept as it stands. A missing corner leaves one number undefined, and the filter
      // below drops the level.
      const [first, second] = textIn(matrix, 'TopLeftCorner').split(/\s+/).map(Number) as [number, number]
      // Latitude comes first there, but many servers write it last; none begins below −90.
      const [left, top] = byLatitude && first >= -90 ? [second, first] : [first, second]
      // A scale of 559,082,264.03 gives 156,543.03 metres a pixel, or 1.40625 degrees on a grid of
      // degrees.
      const pixel = (Number(textIn(matrix, 'ScaleDenominator')) * screenPixel) / (isDegrees ? degree : 1)
      const side = Number(textIn(matrix, 'TileWidth')) || 256
      return { name: textIn(matrix, 'Identifier'), pixel, left, top, side }
    })
    .filter(({ pixel, left, top }) => pixel > 0 && Number.isFinite(left + top))
    .sort((one, other) => other.pixel - one.pixel)
}

function addressOf(layer: Element, name: string, set: string, server: string): string | undefined {
  const format = pictureFormat(textsIn(layer, 'Format'))
  const styles = inside(layer, 'Style')
  const usual = styles.find((each) => attributeOf(each, 'isDefault') === 'true') ?? styles[0]
  const style = usual ? textIn(usual, 'Identifier') : ''
  const dimensions = inside(layer, 'Dimension').map((each) => [
    textIn(each, 'Identifier'),
    textIn(each, 'Default'),
  ])
  const places: Record<string, string> = { tilematrix: '{z}', tilerow: '{y}', tilecol: '{x}' }
  // Keys are in lower case because the names in a template are looked up that way. The set and
  // style come last, so a dimension of the same name can't replace them.
  const values: Record<string, string> = {
    ...Object.fromEntries(dimensions.map(([key, value]) => [key!.toLowerCase(), value])),
    ...{ tilematrixset: set, style },
  }
  const templates = inside(layer, 'ResourceURL').filter(
    (each) => attributeOf(each, 'resourceType') === 'tile',
  )
  // A template for another format is still better than none, as it already says how its tiles are
  // reached.
  const template = templates.find((each) => attributeOf(each, 'format') === format) ?? templates[0]
  if (template)
    return attributeOf(template, 'template').replace(
      /\{(\w+)\}/g,
      (_, key: string) => places[key.toLowerCase()] ?? encodeURIComponent(values[key.toLowerCase()] ?? ''),
    )
  // Only the question has to name a format; a template above does without.
  if (!format) return undefined
  return question(server, {
    ...{ service: 'WMTS', request: 'GetTile', version: '1.0.0', layer: name, style, format },
    ...{ ...Object.fromEntries(dimensions), tilematrixset: set },
    ...{ tilematrix: '{z}', tilerow: '{y}', tilecol: '{x}' },
  })
}
