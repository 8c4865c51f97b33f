/*
 * Builds the sample scene and writes it as one zip file. Pictures, models, the datasource and the
 * two documents gather in one map from path to bytes, which `packed` turns into the archive at the
 * end. The datasource is filled in memory and closed before its bytes are copied into that map.
 * The scene document comes last, as it needs the layers that `addHouses` answers and refers to the
 * other files by their paths.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { BlobReader, BlobWriter, ZipWriter } from '@zip.js/zip.js'
import { DatasetType } from '@/engine/codes/DatasetType'
import { DataFiles } from '@/engine/data/DataFiles'
import type { DataHandle } from '@/engine/data/storage/DataHandle'
import { memoryStore } from '@/engine/data/storage/memoryStore'
import { sceneToXml } from '@/engine/document/sceneXml'
import type { Bounds, Position } from '@/engine/geometry/types'
import { localFrame } from '@/engine/scene/localFrame'
import type { SceneDocument, SceneLayer } from '@/engine/scene/types'
import { workspaceToXml } from '@/engine/workspace/workspaceFile'
import { standsIn } from './flights'
import { type Ground, makeGround, reach } from './ground'
import { addHouses } from './houses'
import { groundOrders, linesOf } from './orders'
import { paintTiles } from './paint'
import { corner, openPlan, type Plan } from './plan'
import { addRoads } from './roads'
import { treesFile } from './trees'
import { bridgesFile, riverFile } from './waterAndBridges'

const name = 'OlympicGreen'
const folder = `/${name}`
/**
 * The local frame is built around this point and the models are placed at it. Both have to use the
 * same one, or the models shift against the rest.
 */
const middle: Position = [10.0052, 49.9995]

/** Makes the sample scene out of the town's data. */
export async function makeScene(source: string, target: string): Promise<void> {
  // Data files note when they were written; this one shall be the same each time.
  const written = Date.UTC(2027, 0, 1)
  // Holds for the whole process from here on, so it has to come before the first data file is
  // created.
  Date.now = () => written
  const plan = await openPlan(source)
  const river = linesOf(plan.read('river')[0]!.geometry)[0]!.map(plan.toMetres)
  const ground = makeGround(join(source, 'terrain.tif'), river)
  const local = localFrame(middle)
  const frame = ([x, y, z]: Position) => local(x!, y!, z!)

  const files = new Map<string, Uint8Array>()
  const put = (path: string, content: Uint8Array) => files.set(`${folder}/${path}`, content)
  const orders = groundOrders(plan)
  // `Land` is wide and coarse, `Ground` covers the town finely. From south to north a pixel is
  // about 9.5 m at level 11 and about 0.6 m at level 15. The scene lists them in this order too,
  // so the finer picture follows the wider one.
  const pictures = {
    Land: { bounds: boundsOf(plan, { left: -5500, right: 8500, bottom: -5000, top: 7500 }), from: 6, to: 11 },
    Ground: { bounds: boundsOf(plan, { left: -30, right: 3030, bottom: -30, top: 2530 }), from: 10, to: 15 },
  }
  for (const [title, tiles] of Object.entries(pictures))
    for (const [path, content] of await paintTiles(orders, tiles)) put(`${title}/${path}`, content)
  put('River.glb', riverFile(plan, frame))
  put('Bridges.glb', bridgesFile(plan, ground, frame))
  put('Trees.glb', treesFile(plan, ground, frame))

  // The store keeps its files in this map, which is how their bytes can be had after closing.
  const handles = new Map<string, DataHandle>()
  const data = new DataFiles(memoryStore(handles))
  const path = `${folder}/Tovela.pqb`
  await data.createDatasource(path)
  await data.openDatasource(path)
  const houses = await addHouses(data, path, plan)
  await addRoads(data, path, plan)
  await addTerrain(data, path, plan, ground)
  await data.closeDatasource(path)
  for (const [file, handle] of handles) {
    // Copies the whole file. Its key is used as it stands, without the folder that `put` adds.
    const content = new Uint8Array(handle.getSize())
    handle.read(content, { at: 0 })
    files.set(file, content)
  }

  // The mesh coordinates already count from `middle`, hence no height, turn or change of size
  // here.
  const model = (title: string): SceneLayer => ({
    ...{ kind: 'model', name: title, visible: true, selectable: false, scale: 1 },
    source: { path: `${folder}/${title}.glb` },
    place: { x: middle[0]!, y: middle[1]!, z: 0, heading: 0, pitch: 0 },
  })
  const scene: SceneDocument = {
    name,
    ...standsIn(plan, ground),
    base: 0,
    layers: [
      ...Object.keys(pictures).map((title) => ({
        ...{ kind: 'image' as const, name: title, visible: true },
        source: { path: `${folder}/${title}/tilemapresource.xml` },
      })),
      // Its light and shade lie over the pictures.
      { kind: 'terrain', name: 'Terrain', visible: true, source: { data: { path, dataset: 'Terrain' } } },
      ...['River', 'Bridges', 'Trees'].map(model),
      ...houses,
    ],
    marks: [],
  }
  const text = (content: string) => new TextEncoder().encode(content)
  files.set(`${folder}/scene.xml`, text(sceneToXml(scene, '')))
  // The workspace lies beside the scene's folder, not in it, and names the scene.
  files.set(`/${name}.oxwu`, text(workspaceToXml({ maps: [], scenes: [name] }, '')))
  writeFileSync(target, await packed(files))
}

