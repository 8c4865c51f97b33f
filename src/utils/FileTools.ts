import { ConstPath } from '@/constants/ConstPath'
import type { FileEntry } from '@/platform/files/DeviceFiles'
import { importFolder, onFilesHandedIn, onShared, takeInShared } from '@/platform/files/doors'
import {
  done,
  endingsOf,
  entriesOf,
  fileOperations,
  type ListedFile,
  listed,
} from '@/platform/files/fileOperations'
import { files } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { copyPackagedFiles } from '@/platform/files/packagedFiles'
import { cleanPath, extension, homeDirectory } from '@/platform/files/path'
import { accountFolder } from './accountFolder'

export type { ListedFile, ListFilter } from '@/platform/files/fileOperations'

const workspaceExtensions = ['ovwu', 'oxwu', 'ovw', 'oxw']

interface Listener<T> {
  callback(value: T): void
}

/** The files of the device, for screens. Paths may be home-relative or absolute; flags say what really happened. */
export const FileTools = {
  ...fileOperations,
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
  getShareResult: ({ callback }: Listener<boolean>): void => void onShared(callback),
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

function bareName(name: string): string {
  return name.replace(/\.[^.]+$/, '')
}
