import { belongsTo } from '@/platform/files/belongsTo'
import type { FileService } from '@/platform/files/files'
import { cleanPath, lastName, parentFolder } from '@/platform/files/path'
import type { Channel } from '@/platform/worker/channel'
import { DatasetType } from '../codes/DatasetType'
import { DataError } from '../data/DataError'
import type { Dimension } from '../data/formats/dimensionsOf'
import type { Formats } from '../data/formats/Formats'
import type { Lost } from '../data/formats/storeFeatures'
import { isPlaced } from '../geometry/crs'
import { filesOfDataset } from '../media/filesOfData'
import type { DeviceSession } from '../session'
import { intoDatasource, type LongWorkOptions } from '../worker/sideWork'
import { startFormatsWorker } from '../worker/startFormatsWorker'
import { refuseStopped, workerInTurn } from '../worker/workerInTurn'
import type { Connection } from './ODatasource'

export interface ImportOptions extends LongWorkOptions {
  /** Name of the dataset; one that is taken gets a number. */
  datasetName?: string
  /** One dataset for all kinds of shape, in which every object keeps its own look. */
  importAsCAD?: boolean
  inverseBlackWhite?: boolean
  /** False: the smaller copies of a picture are made when a map first draws it. */
  buildPyramid?: boolean
  /** Told the datasets that came without a coordinate system that can be used: they lie where their numbers say. */
  onUnplaced?: (datasets: string[]) => void
  /** Told what the file holds that didn't come in, if there is anything. */
  onLost?: (lost: Lost) => void
}

export interface ExportOptions extends LongWorkOptions {
  /**
   * Told what the shapes have that the format has no place for, if there is anything; "media" are photos and films,
   * "places" those that longitude and latitude can't say.
   */
  onLost?: (dimensions: (Dimension | 'media' | 'places')[]) => void
}

/** Lends a datasource that may be open or not, and leaves it as it was. */
export type Within = <T>(connection: Connection, work: (path: string) => Promise<T>) => Promise<T>

/** Another import may follow soon. After so many milliseconds the worker gives its memory back. */
const idleTime = 30_000
/** Milliseconds in which the data files of an import have to be looked through. */
const mostLooking = 60_000
/** The worker's share of an import; the rest is taking its data over. */
const reading = 0.8
/** A picture needs smaller copies too before a map can draw it. */
const readingPictures = 0.5
const pictures = ['tif', 'img']

