import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { store } from '@/store'

const records = browserKeyValueStore('state')
/** Earlier versions had one for all accounts: whoever has set none yet begins with that. */
const shared = 'phoneHeight'
const own = () => `${shared} ${store.getState().user.currentUser.userName}`

/** Metres from the ground to the phone in its user's hand, for devices that can't find out by themselves. */
export const phoneHeight = {
  async get(): Promise<number> {
    const read = async () => (await records.get<number>(own())) ?? records.get<number>(shared)
    return (await read().catch(() => undefined)) ?? 1.5
  },
  set: (metres: number) => records.set(own(), metres),
}
