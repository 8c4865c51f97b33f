import { transformer, webMercator, wgs84 } from '../geometry/crs'
import type { Bounds } from '../geometry/types'
import type { Ask, ServiceMap } from './ServiceMap'
import { gridOf } from './systems'
import { attributeOf, type Element, inside, textIn, xmlDocument } from './xmlDocument'

/** The service names its maps, and each describes itself at an address of its own; users may type that one, too. */
export async function readTms(described: Element, server: string, ask: Ask): Promise<ServiceMap[]> {
  const maps = inside(described, 'TileMaps', 'TileMap')
  if (!maps.length) return readTileMap(described, textIn(described, 'Title'), server)
  const all = maps.map(async (map) => {
    const address = new URL(attributeOf(map, 'href'), server).href
    return readTileMap(xmlDocument(await ask(address)), attributeOf(map, 'title'), address)
  })
  return (await Promise.all(all)).flat()
}

function readTileMap(map: Element, title: string, address: string): ServiceMap[] {
  const grid = gridOf(textIn(map, 'SRS'))
  const numbers = (element: Element | undefined, names: string[]) =>
    names.map((name) => Number.parseFloat(attributeOf(element, name)))
  const [format] = inside(map, 'TileFormat')
  const [left = 0, top = 0] = numbers(inside(map, 'Origin')[0], ['x', 'y'])
  const [side = 256] = numbers(format, ['width'])
  const sets = inside(map, 'TileSets', 'TileSet')
  const levels = sets
    .map((set) => {
      const name = attributeOf(set, 'href').replace(/\/+$/, '').split('/').at(-1)!
      return { name, pixel: numbers(set, ['units-per-pixel'])[0]!, left, top, side }
    })
    .filter(({ name, pixel }) => name && pixel > 0)
    .sort((one, other) => other.pixel - one.pixel)
  if (!grid || !levels.length) return []
  const folder = new URL(
    attributeOf(sets[0], 'href').replace(/[^/]+\/*$/, ''),
    `${address.replace(/\/+$/, '')}/`,
  )
  const ending = attributeOf(format, 'extension') || 'png'
  const box = numbers(inside(map, 'BoundingBox')[0], ['minx', 'miny', 'maxx', 'maxy'])
  const bounds = inDegrees(box as [number, number, number, number], grid)
  const source = {
    ...{ address: `${folder.href}{z}/{x}/{-y}.${ending}`, grid, levels },
    ...(bounds && { bounds }),
  }
  return [{ name: title || address.split('/').at(-1)!, source }]
}

function inDegrees(
  [left, bottom, right, top]: [number, number, number, number],
  grid: string,
): Bounds | undefined {
  if (!(right > left && top > bottom)) return undefined
  // Some programs give degrees whatever the tiles lie in.
  if (grid === 'degrees' || Math.max(...[left, bottom, right, top].map(Math.abs)) <= 360)
    return { left, bottom, right, top }
  const toDegrees = transformer(webMercator, wgs84)!
  const [[west, south], [east, north]] = [toDegrees([left, bottom]), toDegrees([right, top])]
  return { left: west!, bottom: south!, right: east!, top: north! }
}