/** Data from files of other programs, and to them. */
export function createExchangeOperations(
  session: DeviceSession,
  files: FileService,
  within: Within,
  start: () => Channel = startFormatsWorker,
) {
  const { data } = session
  const { inTurn, wake } = workerInTurn<Formats>(files, { service: 'formats', start, idleTime })

  const prepare = (kind: string, way: 'in' | 'out') =>
    wake()
      .prepare(kind.toLowerCase(), way)
      .then(
        () => true,
        () => false,
      )

  /** The file that was named and those that belong to it. */
  const belonging = async (path: string) => {
    const entries = await files.list(parentFolder(path))
    const found = entries.filter(({ name, isDirectory }) => !isDirectory && belongsTo(name, lastName(path)))
    return found.map((entry) => ({ name: entry.name, path: entry.path }))
  }

  return {
    /** Fetches what reads or writes files of a kind, while the user still chooses. Nothing is lost when that fails. */
    prepareImport: (kind: string): Promise<boolean> => prepare(kind, 'in'),
    prepareExport: (kind: string): Promise<boolean> => prepare(kind, 'out'),

    /**
     * Looks through data files that come from outside, before anything opens them. Rejects when that is stopped, or takes so
     * long that nobody could work with them.
     */
    async lookThrough(paths: string[], signal?: AbortSignal): Promise<boolean> {
      const end = new AbortController()
      const stop = () => end.abort()
      signal?.addEventListener('abort', stop)
      let timer: ReturnType<typeof setTimeout> | undefined
      try {
        await inTurn(end.signal, (formats) => {
          timer = setTimeout(stop, mostLooking)
          return formats.lookThrough(paths.map(cleanPath))
        })
        return true
      } catch (error) {
        const isEndless = end.signal.aborted && !signal?.aborted
        throw isEndless ? new DataError('Damaged', 'A view in this file never ends') : error
      } finally {
        clearTimeout(timer)
        signal?.removeEventListener('abort', stop)
      }
    },

    /** Takes objects out of a closed data file that lie nowhere, and answers how many. */
    async dropUnplaced(path: string, signal?: AbortSignal): Promise<number> {
      const server = cleanPath(path)
      const changes = await inTurn(signal, (formats) => formats.unplacedObjects(server))
      if (changes.length > 0) await within({ server }, (into) => data.apply(into, changes))
      return changes.length
    },

    /** Takes a file of another program into a datasource, whole or not at all. */
    importDataset: (
      kind: string,
      path: string,
      target: Connection,
      options: ImportOptions = {},
    ): Promise<boolean> =>
      inTurn(options.signal, async (formats, folder) => {
        const file = cleanPath(path)
        const name = lastName(file)
        const { onProgress, signal } = options
        const order = {
          ...{ kind: kind.toLowerCase(), name, folder, files: await belonging(file) },
          dataset: options.datasetName || name.replace(/(?<=.)\.[^.]*$/, ''),
          asDrawing: options.importAsCAD ?? false,
          inverseBlackWhite: options.inverseBlackWhite ?? false,
        }
        const part = pictures.includes(order.kind) ? readingPictures : reading
        const unplaced: string[] = []
        let lost: Lost | undefined
        const source = await formats.takeIn(
          order,
          (share) => onProgress?.(share * part),
          (told) => {
            lost = told
          },
        )
        refuseStopped(signal)
        await within(target, async (into) => {
          const names = await intoDatasource(data, source, into)
          let damage: Error | undefined
          for (const dataset of names) {
            const ref = { path: into, dataset }
            const { raster, crs, type } = await data.dataset(ref)
            if (!isPlaced(crs) && type !== DatasetType.TABULAR) unplaced.push(dataset)
            // A map's first look at the data should not have to wait. What can't be kept now is made again then, but no
            // map could draw what is damaged.
            if (raster && options.buildPyramid === false) continue
            await (raster
              ? data.prepareRaster(ref, (share) => onProgress?.(part + share * (1 - part)), signal)
              : data.featuresIn(ref, { left: 0, right: 0, bottom: 0, top: 0 }, crs, 1)
            ).catch((error: Error) => {
              if (raster && error.name === 'Damaged') damage = error
            })
          }
          if (signal?.aborted || damage) for (const dataset of names) await data.deleteDataset(into, dataset)
          refuseStopped(signal)
          if (damage) throw damage
          for (const dataset of names) session.dataChanged(into, dataset)
        })
        if (unplaced.length > 0) options.onUnplaced?.(unplaced)
        if (lost && lost.objects + lost.values.length > 0) options.onLost?.(lost)
        onProgress?.(1)
        return true
      }),

    /** Writes a dataset as a file, or several that belong together. Files in the way stay, and nothing is written. */
    exportDataset: (
      kind: string,
      path: string,
      dataset: Connection & { datasetName: string; datasourceName?: string },
      options: ExportOptions = {},
    ): Promise<boolean> =>
      inTurn(options.signal, async (formats, folder) => {
        const file = cleanPath(path)
        if (await files.exists(file)) throw new DataError('Exists', `${file} is there already`)
        const datasource = `${folder}/source`
        await data.createDatasource(datasource)
        await data.openDatasource(datasource)
        const connection = { ...dataset, alias: dataset.alias ?? dataset.datasourceName }
        const media = await within(connection, async (from) => {
          const [copy] = await data.copyDatasets(from, [dataset.datasetName], datasource)
          return filesOfDataset(data, { path: datasource, dataset: copy! })
        }).finally(() => data.closeDatasource(datasource))
        refuseStopped(options.signal)
        options.onProgress?.(1 - reading)
        const name = lastName(file).replace(/\.[^.]*$/, '')
        const order = { kind: kind.toLowerCase(), datasource, name, folder }
        const lost: Parameters<NonNullable<ExportOptions['onLost']>>[0] = await formats.lostBy(order)
        if (media.length > 0) lost.push('media')
        const made = await formats.giveOut(order, () => lost.push('places'))
        for (const each of made) await files.move(each.path, `${folder}/made/${each.name}`)
        refuseStopped(options.signal)
        await files.move(`${folder}/made`, parentFolder(file))
        if (lost.length > 0) options.onLost?.(lost)
        options.onProgress?.(1)
        return true
      }),
  }
}
