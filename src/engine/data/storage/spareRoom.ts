import { isFull } from '@/platform/files/deviceFault'
import type { DataStore } from './DataHandle'

/**
 * Even opening and deleting need some room for a while. So that whoever clears a full device has it, a little is kept in a
 * file of its own.
 */
const place = '/.spare'
const size = 2 ** 22

/** Nothing happens when there is some already, or the device is too full for it. */
export async function keepSpareRoom(store: DataStore): Promise<void> {
  if (await store.exists(place)) return
  const file = await store.open(place)
  let isKept = false
  try {
    // As much stays free beside it: what was deleted last may still need that to give its room back.
    isKept = file.write(new Uint8Array(2 * size), { at: 0 }) === 2 * size
    if (isKept) file.truncate(size)
  } finally {
    file.close()
    if (!isKept) await store.remove(place)
  }
}

/** Does the work again with the spare room when the device is full. That is kept anew after the next start. */
export async function evenWhenFull<T>(store: DataStore, work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (error) {
    if (!isFull(error) || !(await store.exists(place))) throw error
    await store.remove(place)
    return work()
  }
}
