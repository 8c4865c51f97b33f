import { ConstPath } from '@/constants/ConstPath'
import type { FileEntry } from '@/platform/files/DeviceFiles'
import { importFolder, onFilesHandedIn, onShared, takeInShared } from '@/platform/files/doors'
import { type FileErrorCode, fileErrorCode } from '@/platform/files/FileError'
import { files } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { copyPackagedFiles } from '@/platform/files/packagedFiles'
import { cleanPath, extension, homeDirectory } from '@/platform/files/path'
import { accountFolder } from './accountFolder'

const mayGoWellLater: FileErrorCode[] = ['no-room', 'busy', 'no-answer', 'no-storage']
const workspaceExtensions = ['ovwu', 'oxwu', 'ovw', 'oxw']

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

interface Listener<T> {
  callback(value: T): void
}

/** The files of the device, for screens. Paths may be home-relative or absolute; flags say what really happened. */
export const FileTools = {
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
  zipFiles: (sources: string[], zip: string): Promise<boolean> => done('zipFiles', files.zip(sources, zip)),
  /**
   * False for an archive that is of no use: callers throw it away. What may go well another time, such as on a
   * device with more room, rejects.
   */
  async unZipFile(zip: string, folder: string): Promise<boolean> {
    try {
      await files.unzip(zip, folder)
      return true
    } catch (error) {
      const code = fileErrorCode(error)
      if (!code || mayGoWellLater.includes(code)) throw error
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
  async getPathListByFilterDeep(folder: string, extensions: string): Promise<ListedFile[]> {
    const endings = endingsOf(extensions)
    const found = await filesBelow(folder)
    return found.filter(({ name }) => endings.includes(extension(name))).map(listed)
  },
  /** The workspace files in a folder and below, the uppermost first: archives often bring a folder of their own. */
  async getFilterFiles(folder: string): Promise<{ filePath: string }[]> {
    return (await workspacesBelow(folder)).map(({ path }) => ({ filePath: homeDirectory + path }))
  },

  /** The saved maps of a folder. One that was made with a collection template is a template map. */
  async getMaps(folder: string): Promise<(ListedFile & { isTemplate: boolean })[]> {
    const maps = (await entriesOf(folder)).filter(({ name }) => extension(name) === 'xml')
    return Promise.all(maps.map(async (map) => ({ ...listed(map), isTemplate: await hasTemplate(map.path) })))
  },
  async getAvailableMapName(folder: string, wanted: string): Promise<string> {
    const maps = (await entriesOf(folder)).filter(({ name }) => extension(name) === 'xml')
    return freeName(
      wanted,
      maps.map(({ name }) => bareName(name)),
    )
  },

  /** Only a native system has "content://" addresses; files that users pick here are taken in through the doors. */
  async getContentAbsolutePathAndroid(address: string): Promise<string> {
    if (/^content:/i.test(address))
      throw new Error('getContentAbsolutePathAndroid: a browser has no such addresses')
    return homeDirectory + cleanPath(address)
  },

  /** Puts the packaged data into the account's folder where it is missing. */
  initUserDefaultData: (userName: string): Promise<boolean> =>
    done('initUserDefaultData', copyPackagedFiles(accountFolder(userName), 'first')),
  /** Quick once they are there. */
  initPlotLibraries: (userName: string): Promise<boolean> =>
    done('initPlotLibraries', copyPackagedFiles(accountFolder(userName), 'plots')),

  /** True while data from outside waits in the import folder. */
  async getImportState(): Promise<true | null> {
    await takeInShared()
    return (await entriesOf(importFolder)).length > 0 ? true : null
  },
  addImportExternalData: ({ callback }: Listener<boolean>): void =>
    onFilesHandedIn((paths) => callback(paths.length > 0)),
  getShareResult: ({ callback }: Listener<boolean>): void => onShared(callback),
}

export const NativeMethod = {
  /** The template workspaces of an account for a module such as "Collection". */
  async getTemplates(userName: string, module: string): Promise<{ name: string; path: string }[]> {
    const found = await workspacesBelow(
      `${accountFolder(userName)}${ConstPath.RelativePath.Template}${module}`,
    )
    return found.map(({ name, path }) => ({ name: bareName(name), path }))
  },
}

/** Nothing can be there under a name that is no name. */
async function isThere(path: string): Promise<boolean> {
  return files.exists(path).catch((error) => {
    if (fileErrorCode(error) !== 'bad-name') throw error
    return false
  })
}

async function done(operation: string, work: Promise<unknown>): Promise<boolean> {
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
async function entriesOf(folder: string): Promise<FileEntry[]> {
  return (await files.isDirectory(folder)) ? files.list(folder) : []
}

async function filesBelow(folder: string): Promise<FileEntry[]> {
  const entries = (await files.isDirectory(folder)) ? await files.listDeep(folder) : []
  return entries.filter(({ isDirectory }) => !isDirectory)
}

async function workspacesBelow(folder: string): Promise<FileEntry[]> {
  const depth = ({ path }: FileEntry) => path.split('/').length
  const found = await filesBelow(folder)
  return found
    .filter(({ name }) => workspaceExtensions.includes(extension(name)))
    .sort((a, b) => depth(a) - depth(b))
}

/** A map's companion file names its template. A damaged companion names none. */
async function hasTemplate(mapPath: string): Promise<boolean> {
  const companion = mapPath.replace(/\.[^.]+$/, '.exp')
  if (!(await files.exists(companion))) return false
  try {
    return Boolean(JSON.parse(await files.readText(companion))?.Template)
  } catch {
    return false
  }
}

function endingsOf(extensions = ''): string[] {
  return extensions
    .split(',')
    .map((ending) => ending.trim().toLowerCase())
    .filter(Boolean)
}

function bareName(name: string): string {
  return name.replace(/\.[^.]+$/, '')
}

function listed({ name, path, mtime, isDirectory }: FileEntry): ListedFile {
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
