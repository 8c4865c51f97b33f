import { ConstPath } from '@/constants/ConstPath'
import { extension } from '@/platform/files/path'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'

/** Files that make sense only together, by the ending of the one that is named. */
const companions: Record<string, string[]> = { shp: ['shp', 'shx', 'dbf', 'prj', 'cpg'], mif: ['mif', 'mid'] }

/** One file for the user to keep: an export of several files that belong together is packed. */
export async function fileForDevice(userName: string | undefined, path: string): Promise<string> {
  const endings = companions[extension(path)]
  if (!endings) return path
  const stem = path.replace(/\.[^.]*$/, '')
  const parts: string[] = []
  for (const ending of endings)
    if (await FileTools.fileIsExist(`${stem}.${ending}`)) parts.push(`${stem}.${ending}`)
  const name = stem.slice(stem.lastIndexOf('/') + 1)
  const archive = `${accountFolder(userName)}${ConstPath.RelativePath.Temp}${name}.zip`
  if (await FileTools.fileIsExist(archive)) await FileTools.deleteFile(archive)
  if (!(await FileTools.zipFiles(parts, archive))) throw new Error(`${path} can't be packed`)
  return archive
}
