import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { type ImportItem, setImportItem, store } from '@/store'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { showOutcome, whyNotImported } from '@/utils/whyFailed'
import type { MyDataRow } from '../list/MyData'

const wholeItems = ['plotting', 'workspace', 'workspace3d', 'datasource', 'oci', 'color', 'symbol', 'aimodel']
/** Files that hold data alone, and need a datasource to go into. */
export const datasetFiles = ['tif', 'shp', 'mif', 'kml', 'kmz', 'dwg', 'dxf', 'gpx', 'img', 'geojson']

const pictures = ['tif', 'img']

/** Stops the import that is running. */
let stop = new AbortController()

export const stopImport = () => stop.abort()

/** The store keeps what is being imported, so it goes on when the page closes, and keeps others out. */
export async function run(
  item: ExternalDataItem,
  work: (onFailure: (error: Error) => void, signal: AbortSignal) => Promise<boolean>,
): Promise<void> {
  const { Prompt } = words()
  stop = new AbortController()
  const { signal } = stop
  await store.dispatch(setImportItem({ item } satisfies ImportItem))
  let reason = ''
  const isDone = await work((error) => {
    reason = whyNotImported(error)
  }, signal).catch((error: Error) => {
    console.warn(`The import failed: ${error}`)
    reason = whyNotImported(error)
    return false
  })
  await store.dispatch(setImportItem(''))
  if (isDone) Toast.show(Prompt.IMPORTED_SUCCESS)
  else if (!signal.aborted) showOutcome(Prompt.FAILED_TO_IMPORT, reason)
}

/** Brings one thing into the account; tables and pictures go into a datasource that the user picks. */
export function importItem(item: ExternalDataItem): void {
  if (store.getState().externalData.importItem) Toast.show(words().Prompt.IMPORTING_DATA)
  else if (wholeItems.includes(item.fileType)) {
    const { currentUser } = store.getState().user
    void run(item, (...asked) => DataImportUtils.importExternalData(currentUser, item, ...asked))
  } else if (datasetFiles.includes(item.fileType)) {
    void OMap.prepareImport(item.fileType)
    NavigationService.navigate('MyDatasource', {
      title: words().Profile.DATA,
      getItemCallback({ item: { name = '', path = '', isDirectory } }: MyDataRow) {
        if (isDirectory) return
        NavigationService.pop()
        const take = (options = {}) =>
          void run(item, (...asked) => importDataset(item, { name, path }, options, ...asked))
        if (pictures.includes(item.fileType)) askForPyramid(take)
        else take()
      },
    })
  } else Toast.show(words().Application.NOTHING_TO_IMPORT)
}

/** Data without a coordinate system lie where their numbers say, until somebody says where that is. */
function offerProjection(data: { name: string; path: string }, unplaced: string): void {
  const { Application, Profile } = words()
  GLOBAL.SimpleDialog?.set({
    text: `${isolated(unplaced)}\n${Application.UNPLACED}`,
    confirmText: Profile.SET_PROJECTION,
    cancelText: Application.CLOSE,
    confirmAction: () => NavigationService.navigate('MyDataset', { data, unplaced }),
  })
  GLOBAL.SimpleDialog?.setVisible(true)
}

/** Smaller copies make a picture quick to draw, and take their time and room. */
function askForPyramid(take: (options: { buildPyramid: boolean }) => void): void {
  const { Profile, Prompt } = words()
  GLOBAL.SimpleDialog?.set({
    text: Profile.IMPORT_BUILD_PYRAMID,
    confirmText: Prompt.YES,
    cancelText: Prompt.NO,
    confirmAction: () => take({ buildPyramid: true }),
    cancelAction: () => take({ buildPyramid: false }),
  })
  GLOBAL.SimpleDialog?.setVisible(true)
}

function importDataset(
  item: ExternalDataItem,
  into: { name: string; path: string },
  chosen: object,
  onFailure: (error: Error) => void,
  signal: AbortSignal,
): Promise<boolean> {
  const onUnplaced = ([dataset]: string[]) => offerProjection(into, dataset!)
  const onProgress = (share: number) => {
    const percent = Math.floor(share * 100)
    const { importItem } = store.getState().externalData
    if (importItem && importItem.percent !== percent) void store.dispatch(setImportItem({ item, percent }))
  }
  const options = { ...chosen, onProgress, onFailure, onUnplaced, signal }
  return DataImportUtils.importDataset(item.fileType, item.filePath, into, options)
}
