import type { Root } from 'react-dom/client'
import { setTileSettings, startFiles } from '@/bridge/engine'
import { mapTiles } from '@/constants/mapTiles'
import type { DeviceClaim } from '@/platform/storage/singleTab'
import { persistor, StoreProvider, store } from '@/store'
import { App } from './App'
import { onExit } from './exitApplication'
import { Restoring } from './Restoring'
import { followKeyboard } from './startUp/followKeyboard'

/** Why a page has ended the application: another tab has taken over, or the user has left it. */
type Ending = 'gave way' | 'exit'

const ending = 'ending'

/** How this page has just ended the application, if it has. It answers that once. */
export function lastEnding(): Ending | undefined {
  const answer = sessionStorage.getItem(ending) as Ending | null
  sessionStorage.removeItem(ending)
  return answer ?? undefined
}

/** How long, in ms, what is being written may take to end. A tab that takes over waits a little longer. */
const timeToFinish = 8000

/** Starts the application in a tab that holds the device. */
export function startApplication(root: Root, device: DeviceClaim): void {
  const files = startFiles()
  setTileSettings(mapTiles)
  followKeyboard()
  const stopKeeping = persistor.keepChanges()
  const end = async (why: Ending) => {
    await Promise.race([files.idle(), new Promise((late) => setTimeout(late, timeToFinish))])
    await stopKeeping()
    sessionStorage.setItem(ending, why)
    // The browser frees the device once it has closed this page, with all that it writes to, listens to and shows.
    location.reload()
    await new Promise(() => {})
  }
  device.onLost(() => end('gave way'))
  onExit(() => end('exit'))
  root.render(
    <StoreProvider store={store} persistor={persistor} restoring={<Restoring />}>
      <App />
    </StoreProvider>,
  )
}
