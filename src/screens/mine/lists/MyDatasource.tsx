import { useRef } from 'react'
import { EngineType, OMap } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageParams } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { type MyDataItem, type MyDataList, titleOf, types } from '../list/MyData'
import { MyDataPage, type MyDataPageHandle } from '../list/MyDataPage'
import { listed } from './fileLists'

const companion = (path: string) => path.replace(/\.[^./]*$/, '.pqd')

/** Map caches are folders without a companion. */
const filesOf = ({ path = '', isDirectory }: MyDataItem) => (isDirectory ? [path] : [path, companion(path)])

const datasources: MyDataList = {
  type: types.data,
  getData: listed('DATA'),
  /** An open datasource is closed before its files go. */
  deleteData: async ({ item }) =>
    item.isDirectory ? FileTools.deleteFile(item.path!) : (await OMap.deleteDatasource(item.path)) === true,
  async exportData([row], path) {
    const files: string[] = []
    for (const file of filesOf(row!.item)) if (await FileTools.fileIsExist(file)) files.push(file)
    return FileTools.zipFiles(files, path)
  },
}

export interface MyDatasourceParams {
  /** "MapView": the page was opened to make data for the open map. */
  from: string
}

/** The account's datasources. */
export function MyDatasource() {
  const { from } = usePageParams<MyDatasourceParams>()
  const page = useRef<MyDataPageHandle>(null)

  function onItemPress({ item }: { item: MyDataItem }) {
    if (!item.isDirectory) NavigationService.navigate('MyDataset', { data: item, from })
    else if (GLOBAL.language === 'CN') Toast.show('not PQB data source')
  }
  const askName = () =>
    NavigationService.navigate('InputPage', {
      placeholder: words().Profile.ENTER_DATASOURCE_NAME,
      headerTitle: words().Profile.SET_DATASOURCE_NAME,
      type: 'name',
      async cb(name: string) {
        if (!(await createDatasource(name))) Toast.show(words().Prompt.CREATE_FAILED)
        await page.current?._getSectionData()
        NavigationService.goBack('InputPage')
      },
    })
  return (
    <MyDataPage
      ref={page}
      {...datasources}
      onItemPress={onItemPress}
      showMore={from !== 'MapView'}
      getCustomPagePopupData={() => [{ title: words().Profile.NEW_DATASOURCE, action: askName }]}
    />
  )
}

/** Makes an empty datasource under the first free name, and leaves it closed. */
async function createDatasource(name: string): Promise<boolean> {
  const { userName } = store.getState().user.currentUser
  const folder = await FileTools.appendingHomeDirectory(
    accountFolder(userName) + ConstPath.RelativePath.Datasource,
  )
  try {
    const fileName = await DataImportUtils.getAvailableFileName(folder.slice(0, -1), name, 'pqb')
    const alias = titleOf({ name: fileName })
    const connection = { server: folder + fileName, engineType: EngineType.PQB, alias }
    return (await OMap.createDatasource(connection)) === true
  } catch (error) {
    console.warn(`The datasource can't be made: ${error}`)
    return false
  }
}
