/*
 * Brings files that lie in the import folder into the account at work. The archives are unpacked
 * first, then the folder is listed as items, and these are taken in one after the other by the way
 * that suits their type. What goes wrong or is left out reaches the caller through two listeners,
 * while the returned boolean tells whether at least one item came in. That boolean also decides
 * whether the folder is emptied.
 */
import { type LostData, OMap } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { datasetFiles } from '@/screens/mine/importCentre/importItem'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { innerArchives, notUnpacked } from '@/utils/DataImportUtils/innerArchives'
import { FileTools } from '@/utils/FileTools'
import { notImported } from '@/utils/whyFailed'
import { importWorkspace } from './importWorkspace'

interface Listeners {
  /**
   * Can be told several times in one run, by an archive as well as by an item. It doesn't end the
   * loop over the items.
   */
  onFailure(error: Error): void
  /** Told in the user's words what was left out. */
  onLeftOut(note: string): void
}

/**
 * Takes what another application has shared into the current account. False when nothing of it could be used; what might
 * go well another time, such as on a device with more room, then stays and is asked for again.
 */
export async function importSharedData(listeners: Listeners): Promise<boolean> {
  const { onFailure, onLeftOut } = listeners
  const folder = await FileTools.appendingHomeDirectory(ConstPath.Import)
  const unpacked: string[] = []
  // Unpacking has to come before the items are listed, since each archive is unpacked beside
  // itself in the same folder: "Roads.zip" goes to "Roads".
  for (const { path } of await FileTools.getPathListByFilter(folder, { extension: 'zip', type: 'file' })) {
    const target = path.replace(/\.zip$/, '')
    if (await FileTools.unZipFile(path, target, onFailure)) unpacked.push(target)
  }
  let isImported = false
  const items = await DataImportUtils.getExternalData(folder)
  // Only archives that were unpacked are searched for further archives, and all that are found
  // share one note.
  const inside = (await Promise.all(unpacked.map((each) => innerArchives(each, items)))).flat()
  if (inside.length > 0) onLeftOut(notUnpacked(inside.map(({ name }) => name)))
  for (const item of items) {
    // A rejection is caught for each item, so one bad file doesn't keep the next ones from being
    // tried.
    const isTaken = await takeIn(item, listeners).catch((error) => {
      console.warn(`${item.filePath} can't be imported: ${error}`)
      onFailure(error)
      return false
    })
    // The item has been awaited above, so an earlier success doesn't skip later items.
    isImported ||= isTaken
  }
  // One success is enough to empty the folder, also of items that failed. With items but no
  // success it stays.
  if (isImported || items.length === 0) await dropSharedData()
  return isImported
}

export async function dropSharedData(): Promise<void> {
  await FileTools.deleteFile(await FileTools.appendingHomeDirectory(ConstPath.Import))
}

async function takeIn(item: ExternalDataItem, { onFailure, onLeftOut }: Listeners): Promise<boolean> {
  const { currentUser } = store.getState().user
  const onLost = (lost: LostData) => onLeftOut(notImported(lost))
  if (datasetFiles.includes(item.fileType)) return intoNewDatasource(item, { onFailure, onLost })
  // The undefined argument keeps onLost in its place as the last one.
  if (item.fileType !== 'workspace')
    return DataImportUtils.importExternalData(currentUser, item, onFailure, undefined, onLost)
  await DataImportUtils.lookThrough(item)
  const { scenes, maps } = await importWorkspace(item.filePath, currentUser.userName)
  // A workspace that brings neither a scene nor a map counts as not taken.
  return scenes || maps.length > 0
}

/** Nobody is there to choose a datasource, so the data get one of their own, called like their file. */
async function intoNewDatasource(
  { fileType, fileName, filePath }: ExternalDataItem,
  listeners: { onFailure(error: Error): void; onLost(lost: LostData): void },
): Promise<boolean> {
  const folder = accountFolder(store.getState().user.currentUser.userName) + ConstPath.RelativePath.Datasource
  // Only the last extension goes: "Roads.v2.shp" becomes "Roads.v2".
  const title = fileName.replace(/\.[^.]*$/, '')
  // The folder ends in a slash, which is cut off here but needed where the name is appended below.
  const name = await DataImportUtils.getAvailableFileName(folder.slice(0, -1), title, 'pqb')
  const server = await FileTools.appendingHomeDirectory(folder + name)
  await OMap.createDatasourceFile({ server })
  const target = { name, path: folder + name }
  const isImported = await DataImportUtils.importDataset(fileType, filePath, target, listeners)
  // The datasource was created before the import, so a failed one would leave an unused file in
  // the account.
  if (!isImported) await FileTools.deleteFile(server)
  return isImported
}
