import { createElement } from 'react'
import { createRoot } from 'react-dom/client'
import * as EngineBridge from '../../src/bridge/EngineBridge'

/** A page that hosts the map as screens do and speaks to nothing but the bridge. */
const bridge = {
  ...EngineBridge,
  /** Settles when the map can be used. */
  showMap: () =>
    new Promise((resolve) => {
      document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
      const frame = document.createElement('div')
      Object.assign(frame.style, { position: 'fixed', inset: '0', display: 'flex' })
      document.body.append(frame)
      createRoot(frame).render(createElement(EngineBridge.OVMapView, { onGetInstance: resolve }))
    }),
  /** Everything in the browser's databases, as far as it can be read. */
  async storedRecords(): Promise<string> {
    const answer = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => {
        request.onsuccess = () => resolve(request.result)
      })
    const all: unknown[] = []
    for (const { name } of await indexedDB.databases()) {
      const database = await answer(indexedDB.open(name!))
      for (const store of database.objectStoreNames) {
        const records = database.transaction(store).objectStore(store)
        all.push(await answer(records.getAllKeys()), await answer(records.getAll()))
      }
      database.close()
    }
    return JSON.stringify(all, (_, value) =>
      value instanceof ArrayBuffer ? new TextDecoder('latin1').decode(value) : value,
    )
  },
}
export type Bridge = typeof bridge
;(window as unknown as { bridge: Bridge }).bridge = bridge
