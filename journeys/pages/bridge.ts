/*
 * Offers the engine bridge to a bare page, together with the files and some helpers that mount its
 * views or look into storage. The map and camera helpers put a full-screen frame into the
 * document, render a view there and settle when that view calls back. Apart from these, `film`
 * records a short clip from a canvas, and `storedRecords` turns the contents of IndexedDB into one
 * searchable text.
 */
import { createElement } from 'react'
import { createRoot } from 'react-dom/client'
import * as EngineBridge from '../../src/bridge/EngineBridge'
import { files } from '../../src/platform/files/files'

/** A film of a moment. */
async function film(): Promise<Blob> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 64, height: 48 })
  const pen = canvas.getContext('2d')!
  const recorder = new MediaRecorder(canvas.captureStream(30), { mimeType: 'video/webm' })
  // The handler is set before recording starts. As `start` is given no time slice, the data
  // arrives in one piece after `stop`, and the first event is the whole film.
  const taken = new Promise<Blob>((resolve) => {
    recorder.ondataavailable = ({ data }) => resolve(data)
  })
  recorder.start()
  // Red climbs by 8 a frame, from 0 to 232, so the pictures differ. Waiting for an animation frame
  // gives the stream a chance to take each one.
  for (let frame = 0; frame < 30; frame++) {
    pen.fillStyle = `rgb(${frame * 8} 0 0)`
    pen.fillRect(0, 0, 64, 48)
    await new Promise(requestAnimationFrame)
  }
  recorder.stop()
  return taken
}

const { OVMeasureView, OVARVideoView } = EngineBridge
const cameras = { OVMeasureView, OVARVideoView }

/** A page that hosts the map as screens do and speaks to nothing but the bridge. */
const bridge = {
  ...EngineBridge,
  files,
  film,
  /** Puts a camera's picture over the page. Settles when it is there. */
  async showCamera(view: keyof typeof cameras) {
    const frame = document.body.appendChild(document.createElement('div'))
    Object.assign(frame.style, { position: 'fixed', inset: '0', display: 'flex' })
    const root = createRoot(frame)
    let handle: EngineBridge.MeasureViewHandle | null = null
    await new Promise((onAr) => {
      const ref = (next: typeof handle) => {
        handle = next
      }
      // Only the measuring view gets the ref, so `handle` is null for the video view.
      const measuring = view === 'OVMeasureView' ? { ref } : {}
      root.render(createElement(cameras[view] as typeof cameras.OVMeasureView, { ...measuring, onAr }))
    })
    // `close` unmounts the view but leaves the empty frame in the document; the caller gets the
    // frame as well and can remove it.
    return { frame, handle: handle!, close: () => root.unmount() }
  },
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
        // The second request is made after the first has answered. The transaction is still open
        // then, because the await resumes inside the success event; waiting for anything else in
        // between would let it end.
        all.push(await answer(records.getAllKeys()), await answer(records.getAll()))
      }
      database.close()
    }
    // JSON would write an ArrayBuffer as an empty object. Decoding it byte by byte keeps plain
    // text inside binary records findable.
    return JSON.stringify(all, (_, value) =>
      value instanceof ArrayBuffer ? new TextDecoder('latin1').decode(value) : value,
    )
  },
}
export type Bridge = typeof bridge
;(window as unknown as { bridge: Bridge }).bridge = bridge
