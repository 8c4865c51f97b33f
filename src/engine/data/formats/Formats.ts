import { extension } from '@/platform/files/path'
import { isPlaced, unknownSystem } from '../../geometry/crs'
import { Systems } from '../../geometry/systems/Systems'
import type { CoordinateSystem, Position } from '../../geometry/types'
import { startTileWorkers } from '../../worker/startTileWorkers'
import { DataError } from '../DataError'
import type { DataFile } from '../DataFile'
import { isRaster } from '../raster/describeRaster'
import type { DataHandle } from '../storage/DataHandle'
import type { Table } from '../Table'
import type { Feature, FeatureChange, Field } from '../types'
import { unplacedObjects } from '../unplacedObjects'
import { CachedFile } from './CachedFile'
import { deviceBytes } from './deviceBytes'
import { type Dimension, lostDimensions } from './dimensionsOf'
import { eachFeature } from './eachFeature'
import { collectionEnd, collectionStart, readGeoJson, toGeoJsonLine } from './geoJson'
import { gpxEnd, gpxObject, gpxStart } from './gpx/gpxLines'
import { readGpx } from './gpx/readGpx'
import { betweenFolders, kmlEnd, kmlStart, placemark } from './kml/kmlLines'
import { packKml, unpackKml } from './kml/packedKml'
import { readKml } from './kml/readKml'
import { Library } from './Library'
import type { FreeFile } from './LibraryFolder'
import { lookThrough, unchanged } from './lookThrough'
import { missingPart } from './missingPart'
import { holdsOnlyDays } from './onlyDays'
import { outlinePlots } from './outlinePlots'
import { drawnFeatures, translateDrawing } from './readDrawing'
import { readRaster } from './readRaster'
import { readShapefile, textOf } from './shapefile/readShapefile'
import { middleOf } from './shapefile/ShapeList'
import { type ForeignFeatures, type Lost, learnFeatures, storeFeatures } from './storeFeatures'
import { TextFile } from './TextFile'
import { textBlocks } from './textBlocks'
import { readDirectories } from './tiff/directories'
import { photoTiles } from './tiff/photoTiles'
import { unpackedTiff } from './tiff/unpackedTiff'
import { hasWholeTiles, writePicture } from './tiff/writePicture'
import { inWorld, toWorld } from './toWorld'
import { withDatasource } from './withDatasource'
import { contentOf, freeFiles, openFile, openToRead } from './workFiles'
import { rasterFormats, rasterTables, writeRaster } from './writeRaster'
import { tableFormats } from './writeTable'
import { writeTableFiles } from './writeTableFiles'

/** Files of another program that should become datasets. */
export interface Incoming {
  /** Ending of the file that stands for all of them: "shp". */
  kind: string
  /** Name of that file. */
  name: string
  files: { name: string; path: string }[]
  /** Name of the dataset; further ones begin with it. */
  dataset: string
  /** Objects keep their own looks, and all kinds of shape come into one dataset. */
  asDrawing: boolean
  /** What a drawing shows black becomes white, and the other way round. */
  inverseBlackWhite: boolean
  /** An empty folder for the work. */
  folder: string
}

/** A dataset, alone in a datasource of its own, that another program should read. */
export interface Outgoing {
  kind: string
  /** Path of the datasource, which nobody has open. */
  datasource: string
  /** Name of the file without its ending. */
  name: string
  folder: string
}

export interface MadeFile {
  /** The name that it should get. */
  name: string
  path: string
}

type Tell = (share: number) => void

/** Workers that pack the tiles of a picture. More than these wait for the one who writes. */
const packers = 6

const drawings: Record<string, string> = { mif: 'MapInfo File', dxf: 'DXF', dwg: 'CAD' }
const texts: Record<string, (blocks: () => Iterable<string>, systems: Systems) => ForeignFeatures> = {
  kml: readKml,
  kmz: readKml,
  gpx: readGpx,
  geojson: readGeoJson,
}
const objectTexts: Record<
  string,
  {
    start(name: string, fields: Field[]): string
    /** `last` is the object before this one. */
    object(feature: Feature, fields: Field[], last?: Feature): string
    end(last?: Feature): string
  }
> = {
  kml: {
    start: kmlStart,
    object: (feature, fields, last) => betweenFolders(last, feature) + placemark(feature, fields),
    end: (last) => betweenFolders(last) + kmlEnd,
  },
  gpx: { start: () => gpxStart, object: gpxObject, end: () => gpxEnd },
  geojson: {
    start: () => collectionStart,
    object: (feature, fields, last) => (last ? ',\n' : '') + toGeoJsonLine(feature, null, fields),
    end: () => collectionEnd,
  },
}

/** Turns files of other programs into datasources and back, in a worker of its own. */
export class Formats {
  #library: Promise<Library> | undefined

  /** Starts what an import or export of this kind would have to wait for. */
  async prepare(kind: string, way: 'in' | 'out'): Promise<void> {
    if (drawings[kind] || rasterFormats[kind] || (way === 'out' && tableFormats[kind])) await this.#start()
  }

