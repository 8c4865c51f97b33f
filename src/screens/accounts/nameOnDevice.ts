import { ConstPath } from '@/constants/ConstPath'
import { guest } from '@/constants/guest'
import { freeName } from '@/platform/files/freeName'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools, type ListedFile } from '@/utils/FileTools'

/** Lies in the folder of each account and says whose it is. */
const markFile = 'Owner.json'

interface Mark {
  owner: string
  userName: string
}

/**
 * The name that an account has on this device, and its folder by it. Two servers may both know an "anna", and neither
 * ever opens the other's files. Whoever was here before finds their folder again, by whichever of their names they come.
 */
export async function nameOnDevice(wanted: string, owner: string): Promise<string> {
  const folders = await FileTools.getPathList(ConstPath.UserPath2)
  const marks = (await Promise.all(folders.map(readMark))).flat()
  const own = marks.find((mark) => mark.owner === owner)
  if (own) return own.userName
  const userName = freeName(wanted, [guest.userName, ...marks.map((mark) => mark.userName)])
  await FileTools.writeFile(accountFolder(userName) + markFile, JSON.stringify({ owner, userName }))
  return userName
}

/** A folder whose mark can't be read is somebody's all the same. */
async function readMark({ name, path }: ListedFile): Promise<Mark[]> {
  const file = `${path}/${markFile}`
  if (!(await FileTools.fileIsExist(file))) return []
  try {
    return [JSON.parse(await FileTools.readFile(file)) as Mark]
  } catch (error) {
    console.warn(`It can't be read whose folder ${name} is: ${error}`)
    return [{ owner: '', userName: name }]
  }
}
