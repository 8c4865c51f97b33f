import { createRoot } from 'react-dom/client'
import { tellStarted } from '@/platform/loadedScripts'
import { claimDevice } from '@/platform/storage/singleTab'
import { CannotStart } from './CannotStart'
import { EndPage } from './EndPage'
import { OtherTab } from './OtherTab'
import { lastEnding, startApplication } from './startApplication'
import { ignoreStrayTaps } from './strayTap'

const root = createRoot(document.getElementById('root')!)

ignoreStrayTaps()

async function begin(): Promise<void> {
  const ending = lastEnding()
  if (ending === 'exit') {
    root.render(<EndPage />)
    tellStarted()
    // A window of the application's own closes; a browser keeps its tabs.
    return close()
  }
  // A tab that another one has just taken over from must not take the device back while that one loads.
  const device = ending ? undefined : await claimDevice()
  if (device?.state === 'held') return startApplication(root, device)
  root.render(<OtherTab takeOver={async () => (device ?? (await claimDevice())).takeOver()} />)
  tellStarted()
}

begin().catch((error) => {
  console.error(`Quorvi can't start: ${error}`)
  // To a browser that is too old, the page has said so by itself.
  if (document.querySelector('.too-old')) return
  root.render(<CannotStart reason={isSecureContext ? 'NO_STORAGE' : 'INSECURE_ADDRESS'} />)
})
