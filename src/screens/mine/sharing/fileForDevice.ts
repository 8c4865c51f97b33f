import { extension, isInside, parentFolder } from '@/platform/files/path'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { FileTools } from '@/utils/FileTools'

/** Files that make sense only together, by the ending of the one that is named. */
const companions: Record<string, string[]> = {
  shp: ['shp', 'shx', 'dbf', 'prj', 'cpg'],
  mif: ['mif', 'mid'],
  // Some have the names of classes, or most of a large picture, in a file of their own.
  tif: ['tif', 'tif.aux.xml'],
  img: ['img', 'img.aux.xml', 'ige'],
}

/** Nobody waits for an archive on the device itself to get smaller by less than a third. */
const worthWaiting = 1 / 3

/**
 * One file for the user to keep: an export of several files that belong together is packed.
 * Such an archive goes with `dropFileForDevice`, or at the next start.
 */
export async function fileForDevice(path: string): Promise<string> {
  const endings = companions[extension(path)]
  if (!endings) return path
  const stem = path.replace(/\.[^.]*$/, '')
  const parts: string[] = []
  for (const ending of endings)
    if (await FileTools.fileIsExist(`${stem}.${ending}`)) parts.push(`${stem}.${ending}`)
  if (parts.length === 1) return path
  const name = stem.slice(stem.lastIndexOf('/') + 1)
  const archive = `${unfinishedFolder}/device-${crypto.randomUUID()}/${name}.zip`
  if (!(await FileTools.zipFiles(parts, archive, worthWaiting))) throw new Error(`${path} can't be packed`)
  return archive
}

/** What the user has exported stays, of course. */
export async function dropFileForDevice(file: string): Promise<void> {
  if (isInside(file, unfinishedFolder)) await FileTools.deleteFile(parentFolder(file))
}
