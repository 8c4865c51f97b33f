import { OMap } from '@/bridge/EngineBridge'
import { files } from '@/platform/files/files'
import { extension } from '@/platform/files/path'
import { unpacked } from './unpacked'

/** Puts the layers that an archive describes on top of the open map. True when there was one. */
export const importLayer = (archive: string): Promise<boolean> =>
  unpacked(archive, async (folder) => {
    let isImported = false
    for (const { path } of await files.listDeep(folder))
      if (extension(path) === 'xml' && (await OMap.insertXMLLayer(0, await files.readText(path))))
        isImported = true
    return isImported
  })
