import { contentServer } from '@/bridge/EngineBridge'
import { files } from '@/platform/files/files'
import { onlineService } from '@/platform/onlineService'
import { friendListNames as names } from './friendListNames.js'

const server = contentServer(`${onlineService}/web`)

const copies = async () => (await Promise.all(names.map(server.named))).flat()

/** The copy that all devices of the account share. Each operation rejects when the service can't be asked. */
export const onlineFriendList = {
  /** Its text, or nothing when there is none. `side` is a file for the way. */
  async read(side: string): Promise<string | undefined> {
    const [newest] = (await copies()).sort((a, b) => b.lastModfiedTime - a.lastModfiedTime)
    if (!newest) return undefined
    await server.download(newest.id, side, () => {})
    const text = await files.readText(side)
    await files.remove(side)
    return text
  },

  /** The old copy stands until the new one is complete. */
  async replace(file: string): Promise<void> {
    const old = await copies()
    await server.upload(file, names[0]!, 'FILE')
    for (const { id } of old) await server.removeData(id)
  },
}
