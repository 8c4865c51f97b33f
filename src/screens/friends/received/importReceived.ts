/*
 * Imports what a chat message has brought, once the user agrees. Maps and plain files go into the
 * account, while datasets and layers need a map that is open beside the conversation. A layer's
 * data travel in a message of their own, so they are fetched first, then imported, then the layer
 * is inserted on top of them. Where data ended up is noted on their message as importedAs, which
 * lets later layers use them again. The imports run inside told, which shows the progress and the
 * outcome.
 */
import { OMap } from '@/bridge/EngineBridge'
import {
  ChatMessageDispatcher,
  CoworkSession,
  getFriend,
  type HistoryEntry,
  MsgConstant,
} from '@/conversation'
import { me } from '@/conversation/currentUser'
import { words } from '@/language'
import { makeNewestCurrent } from '@/screens/map/toolbar/tools/addData/makeNewestCurrent'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { succeeds } from '@/utils/whyFailed'
import { asks } from '../asks'
import { fileContent } from '../chat/fileContent'
import { canOpenMap } from '../openCoworkMap'
import { fetchFile, isFetching, isHere } from './fetchFile'
import { type ImportedData, importDataset } from './importDataset'
import { type SharedLayer, sharedLayers } from './importLayer'
import { importMap, importOwn } from './importMap'

/** Asks whether what has come shall be imported, and does so. */
export async function importReceived(talkId: string, received: HistoryEntry): Promise<void> {
  const { IMPORT_CONFIRM, OPENCOWORKFIRST, WAIT_DOWNLOADING } = words().Friends
  const { type, message } = fileContent(received.originMsg)!
  if (type === MsgConstant.MSG_MAP || type === MsgConstant.MSG_FILE) {
    const take = type === MsgConstant.MSG_MAP ? importMap : importOwn
    if (await asks(IMPORT_CONFIRM)) await told(() => take(message.filePath))
    return
  }
  // During an online session neither layers nor datasets are taken in; maps and files have been
  // dealt with above.
  if (CoworkSession.coworkId) return Toast.show(words().Friends.ONLINECOWORK_DISABLE_OPERATION)
  // Layers and datasets belong into a map, and the conversation has one only while people work together.
  if (!GLOBAL.coworkMode || !(await OMap.isAnyMapOpened().catch(() => false))) {
    // canOpenMap gives its own reason when it refuses, so the question comes only where a map can
    // be opened. The import isn't resumed afterwards: the user has to start it again from the
    // message.
    if (canOpenMap() && (await asks(OPENCOWORKFIRST))) NavigationService.navigate('SelectModule')
    return
  }
  if (!(await asks(IMPORT_CONFIRM))) return
  if (type === MsgConstant.MSG_DATASET)
    return void (await told(async () => Boolean(await importData(talkId, received))))

  // An archive that can't be read yields no layers, and told then gets false and reports no
  // success.
  const layers = await sharedLayers(talkId, received).catch((error) => {
    console.warn(`A shared layer can't be read: ${error}`)
    return []
  })
  // Their own place in the conversation shows how they come.
  for (const { data } of layers) {
    if (!data || (await isHere(data))) continue
    if (isFetching(talkId, data)) return Toast.show(WAIT_DOWNLOADING)
    if (!(await fetchFile(talkId, data))) return
  }
  await told(async () => {
    // One after the other, so that each import sees the names that the one before has taken. An
    // error ends the loop, and layers added until then stay.
    for (const layer of layers) await addLayer(talkId, layer)
    if (layers.length > 0) await makeNewestCurrent(false)
    return layers.length > 0
  })
}

async function importData(talkId: string, { msgId }: HistoryEntry): Promise<ImportedData | undefined> {
  const { userId, userName } = me()
  // The file may have come since the message was drawn.
  const { filePath, datasourceAlias = '' } = fileContent(
    getFriend().getMsgByMsgId(talkId, msgId)!.originMsg,
  )!.message
  const importedAs = await importDataset(filePath, datasourceAlias, userName)
  // If Wells is taken in Town, for example, the note reads Town and Wells_1. An import without any
  // dataset leaves the message as it was.
  if (importedAs) ChatMessageDispatcher.editMessage({ userId, talkId, msgId, editItem: { importedAs } })
  return importedAs
}

async function addLayer(talkId: string, { text, data }: SharedLayer): Promise<void> {
  const known = data?.importedAs
  // Data that were imported before and are still open are used again; otherwise they are imported
  // now. A layer that came without data has no place at all.
  const place = known && (await isOpen(known)) ? known : data && (await importData(talkId, data))
  // Inserted without a place, the layer could show the receiver's own dataset of the same name as
  // if it were the sender's.
  if (data && !place) throw new Error('Its data can’t be imported')
  await OMap.insertXMLLayer(0, text, place && { alias: place.alias, dataset: place.dataset })
}

/**
 * The alias alone isn't enough, as another file may be open under it. A dataset's name that is
 * available again means that the dataset is gone.
 */
async function isOpen({ server, alias, dataset }: ImportedData): Promise<boolean> {
  const open = await OMap.getDatasources()
  if (!open.some((each) => each.alias === alias && each.server === server)) return false
  return !(await OMap.isAvailableDatasetName(alias, dataset))
}

/** Takes a map into the account that somebody wants to go on with at once, and fetches it before if need be. */
export async function importSentMap(talkId: string, sent: HistoryEntry): Promise<boolean> {
  const { IMPORT_CONFIRM, WAIT_DOWNLOADING } = words().Friends
  if (isFetching(talkId, sent)) {
    Toast.show(WAIT_DOWNLOADING)
    return false
  }
  if (!(await asks(IMPORT_CONFIRM))) return false
  if (!(await isHere(sent)) && !(await fetchFile(talkId, sent))) return false
  // The entry that was passed in may date from before the fetch, so the path is read from the
  // message as it is now.
  const { originMsg } = getFriend().getMsgByMsgId(talkId, sent.msgId)!
  return told(() => importMap(fileContent(originMsg)!.message.filePath))
}

/** Says that something was imported only when something was. */
async function told(work: () => Promise<boolean>): Promise<boolean> {
  const { IMPORT_DATA, IMPORT_SUCCESS, IMPORT_FAIL } = words().Friends
  GLOBAL.Loading?.setLoading(true, IMPORT_DATA)
  // The work is handed over as a function, so that it begins only after the progress is shown.
  const isImported = await succeeds(work(), IMPORT_FAIL)
  GLOBAL.Loading?.setLoading(false)
  if (isImported) Toast.show(IMPORT_SUCCESS)
  return isImported
}
