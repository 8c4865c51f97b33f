import { useSyncExternalStore } from 'react'
import { createListeners } from '@/platform/listeners'

let running = 0
const listeners = createListeners()

function change(by: number): void {
  running += by
  listeners.tell()
}

/** Work in which somebody may be asked about unsaved changes. Until it ends, nothing else may lie over that question. */
export async function asking<Answer>(work: Promise<Answer>): Promise<Answer> {
  change(1)
  try {
    return await work
  } finally {
    change(-1)
  }
}

export const useIsAsking = () => useSyncExternalStore(listeners.add, () => running > 0)
