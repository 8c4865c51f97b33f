/*
 * Packs a whole sample into one zip: two datasources, a workspace with its maps, and a network for
 * finding ways. The datasources are filled in memory from GeoJSON files, with labels, floors,
 * street areas and terrain derived or converted along the way. They are closed before their bytes
 * are taken from the store's map and packed. Dataset names and aliases have to agree with those
 * that the layers use, as nothing here compares them.
 */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { BlobReader, BlobWriter, TextReader, ZipWriter } from '@zip.js/zip.js'
import { type DatasetKind, DatasetType } from '@/engine/codes/DatasetType'
import { EngineType } from '@/engine/codes/EngineType'
import { FieldType } from '@/engine/codes/FieldType'
import { DataFiles } from '@/engine/data/DataFiles'
import { fromGeoJson } from '@/engine/data/formats/geoJson'
import { plainField } from '@/engine/data/plainField'
import type { DataHandle } from '@/engine/data/storage/DataHandle'
import { memoryStore } from '@/engine/data/storage/memoryStore'
import type { Feature } from '@/engine/data/types'
import { usedDatasources } from '@/engine/document/layerTree'
import type { MapDocument, MapLayer } from '@/engine/document/types'
import { transformer, webMercator, wgs84 } from '@/engine/geometry/crs'
import { Systems } from '@/engine/geometry/systems/Systems'
import type { CoordinateSystem } from '@/engine/geometry/types'
import { indoor } from '@/engine/roads/building'
import { buildNetwork } from '@/engine/roads/buildNetwork'
import { type Network, packNetwork } from '@/engine/roads/Network'
import { workspaceToXml } from '@/engine/workspace/workspaceFile'
import { labels, roomNames } from './labels'
import { layers, looks } from './looks'
import { positionsOf } from './plane'
import { streetAreas } from './streetAreas'
import { thematicMaps } from './themes'

/** The town's files, and the datasets that they become. */
const datasets: Record<string, readonly [name: string, type: DatasetKind]> = {
  land: ['Land', DatasetType.REGION],
  river: ['River', DatasetType.REGION],
  blocks: ['Blocks', DatasetType.REGION],
  parcels: ['Parcels', DatasetType.REGION],
  buildings: ['Buildings', DatasetType.REGION],
  roads: ['Roads', DatasetType.LINE],
  paths: ['Paths', DatasetType.LINE],
  rails: ['Railway', DatasetType.LINE],
  trees: ['Trees', DatasetType.POINT],
  places: ['Places', DatasetType.POINT],
  waterPipes: ['Water pipes', DatasetType.LINE],
  hydrants: ['Hydrants', DatasetType.POINT],
  sewers: ['Sewers', DatasetType.LINE],
  manholes: ['Manholes', DatasetType.POINT],
  wells: ['Wells', DatasetType.POINT],
  noise: ['Noise', DatasetType.POINT],
  trafficCounts: ['Traffic counts', DatasetType.POINT],
  indoorRooms: ['Indoor rooms', DatasetType.REGION],
  indoorWays: ['Indoor ways', DatasetType.LINE],
  indoorPoints: ['Indoor points', DatasetType.POINT],
}

/**
 * Begins with a slash, which later also parts the folder from the file name inside the zip.
 */
const path = '/Tovela.pqb'
/** The mall's inside is a building of its own, for ways from floor to floor. */
const mall = 'Mola Centro'
const mallPath = `/${mall}.pqb`

