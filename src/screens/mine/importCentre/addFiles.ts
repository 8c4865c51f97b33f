import { takeIn } from '@/platform/files/doors'
import { FileError } from '@/platform/files/FileError'
import { extension } from '@/platform/files/path'
import { safeName } from '@/platform/files/safeName'
import { FileTools } from '@/utils/FileTools'

/**
 * Puts files from outside where imports are looked for, and answers the paths of what has come. Files of one name belong
 * together, so where one of their names is taken, all get a folder of their own. Archives are unpacked.
 */
export async function addFiles(chosen: File[], folder: string): Promise<string[]> {
  const added: string[] = []
  const isArchive = ({ name }: File) => extension(name) === 'zip'
  const plain = chosen.filter((file) => !isArchive(file))
  if (plain.length > 0) {
    const taken = new Set((await FileTools.getPathList(folder)).map(({ name }) => name))
    const isFree = plain.every(({ name }) => !taken.has(name))
    added.push(...(await takeIn(plain, isFree ? folder : await newFolder(folder, plain[0]!.name, taken))))
  }
  for (const archive of chosen.filter(isArchive)) {
    const taken = new Set((await FileTools.getPathList(folder)).map(({ name }) => name))
    const [path] = await takeIn([archive], folder)
    const target = await newFolder(folder, path!.slice(path!.lastIndexOf('/') + 1), taken)
    const isUnpacked = await FileTools.unZipFile(path!, target).finally(() => FileTools.deleteFile(path!))
    if (!isUnpacked) throw new FileError('damaged', `${archive.name} is of no use`)
    added.push(target)
  }
  return added
}

/** Path of a folder that isn't there yet, named after a file. */
async function newFolder(folder: string, fileName: string, taken: ReadonlySet<string>): Promise<string> {
  const name = safeName(fileName.replace(/(?<=.)\..*$/, ''))
  let free = name
  for (let number = 1; taken.has(free); number++) free = `${name}_${number}`
  return `${folder}/${free}`
}
