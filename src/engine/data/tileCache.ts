import { damaged, readXml, type XmlElement } from '../document/xml'
import { transformer, webMercator, wgs84 } from '../geometry/crs'
import type { Bounds } from '../geometry/types'

/**
 * A folder with pictures of the ground in tiles ("level/column/row.png", rows counted from the south), and beside them the
 * index that says where they lie: a tile map after the open standard, as many programs write it.
 */
export interface TileCache {
  /** In degrees. */
  bounds: Bounds
  /** Mercator squares, or degrees with two tiles side by side on level 0. */
  grid: 'mercator' | 'degrees'
  /** Pixels of a tile's side. */
  side: number
  ending: string
  /** Levels that there are, from the coarsest on, and the folder of each. */
  levels: { level: number; folder: string }[]
}

/** Degrees, or metres, that one pixel of 256 covers on the level where one tile, or two, are the whole world. */
const widest = { degrees: 180 / 256, mercator: 40_075_016.68 / 256 }

export function readTileCache(text: string): TileCache {
  const index = readXml(text)
  if (index.name !== 'TileMap') throw damaged(`<${index.name}> is no index of tiles`)
  const code = /<SRS>[^<]*?(\d+)\s*<\/SRS>/i.exec(text)?.[1] ?? ''
  const grid =
    code === '4326' ? 'degrees' : ['3857', '900913', '3785'].includes(code) ? 'mercator' : undefined
  if (!grid) throw damaged(`its tiles lie in the system ${code}`)
  const format = child(index, 'TileFormat').attributes
  const [side, ending = ''] = [numberOf(format.width), format.extension]
  if (!/^(png|jpe?g|webp)$/i.test(ending) || !(side > 0)) throw damaged('its tiles are no pictures')
  const levels = child(index, 'TileSets')
    .children.map(({ attributes }) => ({
      level: Math.round(Math.log2((widest[grid] * 256) / side / numberOf(attributes['units-per-pixel']))),
      folder: attributes.href ?? '',
    }))
    .sort((a, b) => a.level - b.level)
  const isPlain = ({ level, folder }: TileCache['levels'][number]) => level >= 0 && /^\w+$/.test(folder)
  if (levels.length === 0 || !levels.every(isPlain)) throw damaged('its levels have no place')
  return { bounds: boundsOf(index, grid), grid, side, ending, levels }
}

function boundsOf(index: XmlElement, grid: TileCache['grid']): Bounds {
  const box = child(index, 'BoundingBox').attributes
  const [left, bottom, right, top] = [box.minx, box.miny, box.maxx, box.maxy].map(numberOf) as [
    number,
    number,
    number,
    number,
  ]
  if (!(right > left && top > bottom)) throw damaged('it covers nothing')
  // Some programs give degrees whatever the tiles lie in.
  const isMetres = grid === 'mercator' && Math.max(...[left, bottom, right, top].map(Math.abs)) > 360
  if (!isMetres) return { left, bottom, right, top }
  const toDegrees = transformer(webMercator, wgs84)!
  const [[west, south], [east, north]] = [toDegrees([left, bottom]), toDegrees([right, top])]
  return { left: west!, bottom: south!, right: east!, top: north! }
}

function child(element: XmlElement, name: string): XmlElement {
  const found = element.children.find((each) => each.name === name)
  if (!found) throw damaged(`it has no <${name}>`)
  return found
}

function numberOf(text = ''): number {
  const value = Number.parseFloat(text)
  if (!Number.isFinite(value)) throw damaged(`"${text}" is no number`)
  return value
}
