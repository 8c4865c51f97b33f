/** Small records that outlive the page: settings, the application's state, keys. */
export interface KeyValueStore {
  get<T>(key: string): Promise<T | undefined>
  set(key: string, value: unknown): Promise<void>
  /** Writes all of these records or none. One whose value is undefined is removed. */
  setAll(values: ReadonlyMap<string, unknown>): Promise<void>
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
  const begin = async (mode: IDBTransactionMode) => {
    const transaction = (await database()).transaction(records, mode, { durability: 'strict' })
    return { transaction, store: transaction.objectStore(records) }
  }
  const read = async <T>(work: (store: IDBObjectStore) => IDBRequest<T>) => {
    const { transaction, store } = await begin('readonly')
    return new Promise<T>((resolve, reject) => {
      const request = work(store)
      // A large record can arrive after its transaction has ended.
      request.onsuccess = () => resolve(request.result)
      transaction.onabort = () => reject(transaction.error)
    })
  }
  const write = async (work: (store: IDBObjectStore) => unknown) => {
    const { transaction, store } = await begin('readwrite')
    return new Promise<void>((resolve, reject) => {
      try {
        work(store)
      } catch (error) {
        transaction.abort()
        throw error
      }
      // So the browser finishes it also when the page ends meanwhile.
      transaction.commit()
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error)
    })
  }

  return {
    get: (key) => read((store) => store.get(key)),
    set: (key, value) => write((store) => store.put(value, key)),
    setAll: (values) =>
      write((store) => {
        for (const [key, value] of values) value === undefined ? store.delete(key) : store.put(value, key)
      }),
    remove: (key) => write((store) => store.delete(key)),
    keys: async () => (await read((store) => store.getAllKeys())).map(String),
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
    setAll: async (values) => {
      for (const [key, value] of structuredClone(values))
        value === undefined ? kept.delete(key) : kept.set(key, value)
    },
    remove: async (key) => void kept.delete(key),
    keys: async () => [...kept.keys()],
  }
}
