import type { Root } from 'react-dom/client'
import { engine } from '@/bridge/engine'
import type { DeviceClaim } from '@/platform/storage/singleTab'
import { persistor, StoreProvider, store } from '@/store'
import { App } from './App'
import { EndPage } from './EndPage'
import { onExit } from './exitApplication'

/** Starts the application in a tab that holds the device. */
export function startApplication(root: Root, device: DeviceClaim): void {
  void engine()
  const stopKeeping = persistor.keepChanges()
  device.onLost(async () => {
    await stopKeeping()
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
    <StoreProvider store={store} persistor={persistor}>
      <App />
    </StoreProvider>,
  )
}
