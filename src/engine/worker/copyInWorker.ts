import type { CopyAside } from '../data/storage/compact'
import type { DataStore } from '../data/storage/DataHandle'
import { workerChannel } from './workerChannel'

/** Ms between two looks at whether a worker that was ended has let go of its files. */
const pause = 10

/** Copies files in a worker of its own, which the signal ends at once. */
export const copyInWorker =
  (store: DataStore): CopyAside =>
  async (path, side, signal) => {
    signal?.throwIfAborted()
    const worker = workerChannel(
      new Worker(new URL('./compact.worker.ts', import.meta.url), { type: 'module', name: 'compact' }),
    )
    const end = () => worker.end('The file is needed')
    signal?.addEventListener('abort', end)
    try {
      await worker.service<{ copy: CopyAside }>('compact').copy(path, side)
    } finally {
      end()
      for (const name of [path, `${path}-journal`, side, `${side}-journal`]) await released(store, name)
    }
  }

async function released(store: DataStore, path: string): Promise<void> {
  while (await store.exists(path)) {
    const handle = await store.open(path).catch(() => undefined)
    if (handle) return handle.close()
    await new Promise((later) => setTimeout(later, pause))
  }
}
