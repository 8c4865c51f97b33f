import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { files } from '@/platform/files/files'
import { lastName } from '@/platform/files/path'
import { accountFolder } from '@/utils/accountFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { onlineImport } from './onlineImport'

/**
 * Fetches an archive of the account's cloud into a folder of its own among the external data, where it stays, and takes in
 * what maps are made of. The user hears of each thing how it went.
 */
export const downFileAction = (online: OnlineDataItem): Promise<void> =>
  onlineImport(online, async ({ user, fetch, take }) => {
    const archive = await fetch()
    if (!archive) return
    const content = `${archive}-content`
    await files.unzip(archive, content)
    const home = accountFolder(user.userName) + ConstPath.RelativeFilePath.ExternalData
    const folder = `${home}/${await files.freeName(home, lastName(archive))}`
    await files.move(content, folder)
    for (const item of await _setFilterDatas(folder))
      await take(item, (...asked) => DataImportUtils.importExternalData(user, item, ...asked))
  })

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
