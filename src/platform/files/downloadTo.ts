import { type HttpRequest, http } from '../http'
import { writeAnswer } from './writeAnswer'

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
  await writeAnswer(path, answer)
  onProgress(100)
}
