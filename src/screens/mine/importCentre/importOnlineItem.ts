import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { extension } from '@/platform/files/path'
import { removeOnceFree } from '@/platform/files/removeOnceFree'
import { plainName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { fetchFromCloud, isFetching, store } from '@/store'
import { cloudOf } from '@/utils/cloudOf'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { Toast } from '@/utils/toast'
import { showOutcome, whyNotImported } from '@/utils/whyFailed'
import { run, type Task, whenIdle } from './importItem'

const importers: Record<string, typeof DataImportUtils.importSymbol> = {
  MARKERSYMBOL: DataImportUtils.importSymbol,
  LINESYMBOL: DataImportUtils.importSymbol,
  FILLSYMBOL: DataImportUtils.importSymbol,
  COLORSCHEME: DataImportUtils.importColor,
}

/**
 * Fetches a data item of the account's cloud and takes it into the account, whatever page is open. All of it happens in a
 * folder of its own: nothing that was there before is touched.
 */
export async function importOnlineItem({ id, fileName, type }: OnlineDataItem): Promise<void> {
  const { Prompt } = words()
  const { currentUser } = store.getState().user
  const cloud = cloudOf(currentUser)
  if (!cloud) return
  if (isFetching(id)) return Toast.show(Prompt.IMPORTING_DATA)
  const folder = `${unfinishedFolder}/cloud-${crypto.randomUUID()}`
  try {
    const filePath = `${folder}/${plainName(fileName)}`
    Toast.show(Prompt.IMPORTING_DATA)
    const fetched = fetchFromCloud(id, (onProgress, signal) =>
      cloud.download(id, filePath, onProgress, signal),
    )
    if (!(await store.dispatch(fetched))) return
    await whenIdle()
    const item = { directory: folder, fileName, filePath, fileType: 'online', id }
    const work: Task['work'] = async (onFailure, signal) => {
      if (store.getState().user.currentUser.userName !== currentUser.userName)
        throw new Error('Somebody else has logged in meanwhile')
      if (extension(fileName) === 'zip')
        return importArchive(filePath, `${folder}/content`, onFailure, signal)
      const take = Object.hasOwn(importers, type) && importers[type]
      if (!take) throw Object.assign(new Error(`Nobody imports ${type}`), { name: 'OfNoUse' })
      return take(currentUser, item, onFailure)
    }
    await run([{ item, work }])
  } catch (error) {
    console.warn(`${fileName} can't be fetched: ${error}`)
    showOutcome(Prompt.FAILED_TO_IMPORT, whyNotImported(error))
  } finally {
    void removeOnceFree(files, folder)
  }
}

/** True when at least one of the things in it came in. */
async function importArchive(
  archive: string,
  folder: string,
  onFailure: (error: Error) => void,
  signal: AbortSignal,
): Promise<boolean> {
  await files.unzip(archive, folder)
  const found = await DataImportUtils.getExternalData(folder)
  if (found.length === 0) throw Object.assign(new Error('Nothing to import'), { name: 'OfNoUse' })
  const { currentUser } = store.getState().user
  let isAnyIn = false
  for (const item of found) {
    if (signal.aborted) break
    if (await DataImportUtils.importExternalData(currentUser, item, onFailure, signal)) isAnyIn = true
  }
  return isAnyIn
}
