import { OMap } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { extension } from '@/platform/files/path'
import { safeName } from '@/platform/files/safeName'
import { accountFolder } from '../accountFolder'
import { xml2js } from '../dataUtil'
import { FileTools, type ListedFile, type ListFilter, NativeMethod } from '../FileTools'
import { mapSidecars, ownTemplate, templateOf } from '../mapSidecar'

export interface Colour {
  r: number
  g: number
  b: number
}

/** One thing that an account keeps, as its kind lists it. */
export interface LocalDataItem extends Partial<ListedFile> {
  name: string
  /** Of a colour scheme, in its order. */
  colors?: Colour[]
  /** The file of an AI model, and those with its labels. */
  tflite?: string
  labels?: string[]
}

type List = (folder: (relative: string) => Promise<string>, userName?: string) => Promise<LocalDataItem[]>

const { RelativePath } = ConstPath

const filesIn =
  (relative: string, filter: ListFilter = {}): List =>
  async (folder) =>
    FileTools.getPathListByFilter(await folder(relative), { ...filter, type: 'file' })

/** The file of an account's own marks. */
export const labelFile = (userName = 'Customer') => safeName(`Label_${userName}#.pqb`)

const kinds: Record<string, List> = {
  /** Map caches, models and sets of 3D tiles are folders with an ending. */
  async DATA(folder, userName) {
    const exclued = labelFile(userName)
    const found = await FileTools.getPathListByFilter(await folder(RelativePath.Datasource), { exclued })
    // A datasource without a name is nothing but its ending.
    return found.filter(
      ({ name }) => name === '.pqb' || ['pqb', 'oci', 'glb', '3dtiles'].includes(extension(name)),
    )
  },
  MAP: filesIn(RelativePath.Map, { extension: 'xml' }),
  SCENE: filesIn(RelativePath.Scene),
  SYMBOL: filesIn(RelativePath.Symbol),
  async COLOR(folder) {
    const schemes = await FileTools.getPathListByFilter(await folder(RelativePath.Color), {
      extension: 'ocs',
      type: 'file',
    })
    return Promise.all(schemes.map(async (scheme) => ({ ...scheme, colors: await coloursOf(scheme.path) })))
  },
  /** Who never made a mark has no file for them. */
  async LABEL(folder, userName) {
    const file = (await folder(RelativePath.Label)) + labelFile(userName)
    return (await FileTools.fileIsExist(file)) ? ((await OMap.getPQBNameOfLabel(file)) ?? []) : []
  },
  async TEMPLAE_PLOTTING(folder) {
    const plotting = await folder(RelativePath.Plotting)
    const libraries = await foldersIn(plotting)
    const areLibraries = await Promise.all(
      libraries.map(async ({ path }) => {
        const names = (await foldersIn(path)).map(({ name }) => name)
        return names.includes('Symbol') && names.includes('SymbolIcon')
      }),
    )
    return libraries
      .filter((_, index) => areLibraries[index])
      .map(({ name }) => ({ name, path: plotting + name }))
  },
  /** Those that came as a workspace of their own, and single ones. The copy that a map has for itself is none of them. */
  async TEMPLAE_COLLECTING(folder, userName = 'Customer') {
    const workspaces = await NativeMethod.getTemplates(userName, ConstPath.Module.Collection)
    const single = await filesIn(RelativePath.Template, { extension: 'xml' })(folder)
    const maps = [...(await mapSidecars(userName)).values()]
    // Older maps don't say that theirs is a copy, but it is called as the workspace that it came from.
    const isCopy = (name: string) =>
      workspaces.some((workspace) => workspace.name === name.replace(/(_\d+)?\.xml$/i, ''))
    const belongsToMap = ({ name, path }: LocalDataItem) =>
      maps.some((map) => ownTemplate(map) === path || (isCopy(name) && templateOf(map) === path))
    return [...workspaces, ...single.filter((template) => !belongsToMap(template))]
  },
  async AIMODEL(folder) {
    const models = await Promise.all(
      (await foldersIn(await folder(RelativePath.AIModel))).map(withModelFiles),
    )
    return models.filter(({ tflite, labels }) => tflite && labels.length > 0)
  },
}

/** What an account keeps on the device, by kind; nothing for a kind that there isn't. */
export async function getLocalData(
  { userName }: { userName?: string },
  kind: string,
): Promise<LocalDataItem[]> {
  const folder = (relative: string) => FileTools.appendingHomeDirectory(accountFolder(userName) + relative)
  return Object.hasOwn(kinds, kind) ? kinds[kind]!(folder, userName) : []
}

const foldersIn = (path: string) => FileTools.getPathListByFilter(path, { type: 'Directory' })

async function withModelFiles(folder: ListedFile) {
  const entries = await FileTools.getPathListByFilter(folder.path, { type: 'file' })
  const names = (ending: string) =>
    entries.map(({ name }) => name).filter((name) => extension(name) === ending)
  return { ...folder, tflite: names('tflite').at(-1), labels: names('txt') }
}

/** A damaged scheme is listed without colours, so that it hides no other and can be deleted. */
async function coloursOf(path: string): Promise<Colour[]> {
  try {
    const text = await FileTools.readFile(await FileTools.appendingHomeDirectory(path))
    const { ColorScheme } = (await xml2js(text)) as { ColorScheme?: { DataBlock?: Block | Block[] } }
    return [ColorScheme?.DataBlock ?? []]
      .flat()
      .map(({ Red, Green, Blue }) => ({ r: Number(Red), g: Number(Green), b: Number(Blue) }))
  } catch (error) {
    console.warn(`${path} can't be read: ${error}`)
    return []
  }
}

type Block = Record<'Red' | 'Green' | 'Blue', string>
