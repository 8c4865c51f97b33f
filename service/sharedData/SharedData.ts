import { readFile } from 'node:fs/promises'
import { DataFiles } from '@/engine/data/DataFiles'
import type { DataService, FoundPlace, PlaceQuery } from '@/engine/data/types'
import type { Position } from '@/engine/geometry/types'
import { findPlacesIn } from '@/engine/places/findPlacesIn'
import { unpackNetwork } from '@/engine/roads/Network'
import { covers } from '@/engine/roads/networkFiles'
import { RoadNetwork } from '@/engine/roads/RoadNetwork'
import type { Way } from '@/engine/roads/types'
import { besideRoads } from '@/engine/roads/WayFinder'
import { wayOf } from '@/engine/roads/wayOf'
import type { Remote } from '@/platform/worker/channel'
import { diskStore } from './diskStore'
import { type SharedArchive, unpackData } from './unpackData'

/** What a team has shared, looked through as the application looks through its own data. */
export class SharedData {
  readonly #data = new DataFiles(diskStore)
  readonly #unpacked = new Map<string, Promise<string[]>>()
  readonly #opened = new Map<string, Promise<string[]>>()

  async findPlaces(archives: SharedArchive[], query: PlaceQuery): Promise<FoundPlace[]> {
    const paths = await this.#files(archives, '.pqb')
    const datasets = await Promise.all(
      paths.map(async (path) =>
        (await once(this.#opened, path, () => this.#datasets(path))).map(async (dataset) => ({
          path,
          dataset,
        })),
      ),
    )
    return findPlacesIn(this.#data as unknown as Remote<DataService>, datasets.flat(), query)
  }

  /** The shortest that any of the road networks has. */
  async findWay(archives: SharedArchive[], from: Position, to: Position): Promise<Way | null> {
    const ways: Way[] = []
    for (const path of await this.#files(archives, '.onm')) {
      const network = unpackNetwork(await readFile(path))
      if (![from, to].every((place) => covers(network.about, place))) continue
      const roads = new RoadNetwork(network)
      const [start, end] = [from, to].map((place) => roads.nearest(place, besideRoads))
      const way = start && end && roads.path(start, end)
      if (way) ways.push(wayOf(way))
    }
    return ways.sort((a, b) => a.length - b.length)[0] ?? null
  }

  async #files(archives: SharedArchive[], ending: string): Promise<string[]> {
    const all: string[] = []
    // One after another: each takes memory while it is unpacked.
    for (const each of archives)
      all.push(...(await once(this.#unpacked, each.folder, () => unpackData(this.#data, each))))
    return all.filter((path) => path.endsWith(ending))
  }

  async #datasets(path: string): Promise<string[]> {
    const { datasets } = await this.#data.openDatasource(path, true)
    return datasets.filter(({ raster }) => !raster).map(({ name }) => name)
  }
}

function once<T>(known: Map<string, Promise<T>>, key: string, make: () => Promise<T>): Promise<T> {
  const made = known.get(key) ?? make()
  known.set(key, made)
  made.catch(() => known.delete(key))
  return made
}
