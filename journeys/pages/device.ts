import * as doors from '../../src/platform/files/doors'
import { fileErrorCode } from '../../src/platform/files/FileError'
import { fileAddress } from '../../src/platform/files/fileAddress'
import { attachFiles, files } from '../../src/platform/files/files'
import { credentialStore } from '../../src/platform/storage/credentialStore'
import { browserKeyValueStore } from '../../src/platform/storage/keyValueStore'
import { claimDevice } from '../../src/platform/storage/singleTab'
import { connect } from '../../src/platform/worker/channel'

/** What the device offers, in a page without the application around it. */
const device = {
  ...doors,
  files,
  fileErrorCode,
  fileAddress,
  credentialStore,
  browserKeyValueStore,
  /** Claims the device and starts the worker that writes; a tab that loses it ends its worker. */
  async start(): Promise<string> {
    const claim = await claimDevice()
    const open = () => {
      const worker = new Worker(new URL('./device.worker.ts', import.meta.url), { type: 'module' })
      const channel = connect(worker)
      attachFiles(channel)
      claim.onLost(() => {
        worker.terminate()
        channel.end('Another tab has taken over')
        document.title = 'taken over'
      })
    }
    if (claim.state === 'held') open()
    device.takeOver = async () => {
      if (!(await claim.takeOver())) return false
      open()
      return true
    }
    return claim.state
  },
  takeOver: async () => false,
}
export type Device = typeof device
;(window as unknown as { device: Device }).device = device
