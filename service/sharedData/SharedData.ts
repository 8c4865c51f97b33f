/*
 * Searches shared archives for places by name and for ways along roads. Both public methods turn
 * archives into file paths with #files, then hand each file to #look, which announces its folder
 * and turns a failure into an empty result. Unpacked paths and dataset names stay known for the
 * life of the object, while a road network is read again for each way.
 */
import { readFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { DataFiles } from '@/engine/data/DataFiles'
import type { DataService, DatasetRef, FoundPlace, PlaceQuery } from '@/engine/data/types'
import type { Position } from '@/engine/geometry/types'
import { findPlacesIn } from '@/engine/places/findPlacesIn'
import { unpackNetwork } from '@/engine/roads/Network'
import { covers } from '@/engine/roads/networkFiles'
import { RoadNetwork } from '@/engine/roads/RoadNetwork'
import type { Way } from '@/engine/roads/types'
import { besideRoads } from '@/engine/roads/WayFinder'
import { wayOf } from '@/engine/roads/wayOf'
import { createQueue } from '@/platform/queue'
import type { Remote } from '@/platform/worker/channel'
import { diskStore } from './diskStore'
import { type SharedArchive, unpackData } from './unpackData'

/** What a team has shared, looked through as the application looks through its own data. */
export class SharedData {
  readonly #data = new DataFiles(diskStore)
  /**
   * By folder, so two archives that name the same folder count as one.
   */
  readonly #unpacked = new Map<string, Promise<string[]>>()
  readonly #opened = new Map<string, Promise<string[]>>()
  /** Told the folder of a file before each step through it, which may never end. */
  readonly #begin: (folder: string) => void

  constructor(begin: (folder: string) => void = () => {}) {
    this.#begin = begin
  }

  async findPlaces(archives: SharedArchive[], query: PlaceQuery): Promise<FoundPlace[]> {
    const datasets: Promise<DatasetRef>[] = []
    for (const path of await this.#files(archives, '.pqb')) {
      const names = await this.#look(dirname(path), () =>
        once(this.#opened, path, () => this.#datasets(path)),
      )
      // One reference for each dataset: a file with three of them is searched three times. They
      // are wrapped in promises because findPlacesIn takes them so.
      datasets.push(...names.map(async (dataset) => ({ path, dataset })))
    }
    const inTurn = createQueue()
    // The folder is told inside the queued work, when the turn of a search comes and not when it
    // is asked for. A search that fails finds nothing, and the others go on.
    const findPlaces: DataService['findPlaces'] = (ref, query) =>
      inTurn(() => this.#look(dirname(ref.path), () => this.#data.findPlaces(ref, query)))
    // Only findPlaces exists on this object, whatever the cast says. Another method of DataService
    // would fail here at run time.
    return findPlacesIn({ findPlaces } as Remote<DataService>, datasets, query)
  }

  /** The shortest that any of the road networks has. */
  async findWay(archives: SharedArchive[], from: Position, to: Position): Promise<Way | null> {
    const ways: Way[] = []
    // Each network is searched by itself, so a way never passes from one file into another.
    for (const path of await this.#files(archives, '.onm'))
      ways.push(...(await this.#look(dirname(path), () => wayIn(path, from, to))))
    return ways.sort((a, b) => a.length - b.length)[0] ?? null
  }

  async #files(archives: SharedArchive[], ending: string): Promise<string[]> {
    const all: string[] = []
    // One after another: each takes memory while it is unpacked.
    for (const each of archives) {
      const getOn = () => this.#begin(each.folder)
      const unpack = () => unpackData(this.#data, each, getOn)
      // If unpacking fails, this archive adds no paths, and the next call tries it again because
      // once forgets failures.
      all.push(...(await this.#look(each.folder, () => once(this.#unpacked, each.folder, unpack))))
    }
    return all.filter((path) => path.endsWith(ending))
  }

  /** A file that can't be read hides nothing of the others. */
  async #look<T>(folder: string, work: () => Promise<T[]>): Promise<T[]> {
    // Outside the try, so an error from the callback ends the whole search instead of skipping one
    // file.
    this.#begin(folder)
    try {
      // Without the await, a rejected promise would leave this method past the catch.
      return await work()
    } catch (error) {
      console.warn(`${folder} can't be looked through: ${(error as Error).message}`)
      return []
    }
  }

  async #datasets(path: string): Promise<string[]> {
    const { datasets } = await this.#data.openDatasource(path, true)
    return datasets.filter(({ raster }) => !raster).map(({ name }) => name)
  }
}

/**
 * Answers a list of one way or none, which is the form that #look needs.
 */
async function wayIn(path: string, from: Position, to: Position): Promise<Way[]> {
  const network = unpackNetwork(await readFile(path))
  if (![from, to].every((place) => covers(network.about, place))) return []
  const roads = new RoadNetwork(network)
  const [start, end] = [from, to].map((place) => roads.nearest(place, besideRoads))
  const way = start && end && roads.path(start, end)
  return way ? [wayOf(way)] : []
}

/**
 * Keeps the promise and not its result, so callers that come while the work still runs share it. A
 * failure reaches all who wait, then its key is removed.
 */
function once<T>(known: Map<string, Promise<T>>, key: string, make: () => Promise<T>): Promise<T> {
  const made = known.get(key) ?? make()
  known.set(key, made)
  made.catch(() => known.delete(key))
  return made
}
