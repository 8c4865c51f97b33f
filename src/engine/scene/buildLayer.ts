import * as Cesium from '@cesium/engine'
import { files } from '@/platform/files/files'
import { http } from '@/platform/http'
import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetInfo, DatasetRef, RasterQuery } from '../data/types'
import { movedBounds } from '../data/viewBlock'
import { tilesAt, withKeys } from '../document/tileSources'
import { transformer, wgs84 } from '../geometry/crs'
import type { Bounds } from '../geometry/types'
import { workerChannel } from '../worker/workerChannel'
import { onlinePictures } from './BasePictures'
import { between, smoothly } from './between'
import type { BuiltHouses, buildHouses, HouseOrder } from './buildHouses'
import { cachePictures } from './cachePictures'
import { DeviceResource } from './DeviceResource'
import { Pictures, relief } from './Pictures'
import { picture } from './picture'
import { Terrain } from './Terrain'
import type { Houses, SceneLayer, Source, Stand } from './types'
import { writeOut } from './writeOut'

/**
 * When things are drawn: lines and regions are painted on the ground before the rest stands on it. Things of a later turn
 * would have no depth in pictures with smooth edges. The library's types take the option for another.
 */
const { GLOBE: asGround, CESIUM_3D_TILE: onGround } = (Cesium as unknown as { Pass: Record<string, boolean> })
  .Pass

/** What a layer needs around it. */
export interface Surroundings {
  data: Remote<DataService>
  /** The grid that the ground is made of, if it lies on the device. */
  ground: DatasetRef | undefined
}

/** What stands for a layer: a body, or something that the globe wears. */
export type Built =
  | { body: Cesium.Model | Cesium.Cesium3DTileset; houses?: Houses }
  | { pictures: Cesium.ImageryProvider }
  | { terrain: Cesium.TerrainProvider; pictures?: Cesium.ImageryProvider }

export async function buildLayer(layer: SceneLayer, around: Surroundings): Promise<Built> {
  switch (layer.kind) {
    case 'terrain':
      return buildTerrain(layer.source, around)
    case 'image':
      return { pictures: await buildPictures(layer.source, around) }
    case 'regions':
      return buildRegions(layer, around)
    case 'tiles':
      return { body: await Cesium.Cesium3DTileset.fromUrl(await resourceOf(layer.source)) }
    case 'model': {
      const model = await Cesium.Model.fromGltfAsync({
        // Bridges and water, which nobody selects, are ground to lines and regions.
        opaquePass: layer.selectable ? onGround : asGround,
        ...(await modelOf(layer.source)),
        modelMatrix: placed(layer.place),
        scale: layer.scale,
        forwardAxis: Cesium.Axis.X,
      })
      return { body: model }
    }
  }
}

/** Models stand upright, their first axis to the east, turned by their heading alone. */
function placed({ x, y, z, heading }: Stand): Cesium.Matrix4 {
  const turn = new Cesium.HeadingPitchRoll(Cesium.Math.toRadians(heading), 0, 0)
  return Cesium.Transforms.headingPitchRollToFixedFrame(Cesium.Cartesian3.fromDegrees(x, y, z), turn)
}

async function resourceOf(source: Source): Promise<Cesium.Resource> {
  if ('path' in source) return DeviceResource.at(source.path)
  if ('url' in source) return new Cesium.Resource({ url: await http.way(withKeys(source.url)) })
  throw new Error('A dataset is no model')
}

async function modelOf(source: Source) {
  const trees = 'path' in source ? await writeOut(await files.content(source.path)) : null
  return trees ? finished(trees) : { url: await resourceOf(source) }
}

/** A finished file is taken as well as the address of one. */
const finished = (file: Uint8Array) => ({
  url: file as unknown as string,
  // The library keeps the parts of a model under its address, and without one takes all for the same.
  basePath: `finished/${crypto.randomUUID()}`,
  opaquePass: onGround,
})

