import type { TileLevel } from '../document/tileSources'
import { transformer, webMercator, wgs84 } from '../geometry/crs'
import type { Bounds } from '../geometry/types'
import { folderAt } from './address'
import { type Ask, type ServiceMap, unlessRefused } from './ServiceMap'
import { gridOf } from './systems'
import { attributeOf, type Element, inside, textIn, xmlDocument } from './xmlDocument'

/**
 * The service names its maps, and each describes itself at an address of its own; users may type that one, too, or that of
 * the server, or the folder that a program has laid tiles and description into.
 */
export async function readTms(server: string, ask: Ask): Promise<ServiceMap[]> {
  const own = await unlessRefused(ask(server))
  const isDescribed = own !== undefined && /<TileMap/.test(own)
  const address = isDescribed ? server : `${folderAt(server)}/tilemapresource.xml`
  const described = xmlDocument(isDescribed ? own : await ask(address))
  const [service] = inside(described, 'TileMapService')
  if (service) return readTms(new URL(attributeOf(service, 'href'), address).href, ask)
  const maps = inside(described, 'TileMaps', 'TileMap')
  if (!maps.length) return readTileMap(described, textIn(described, 'Title'), address, ask)
  const all = maps.map(async (map) => {
    const place = new URL(attributeOf(map, 'href'), address).href
    return readTileMap(xmlDocument(await ask(place)), attributeOf(map, 'title'), place, ask)
  })
  return (await Promise.all(all)).flat()
}

/** Tiles of these profiles are counted from the corner of the world, whatever is said to be their origin. */
const corners = [
  { profile: /mercator$/, left: -20037508.342789244, top: -20037508.342789244 },
  { profile: /geodetic$/, left: -180, top: -90 },
]

async function readTileMap(map: Element, title: string, address: string, ask: Ask): Promise<ServiceMap[]> {
  const grid = gridOf(textIn(map, 'SRS'))
  const numbers = (element: Element | undefined, names: string[]) =>
    names.map((name) => Number.parseFloat(attributeOf(element, name)))
  const [format] = inside(map, 'TileFormat')
  const profile = attributeOf(inside(map, 'TileSets')[0], 'profile')
  const [x = 0, y = 0] = numbers(inside(map, 'Origin')[0], ['x', 'y'])
  const { left, top } = corners.find((each) => each.profile.test(profile)) ?? { left: x, top: y }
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
  const place = folderAt(address)
  // A description in a file lies beside its tiles.
  const base = /\.xml$/i.test(place) ? place : `${place}/`
  const folder = new URL(attributeOf(sets[0], 'href'), base).href.replace(/[^/]+\/*$/, '')
  const ending = attributeOf(format, 'extension') || 'png'
  const box = numbers(inside(map, 'BoundingBox')[0], ['minx', 'miny', 'maxx', 'maxy'])
  const bounds = inDegrees(box as [number, number, number, number], grid)
  const isThere = async ({ name, pixel }: TileLevel, { left, bottom, right, top }: Bounds) => {
    const [column, row] = [(left + right) / 2 + 180, (bottom + top) / 2 + 90].map((from) =>
      Math.floor(from / pixel / side),
    )
    return (await unlessRefused(ask(`${folder}${name}/${column}/${row}.${ending}`))) !== undefined
  }
  // One program says half the width of its pixels in degrees, unless it was told to keep to the standard.
  const isHalved = profile === 'geodetic' && bounds && !(await isThere(levels[0]!, bounds))
  const source = {
    ...{ address: `${folder}{z}/{x}/{-y}.${ending}`, grid },
    levels: isHalved ? levels.map((level) => ({ ...level, pixel: 2 * level.pixel })) : levels,
    ...(bounds && { bounds }),
  }
  return [{ name: title || place.split('/').at(-1)!, source }]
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
