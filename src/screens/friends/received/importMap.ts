import { me } from '@/conversation/currentUser'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { unpacked } from './unpacked'

/** Takes what an archive has of one kind into the account. True when there was any. */
const importKind = (fileType: string) => (archive: string) =>
  unpacked(archive, async (folder) => {
    let isImported = false
    for (const item of await DataImportUtils.getExternalData(folder))
      if (item.fileType === fileType && (await DataImportUtils.importExternalData(me(), item)))
        isImported = true
    return isImported
  })

export const importMap = importKind('workspace')
export const importModel = importKind('aimodel')
