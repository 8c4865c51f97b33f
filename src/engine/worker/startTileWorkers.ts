import type { packTile } from '../data/formats/tiff/packTile'
import { workerChannel } from './workerChannel'

/** More than these wait for the one who writes. */
const most = 6

/** Workers that pack tiles side by side, one for each processor that is left. */
export function startTileWorkers(): { pack: typeof packTile; end(): void } {
  const count = Math.max(1, Math.min(most, (navigator.hardwareConcurrency || 2) - 1))
  const workers = Array.from({ length: count }, () =>
    workerChannel(
      new Worker(new URL('./tiles.worker.ts', import.meta.url), { type: 'module', name: 'tiles' }),
    ),
  )
  const services = workers.map((worker) => worker.service<{ pack: typeof packTile }>('tiles'))
  let turn = 0
  return {
    pack: (...order) => services[turn++ % count]!.pack(...order),
    end() {
      for (const worker of workers) worker.end('The picture is packed')
    },
  }
}
