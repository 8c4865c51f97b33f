import type { FileService } from '@/platform/files/files'
import { lastName } from '@/platform/files/path'
import { EngineType } from '../codes/EngineType'
import { movedBounds } from '../data/viewBlock'
import type { MapDocument, MapLayer } from '../document/types'
import { nearTo, worldWidth } from '../geometry/aroundEarth'
import { transformer, wgs84 } from '../geometry/crs'
import { isLocalPlane } from '../geometry/localPlane'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import type { DeviceSession } from '../session'
import { extentOf } from '../session/extentOf'
import { drawWhole } from '../view/drawWhole'

interface PicturedMap {
  name: string
  /** Its picture, seen from the folder above. */
  image: string
  /** Left, bottom, right and top, in degrees. A plan of its own lies nowhere on the earth. */
  bounds?: number[]
}

/**
 * Puts a picture of each map into the folder, and a list of them. Online maps aren't in the pictures: their makers give them
 * to whoever looks at them, not to pass on.
 */
export async function pictureMaps(
  session: DeviceSession,
  files: FileService,
  maps: readonly MapDocument[],
  folder: string,
): Promise<void> {
  const list: PicturedMap[] = []
  for (const [place, map] of maps.entries()) {
    const links = map.datasources.filter(({ engineType }) => engineType === EngineType.PQB)
    const open = new Map<string, string>()
    try {
      for (const { alias, server } of links)
        await session.data.openDatasource(server).then(
          () => open.set(alias, server),
          (error: Error) => console.warn(`${alias} isn't in the picture: ${error.message}`),
        )
      const own = { ...map, layers: withoutTiles(map.layers) }
      const pathOf = (alias: string) => open.get(alias)
      const extent = await extentOf(own, session.data, pathOf)
      if (!extent) continue
      const { picture, bounds } = await drawWhole(own, extent, session.data, pathOf)
      const file = `${place + 1}.png`
      await files.write(`${folder}/${file}`, picture)
      const { left, bottom, right, top } = inDegrees(bounds, map.crs)
      const isOnEarth = !isLocalPlane(map.crs) && [left, bottom, right, top].every(Number.isFinite)
      list.push({
        name: map.name,
        image: `${lastName(folder)}/${file}`,
        ...(isOnEarth && { bounds: [left, bottom, right, top] }),
      })
    } finally {
      for (const server of open.values()) await session.data.closeDatasource(server)
    }
  }
  await files.write(`${folder}/maps.json`, JSON.stringify(list))
}

/** Across the edge of the world longitudes go on: a picture from 170° to 190° is no ring around the earth. */
export function inDegrees(bounds: Bounds, crs: CoordinateSystem): Bounds {
  const way = transformer(crs, wgs84)
  if (!way) return bounds
  const world = worldWidth(crs)
  const [middle] = way([(bounds.left + bounds.right) / 2, (bounds.bottom + bounds.top) / 2])
  return movedBounds(bounds, (position) => {
    if (world === Infinity) return nearTo(way(position), middle, 360)
    const [x, y] = position
    const turns = Math.round(x / world)
    const [longitude, latitude] = way([x - turns * world, y])
    return [longitude + 360 * turns, latitude]
  })
}

const withoutTiles = (layers: readonly MapLayer[]): MapLayer[] =>
  layers.flatMap((layer): MapLayer[] => {
    if (layer.kind === 'tiles') return []
    return [layer.kind === 'group' ? { ...layer, layers: withoutTiles(layer.layers) } : layer]
  })
