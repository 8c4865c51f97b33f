import { useSyncExternalStore } from 'react'

let running = 0
const listeners = new Set<() => void>()

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

function change(by: number): void {
  running += by
  for (const listener of listeners) listener()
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

export const useIsAsking = () => useSyncExternalStore(subscribe, () => running > 0)
