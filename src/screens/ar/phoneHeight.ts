import { browserKeyValueStore } from '@/platform/storage/keyValueStore'

const records = browserKeyValueStore('state')
const key = 'phoneHeight'

/** Metres from the ground to the phone in its user's hand, for devices that can't find out by themselves. */
export const phoneHeight = {
  get: async () => (await records.get<number>(key).catch(() => undefined)) ?? 1.5,
  set: (metres: number) => records.set(key, metres),
}
