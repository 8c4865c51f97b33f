import { EngineType, type LostData, OMap, OScene } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { lastName, parentFolder } from '@/platform/files/path'
import { accountFolder } from '../accountFolder'
import { FileTools } from '../FileTools'
import type { ExternalDataItem } from './externalData'
import { labelFile } from './localData'

interface User {
  userName?: string
}

/** A datasource as the lists of the account's files have it. */
interface ListedDatasource {
  name: string
  /** Relative to the home directory. */
  path: string
}

type OnFailure = (error: Error) => void
type OnLost = (lost: LostData) => void

/** What the engine wants to know of an import, and who wants to know why it failed. */
interface ImportOptions {
  onProgress?: (share: number) => void
  signal?: AbortSignal
  /** Of a picture: makes the smaller copies at once that maps draw it with. */
  buildPyramid?: boolean
  onFailure?: OnFailure
  onUnplaced?: (datasets: string[]) => void
  onLost?: OnLost
}

type ImportedFiles = Pick<ExternalDataItem, 'filePath' | 'relatedFiles'>
type SingleFile = Pick<ExternalDataItem, 'fileName' | 'filePath' | 'relatedFiles'>

const defaults: Record<string, (datasetName: string) => object> = {
  kml: (datasetName) => ({ datasetName, importAsCAD: true }),
  kmz: (datasetName) => ({ datasetName, importAsCAD: true }),
  dwg: () => ({ inverseBlackWhite: false, importAsCAD: true }),
  dxf: () => ({ inverseBlackWhite: false, importAsCAD: true }),
  gpx: (datasetName) => ({ datasetName }),
}

/** False for what fails: callers say so to the user. */
const orFalse = async (work: () => Promise<boolean>, onFailure?: OnFailure): Promise<boolean> => {
  try {
    return await work()
  } catch (error) {
    console.warn(`An import failed: ${error}`)
    onFailure?.(error as Error)
    return false
  }
}

/** Takes a file into a datasource of the account. */
export const importDataset = (
  kind: string,
  filePath: string,
  { name, path }: ListedDatasource,
  { onFailure, ...options }: ImportOptions = {},
): Promise<boolean> =>
  orFalse(async () => {
    const datasetName = lastName(filePath).split('.')[0]
    const alias = name.replace(/(?<=.)\.[^.]*$/, '')
    const server = await FileTools.appendingHomeDirectory(path)
    const target = { server, alias, engineType: EngineType.PQB }
    const chosen = { ...defaults[kind]?.(datasetName), ...options }
    try {
      return await OMap.importDataset(kind, filePath, target, chosen)
    } finally {
      Promise.resolve(OMap.closeDatasource(alias)).catch(() => {})
    }
  }, onFailure)

/** In a data file of another program a view may never end, so it is looked through before it comes near the others. */
export async function lookThrough({ filePath, relatedFiles = [] }: ImportedFiles, signal?: AbortSignal) {
  const paths = [filePath, ...relatedFiles].filter((path) => /\.(pqb|gpkg)$/i.test(path))
  if (paths.length > 0) await OMap.lookThrough(paths, signal)
}

/** Takes the maps of a workspace with all they need, road networks too, into the account. */
export const importWorkspace = (
  user: User,
  { filePath, relatedFiles }: ImportedFiles,
  onFailure?: OnFailure,
  signal?: AbortSignal,
): Promise<boolean> =>
  orFalse(async () => {
    await lookThrough({ filePath, relatedFiles }, signal)
    const account = accountFolder(user.userName)
    const networks = await FileTools.getPathListByFilterDeep(parentFolder(filePath), 'onm')
    if (networks.length > 0)
      await OMap.copyNaviOnmFile(
        networks.map(({ path }) => path),
        account,
      )
    const maps = await OMap.importWorkspaceInfo({ server: filePath, account })
    return maps.length > 0
  }, onFailure)

/** Takes the scenes of a workspace, with all that they show, into the account. */
export const importWorkspace3D = (
  user: User,
  { filePath, relatedFiles }: ImportedFiles,
  onFailure?: OnFailure,
  signal?: AbortSignal,
): Promise<boolean> =>
  orFalse(async () => {
    await lookThrough({ filePath, relatedFiles }, signal)
    return OScene.import3DWorkspace({ server: filePath, account: accountFolder(user.userName) })
  }, onFailure)

/**
 * Takes a map cache in: its index and its own tiles, as a folder with their ending. What else lies in the folder that it
 * came in stays there.
 */
export const importOCI = (
  user: User,
  { filePath, fileName }: SingleFile,
  onFailure?: OnFailure,
): Promise<boolean> =>
  orFalse(async () => {
    const folder = await folderOf(user, ConstPath.RelativePath.Datasource)
    const taken = await namesIn(folder)
    const base = free(bare(fileName), (name) => taken.has(`${name}.oci`))
    return OMap.importMapCache(filePath, `${folder}${base}.oci`)
  }, onFailure)

/**
 * Takes a datasource and what belongs to it in, all under one name that is free for them. One of another program gets
 * our ending, and brings the log along in which its last changes may wait. Marks go to those of the account.
 */
