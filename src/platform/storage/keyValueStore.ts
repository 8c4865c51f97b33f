/** Small records that outlive the page: settings, the application's state, keys. */
export interface KeyValueStore {
  get<T>(key: string): Promise<T | undefined>
  set(key: string, value: unknown): Promise<void>
  remove(key: string): Promise<void>
  keys(): Promise<string[]>
}

/** Records in the browser's database. Each name is a store of its own. */
export function browserKeyValueStore(name: string): KeyValueStore {
  let opening: Promise<IDBDatabase> | undefined

  const database = () => {
    opening ??= open(name, () => {
      opening = undefined
    })
    return opening
  }
  const run = async <T>(mode: IDBTransactionMode, work: (records: IDBObjectStore) => IDBRequest<T>) => {
    const transaction = (await database()).transaction(records, mode, { durability: 'strict' })
    return new Promise<T>((resolve, reject) => {
      const request = work(transaction.objectStore(records))
      // So the browser finishes a write also when the page ends meanwhile.
      transaction.commit()
      transaction.oncomplete = () => resolve(request.result)
      transaction.onabort = () => reject(transaction.error)
    })
  }

  return {
    get: (key) => run('readonly', (store) => store.get(key)),
    set: async (key, value) => void (await run('readwrite', (store) => store.put(value, key))),
    remove: (key) => run('readwrite', (store) => store.delete(key)),
    keys: async () => (await run('readonly', (store) => store.getAllKeys())).map(String),
  }
}

const records = 'records'

function open(name: string, onClosed: () => void): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(`quorvi-${name}`, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(records)
    request.onerror = () => {
      onClosed()
      reject(request.error)
    }
    request.onsuccess = () => {
      request.result.onclose = onClosed
      resolve(request.result)
    }
  })
}

/** Records kept in memory, for tests. Values are copied as the browser's database copies them. */
export function memoryKeyValueStore(): KeyValueStore {
  const kept = new Map<string, unknown>()
  return {
    get: async <T>(key: string) => structuredClone(kept.get(key)) as T | undefined,
    set: async (key, value) => void kept.set(key, structuredClone(value)),
    remove: async (key) => void kept.delete(key),
    keys: async () => [...kept.keys()],
  }
}
