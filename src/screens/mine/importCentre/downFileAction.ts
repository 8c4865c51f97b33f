import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { plainName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { fetchFromCloud, isFetching, store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { cloudOf } from '@/utils/cloudOf'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { Toast } from '@/utils/toast'
import { showOutcome, whyNotImported } from '@/utils/whyFailed'
import { run, type Task, whenIdle } from './importItem'

/**
 * Fetches an archive of the account's cloud into a folder of its own among the external data, where it stays, and takes in
 * what maps are made of. The user hears of each thing how it went.
 */
export async function downFileAction({ id, fileName }: OnlineDataItem): Promise<void> {
  const { Prompt } = words()
  const { currentUser } = store.getState().user
  const cloud = cloudOf(currentUser)
  if (!cloud) return
  if (isFetching(id)) return Toast.show(Prompt.IMPORTING_DATA)
  const side = `${unfinishedFolder}/cloud-${crypto.randomUUID()}`
  try {
    const home = accountFolder(currentUser.userName) + ConstPath.RelativeFilePath.ExternalData
    const name = plainName(fileName)
    const fetched = fetchFromCloud(id, (onProgress, signal) =>
      cloud.download(id, `${side}/archive`, onProgress, signal),
    )
    if (!(await store.dispatch(fetched))) return
    await files.unzip(`${side}/archive`, `${side}/content`)
    const folder = `${home}/${await files.freeName(home, name)}`
    await files.move(`${side}/content`, folder)
    for (const item of await _setFilterDatas(folder)) {
      await whenIdle()
      const work: Task['work'] = (...asked) => DataImportUtils.importExternalData(currentUser, item, ...asked)
      await run([{ item, work }])
    }
  } catch (error) {
    console.warn(`${fileName} can't be fetched: ${error}`)
    showOutcome(Prompt.FAILED_TO_IMPORT, whyNotImported(error))
  } finally {
    if (await files.exists(side)) await files.remove(side)
  }
}

/** Every plot library, and of each folder one workspace, or else one datasource. */
export async function _setFilterDatas(folder: string): Promise<ExternalDataItem[]> {
  const found = await DataImportUtils.getExternalData(folder)
  const bestOf = (directory: string) => {
    const beside = found.filter((item) => item.directory === directory)
    return ['workspace3d', 'workspace', 'datasource'].flatMap((kind) =>
      beside.filter(({ fileType }) => fileType === kind),
    )[0]
  }
  return found.filter(
    ({ fileType, directory, filePath }) =>
      fileType === 'plotting' || bestOf(directory)?.filePath === filePath,
  )
}
