import type { Remote } from '@/platform/worker/channel'
import { type TileWork, tileWork } from './tileWork'
import { workerChannel } from './workerChannel'

/** A worker takes as long to start as so many tiles take. */
const worthIt = 16

/**
 * Workers that do it side by side; for a few tiles none. Each takes some 60 MB. Two keep the browser busy, which
 * unpacks pictures on processors of its own choice.
 */
export function startTileWorkers(tiles: number, most = 2): TileWork & { end(): void } {
  const free = Math.min(most, (globalThis.navigator?.hardwareConcurrency || 2) - 1)
  const count = typeof Worker === 'function' && tiles > worthIt ? Math.max(1, free) : 0
  if (count === 0) return { ...tileWork, end() {} }
  const workers = Array.from({ length: count }, () =>
    workerChannel(
      new Worker(new URL('./tiles.worker.ts', import.meta.url), { type: 'module', name: 'tiles' }),
    ),
  )
  const services = workers.map((worker) => worker.service<TileWork>('tiles'))
  let turn = 0
  let isOver = false
  /** What stopped a worker, such as a script that can't be fetched, doesn't stop the work: then it is done here. */
  const shared =
    <Order extends unknown[], T>(
      there: (service: Remote<TileWork>) => (...order: Order) => Promise<T>,
      here: (...order: Order) => Promise<T>,
    ) =>
    (...order: Order) =>
      there(services[turn++ % count]!)(...order).catch((error: Error) => {
        if (isOver || error.name !== 'Error') throw error
        return here(...order)
      })
  return {
    encodePng: shared((service) => service.encodePng, tileWork.encodePng),
    packTile: shared((service) => service.packTile, tileWork.packTile),
    shrinkPicture: shared((service) => service.shrinkPicture, tileWork.shrinkPicture),
    visiblePart: shared((service) => service.visiblePart, tileWork.visiblePart),
    end() {
      isOver = true
      for (const worker of workers) worker.end('The picture is done')
    },
  }
}
