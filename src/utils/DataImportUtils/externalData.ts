import { OMap, OScene } from '@/bridge/EngineBridge'
import { extension, isInside } from '@/platform/files/path'
import { FileTools } from '../FileTools'
import { isTakenHere } from './kindsTaken'

/** What a workspace file holds, as the engine tells it. */
export interface WorkspaceContent {
  maps: string[]
  scenes: string[]
  datasources: { server: string }[]
}

/** One thing in a folder that can be imported. */
export interface ExternalDataItem {
  directory: string
  fileName: string
  filePath: string
  fileType: string
  /** Full paths of the files that travel with it. */
  relatedFiles?: string[]
  wsInfo?: WorkspaceContent
}

interface Entry {
  name: string
  path: string
  /** Of a folder: what it holds. */
  content?: Entry[]
  /** Of a workspace file that was looked into. */
  wsInfo?: WorkspaceContent
  /** It is an item, belongs to one, or is left out. */
  isTaken: boolean
}

interface Folder extends Entry {
  content: Entry[]
}

interface Scan {
  root: string
  /** Paths left out wherever the walk meets them. */
  excluded: string[]
}

/** Takes a file of its kind, with those beside it that belong to it, and answers the item that it is. */
type Pass = (file: Entry, folder: Folder, scan: Scan) => Promise<ExternalDataItem | undefined>

const workspaceEndings = ['ovwu', 'oxwu', 'oxw', 'ovw']
const stem = (name: string) => name.replace(/\.[^.]*$/, '')

/** Beside a file: those of the same name with other endings. */
const sameName =
  (...endings: string[]) =>
  (file: Entry, other: Entry) =>
    endings.includes(extension(other.name)) && stem(other.name) === stem(file.name)

/** Single files by kind, in the order in which they are tried, and which others belong to them. */
const kinds: [fileType: string, endings: string[], belongs?: (file: Entry, other: Entry) => boolean][] = [
  ['datasource', ['pqb'], sameName('pqd')],
  ['datasource', ['gpkg'], sameName('gpkg-wal')],
  ['oci', ['oci'], () => false],
  ['tif', ['tif', 'tiff']],
  ['shp', ['shp'], sameName('dbf', 'prj', 'shx', 'cpg')],
  ['mif', ['mif'], sameName('mid')],
  ['kml', ['kml']],
  ['kmz', ['kmz']],
  ['dwg', ['dwg']],
  ['dxf', ['dxf']],
  ['gpx', ['gpx']],
  ['img', ['img']],
  ['geojson', ['geojson']],
  ['color', ['ocs']],
  ['symbol', ['sym', 'lsl', 'bru']],
  [
    'aimodel',
    ['tflite'],
    (file, other) => extension(other.name) === 'txt' && stem(other.name).startsWith(stem(file.name)),
  ],
]

/** Everything in a folder and below that can be imported, by kind. `excluded` grows by what belongs to others. */
export async function getExternalData(root: string, excluded: string[] = []): Promise<ExternalDataItem[]> {
  try {
    const scan = { root, excluded }
    const top = await read({ name: '', path: root, isTaken: false })
    const items = plotLibraries(top)
    const offered = kinds.filter(([fileType]) => isTakenHere(fileType))
    for (const pass of [workspaces, sceneWorkspaces, ...offered.map(singleFiles)])
      items.push(...(await walk(top, pass, scan)))
    return items
  } catch (error) {
    console.warn(`${root} can't be searched: ${error}`)
    return []
  }
}

/** A folder that can't be read counts as empty. What an unfinished export has left is nobody's data. */
async function read(folder: Entry): Promise<Folder> {
  const found = await FileTools.getDirectoryContent(folder.path).catch(() => [])
  const content = found.map(async ({ name, type }) => {
    const entry = { name, path: `${folder.path}/${name}`, isTaken: name.startsWith('~[') }
    return type === 'directory' ? read(entry) : entry
  })
  return { ...folder, content: await Promise.all(content) }
}

/**
 * The folders directly inside the one called "Plotting"; nothing else below it is offered. Older exports came without that
 * folder: there a library is known by what it holds.
 */
function plotLibraries({ content }: Folder): ExternalDataItem[] {
  const plotting = content.find(({ name }) => name === 'Plotting')
  const isLibrary = (entry: Entry) =>
    ['Symbol', 'SymbolIcon'].every((part) => entry.content?.some(({ name }) => name === part))
  const lonely = content.filter(isLibrary)
  for (const folder of [plotting, ...lonely]) if (folder) folder.isTaken = true
  return [...(plotting?.content ?? []), ...lonely].flatMap(({ name, path, content: inner }) =>
    inner ? [{ directory: path, fileName: name, filePath: path, fileType: 'plotting' }] : [],
  )
}

