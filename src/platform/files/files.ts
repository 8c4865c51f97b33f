import type { Channel, Remote } from '../worker/channel'
import type { DeviceFiles } from './DeviceFiles'

/** What the worker that owns the files offers under the name "files". */
export type FileService = Remote<Omit<DeviceFiles, 'guard'>>

let attach: (service: FileService) => void
const attached = new Promise<FileService>((resolve) => {
  attach = resolve
})

/**
 * Tells once the way to the worker that owns the files. Calls made earlier have waited for it. The browser is
 * asked to keep the files also when the device runs short of room.
 */
export function attachFiles(channel: Channel): void {
  void globalThis.navigator?.storage?.persist?.()
  attach(channel.service<Omit<DeviceFiles, 'guard'>>('files'))
}

/** The device's files, as the page sees them. */
export const files = new Proxy({} as FileService, {
  get: (_, method) =>
    // A proxy that answered to `then` would be taken for a promise.
    method === 'then'
      ? undefined
      : async (...args: unknown[]) => {
          const service = (await attached) as unknown as Record<
            string | symbol,
            (...args: unknown[]) => unknown
          >
          return service[method]!(...args)
        },
})
