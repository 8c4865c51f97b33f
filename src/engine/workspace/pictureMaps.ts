import type { FileService } from '@/platform/files/files'
import { lastName } from '@/platform/files/path'
import type { Remote } from '@/platform/worker/channel'
import { EngineType } from '../codes/EngineType'
import { boundsIn } from '../data/boundsIn'
import type { DataService } from '../data/types'
import { changeSystem } from '../document/changeSystem'
import type { MapDocument, MapLayer } from '../document/types'
import { viewIn } from '../document/viewIn'
import { worldWidth } from '../geometry/aroundEarth'
import { isPlaced, sameSystem, transformer, webMercator, wgs84 } from '../geometry/crs'
import { isLocalPlane } from '../geometry/localPlane'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import type { DeviceSession } from '../session'
import { extentOf } from '../session/extentOf'
import { drawWhole } from '../view/drawWhole'
import { flatLayers } from '../view/flatLayers'

interface PicturedMap {
  name: string
  /** Its picture, seen from the folder above. */
  image: string
  /** Left, bottom, right and top, in degrees: the picture is in Mercator. A plan of its own lies nowhere on the earth. */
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
      const shown = await inMercator(own, session.data, pathOf)
      const extent = await extentOf(shown, session.data, pathOf)
      if (!extent) continue
      const area = withinSquare(extent, shown.crs)
      const { picture, bounds } = await drawWhole(shown, area, session.data, pathOf)
      const file = `${place + 1}.png`
      await files.write(`${folder}/${file}`, picture)
      const { left, bottom, right, top } = boundsIn(bounds, shown.crs, wgs84)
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

/**
 * The map as a browser shows it to others: there places lie right only in Mercator. Data that lie by their numbers alone
 * would be lost in another system than the map's own, so a map with such data keeps that.
 */
export async function inMercator(
  map: MapDocument,
  data: Remote<DataService>,
  pathOf: (alias: string) => string | undefined,
): Promise<MapDocument> {
  const { crs, settings, layers, view } = map
  if (isLocalPlane(crs)) return map
  for (const { layer } of flatLayers(layers)) {
    const path = layer.kind === 'tiles' ? undefined : pathOf(layer.alias)
    const info = path && (await data.dataset({ path, dataset: layer.dataset }).catch(() => null))
    if (!info) continue
    if (!isPlaced(info.crs) || (!settings.dynamicProjection && transformer(info.crs, crs))) return map
  }
  // Far from the equator the same look has another scale there, and the limits of layers go along.
  const { scale: factor } = viewIn({ center: view.center, scale: 1 }, crs, webMercator) ?? { scale: 1 }
  const next = {
    ...map,
    layers: withLimits(layers, factor),
    settings: { ...settings, dynamicProjection: true },
  }
  return changeSystem(next, webMercator)
}

const withLimits = (layers: readonly MapLayer[], factor: number): MapLayer[] =>
  layers.map((layer) => {
    const limits = { minScale: layer.minScale * factor, maxScale: layer.maxScale * factor }
    if (layer.kind !== 'group') return { ...layer, ...limits }
    return { ...layer, ...limits, layers: withLimits(layer.layers, factor) }
  })

/** Towards the poles Mercator has no end: beside data that reach there, all others would be specks. */
export function withinSquare(bounds: Bounds, crs: CoordinateSystem): Bounds {
  const edge = worldWidth(webMercator) / 2
  const { bottom, top } = bounds
  if (!sameSystem(crs, webMercator) || top <= -edge || bottom >= edge) return bounds
  return { ...bounds, bottom: Math.max(bottom, -edge), top: Math.min(top, edge) }
}

const withoutTiles = (layers: readonly MapLayer[]): MapLayer[] =>
  layers.flatMap((layer): MapLayer[] => {
    if (layer.kind === 'tiles') return []
    return [layer.kind === 'group' ? { ...layer, layers: withoutTiles(layer.layers) } : layer]
  })
