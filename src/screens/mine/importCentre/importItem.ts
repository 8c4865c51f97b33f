import { type LostData, OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { createQueue } from '@/platform/queue'
import { type ImportItem, REMOVE_WAITING_FILE, setImportItem, store } from '@/store'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { nothingToImport } from '@/utils/DataImportUtils/kindsTaken'
import { GLOBAL } from '@/utils/GLOBAL'
import { givenSamples } from '@/utils/givenSamples'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { notImported, showOutcome, whyNotImported } from '@/utils/whyFailed'
import { titleOf } from '../list/MyData'
import type { Datasource } from '../lists/createDatasource'
import { chooseDatasource } from './chooseDatasource'

const wholeItems = ['plotting', 'workspace', 'workspace3d', 'datasource', 'oci', 'color', 'symbol', 'aimodel']
/** Files that hold data alone, and need a datasource to go into. */
export const datasetFiles = ['tif', 'shp', 'mif', 'kml', 'kmz', 'dwg', 'dxf', 'gpx', 'img', 'geojson']

const pictures = ['tif', 'img']

/** Stops the import that is running. */
let stop = new AbortController()

export const stopImport = () => stop.abort()

/** One import. It answers false for what failed, and may tell why; after a success, what had to be left out. */
export interface Task {
  item: ExternalDataItem
  work: (
    onFailure: (error: Error) => void,
    signal: AbortSignal,
    onLost: (lost: LostData) => void,
  ) => Promise<boolean>
}

const inTurn = createQueue()

/**
 * Imports one after the other, and says at the end how that went; `hint` follows a success. The store keeps what is being
 * imported, so it goes on when the page closes. Whoever stops one stops those after it, too. Further imports that were
 * ordered meanwhile wait for all of these.
 */
export const run = (tasks: readonly Task[], hint = ''): Promise<void> => inTurn(() => runAll(tasks, hint))

async function runAll(tasks: readonly Task[], hint: string): Promise<void> {
  const { Prompt } = words()
  stop = new AbortController()
  const { signal } = stop
  /** Names of the items by what is said of them: most files of a folder have the same fault. */
  const failures = new Map<string, string[]>()
  const notes = new Map<string, string[]>()
  const note = (into: typeof notes, text: string, { fileName }: ExternalDataItem) =>
    into.set(text, [...(into.get(text) ?? []), isolated(titleOf({ name: fileName }))])
  const linesOf = (told: typeof notes) =>
    [...told].map(([text, names]) =>
      tasks.length === 1 ? text : [names.join(', '), text].filter(Boolean).join(': '),
    )
  let count = 0
  for (const { item, work } of tasks) {
    if (signal.aborted) break
    await store.dispatch(setImportItem({ item } satisfies ImportItem))
    let reason = ''
    const onFailure = (error: Error) => {
      reason = whyNotImported(error)
    }
    const onLost = (lost: LostData) => void note(notes, notImported(lost), item)
    const isDone = await work(onFailure, signal, onLost).catch((error: Error) => {
      console.warn(`The import failed: ${error}`)
      onFailure(error)
      return false
    })
    if (isDone) {
      count++
      store.dispatch(REMOVE_WAITING_FILE(item.filePath))
    } else if (!signal.aborted) note(failures, reason, item)
  }
  await store.dispatch(setImportItem(''))
  const reasons = [...linesOf(failures), ...linesOf(notes)].join('\n')
  if (failures.size > 0) showOutcome(Prompt.FAILED_TO_IMPORT, reasons)
  else if (notes.size > 0) showOutcome(Prompt.IMPORTED_SUCCESS, reasons + hint)
  else if (count === tasks.length)
    Toast.show(Prompt.IMPORTED_SUCCESS + hint, { duration: Toast.DURATION.TOAST_LONG })
}

/** Brings things into the account; tables and pictures go into a datasource that the user picks. */
export async function importItems(items: readonly ExternalDataItem[]): Promise<void> {
  if (store.getState().externalData.importItem) return Toast.show(words().Prompt.IMPORTING_DATA)
  const { currentUser } = store.getState().user
  const whole = items
    .filter(({ fileType }) => wholeItems.includes(fileType))
    .map(
      (item): Task => ({
        item,
        work: (...asked) =>
          givenSamples.give(item.filePath, currentUser.userName, () =>
            DataImportUtils.importExternalData(currentUser, item, ...asked),
          ),
      }),
    )
  const datasets = items.filter(({ fileType }) => datasetFiles.includes(fileType))
  if (datasets.length === 0) return whole.length > 0 ? run(whole) : Toast.show(nothingToImport())

  for (const fileType of new Set(datasets.map((item) => item.fileType))) void OMap.prepareImport(fileType)
  const names = datasets.map(({ fileName }) => titleOf({ name: fileName }))
  await chooseDatasource(names, (into) => {
    const { Application, Map_Main_Menu } = words()
    const take = (buildPyramid?: boolean) =>
      void run(
        [...whole, ...datasetTasks(datasets, into, buildPyramid)],
        `\n${Application.SEE_ON_MAP} ${isolated(Map_Main_Menu.OPEN)}`,
      )
    if (datasets.some(({ fileType }) => pictures.includes(fileType))) askForPyramid(take)
    else take()
  })
}

/** Data without a coordinate system lie where their numbers say, until somebody says where that is. */
function offerProjection(data: Datasource, unplaced: readonly string[]): void {
  const { Application, Profile } = words()
  GLOBAL.SimpleDialog?.set({
    text: `${unplaced.map(isolated).join('\n')}\n${Application.UNPLACED}`,
    confirmText: Profile.SET_PROJECTION,
    cancelText: Application.CLOSE,
    confirmAction: () => NavigationService.navigate('MyDataset', { data, unplaced: unplaced[0] }),
  })
  GLOBAL.SimpleDialog?.setVisible(true)
}

/** Smaller copies make a picture quick to draw, and take their time and room. */
function askForPyramid(take: (buildPyramid: boolean) => void): void {
  const { Profile, Prompt } = words()
  GLOBAL.SimpleDialog?.set({
    text: Profile.IMPORT_BUILD_PYRAMID,
    confirmText: Prompt.YES,
    cancelText: Prompt.NO,
    confirmAction: () => take(true),
    cancelAction: () => take(false),
  })
  GLOBAL.SimpleDialog?.setVisible(true)
}

function datasetTasks(
  items: readonly ExternalDataItem[],
  into: Datasource,
  buildPyramid?: boolean,
): readonly Task[] {
  const unplaced: string[] = []
  return items.map((item) => {
    const onUnplaced = ([dataset]: string[]) => {
      unplaced.push(dataset!)
      offerProjection(into, unplaced)
    }
    const onProgress = (share: number) => {
      const percent = Math.floor(share * 100)
      const { importItem } = store.getState().externalData
      if (importItem && importItem.percent !== percent) void store.dispatch(setImportItem({ item, percent }))
    }
    const chosen = pictures.includes(item.fileType) ? { buildPyramid } : {}
    return {
      item,
      work: (onFailure, signal, onLost) =>
        DataImportUtils.importDataset(item.fileType, item.filePath, into, {
          ...chosen,
          ...{ onProgress, onFailure, onUnplaced, onLost, signal },
        }),
    }
  })
}