async function packed(files: Map<string, Uint8Array>): Promise<Uint8Array> {
  const archive = new ZipWriter(new BlobWriter('application/zip'), { level: 9 })
  // Each entry gets this date, since a replaced `Date.now` does not change what `new Date()`
  // answers.
  const lastModDate = new Date(2027, 0, 1)
  const sizes: Record<string, number> = {}
  for (const [path, content] of files) {
    const entry = await archive.add(`${name}_EXAMPLE${path}`, new BlobReader(new Blob([content.slice()])), {
      lastModDate,
    })
    // Sums compressed sizes by the first name below the folder: `/OlympicGreen/Land/6/67/49.webp`
    // counts towards `/OlympicGreen/Land`, so a picture's tiles share one row of the table.
    const part = path.split('/').slice(0, 3).join('/')
    sizes[part] = (sizes[part] ?? 0) + (entry.compressedSize ?? 0)
  }
  console.table(sizes)
  return new Uint8Array(await (await archive.close()).arrayBuffer())
}

/**
 * A rectangle in metres may lie askew in degrees, so all four corners are turned over and the
 * upright box around them is taken.
 */
function boundsOf({ toDegrees }: Plan, { left, right, bottom, top }: Bounds): Bounds {
  const corners = [
    [left, bottom],
    [right, bottom],
    [right, top],
    [left, top],
  ].map(toDegrees)
  const [xs, ys] = [corners.map(([x]) => x!), corners.map(([, y]) => y!)]
  return { left: Math.min(...xs), right: Math.max(...xs), bottom: Math.min(...ys), top: Math.max(...ys) }
}

/**
 * Writes the heights as a raster in the plan's own system of coordinates, unlike the houses, which
 * are in degrees. `reach` counts from the town's corner, so `corner` is added to get true
 * coordinates. The raster has to be created before it is written, and the heights go in as one
 * block, one array for the single band.
 */
async function addTerrain(data: DataFiles, path: string, { crs }: Plan, { width, height, heights }: Ground) {
  const bounds = {
    ...{ left: corner[0] + reach.left, right: corner[0] + reach.right },
    ...{ bottom: corner[1] + reach.bottom, top: corner[1] + reach.top },
  }
  await data.createRaster(path, {
    name: 'Terrain',
    type: DatasetType.DEM,
    crs,
    bounds,
    width,
    height,
    bands: 1,
  })
  const ref = { path, dataset: 'Terrain' }
  await data.writeRaster(ref, { column: 0, row: 0, width, height }, [heights])
  // Asked once, it keeps the smaller copies that are seen from afar.
  await data.raster(ref, { bounds, crs, width: 2, height: 2 })
}