export const importDatasource = (
  user: User,
  { filePath, fileName }: SingleFile,
  onFailure?: OnFailure,
  signal?: AbortSignal,
  onLost?: OnLost,
): Promise<boolean> =>
  orFalse(async () => {
    await lookThrough({ filePath }, signal)
    const ownMarks = `${await folderOf(user, ConstPath.RelativePath.Label)}${labelFile(user.userName)}`
    if (/\.pqb$/i.test(filePath) && (await OMap.importMarks(filePath, ownMarks))) return true
    const folder = await folderOf(user, ConstPath.RelativePath.Datasource)
    const taken = await namesIn(folder)
    const base = free(bare(fileName), (name) => taken.has(`${name}.pqb`) || taken.has(`${name}.pqd`))
    const server = `${folder}${base}.pqb`
    const companion = filePath.replace(/\.[^.]*$/, '.pqd')
    const beside = [
      [companion, `${folder}${base}.pqd`],
      [`${filePath}-wal`, `${server}-wal`],
    ] as const
    for (const [from, to] of beside) if (await FileTools.fileIsExist(from)) await copy(from, to)
    await copy(filePath, server)
    try {
      signal?.throwIfAborted()
      // Damage should show now, not in the field.
      await OMap.getDatasetsByExternalDatasource({ server })
      await OMap.takeMedia(parentFolder(filePath), { server })
      const objects = /\.gpkg$/i.test(filePath) && (await OMap.dropUnplaced(server, signal))
      if (objects) onLost?.({ objects, values: [] })
    } catch (error) {
      for (const path of [server, ...beside.map(([, to]) => to)]) await FileTools.deleteFile(path)
      throw error
    }
    return true
  }, onFailure)

export const importColor = (user: User, item: SingleFile, onFailure?: OnFailure): Promise<boolean> =>
  orFalse(async () => copyIn(await folderOf(user, ConstPath.RelativePath.Color), item), onFailure)

/** Other programs have libraries with the same endings, which nobody here could draw with. */
export const importSymbol = (user: User, item: SingleFile, onFailure?: OnFailure): Promise<boolean> =>
  orFalse(async () => {
    await OMap.findAllSymbolGroupFromFile(item.filePath).catch((error: Error) => {
      throw Object.assign(error, { name: 'WrongKind' })
    })
    // Under the name of a map it would become that map's own, and go with it.
    const maps = await namesIn(await folderOf(user, ConstPath.RelativePath.Map))
    const isOfMap = (name: string) => maps.has(`${name}.xml`)
    return copyIn(await folderOf(user, ConstPath.RelativePath.Symbol), item, isOfMap)
  }, onFailure)

/** A model gets a folder of its own, with its labels. Without these nobody could say what it sees. */
const importAIModel = (user: User, item: SingleFile, onFailure?: OnFailure): Promise<boolean> =>
  orFalse(async () => {
    const base = bare(item.fileName)
    if (!item.relatedFiles?.length)
      throw Object.assign(new Error('The model has no labels'), {
        name: 'LabelsMissing',
        code: `${base}.txt`,
      })
    const models = await folderOf(user, ConstPath.RelativePath.AIModel)
    const taken = await namesIn(models)
    const folder = `${models}${free(base, (name) => taken.has(name))}/`
    try {
      return await copyIn(folder, item)
    } catch (error) {
      await FileTools.deleteFile(folder)
      throw error
    }
  }, onFailure)

export const importPlotLib = (
  user: User,
  { filePath }: Pick<ExternalDataItem, 'filePath'>,
  onFailure?: OnFailure,
): Promise<boolean> =>
  orFalse(() => OMap.importPlotLibData(filePath, accountFolder(user.userName)), onFailure)

/** False for a kind that is not imported as a whole: pictures and tables go through `importDataset`. */
export async function importExternalData(
  user: User,
  item: ExternalDataItem,
  onFailure?: OnFailure,
  signal?: AbortSignal,
  onLost?: OnLost,
): Promise<boolean> {
  const importers: Record<string, () => Promise<boolean>> = {
    plotting: () => importPlotLib(user, item, onFailure),
    workspace: () => importWorkspace(user, item, onFailure, signal),
    workspace3d: () => importWorkspace3D(user, item, onFailure, signal),
    oci: () => importOCI(user, item, onFailure),
    datasource: () => importDatasource(user, item, onFailure, signal, onLost),
    color: () => importColor(user, item, onFailure),
    symbol: () => importSymbol(user, item, onFailure),
    aimodel: () => importAIModel(user, item, onFailure),
  }
  return importers[item.fileType]?.() ?? false
}

async function copyIn(
  folder: string,
  { filePath, relatedFiles = [] }: SingleFile,
  isKept = (_name: string) => false,
): Promise<boolean> {
  const taken = await namesIn(folder)
  for (const file of [filePath, ...relatedFiles]) {
    const name = lastName(file)
    const ending = name.slice(bare(name).length)
    const base = free(bare(name), (wanted) => isKept(wanted) || taken.has(wanted + ending))
    taken.add(base + ending)
    await copy(file, folder + base + ending)
  }
  return true
}

/** The file tools answer false for what went wrong. */
async function copy(from: string, to: string): Promise<void> {
  if (!(await FileTools.copyFile(from, to))) throw new Error(`${from} could not be copied`)
}

const folderOf = ({ userName }: User, relative: string) =>
  FileTools.appendingHomeDirectory(accountFolder(userName) + relative)

const namesIn = async (folder: string) =>
  new Set((await FileTools.getPathList(folder)).map(({ name }) => name))

/** The name without its last ending; a dot in front is no ending. */
const bare = (name: string) => name.replace(/(?<=.)\.[^.]*$/, '')

function free(base: string, isTaken: (name: string) => boolean): string {
  let name = base
  for (let number = 1; isTaken(name); number++) name = `${base}_${number}`
  return name
}
