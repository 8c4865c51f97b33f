import { createRoot } from 'react-dom/client'
import { claimDevice } from '@/platform/storage/singleTab'
import { OtherTab } from './OtherTab'

const root = createRoot(document.getElementById('root')!)
const device = await claimDevice()

/** The settings are read when the application's code loads, so that waits until no other tab changes them. */
async function begin(): Promise<void> {
  const { startApplication } = await import('./startApplication')
  startApplication(root, device)
}

if (device.state === 'held') await begin()
else root.render(<OtherTab device={device} onTaken={begin} />)
