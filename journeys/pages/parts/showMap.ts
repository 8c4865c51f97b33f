import { engine } from '../../../src/bridge/engine'
import { createDrawnMap } from '../../../src/engine/view/DrawnMap'

/** Puts the map on an empty page, as the application's map view does. */
export async function showMap(): Promise<void> {
  document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
  const element = document.createElement('div')
  Object.assign(element.style, { position: 'fixed', inset: '0' })
  document.body.append(element)
  const session = await engine()
  session.setView(createDrawnMap(element, session.data, (alias) => session.path(alias)))
}
