import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { unpacked } from './unpacked'

/** Takes the maps of an archive into the account. True when there was one. */
export const importMap = (archive: string): Promise<boolean> =>
  unpacked(archive, async (folder) => {
    let isImported = false
    for (const item of await DataImportUtils.getExternalData(folder))
      if (item.fileType === 'workspace' && (await DataImportUtils.importWorkspace(item))) isImported = true
    return isImported
  })
