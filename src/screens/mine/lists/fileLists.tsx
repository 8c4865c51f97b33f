import { OMap, OScene } from '@/bridge/EngineBridge'
import { ColorScheme } from '@/components'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { isInside, lastName, parentFolder, resolvePath } from '@/platform/files/path'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { type ExportRequest, exportWorkspace, store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { labelFile } from '@/utils/DataImportUtils/localData'
import { FileTools } from '@/utils/FileTools'
import { whyEmpty } from '@/utils/whyEmpty'
import { type MyDataItem, type MyDataList, type MyDataType, titleOf, types } from '../list/MyData'
import { MyDataPage, type MyDataParams } from '../list/MyDataPage'
import { packMedia } from '../sharing/packMedia'
import { sayMissing } from '../sharing/sayMissing'
import { deleteMap } from './deleteMap'

const userName = () => store.getState().user.currentUser.userName
const ownFolder = (relative: string) => FileTools.appendingHomeDirectory(accountFolder(userName()) + relative)

/** One unfolded section with what the account has of a kind. */
export const listed =
  (kind: string, title = kind) =>
  async () => {
    const data = await DataImportUtils.getLocalData({ userName: userName() }, kind)
    const emptyText = await whyEmpty(data, store.getState().user.currentUser, kind)
    return [{ title, data, emptyText, isShowItem: true }]
  }

/** Any account may keep a copy, and those that have a cloud share it there. */
const withClouds = { shareToLocal: true, shareToOnline: true, shareToZandor: true }

/** Data that are a file or a folder of their own: deleted with it, and exported as an archive of it. */
function ownFile(type: MyDataType, kind: string, pathOf = ({ path = '' }: MyDataItem) => path): MyDataList {
  return {
    type,
    ...withClouds,
    getData: listed(kind),
    deleteData: ({ item }) => FileTools.deleteFile(pathOf(item)),
    exportData: ([row], path) => FileTools.zipFile(pathOf(row!.item), path),
  }
}

/** Packs a folder that `make` fills for this alone. */
async function packMade(
  zip: string,
  name: string,
  make: (folder: string) => Promise<boolean>,
): Promise<boolean> {
  const side = `${unfinishedFolder}/export-${crypto.randomUUID()}`
  try {
    return (await make(`${side}/${name}`)) && (await FileTools.zipFile(`${side}/${name}`, zip))
  } finally {
    await FileTools.deleteFile(side)
  }
}

export const maps: MyDataList = {
  type: types.map,
  ...withClouds,
  shareToWechat: true,
  shareToFriend: true,
  getData: listed('MAP'),
  deleteData: ({ item }) => deleteMap(item.path!),
  exportData: (_, path, name, tell) => exportMap(path, name, { tellMissing: sayMissing(tell) }),
  exportForCloud: (_, path, name, tell) =>
    exportMap(path, name, { tellMissing: sayMissing(tell), withPictures: true }),
}

async function exportMap(zipPath: string, name: string, more: Partial<ExportRequest>): Promise<boolean> {
  const { Temp } = ConstPath.RelativePath
  const outPath = await ownFolder(`${Temp}${name}/${name}.ovwu`)
  let isDone = false
  await store.dispatch(
    exportWorkspace({ maps: [name], outPath, isOpenMap: true, zipPath, ...more }, (isPacked) => {
      isDone = isPacked
    }),
  )
  return isDone
}

/** A scene's folder goes with the last scene that lies in it. */
const scenes: MyDataList = {
  type: types.scene,
  ...withClouds,
  getData: listed('SCENE'),
  async deleteData({ item }) {
    const folder = await folderOfScene(item.path!)
    if (!(await FileTools.deleteFile(item.path!))) return false
    const left = await DataImportUtils.getLocalData({ userName: userName() }, 'SCENE')
    const others = await Promise.all(left.map(({ path = '' }) => folderOfScene(path)))
    return !folder || others.includes(folder) || FileTools.deleteFile(folder)
  },
  exportData: ([row], path, name) =>
    packMade(path, name, (folder) => OScene.export3DScenceName(titleOf(row!.item), folder)),
}

/** The folder of the workspace that a scene's file points to; nothing when the file is damaged. */
async function folderOfScene(pointer: string): Promise<string | undefined> {
  try {
    const { Workspace } = JSON.parse(await FileTools.readFile(pointer)) as { Workspace: { server: string } }
    const home = parentFolder(pointer)
    const folder = parentFolder(resolvePath(home, Workspace.server))
    return parentFolder(folder) === home ? folder : undefined
  } catch (error) {
    console.warn(`${lastName(pointer)} points to no scene: ${error}`)
    return undefined
  }
}

const isPlotLibrary = (path: string) => path.includes(`/${ConstPath.RelativePath.Plotting}`)

/**
 * A template has a folder of its own, which goes with it. One that lies among others is only its file: its folder
 * would take the others along.
 */
function placeOfTemplate({ path = '' }: MyDataItem): string {
  if (isPlotLibrary(path)) return path
  const folder = parentFolder(path)
  const shared = accountFolder(userName()) + ConstPath.RelativePath.Template
  const modules = Object.values(ConstPath.Module).map((module) => shared + module)
  const isOwn = isInside(folder, shared.slice(0, -1)) && `${folder}/` !== shared && !modules.includes(folder)
  return isOwn ? folder : path
}

const templates: MyDataList = {
  ...ownFile(types.template, '', placeOfTemplate),
  exportData([row], path) {
    const place = placeOfTemplate(row!.item)
    if (!isPlotLibrary(place)) return FileTools.zipFile(place, path)
    // By the folder around them imports know what they are.
    return packMade(path, 'Plotting', (folder) => FileTools.copyFile(place, `${folder}/${lastName(place)}`))
  },
  showSectionHeader: true,
  async getData() {
    const { PLOTTING_TEMPLATE, COLLECTION_TEMPLATE } = words().Profile
    return [
      ...(await listed('TEMPLAE_PLOTTING', PLOTTING_TEMPLATE)()),
      ...(await listed('TEMPLAE_COLLECTING', COLLECTION_TEMPLATE)()),
    ]
  },
}

const marks: MyDataList = {
  type: types.mark,
  ...withClouds,
  shareToFriend: true,
  getData: listed('LABEL'),
  deleteData: async ({ item }) => OMap.removeDatasetByName(await marksFile(), item.name!),
  /** All marks that were chosen travel in one datasource, with their photos and films. */
  exportData: (rows, path, name, tell) =>
    packMade(path, name, async (folder) => {
      const datasource = `${folder}/${name}.pqb`
      const names = rows.map(({ item }) => item.name!)
      const isMade =
        (await DataImportUtils.createDatasourceFile({ userName: userName() }, datasource)) === true &&
        (await OMap.copyDataset(await marksFile(), datasource, names)) === true
      if (isMade) await packMedia({ server: datasource }, folder, tell)
      return isMade
    }),
}
const marksFile = () => ownFolder(ConstPath.RelativePath.Label + labelFile(userName()))

/** Libraries and colours are single files, and stay that in the cloud. */
const asItIs: MyDataList['exportForCloud'] = ([row], path) => FileTools.copyFile(row!.item.path!, path)

const symbols: MyDataList = { ...ownFile(types.symbol, 'SYMBOL'), exportForCloud: asItIs }

const colours: MyDataList = {
  ...ownFile(types.color, 'COLOR'),
  exportForCloud: asItIs,
  renderExtra: ({ colors = [] }) => <ColorScheme colors={colors} />,
}

/** No cloud has a place for models. */
const models: MyDataList = {
  ...ownFile(types.aimodel, 'AIMODEL'),
  shareToOnline: false,
  shareToZandor: false,
  shareToFriend: true,
}

export const MyMap = (given: MyDataParams) => <MyDataPage {...maps} {...given} />
export const MyScene = (given: MyDataParams) => <MyDataPage {...scenes} {...given} />
export const MySymbol = (given: MyDataParams) => <MyDataPage {...symbols} {...given} />
export const MyTemplate = (given: MyDataParams) => <MyDataPage {...templates} {...given} />
export const MyColor = (given: MyDataParams) => <MyDataPage {...colours} {...given} />
export const MyLabel = (given: MyDataParams) => <MyDataPage {...marks} {...given} />
export const MyAIModel = (given: MyDataParams) => <MyDataPage {...models} {...given} />
