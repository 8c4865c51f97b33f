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
  const done = <T>(there: (service: Remote<TileWork>) => Promise<T>, here: () => Promise<T>) =>
    there(services[turn++ % count]!).catch((error: Error) => {
      if (isOver || error.name !== 'Error') throw error
      return here()
    })
  const { encodePng, packTile, shrinkPicture, visiblePart } = tileWork
  return {
    encodePng: (...order) =>
      done(
        (service) => service.encodePng(...order),
        () => encodePng(...order),
      ),
    packTile: (...order) =>
      done(
        (service) => service.packTile(...order),
        () => packTile(...order),
      ),
    shrinkPicture: (...order) =>
      done(
        (service) => service.shrinkPicture(...order),
        () => shrinkPicture(...order),
      ),
    visiblePart: (...order) =>
      done(
        (service) => service.visiblePart(...order),
        () => visiblePart(...order),
      ),
    end() {
      isOver = true
      for (const worker of workers) worker.end('The picture is done')
    },
  }
}
