import type { Root } from 'react-dom/client'
import { setTileSettings, startFiles } from '@/bridge/engine'
import { mapTiles } from '@/constants/mapTiles'
import type { DeviceClaim } from '@/platform/storage/singleTab'
import { persistor, StoreProvider, store } from '@/store'
import { App } from './App'
import { EndPage } from './EndPage'
import { onExit } from './exitApplication'
import { Restoring } from './Restoring'
import { followKeyboard } from './startUp/followKeyboard'

const gaveWay = 'gave way'

/** Whether this tab has just ended because another one took over. It answers yes once. */
export function hasGivenWay(): boolean {
  const answer = sessionStorage.getItem(gaveWay) !== null
  sessionStorage.removeItem(gaveWay)
  return answer
}

/** Starts the application in a tab that holds the device. */
export function startApplication(root: Root, device: DeviceClaim): void {
  startFiles()
  setTileSettings(mapTiles)
  followKeyboard()
  const stopKeeping = persistor.keepChanges()
  device.onLost(async () => {
    await stopKeeping()
    sessionStorage.setItem(gaveWay, '')
    // The browser frees the device once it has closed this page with all that it writes to.
    location.reload()
    await new Promise(() => {})
  })
  onExit(async () => {
    await stopKeeping()
    root.render(<EndPage />)
    close()
  })
  root.render(
    <StoreProvider store={store} persistor={persistor} restoring={<Restoring />}>
      <App />
    </StoreProvider>,
  )
}
