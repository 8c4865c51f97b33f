import type { HttpRequest } from '../http'
import { FileError } from './FileError'
import { files } from './files'

/** Brings a file from the network to the device. It appears when it is complete; progress is in whole percent. */
export async function downloadTo(
  path: string,
  address: string,
  onProgress: (percent: number) => void,
  { signal, ...request }: HttpRequest = {},
): Promise<void> {
  let last = 0
  const onReceived = (received: number, total?: number) => {
    const percent = total ? Math.floor((received / total) * 99) : 0
    if (percent > last) onProgress(percent)
    last = percent
  }
  const isThere = await files.download(path, address, request, onReceived, signal)
  if (!isThere) throw new FileError('not-found', `There is no ${address.split('?')[0]}`)
  onProgress(100)
}