  /** Ends only when every view in these data files does. */
  async lookThrough(paths: string[]): Promise<void> {
    for (const path of paths) await lookThrough(path)
  }

  /** Reads every shape of a data file that nobody has open. */
  async unplacedObjects(path: string): Promise<FeatureChange[]> {
    return withDatasource(unchanged(await openToRead(path)), unplacedObjects)
  }

  /** Answers the path of a datasource with what the files held. `tellLost` hears of what is not in it. */
  async takeIn(order: Incoming, tell: Tell, tellLost: (lost: Lost) => void): Promise<string> {
    const { kind, name, files, dataset, asDrawing, folder } = order
    const missing = await missingPart(kind, name, files)
    if (missing) throw new DataError('PartMissing', `${missing} is missing`, { code: missing })
    const [target] = (await freeFiles(folder, 0, 1)) as [FreeFile]
    const into = (work: (file: DataFile) => void | Promise<void>) => withDatasource(target.handle, work, true)
    const opened = async () =>
      Promise.all(files.map(async (file) => [file.name, deviceBytes(await openToRead(file.path))] as const))

    if (kind === 'shp') {
      const parts = new Map((await opened()).map(([each, store]) => [extension(each), new CachedFile(store)]))
      try {
        const crs = await this.#systemIn(textOf(parts.get('prj')), middleOf(parts.get('shp')!))
        await into((file) =>
          tellLost({ objects: readShapefile(parts, file, dataset, crs, tell), values: [] }),
        )
      } finally {
        for (const part of parts.values()) part.close()
      }
    } else if (texts[kind]) {
      const { path } = files.find((file) => file.name === name)!
      const handle =
        kind === 'kmz' ? await unpackedKml(await contentOf(path), folder) : await openToRead(path)
      const text = new CachedFile(deviceBytes(handle))
      let readings = 0
      const blocks = () => {
        const before = readings++ / 2
        return textBlocks(text, (share) => tell(before + share / 2))
      }
      try {
        const features = texts[kind]!(blocks, await Systems.open())
        const store = learnFeatures(features)
        const crs = await this.#understood(features.crs)
        await into((file) => tellLost(store(file, dataset, asDrawing, crs)))
      } finally {
        text.close()
      }
    } else if (drawings[kind]) {
      const library = await this.#start()
      const [drawn] = (await freeFiles(folder, 1, 1)) as [FreeFile]
      const given = Object.fromEntries(await opened())
      translateDrawing(library, drawings[kind], name, given, drawn, (share) => tell(share / 2))
      await withDatasource(await openFile(drawn.path), async (source) => {
        const features = drawnFeatures(source, order.inverseBlackWhite, (share) => tell((1 + share) / 2))
        const crs = await this.#understood(features.crs, middleIn(source))
        await into((file) => tellLost(storeFeatures({ ...features, crs }, file, dataset, asDrawing)))
      })
    } else if (rasterFormats[kind]) {
      const library = await this.#start()
      const given = Object.fromEntries(await opened())
      const photo = kind === 'tif' ? photoTiles(given[name]!) : undefined
      if (kind === 'tif') given[name] = await unpackedTiff(given[name]!, library)
      const { driver } = rasterFormats[kind]
      const system = await systemOfPlace(files)
      const systemIn = (text: string, at: Position) => this.#systemIn(text || system, at)
      await into((file) => readRaster(library, driver, name, given, file, dataset, systemIn, tell, photo))
    } else throw new DataError('WrongKind', `Files of kind "${kind}" can't be read`)
    return target.path
  }

  /** What the shapes of a dataset have that a file of this kind has no place for. */
  async lostBy({ kind, datasource }: Pick<Outgoing, 'kind' | 'datasource'>): Promise<Dimension[]> {
    return withDatasource(await openFile(datasource), (file) => lostDimensions(file, file.tables[0]!, kind))
  }

