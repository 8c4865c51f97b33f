/*
 * Turns the index of a tile cache on the device into an imagery provider: the index gives extent,
 * grid, tile size and levels, and tiles are then read from folders beside it.
 */
import * as Cesium from '@cesium/engine'
import { files } from '@/platform/files/files'
import { parentFolder } from '@/platform/files/path'
import { readTileCache } from '../data/tileCache'
import { DeviceResource } from './DeviceResource'

/** Pictures on the ground out of a map cache of the device, by the path of its index. */
export async function cachePictures(path: string): Promise<Cesium.ImageryProvider> {
  // The levels must not be empty and must run from lowest to highest, as the first and last become
  // the provider's limits.
  const { bounds, grid, side, ending, levels } = readTileCache(await files.readText(path))
  const isDegrees = grid === 'degrees'
  const { left, bottom, right, top } = bounds
  // Cesium counts reverseY from the south, y from the north.
  return new Cesium.UrlTemplateImageryProvider({
    url: DeviceResource.at(`${parentFolder(path)}/{folder}/{x}/{reverseY}.${ending}`),
    customTags: {
      folder: (_: unknown, _x: number, _y: number, level: number) =>
        levels.find((each) => each.level === level)?.folder ?? '',
    },
    tilingScheme: isDegrees ? new Cesium.GeographicTilingScheme() : new Cesium.WebMercatorTilingScheme(),
    rectangle: Cesium.Rectangle.fromDegrees(left, bottom, right, top),
    tileWidth: side,
    tileHeight: side,
    minimumLevel: levels[0]!.level,
    maximumLevel: levels.at(-1)!.level,
  })
}
