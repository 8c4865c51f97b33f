import type { FileEntry } from './DeviceFiles'
import { type FileErrorCode, fileErrorCode } from './FileError'
import { files } from './files'
import { extension, homeDirectory } from './path'

const mayGoWellLater: FileErrorCode[] = ['no-room', 'busy', 'no-answer', 'no-storage']

export interface ListedFile {
  name: string
  path: string
  /** As lists show it: "2027年01月31日  09:05:00". */
  mtime: string
  isDirectory: boolean
}

export interface ListFilter {
  /** One or several, joined by "," and without dots; none: any. */
  extension?: string
  /** "Directory" alone finds folders; without a type, files and folders. */
  type?: 'file' | 'Directory'
  /** Part of the name. */
  name?: string
  /** The name of a file to leave out. */
  exclued?: string
}

/** What can be done with any file of the device. Paths may be home-relative or absolute; flags say what really happened. */
export const fileOperations = {
  appendingHomeDirectory: async (relative = ''): Promise<string> => homeDirectory + relative,
  getHomeDirectory: async (): Promise<string> => homeDirectory,

  fileIsExist: (path: string): Promise<boolean> => isThere(path),
  fileIsExistInHomeDirectory: (relative: string): Promise<boolean> => isThere(relative),
  isDirectory: (path: string): Promise<boolean> => files.isDirectory(path),

  createDirectory: (path: string): Promise<boolean> => done('createDirectory', files.createFolder(path)),
  deleteFile: (path: string): Promise<boolean> => done('deleteFile', files.remove(path)),
  copyFile: (from: string, to: string, replace = false): Promise<boolean> =>
    done('copyFile', files.copy(from, to, replace)),
  copydir: (from: string, to: string): Promise<boolean> => done('copydir', files.copy(from, to, true)),

  readFile: (path: string): Promise<string> => files.readText(path),
  writeFile: (path: string, text: string): Promise<boolean> => done('writeFile', files.write(path, text)),

  zipFile: (source: string, zip: string): Promise<boolean> => done('zipFile', files.zip([source], zip)),
  /** What packing makes smaller by less than the share of `worth` goes in as it is. */
  zipFiles: (sources: string[], zip: string, worth?: number): Promise<boolean> =>
    done('zipFiles', files.zip(sources, zip, undefined, undefined, worth)),
  /**
   * False for an archive that is of no use: callers throw it away. What may go well another time, such as on a
   * device with more room, rejects. `onFailure` is told why it is of no use.
   */
  async unZipFile(zip: string, folder: string, onFailure?: (error: Error) => void): Promise<boolean> {
    try {
      await files.unzip(zip, folder)
      return true
    } catch (error) {
      const code = fileErrorCode(error)
      if (!code || mayGoWellLater.includes(code)) throw error
      onFailure?.(error as Error)
      return failed('unZipFile', error)
    }
  },

  async getDirectoryContent(folder: string): Promise<{ name: string; type: 'file' | 'directory' }[]> {
    const entries = await files.list(folder)
    return entries.map(({ name, isDirectory }) => ({ name, type: isDirectory ? 'directory' : 'file' }))
  },
  getPathList: async (folder: string): Promise<ListedFile[]> => (await entriesOf(folder)).map(listed),
  async getPathListByFilter(folder: string, filter: ListFilter = {}): Promise<ListedFile[]> {
    const endings = endingsOf(filter.extension)
    const isWanted = ({ name, isDirectory }: FileEntry) => {
      if (name === filter.exclued || !name.includes(filter.name ?? '')) return false
      if (isDirectory) return filter.type !== 'file'
      return endings.length > 0 ? endings.includes(extension(name)) : filter.type !== 'Directory'
    }
    return (await entriesOf(folder)).filter(isWanted).map(listed)
  },
}

/** Nothing can be there under a name that is no name. */
async function isThere(path: string): Promise<boolean> {
  return files.exists(path).catch((error) => {
    if (fileErrorCode(error) !== 'bad-name') throw error
    return false
  })
}

export async function done(operation: string, work: Promise<unknown>): Promise<boolean> {
  try {
    await work
    return true
  } catch (error) {
    return failed(operation, error)
  }
}

function failed(operation: string, error: unknown): false {
  console.warn(`${operation}: ${error instanceof Error ? error.message : error}`)
  return false
}

/** What a folder holds; nothing when it isn't there. */
export async function entriesOf(folder: string): Promise<FileEntry[]> {
  return (await files.isDirectory(folder)) ? files.list(folder) : []
}

export function endingsOf(extensions = ''): string[] {
  return extensions
    .split(',')
    .map((ending) => ending.trim().toLowerCase())
    .filter(Boolean)
}

export function listed({ name, path, mtime, isDirectory }: FileEntry): ListedFile {
  return { name, path, mtime: shownTime(new Date(mtime)), isDirectory }
}

function shownTime(time: Date): string {
  const [month, day, ...clock] = [
    time.getMonth() + 1,
    time.getDate(),
    time.getHours(),
    time.getMinutes(),
    time.getSeconds(),
  ].map((part) => String(part).padStart(2, '0'))
  return `${time.getFullYear()}年${month}月${day}日  ${clock.join(':')}`
}
