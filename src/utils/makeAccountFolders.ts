import { ConstPath } from '@/constants/ConstPath'
import { accountFolder } from './accountFolder'
import { FileTools } from './FileTools'

/** Makes the folders of an account where they are missing. False: at least one is still missing. */
export async function makeAccountFolders(userName: string): Promise<boolean> {
  const folders = Object.values(ConstPath.RelativePath).map((path) => accountFolder(userName) + path)
  const made = await Promise.all(folders.map((folder) => FileTools.createDirectory(folder)))
  return made.every(Boolean)
}