/** What fails ends the search of that folder alone; what was found before stays. */
async function walk(folder: Folder, pass: Pass, scan: Scan): Promise<ExternalDataItem[]> {
  for (const entry of folder.content) {
    const place = scan.excluded.indexOf(entry.path)
    if (place < 0) continue
    scan.excluded.splice(place, 1)
    entry.isTaken = true
  }
  const items: ExternalDataItem[] = []
  try {
    for (const entry of folder.content) {
      if (entry.isTaken) continue
      if (entry.content) items.push(...(await walk(entry as Folder, pass, scan)))
      else items.push(...[await pass(entry, folder, scan)].filter((item) => item !== undefined))
    }
  } catch (error) {
    console.warn(`${folder.path} can't be searched further: ${error}`)
  }
  return items
}

function itemOf(file: Entry, folder: Folder, fileType: string): ExternalDataItem {
  return { directory: folder.path, fileName: file.name, filePath: file.path, fileType }
}

const singleFiles =
  ([fileType, endings, belongs]: (typeof kinds)[number]): Pass =>
  async (file, folder) => {
    if (!endings.includes(extension(file.name))) return undefined
    file.isTaken = true
    if (!belongs) return itemOf(file, folder, fileType)
    const related = folder.content.filter((other) => !other.isTaken && !other.content && belongs(file, other))
    for (const other of related) other.isTaken = true
    return { ...itemOf(file, folder, fileType), relatedFiles: related.map(({ path }) => path) }
  }

/** One with scenes stays for the next pass, also when its maps are offered. */
const workspaces: Pass = async (file, folder, scan) => {
  if (!workspaceEndings.includes(extension(file.name))) return undefined
  const wsInfo = (await OMap.getLocalWorkspaceInfo(file.path)) as WorkspaceContent
  file.wsInfo = wsInfo
  file.isTaken = wsInfo.scenes.length === 0
  if (wsInfo.maps.length === 0) return undefined
  const relatedFiles = wsInfo.datasources.flatMap(({ server }) => dataOf(server, folder, scan))
  return { ...itemOf(file, folder, 'workspace'), relatedFiles, wsInfo }
}

/** Scenes travel with the folders that their descriptions name, and what else beside the file is theirs. */
const sceneWorkspaces: Pass = async (file, folder, scan) => {
  const { wsInfo } = file
  if (!wsInfo) return undefined
  file.isTaken = true
  const folders = await sceneFolders(file, folder)
  for (const path of folders) {
    const own = folder.content.find((entry) => entry.path === path && !entry.isTaken)
    if (own) own.isTaken = true
    else scan.excluded.push(path)
  }
  const isOwn = ({ name, content, isTaken }: Entry) =>
    !isTaken &&
    !content &&
    (extension(name) === 'fpf' ||
      (['sym', 'lsl', 'bru'].includes(extension(name)) && wsInfo.scenes.includes(stem(name))))
  const beside = folder.content.filter(isOwn)
  for (const other of beside) other.isTaken = true
  const data = wsInfo.datasources.flatMap(({ server }) => dataOf(server, folder, scan))
  if (folders.length === 0) return undefined
  const relatedFiles = [...data, ...folders, ...beside.map(({ path }) => path)]
  return { ...itemOf(file, folder, 'workspace3d'), relatedFiles, wsInfo }
}

async function sceneFolders(file: Entry, folder: Folder): Promise<string[]> {
  const scenes = await OScene.getSceneXMLfromWorkspace(file.path)
  const aliases = scenes.flatMap(({ xml }) => [...xml.matchAll(/<oml:DataSourceAlias>([^<]*)</g)])
  const names = aliases.map(([, alias = '']) => {
    const path = alias.replace(/&#(\d+);/g, (_, code) => String.fromCharCode(code)).replaceAll('\\', '/')
    return /^\.\/([^/]+)/.exec(path)?.[1] ?? ''
  })
  return names.filter((name) => !['', '.', '..'].includes(name)).map((name) => `${folder.path}/${name}`)
}

/**
 * The files of a workspace's datasource, which are offered with it alone. A workspace from outside may name any path:
 * what lies elsewhere on the device isn't its own.
 */
function dataOf(server: string, folder: Folder, { root, excluded }: Scan): string[] {
  if (!isInside(server, root)) return []
  const files = server.endsWith('.pqb') ? [server, server.replace(/pqb$/, 'pqd')] : [server]
  const beside = folder.content.filter((other) => !other.isTaken && files.includes(other.path))
  for (const other of beside) other.isTaken = true
  if (beside.length === 0) excluded.push(...files)
  return files
}