  /** Answers the files that the dataset has become. `tellNowhere`: of some objects nobody could say where on earth they lie. */
  async giveOut(
    { kind, datasource, name, folder }: Outgoing,
    tellNowhere: () => void = () => {},
  ): Promise<MadeFile[]> {
    const prepare = async <T>(work: (file: DataFile, table: Table) => T) =>
      withDatasource(await openFile(datasource), (file) => work(file, file.tables[0]!))
    const text = objectTexts[kind === 'kmz' ? 'kml' : kind]
    const free = await freeFiles(folder, 0, 8)
    if (text) {
      const [made, packed] = free as [FreeFile, FreeFile]
      await prepare((file, table) => {
        if (isRaster(table))
          throw new DataError('NoPlace', `A picture can't become a ${kind} file`, { code: 'this-kind' })
        // This one says the looks of objects too, and reads them again.
        if (kind !== 'geojson') outlinePlots(file, table)
        const way = toWorld(table)
        const lines = new TextFile(made.handle)
        lines.write(text.start(name, table.fields))
        // The time of a waypoint needs an hour, whatever it stands for.
        const days = kind === 'gpx' ? [] : table.fields.filter((field) => holdsOnlyDays(file, table, field))
        let last: Feature | undefined
        let isOneNowhere = false
        for (const feature of eachFeature(file, table)) {
          const geometry = inWorld(feature.geometry, way)
          isOneNowhere ||= feature.geometry !== geometry && !geometry
          const values = { ...feature.values }
          for (const { name } of days) values[name] &&= String(values[name]).slice(0, 'yyyy-mm-dd'.length)
          lines.write(text.object({ ...feature, geometry, values }, table.fields, last))
          last = feature
        }
        lines.write(text.end(last))
        lines.close()
        if (isOneNowhere) tellNowhere()
      })
      for (const { handle } of free.slice(2)) handle.close()
      const archive = deviceBytes(packed.handle)
      if (kind === 'kmz') archive.write!(await packKml(await contentOf(made.path)), 0)
      archive.close!()
      return [{ name: `${name}.${kind}`, path: kind === 'kmz' ? packed.path : made.path }]
    }
    const library = await this.#start()
    if (rasterFormats[kind]) {
      const { isWhole, ...tables } = await prepare(async (file, table) => {
        if (!isRaster(table))
          throw new DataError('NoPlace', `${table.name} is no picture`, { code: 'this-kind' })
        const isWhole = kind === 'tif' && hasWholeTiles(file, table)
        return { ...(await rasterTables(file, table, free, isWhole)), isWhole }
      })
      const write = async (more?: string[]) =>
        writeRaster(library, kind, deviceBytes(await openFile(datasource)), tables, name, free, more)
      if (!isWhole) return write()
      const target = free.pop()!
      const [piece] = await write(['-srcwin', '0', '0', '1', '1'])
      const written = new CachedFile(deviceBytes(await openFile(piece!.path)))
      const described = readDirectories(written)!
      written.close()
      const workers = startTileWorkers(Number.POSITIVE_INFINITY, packers)
      const made = deviceBytes(target.handle)
      try {
        await withDatasource(await openFile(datasource), (file) =>
          writePicture(file, file.tables[0]!, described, made, workers.packTile),
        )
      } finally {
        workers.end()
        made.close!()
      }
      return [{ name: `${name}.tif`, path: target.path }]
    }
    if (!tableFormats[kind])
      throw new DataError('NoPlace', `Files of kind "${kind}" can't be written`, { code: 'this-kind' })
    return writeTableFiles(library, { kind, datasource, name, folder }, free)
  }

  /** The system that data came with, also where it takes the library to know what its text means. */
  async #understood(crs: CoordinateSystem, at?: Position): Promise<CoordinateSystem> {
    return isPlaced(crs) || !crs.original ? crs : this.#systemIn(crs.original, at)
  }

  /** The system of a text that came with data, which lie at `at` in it. */
  async #systemIn(text: string, at?: Position): Promise<CoordinateSystem> {
    if (!text) return unknownSystem
    const systems = await Systems.open()
    // Without that library the system counts as one that can't be used: wrong places would be worse.
    const read = (given: string) =>
      this.#start().then(
        (library) => library.systemTexts(given),
        () => undefined,
      )
    // A mere name or code may be one that only the library has heard of.
    const isNamed = !text.includes('[') && !systems.ofText(text)
    const known = (isNamed && (await read(text))?.wkt) || text
    const proj4 = systems.isMisread(known) ? (await read(known))?.proj4 : undefined
    return (
      systems.ofText(known, at, proj4) ?? {
        name: /"([^"]*)"/.exec(known)?.[1] ?? text,
        definition: '',
        original: text,
      }
    )
  }

  #start(): Promise<Library> {
    this.#library ??= Library.load()
    return this.#library
  }
}

/** A place in the midst of all that a file holds. */
function middleIn({ tables }: DataFile): Position {
  const { left = 0, right = 0, bottom = 0, top = 0 } = tables.find(({ bounds }) => bounds)?.bounds ?? {}
  return [(left + right) / 2, (bottom + top) / 2]
}

/** The text of the system in which a file beside a picture says where that lies. */
async function systemOfPlace(files: Incoming['files']): Promise<string> {
  const ofKind = (...endings: string[]) => files.find(({ name }) => endings.includes(extension(name)))
  const [place, system] = [ofKind('tfw', 'tifw', 'igw', 'wld'), ofKind('prj')]
  return place && system ? (await (await contentOf(system.path)).text()).trim() : ''
}

async function unpackedKml(archive: Blob, folder: string): Promise<DataHandle> {
  const [{ handle }] = (await freeFiles(folder, 1, 1)) as [FreeFile]
  const unpacked = deviceBytes(handle)
  let at = 0
  try {
    const { quota = 0, usage = 0 } = await navigator.storage.estimate()
    await unpackKml(archive, quota - usage, (block) => {
      unpacked.write!(block, at)
      at += block.length
    })
    return handle
  } catch (error) {
    handle.close()
    throw error
  }
}