/** Makes the sample package of the town out of its data. */
export async function makeSample(folder: string, target: string): Promise<void> {
  // Filled by the memory store under the paths above. It outlasts the closing of the datasources,
  // which is why the packing loop can read from it.
  const files = new Map<string, DataHandle>()
  const data = new DataFiles(memoryStore(files))
  for (const each of [path, mallPath]) {
    await data.createDatasource(each)
    await data.openDatasource(each)
  }
  const systems = await Systems.open()
  // Reads and parses the file anew on each call, so no caller sees changes that another made to
  // the features.
  const read = (name: string) => fromGeoJson(readFileSync(join(folder, `${name}.geojson`), 'utf8'), systems)
  for (const [file, [name, type]] of Object.entries(datasets)) {
    const { crs, fields, features } = read(file)
    // The prefix of the file name, not of the dataset, decides which datasource it goes to.
    const place = file.startsWith('indoor') ? mallPath : path
    await data.createDataset(place, { name, type, crs, fields }, features)
    await data.featuresIn({ path: place, dataset: name }, { left: 0, right: 0, bottom: 0, top: 0 }, crs, 1)
  }
  for (const [name, features] of Object.entries(labels(read)))
    await data.createDataset(path, { name, type: DatasetType.TEXT, crs: wgs84 }, features)
  const floorField = { crs: wgs84, fields: [plainField('floor', FieldType.TEXT)] }
  // The building must bear exactly the mall's name, as there is no fallback if none is found.
  const ground = read('buildings').features.find(({ values }) => values.name === mall)!
  // Each floor gets the outline of the whole building, told apart only by its field.
  const floors = ['B1', 'F1', 'F2'].map((floor) => ({ geometry: ground.geometry, values: { floor } }))
  await data.createDataset(mallPath, { ...floorField, name: indoor.floors, type: DatasetType.REGION }, floors)
  const rooms = { ...floorField, name: 'Indoor names', type: DatasetType.TEXT }
  await data.createDataset(mallPath, rooms, roomNames(read('indoorRooms').features))
  await data.createDataset(
    path,
    {
      name: 'Street areas',
      type: DatasetType.REGION,
      crs: wgs84,
      fields: [plainField('class', FieldType.TEXT)],
    },
    streetAreas(read('roads').features),
  )
  const { name, code, definition } = systems.ofCode(32632)!
  await addTerrain(data, join(folder, 'terrain.tif'), { name, code, definition })
  // Has to follow the last dataset and come before the files are read for the zip.
  for (const each of [path, mallPath]) await data.closeDatasource(each)

  // The town's own map comes first, then the thematic ones in the order in which they are listed.
  const maps = Object.entries({ Tovela: layers, ...thematicMaps }).map(([name, shown]) => ({
    document: townMap(name, shown),
  }))
  const xml = workspaceToXml({ maps, scenes: [] }, '')
  const archive = new ZipWriter(new BlobWriter('application/zip'), { level: 9 })
  // A fixed time for each entry, so that the time of the run does not change the package.
  const lastModDate = new Date(2027, 0, 1)
  await archive.add('Tovela_EXAMPLE/Tovela.ovwu', new TextReader(xml), { lastModDate })
  // Both paths start with a slash, so the entries become Tovela_EXAMPLE/Tovela.pqb and the like.
  for (const [name, handle] of files) {
    const content = new Uint8Array(handle.getSize())
    handle.read(content, { at: 0 })
    await archive.add(`Tovela_EXAMPLE${name}`, new BlobReader(new Blob([content])), { lastModDate })
  }
  // Built from the source files once more, not from the datasets, so closing these first does no
  // harm.
  const ways = new Blob([packNetwork(roadNetwork(read)) as Uint8Array<ArrayBuffer>])
  await archive.add('Tovela_EXAMPLE/Tovela.onm', new BlobReader(ways), { lastModDate })
  writeFileSync(target, Buffer.from(await (await archive.close()).arrayBuffer()))
}

/** Streets and paths; the paths lead to the doors of the mall. */
function roadNetwork(read: (name: string) => { features: Omit<Feature, 'id'>[] }): Network {
  // The name falls back from RoadName to name, and to an empty text if there is neither. Only the
  // number 1 makes a way one-way; a missing value leaves it open both ways.
  const lines = ['roads', 'paths'].flatMap((file) =>
    read(file).features.map(({ geometry, values }) => ({
      positions: positionsOf(geometry),
      road: String(values.RoadName ?? values.name ?? ''),
      isOneWay: values.oneway === 1,
    })),
  )
  const network = buildNetwork({ lines })
  // Keeps the rest of what the network says about itself and names the roads as its source, though
  // paths are in it too.
  return { ...network, about: { ...network.about, datasource: 'Tovela', dataset: 'Roads' } }
}

/** The heights, in whole decimetres so that they pack well. */
async function addTerrain(data: DataFiles, tif: string, crs: CoordinateSystem): Promise<void> {
  // Width and height count cells of 5 metres; left and top are metres of the coordinate system.
  // They are written down here and not read from the file, so the TIFF must have this very grid.
  const [width, height, cell, left, top] = [620, 520, 5, 570_470, 5_540_410]
  const side = mkdtempSync(join(tmpdir(), 'town-'))
  const plain = join(side, 'terrain.raw')
  // Needs GDAL's command on the machine and throws if it fails. The output is bare 32-bit floats,
  // row after row, with its header in a file beside it.
  execFileSync('gdal_translate', ['-q', '-of', 'ENVI', '-ot', 'Float32', tif, plain])
  // Copying into a new array gives a buffer that holds these bytes alone and starts at 0, whereas
  // a Buffer may be a view into a larger one. Rounding turns 243.27 into 243.3.
  const heights = new Float32Array(new Uint8Array(readFileSync(plain)).buffer).map(
    (value) => Math.round(value * 10) / 10,
  )
  // The folder also holds the header that GDAL wrote, so it is removed with all its content.
  rmSync(side, { recursive: true })
  // 620 cells of 5 metres make 3100 across and 520 make 2600 down. Rows count from the top, so the
  // bottom is taken off.
  const bounds = { left, top, right: left + width * cell, bottom: top - height * cell }
  const common = { crs, bounds, width, height, bands: 1 }
  const window = { column: 0, row: 0, width, height }
  await data.createRaster(path, { ...common, name: 'Terrain', type: DatasetType.DEM })
  await data.writeRaster({ path, dataset: 'Terrain' }, window, [heights])
}

function townMap(name: string, layers: readonly MapLayer[]): MapDocument {
  // Longitude comes first. The view's centre must be in the map's own system, which is Web
  // Mercator, while the data are in degrees.
  const [x, y] = transformer(wgs84, webMercator)!([10.0052, 49.9995])
  const document = {
    name,
    layers,
    datasources: [
      { alias: 'Tovela', server: path, engineType: EngineType.PQB },
      { alias: mall, server: mallPath, engineType: EngineType.PQB },
    ],
    crs: webMercator,
    view: { center: [x, y], scale: 16_000, angle: 0, slant: 0 },
    settings: looks,
  }
  // Both datasources are offered first, and the list is then replaced by what usedDatasources
  // finds for this map's layers.
  return { ...document, datasources: usedDatasources(document) }
}
