import { ConstPath } from '@/constants/ConstPath'
import { guest } from '@/constants/guest'
import { createQueue } from '@/platform/queue'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'

const records = browserKeyValueStore('state')
const keyOf = (userName?: string) => `samples of ${userName || guest.userName}`
/** Each lies in a folder of its own in the cache. What lies elsewhere is no sample. */
const nameOf = (path: string) => path.split(ConstPath.CachePath)[1]?.split('/')[0]

const given = async (userName?: string) =>
  (await records.get<string[]>(keyOf(userName)).catch(() => undefined)) ?? []

/** Sample data are imported one after the other, so that nobody gets the same ones twice at the same moment. */
const inTurn = createQueue()

/**
 * Sample data lie on the device for everybody, and each account remembers which it has got: whoever deletes them is rid
 * of them.
 */
export const givenSamples = {
  has: async (path: string, userName?: string): Promise<boolean> =>
    (await given(userName)).some((name) => name === nameOf(path)),

  /** Runs an import from this path, and notes what it answers to have brought. */
  give(path: string, userName: string | undefined, work: () => Promise<boolean>): Promise<boolean> {
    const name = nameOf(path)
    if (!name) return work()
    return inTurn(async () => {
      const isThere = await work()
      if (isThere) await records.set(keyOf(userName), [...new Set([...(await given(userName)), name])])
      return isThere
    })
  },

  /** Whoever asks for them again means it. */
  forget: (path: string, userName?: string): Promise<void> =>
    inTurn(async () => {
      const left = (await given(userName)).filter((name) => name !== nameOf(path))
      await records.set(keyOf(userName), left)
    }),
}
