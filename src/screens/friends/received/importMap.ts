import { me } from '@/conversation/currentUser'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { unpacked } from './unpacked'

/** Takes what an archive has of some kinds into the account. True when there was any. */
const importKinds =
  (...fileTypes: string[]) =>
  (archive: string) =>
    unpacked(archive, async (folder) => {
      let isImported = false
      for (const item of await DataImportUtils.getExternalData(folder))
        if (fileTypes.includes(item.fileType) && (await DataImportUtils.importExternalData(me(), item)))
          isImported = true
      return isImported
    })

export const importMap = importKinds('workspace')
/** Models, and marks in a datasource of their own. */
export const importOwn = importKinds('aimodel', 'datasource')
