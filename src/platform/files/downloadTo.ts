import { type HttpRequest, http } from '../http'
import { files } from './files'

/** Brings a file from the network to the device. It appears when it is complete; progress is in whole percent. */
export async function downloadTo(
  path: string,
  address: string,
  onProgress: (percent: number) => void,
  request?: HttpRequest,
): Promise<void> {
  const answer = await http.send(address, {
    ...request,
    onReceived: (bytes, total) => onProgress(total ? Math.floor((bytes / total) * 99) : 0),
  })
  if (!answer.ok || !answer.body) throw new Error(`${address} answers ${answer.status}`)
  const id = await files.beginWrite(path)
  try {
    for await (const block of answer.body) await files.writeBlock(id, block)
    await files.endWrite(id)
  } finally {
    await files.cancelWrite(id)
  }
  onProgress(100)
}
