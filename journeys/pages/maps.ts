import { ConfigUtils, DatasetType, OMap } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { createMapView } from '../../src/engine/view/MapView'
import { files } from '../../src/platform/files/files'

/** The map service in a page without screens. */
const maps = {
  OMap,
  ConfigUtils,
  DatasetType,
  files,
  engine,
  /** Puts the map on the page, as the application's map view does. */
  async showView() {
    document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
    const element = document.createElement('div')
    Object.assign(element.style, { position: 'fixed', inset: '0' })
    document.body.append(element)
    const session = await engine()
    session.setView(createMapView(element, session.data, (alias) => session.path(alias)))
  },
}
export type Maps = typeof maps
;(window as unknown as { maps: Maps }).maps = maps
