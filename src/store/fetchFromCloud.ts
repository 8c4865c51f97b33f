import type { Operation } from './Operation'
import { REMOVEITEMPFDOWNLIST, UPDATEDOWNLIST } from './slices/online'

type Id = string

const running = new Map<Id, AbortController>()

export const stopFetching = (id: Id) => running.get(id)?.abort()
export const isFetching = (id: Id) => running.has(id)

type Fetch = (onProgress: (percent: number) => void, signal: AbortSignal) => Promise<void>

/**
 * Fetches a data item, whatever page is open; the list of downloads says how far it is. False when somebody has stopped it;
 * a failure rejects.
 */
export const fetchFromCloud =
  (id: Id, fetch: Fetch): Operation<boolean> =>
  async (dispatch) => {
    const stop = new AbortController()
    running.set(id, stop)
    const report = (progress: number) => dispatch(UPDATEDOWNLIST({ id, progress, downed: false }))
    report(0)
    try {
      await fetch(report, stop.signal)
      return true
    } catch (error) {
      if (!stop.signal.aborted) throw error
      return false
    } finally {
      running.delete(id)
      dispatch(REMOVEITEMPFDOWNLIST({ id }))
    }
  }
