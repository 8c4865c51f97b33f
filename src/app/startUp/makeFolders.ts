import { ConstPath } from '@/constants/ConstPath'
import { FileTools } from '@/utils/FileTools'

const pathsIn = (table: object) => Object.values(table).filter((path) => typeof path === 'string')

/** Makes the folders of the application and those of the guest, where they are missing. */
export async function makeFolders(): Promise<boolean> {
  const own = pathsIn(ConstPath)
  const guests = pathsIn(ConstPath.RelativePath).map((path) => ConstPath.CustomerPath + path)
  const made = await Promise.all([...own, ...guests].map((path) => FileTools.createDirectory(path)))
  return made.every(Boolean)
}
