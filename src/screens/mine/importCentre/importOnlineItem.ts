import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { extension } from '@/platform/files/path'
import { store } from '@/store'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { Toast } from '@/utils/toast'
import type { Task } from './importItem'
import { onlineImport } from './onlineImport'

const importers: Record<string, typeof DataImportUtils.importSymbol> = {
  MARKERSYMBOL: DataImportUtils.importSymbol,
  LINESYMBOL: DataImportUtils.importSymbol,
  FILLSYMBOL: DataImportUtils.importSymbol,
  COLORSCHEME: DataImportUtils.importColor,
}

/**
 * Fetches a data item of the account's cloud and takes it into the account. All of it happens in a folder of its own: nothing
 * that was there before is touched.
 */
export const importOnlineItem = (online: OnlineDataItem): Promise<void> =>
  onlineImport(online, async ({ user, folder, fetch, take }) => {
    const { id, fileName, type } = online
    Toast.show(words().Prompt.IMPORTING_DATA)
    const filePath = await fetch()
    if (!filePath) return
    const item = { directory: folder, fileName, filePath, fileType: 'online', id }
    await take(item, async (...asked) => {
      if (extension(fileName) === 'zip') {
        await files.unzip(filePath, `${folder}/content`)
        return importAll(`${folder}/content`, asked)
      }
      const importer = Object.hasOwn(importers, type) && importers[type]
      return importer ? importer(user, item, asked[0]) : importAll(folder, asked)
    })
  })

/** True when at least one of the things in it came in. */
async function importAll(folder: string, asked: Parameters<Task['work']>): Promise<boolean> {
  const found = await DataImportUtils.getExternalData(folder)
  if (found.length === 0) throw Object.assign(new Error('Nothing to import'), { name: 'OfNoUse' })
  const { currentUser } = store.getState().user
  const [, signal] = asked
  let isAnyIn = false
  for (const item of found) {
    if (signal.aborted) break
    if (await DataImportUtils.importExternalData(currentUser, item, ...asked)) isAnyIn = true
  }
  return isAnyIn
}
