import { ConstPath } from '@/constants/ConstPath'
import { guest } from '@/constants/guest'
import { FileTools } from '@/utils/FileTools'
import { makeAccountFolders } from '@/utils/makeAccountFolders'

/** Makes the folders of the application and those of the guest, where they are missing. */
export async function makeFolders(): Promise<boolean> {
  const own = Object.values(ConstPath).filter((path) => typeof path === 'string')
  const made = await Promise.all(own.map((path) => FileTools.createDirectory(path)))
  return (await makeAccountFolders(guest.userName)) && made.every(Boolean)
}
