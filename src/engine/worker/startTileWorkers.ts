import { type TileWork, tileWork } from './tileWork'
import { workerChannel } from './workerChannel'

/** Each takes some 60 MB, of which small devices, in GB, have few. */
const [most, mostOnSmall, small] = [4, 2, 4]
/** A worker takes as long to start as so many tiles take. */
const worthIt = 16

/** Only some browsers say how much memory there is. */
type Device = Partial<Navigator> & { deviceMemory?: number }

/** Workers that do it side by side: one for each processor that is left, but for a few tiles none. */
export function startTileWorkers(tiles = Number.POSITIVE_INFINITY): TileWork & { end(): void } {
  const { hardwareConcurrency = 2, deviceMemory = 8 } = (globalThis.navigator ?? {}) as Device
  const free = Math.min(deviceMemory > small ? most : mostOnSmall, hardwareConcurrency - 1)
  const count = typeof Worker === 'function' && tiles > worthIt ? Math.max(1, free) : 0
  if (count === 0) return { ...tileWork, end() {} }
  const workers = Array.from({ length: count }, () =>
    workerChannel(
      new Worker(new URL('./tiles.worker.ts', import.meta.url), { type: 'module', name: 'tiles' }),
    ),
  )
  const services = workers.map((worker) => worker.service<TileWork>('tiles'))
  let turn = 0
  const next = () => services[turn++ % count]!
  return {
    packTile: (...order) => next().packTile(...order),
    shrinkPicture: (...order) => next().shrinkPicture(...order),
    visiblePart: (...order) => next().visiblePart(...order),
    end() {
      for (const worker of workers) worker.end('The picture is done')
    },
  }
}
