import { useRef } from 'react'
import { OMap, OScene } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { FileTools } from '@/utils/FileTools'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { type MyDataItem, type MyDataList, type MyDataRow, types } from '../list/MyData'
import { MyDataPage, type MyDataPageHandle, type MyDataParams } from '../list/MyDataPage'
import { packMedia } from '../sharing/packMedia'
import { askForDatasource, type Question } from './createDatasource'
import { listed } from './fileLists'

const companion = (path: string) => path.replace(/\.[^./]*$/, '.pqd')

/** Map caches are folders without a companion. */
const filesOf = ({ path = '', isDirectory }: MyDataItem) => (isDirectory ? [path] : [path, companion(path)])

const datasources: MyDataList = {
  type: types.data,
  ...{ shareToLocal: true, shareToOnline: true, shareToZandor: true, shareToWechat: true },
  getData: listed('DATA'),
  scenesThatUse: (items) => OScene.getScenesShowing(items.map(({ path }) => path!)),
  /** An open datasource is closed before its files go. */
  deleteData: async ({ item }) =>
    item.isDirectory ? FileTools.deleteFile(item.path!) : (await OMap.deleteDatasource(item.path)) === true,
  async exportData([row], path, _, tell) {
    const files: string[] = []
    for (const file of filesOf(row!.item)) if (await FileTools.fileIsExist(file)) files.push(file)
    const side = `${unfinishedFolder}/export-${crypto.randomUUID()}`
    try {
      if (!row!.item.isDirectory) await packMedia({ server: row!.item.path! }, side, tell)
      const media = await FileTools.getPathList(side)
      return await FileTools.zipFiles([...files, ...media.map((folder) => folder.path)], path)
    } finally {
      await FileTools.deleteFile(side)
    }
  },
}

interface MyDatasourceProps extends Omit<MyDataParams, 'getItemCallback'> {
  /** The page serves to pick a datasource, perhaps a new one. */
  getItemCallback?: (row: Pick<MyDataRow, 'item'>) => unknown
  /** "MapView": the page was opened to make data for the open map. */
  from?: string
  /** Where one is picked: what a new datasource is proposed to be called, and what it is for. */
  proposal?: Omit<Question, 'take'>
}

/** The account's datasources. */
export function MyDatasource({ from, proposal, ...given }: MyDatasourceProps) {
  const { getItemCallback } = given
  const page = useRef<MyDataPageHandle>(null)

  function onItemPress({ item }: { item: MyDataItem }) {
    if (!item.isDirectory) NavigationService.navigate('MyDataset', { data: item, from })
    else Toast.show(words().Application.NOT_PQB)
  }
  const askName = () =>
    askForDatasource({
      ...proposal,
      // Whoever makes one while picking means that one.
      take: (item) => (getItemCallback ? getItemCallback({ item }) : page.current?._getSectionData()),
    })
  return (
    <MyDataPage
      ref={page}
      {...datasources}
      {...given}
      onItemPress={onItemPress}
      showMore={from !== 'MapView'}
      getCustomPagePopupData={() => [{ title: words().Profile.NEW_DATASOURCE, action: askName }]}
    />
  )
}