async function buildTerrain(source: Source, { data }: Surroundings): Promise<Built> {
  if (!('data' in source))
    return { terrain: await Cesium.CesiumTerrainProvider.fromUrl(await resourceOf(source)) }
  const { ask: askCells, bounds, cell } = await rasterOf(data, source.data)
  const ask = smoothly(askCells, bounds, cell)
  const whole = await askCells({ bounds, crs: wgs84, width: 128, height: 128 })
  return {
    terrain: new Terrain(ask, bounds, cell, between(whole, bounds)) as unknown as Cesium.TerrainProvider,
    pictures: new Pictures(ask, bounds, cell, relief) as unknown as Cesium.ImageryProvider,
  }
}

async function buildPictures(source: Source, { data }: Surroundings): Promise<Cesium.ImageryProvider> {
  if ('path' in source) return cachePictures(source.path)
  if ('url' in source) {
    const tiles = tilesAt(source.url)
    return tiles
      ? onlinePictures(tiles)
      : Cesium.TileMapServiceImageryProvider.fromUrl(await resourceOf(source))
  }
  const { ask, bounds, cell } = await rasterOf(data, source.data)
  return new Pictures(ask, bounds, cell, picture) as unknown as Cesium.ImageryProvider
}

async function rasterOf(data: Remote<DataService>, ref: DatasetRef) {
  const info = await data.dataset(ref)
  const bounds = boundsOf(info)
  const { width = 1 } = info.raster ?? {}
  const ask = (query: RasterQuery) => data.raster(ref, query)
  return { ask, bounds, cell: (bounds.right - bounds.left) / width }
}

function boundsOf({ bounds, crs, name }: DatasetInfo): Bounds {
  if (!bounds) throw new Error(`${name} is empty`)
  return movedBounds(bounds, transformer(crs, wgs84))
}

/** So many cells tell how high the ground below the houses is. */
const mostCells = 2048

async function buildRegions(
  layer: Extract<SceneLayer, { kind: 'regions' }>,
  { data, ground }: Surroundings,
): Promise<Built> {
  if (!('data' in layer.source)) throw new Error('Houses come out of a dataset')
  const ref = layer.source.data
  const { height, floorHeight, color, roofHeight, roof, objects } = layer
  const bounds = boundsOf(await data.dataset(ref))
  const fields = [height, roofHeight].filter((each) => typeof each === 'string')
  const block = await data.view(ref, { bounds, crs: wgs84, pixel: 1e-9, fields, thinning: 'none' })
  const middle = [(bounds.left + bounds.right) / 2, (bounds.bottom + bounds.top) / 2]
  const order: HouseOrder = { block, height, floorHeight, color, roofHeight, roof, objects, middle }
  if (ground) {
    const { ask, cell } = await rasterOf(data, ground)
    const cells = (size: number) => Math.max(2, Math.min(mostCells, Math.ceil(size / cell)))
    const [width, rows] = [cells(bounds.right - bounds.left), cells(bounds.top - bounds.bottom)]
    order.ground = { heights: await ask({ bounds, crs: wgs84, width, height: rows }), bounds }
  }
  const { model, floors, roofs } = await inWorker(order)
  const body = await Cesium.Model.fromGltfAsync({
    ...finished(model),
    modelMatrix: placed({ x: middle[0], y: middle[1], z: 0, heading: 0, pitch: 0 }),
    forwardAxis: Cesium.Axis.X,
  })
  const corners = (feature: number) => {
    const found: Cesium.Cartesian3[] = []
    for (let n = block.parts[block.objects[feature]]; n < block.parts[block.objects[feature + 1]]; n++)
      for (const z of [floors[feature], roofs[feature]])
        found.push(Cesium.Cartesian3.fromDegrees(block.coordinates[n * 2], block.coordinates[n * 2 + 1], z))
    return found
  }
  return { body, houses: { data: ref, ids: block.ids, corners } }
}

async function inWorker(order: HouseOrder): Promise<BuiltHouses> {
  const worker = workerChannel(
    new Worker(new URL('./houses.worker.ts', import.meta.url), { type: 'module', name: 'houses' }),
  )
  const { build } = worker.service<{ build: typeof buildHouses }>('houses')
  // Its end gives back the memory that many houses take.
  return (build(order) as unknown as Promise<BuiltHouses>).finally(() => worker.end('The houses stand'))
}
