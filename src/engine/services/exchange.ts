import { tellDeviceFault } from '@/platform/files/deviceFault'
import type { FileService } from '@/platform/files/files'
import { cleanPath, lastName, parentFolder } from '@/platform/files/path'
import type { Channel, Remote } from '@/platform/worker/channel'
import { DataError } from '../data/DataError'
import type { Formats } from '../data/formats/Formats'
import type { Session } from '../session'
import { startFormatsWorker } from '../worker/startFormatsWorker'
import type { Connection } from './ODatasource'

export interface ExchangeOptions {
  /** Told now and then which share is done, from 0 to 1. */
  onProgress?: (share: number) => void
  signal?: AbortSignal
}

export interface ImportOptions extends ExchangeOptions {
  /** Name of the dataset; one that is taken gets a number. */
  datasetName?: string
  /** One dataset for all kinds of shape, in which every object keeps its own look. */
  importAsCAD?: boolean
  inverseBlackWhite?: boolean
}

/** Lends a datasource that may be open or not, and leaves it as it was. */
type Within = <T>(connection: Connection, work: (path: string) => Promise<T>) => Promise<T>

/** Half-made files lie here, out of everybody's sight. */
const workFolder = '/.formats'
/** Another import may follow soon. After so many milliseconds the worker gives its memory back. */
const patience = 30_000
/** The worker's share of an import; the rest is taking its data over. */
const reading = 0.8
/** A picture needs smaller copies too before a map can draw it. */
const readingPictures = 0.5
const pictures = ['tif', 'img']

/** Data from files of other programs, and to them. */
export function createExchangeOperations(
  session: Session,
  files: FileService,
  within: Within,
  start: () => Channel = startFormatsWorker,
) {
  const { data } = session
  /** One work at a time. What a break-down has left behind goes first. */
  let last: Promise<unknown> = files.remove(workFolder).catch(() => {})
  let worker: Channel | undefined
  let resting: ReturnType<typeof setTimeout> | undefined

  const endWorker = (reason: string) => {
    worker?.end(reason)
    worker = undefined
  }

  /** Lends the worker and an empty folder. To stop in the middle ends the worker; nothing of its work is left. */
  const inTurn = <T>(
    signal: AbortSignal | undefined,
    work: (formats: Remote<Formats>, folder: string) => Promise<T>,
  ): Promise<T> => {
    const stop = () => endWorker('Stopped')
    const done = last.then(async () => {
      refuseStopped(signal)
      clearTimeout(resting)
      signal?.addEventListener('abort', stop)
      const folder = `${workFolder}/${crypto.randomUUID()}`
      await files.createFolder(folder)
      try {
        worker ??= start()
        return await work(worker.service<Formats>('formats'), folder)
      } catch (error) {
        // It may have broken down or hold half-written files.
        endWorker('An import or export failed')
        refuseStopped(signal)
        throw understood(error)
      } finally {
        signal?.removeEventListener('abort', stop)
        const cleared = removed(files, folder)
        // Nobody waits for a worker that was ended to let go of its files.
        if (worker) await cleared
        resting = setTimeout(() => endWorker('Nothing to do'), patience)
      }
    })
    last = done.catch(() => {})
    return done
  }

  /** The file that was named and those that belong to it: they have its name with other or further endings. */
  const belonging = async (path: string) => {
    const stem = (name: string) => name.replace(/\.[^.]*$/, '').toLowerCase()
    const wanted = stem(lastName(path))
    const entries = await files.list(parentFolder(path))
    const further = `${lastName(path)}.`.toLowerCase()
    const belongs = (name: string) => stem(name) === wanted || name.toLowerCase().startsWith(further)
    const found = entries.filter(({ name, isDirectory }) => !isDirectory && belongs(name))
    return found.map((entry) => ({ name: entry.name, path: entry.path }))
  }

  return {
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
          dataset: options.datasetName || name.replace(/\..*$/s, '') || name,
          asDrawing: options.importAsCAD ?? false,
          inverseBlackWhite: options.inverseBlackWhite ?? false,
        }
        const part = pictures.includes(order.kind) ? readingPictures : reading
        const source = await formats.takeIn(order, (share) => onProgress?.(share * part))
        refuseStopped(signal)
        await within(target, async (into) => {
          const { datasets } = await data.openDatasource(source)
          const names = await data
            .copyDatasets(
              source,
              datasets.map((dataset) => dataset.name),
              into,
            )
            .finally(() => data.closeDatasource(source))
          for (const dataset of names) {
            const ref = { path: into, dataset }
            const { raster, crs } = await data.dataset(ref)
            // A map's first look at the data should not have to wait. What can't be kept now is made again then.
            await (raster
              ? data.prepareRaster(ref, (share) => onProgress?.(part + share * (1 - part)), signal)
              : data.featuresIn(ref, { left: 0, right: 0, bottom: 0, top: 0 }, crs, 1)
            ).catch(() => {})
          }
          if (signal?.aborted) for (const dataset of names) await data.deleteDataset(into, dataset)
          refuseStopped(signal)
          for (const dataset of names) session.dataChanged(into, dataset)
        })
        onProgress?.(1)
        return true
      }),

    /** Writes a dataset as a file, or several that belong together. Files in the way stay, and nothing is written. */
    exportDataset: (
      kind: string,
      path: string,
      dataset: Connection & { datasetName: string; datasourceName?: string },
      options: ExchangeOptions = {},
    ): Promise<boolean> =>
      inTurn(options.signal, async (formats, folder) => {
        const file = cleanPath(path)
        if (await files.exists(file)) throw new DataError('Exists', `${file} is there already`)
        const datasource = `${folder}/source`
        await data.createDatasource(datasource)
        await data.openDatasource(datasource)
        const connection = { ...dataset, alias: dataset.alias ?? dataset.datasourceName }
        await within(connection, (from) =>
          data.copyDatasets(from, [dataset.datasetName], datasource),
        ).finally(() => data.closeDatasource(datasource))
        refuseStopped(options.signal)
        options.onProgress?.(1 - reading)
        const name = lastName(file).replace(/\.[^.]*$/, '')
        const made = await formats.giveOut({ kind: kind.toLowerCase(), datasource, name, folder })
        for (const each of made) await files.move(each.path, `${folder}/made/${each.name}`)
        refuseStopped(options.signal)
        await files.move(`${folder}/made`, parentFolder(file))
        options.onProgress?.(1)
        return true
      }),
  }
}

function refuseStopped(signal: AbortSignal | undefined): void {
  if (signal?.aborted) throw new DataError('Stopped', 'This was stopped')
}

/** The device's own words for being full come from the worker's files, not from the data. */
function understood(error: unknown): unknown {
  if (!(error instanceof Error) || error.name !== 'QuotaExceededError') return error
  tellDeviceFault(error)
  return new DataError('NoRoom', 'The device is full', { cause: error })
}

/** Files of a worker that was ended stay locked for a moment, on a busy device for some seconds. */
async function removed(files: FileService, folder: string): Promise<void> {
  for (let turn = 0; turn < 600; turn++)
    try {
      return await files.remove(folder)
    } catch {
      await new Promise((resolve) => setTimeout(resolve, 100))
    }
}
