import { words } from '@/components/words'
import { type ImportItem, setImportItem, store } from '@/store'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import type { MyDataRow } from '../list/MyData'

const wholeItems = ['plotting', 'workspace', 'workspace3d', 'datasource', 'oci', 'color', 'symbol', 'aimodel']
const datasetFiles = ['tif', 'shp', 'mif', 'kml', 'kmz', 'dwg', 'dxf', 'gpx', 'img', 'geojson']

/** The store keeps what is being imported, so it goes on when the page closes, and keeps others out. */
async function run(item: ExternalDataItem, work: () => Promise<boolean>): Promise<void> {
  const { Prompt } = words()
  if (store.getState().externalData.importItem) return Toast.show(Prompt.IMPORTING_DATA)
  await store.dispatch(setImportItem({ item } satisfies ImportItem))
  try {
    Toast.show((await work()) ? Prompt.IMPORTED_SUCCESS : Prompt.FAILED_TO_IMPORT)
  } catch (error) {
    console.warn(`The import failed: ${error}`)
    Toast.show(Prompt.FAILED_TO_IMPORT)
  } finally {
    await store.dispatch(setImportItem(''))
  }
}

/** Brings one thing into the account; tables and pictures go into a datasource that the user picks. */
export function importItem(item: ExternalDataItem): void {
  if (store.getState().externalData.importItem) Toast.show(words().Prompt.IMPORTING_DATA)
  else if (wholeItems.includes(item.fileType)) {
    const { currentUser } = store.getState().user
    void run(item, () => DataImportUtils.importExternalData(currentUser, item))
  } else if (datasetFiles.includes(item.fileType))
    NavigationService.navigate('MyDatasource', {
      title: words().Profile.DATA,
      getItemCallback({ item: { name = '', path = '', isDirectory } }: MyDataRow) {
        if (isDirectory) return
        NavigationService.pop()
        void run(item, () => importDataset(item, { name, path }))
      },
    })
  else Toast.show('暂不支持此数据的导入')
}

async function importDataset(item: ExternalDataItem, into: { name: string; path: string }): Promise<boolean> {
  const { IMPORTING } = words().Prompt
  const onProgress = (share: number) =>
    GLOBAL.Loading?.setLoading(true, `${IMPORTING} ${Math.floor(share * 100)} %`)
  GLOBAL.Loading?.setLoading(true, IMPORTING)
  try {
    return await DataImportUtils.importDataset(item.fileType, item.filePath, into, { onProgress })
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
}
