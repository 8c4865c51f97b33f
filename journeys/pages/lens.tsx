import { createRoot } from 'react-dom/client'
import { arStage } from '../../src/bridge/ar'
import { type ArState, ArView } from '../../src/bridge/EngineBridge'
import { lineLength } from '../../src/engine/geometry/lineLength'
import { openCamera } from '../../src/platform/camera'

const told: ArState[] = []

/** The camera's picture on a page of its own. */
const lens = {
  told,
  openCamera,
  open() {
    document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
    document.body.innerHTML = '<div id="root" style="position:fixed;inset:0"></div>'
    createRoot(document.getElementById('root')!).render(<ArView onAr={(state) => told.push(state)} />)
  },
  async fix(lon: number, lat: number) {
    ;(await arStage()).session!.fix({ lon, lat })
  },
  /** The place in the middle of the screen, once what the phone does has been drawn. */
  async middle() {
    const { session } = await arStage()
    await new Promise<void>((drawn) => session!.onFrame(() => drawn()))
    const { lon, lat } = session!.toMap((await session!.pointAt(innerWidth / 2, innerHeight / 2))!)
    return [lon, lat]
  },
  metres: lineLength,
}
export type Lens = typeof lens
Object.assign(window, { lens })
