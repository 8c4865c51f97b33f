import { extension, lastName } from '@/platform/files/path'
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
 * One file for the user to keep. An export of several files that belong together is only packed when it is asked for;
 * `drop` takes such an archive away again, else it goes at the next start.
 */
export interface FileForDevice {
  name: string
  write(): Promise<string>
  drop(): Promise<void>
}

export async function fileForDevice(path: string): Promise<FileForDevice> {
  const stem = path.replace(/\.[^.]*$/, '')
  const parts: string[] = []
  for (const ending of companions[extension(path)] ?? [])
    if (await FileTools.fileIsExist(`${stem}.${ending}`)) parts.push(`${stem}.${ending}`)
  // What the user has exported stays, of course.
  if (parts.length < 2) return { name: lastName(path), write: async () => path, drop: async () => {} }
  const folder = `${unfinishedFolder}/device-${crypto.randomUUID()}`
  const name = `${lastName(stem)}.zip`
  return {
    name,
    async write() {
      if (!(await FileTools.zipFiles(parts, `${folder}/${name}`, worthWaiting)))
        throw new Error(`${path} can't be packed`)
      return `${folder}/${name}`
    },
    async drop() {
      await FileTools.deleteFile(folder)
    },
  }
}
