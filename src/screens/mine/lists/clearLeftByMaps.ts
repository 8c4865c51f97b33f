import { ConstPath } from '@/constants/ConstPath'
import { files } from '@/platform/files/files'
import { extension } from '@/platform/files/path'
import { sameBytes } from '@/platform/files/sameBytes'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { titleOf } from '../list/MyData'
import { deleteBesideMap } from './deleteMap'

/**
 * Clears what maps have left: those that were deleted as the device died, and symbols as every new map gets them, whose
 * map was never saved, or deleted by an earlier version. With these a map looks as it does without any of its own.
 */
export async function clearLeftByMaps(): Promise<boolean> {
  const account = accountFolder(store.getState().user.currentUser.userName)
  const filesIn = (folder: string) => FileTools.getPathListByFilter(account + folder, { type: 'file' })
  const maps = await filesIn(ConstPath.RelativePath.Map)
  const saved = new Set(
    maps.filter(({ name }) => extension(name) === 'xml').map(({ name }) => titleOf({ name })),
  )
  for (const { name, path } of await filesIn(ConstPath.RelativePath.Symbol)) {
    if (saved.has(titleOf({ name }))) continue
    const usual = `${account}${ConstPath.RelativeFilePath.DefaultWorkspaceDir}Workspace.${extension(name)}`
    const isUsual = (await FileTools.fileIsExist(usual)) && (await sameBytes(files, path, usual))
    if (isUsual) await FileTools.deleteFile(path)
  }

  for (const { name, path } of maps) {
    if (extension(name) !== 'exp' || saved.has(titleOf({ name }))) continue
    const map = path.replace(/exp$/i, 'xml')
    // One that was only on its way, from an import or a first save, has come meanwhile.
    if (!(await FileTools.fileIsExist(map))) await deleteBesideMap(map)
  }
  return true
}
