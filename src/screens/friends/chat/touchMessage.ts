/*
 * Reacts to a touch on a message by its kind: a picture goes to the caller's `view`, another file
 * is fetched or imported, a place is shown on a map. Anything else is ignored. Fetching and
 * importing take a touch each.
 */
import { ConstOnline } from '@/constants/ConstOnline'
import { getFriend, type HistoryEntry, MsgConstant } from '@/conversation'
import { onlineUser } from '@/conversation/currentUser'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { asks } from '../asks'
import { fetchFile, isFetching, isHere } from '../received/fetchFile'
import { importReceived } from '../received/importReceived'
import { fileContent } from './fileContent'

/**
 * What the open conversation lends to a touch: its id, needed to find and fetch files, and its way
 * to show pictures.
 */
export interface TouchedIn {
  talkId: string
  /** Shows a picture over the whole screen. */
  view: (message: HistoryEntry) => void
}

/** Opens what a message brings, as what it is. */
export async function touchMessage(message: HistoryEntry, { talkId, view }: TouchedIn): Promise<void> {
  const content = fileContent(message.originMsg)
  if (content?.type === MsgConstant.MSG_PICTURE) return view(message)
  if (content) return touchFile(talkId, message)
  const place = message.originMsg.message
  // Plain text has no `type`, and `in` would throw on a string, so that is ruled out first.
  if (typeof place === 'string' || !('type' in place) || place.type !== MsgConstant.MSG_LOCATION) return
  const { longitude, latitude } = place.message as { longitude: number; latitude: number }
  showPlace(longitude, latitude)
}

function showPlace(longitude: number, latitude: number) {
  const { LOCATION_COWORK_NOTIFY, LOCATION_SHARE_NOTIFY } = words().Friends
  if (GLOBAL.coworkMode) return Toast.show(LOCATION_COWORK_NOTIFY)
  // There is one map at a time, and the open one may have changes.
  if (NavigationService.isInMap() || NavigationService.isInMap3D()) return Toast.show(LOCATION_SHARE_NOTIFY)
  // Written as a negation so that NaN is turned away as well: each comparison with it is false.
  if (!(Math.abs(longitude) <= 180 && Math.abs(latitude) <= 90)) return
  NavigationService.navigate('MapViewSingle', {
    wsData: { ...ConstOnline.Google, layerIndex: 3 },
    isExample: true,
    noLegend: true,
    showMarker: { longitude, latitude },
  })
}

async function touchFile(talkId: string, message: HistoryEntry): Promise<void> {
  // One's own files came from this account, so there is nothing to fetch or import.
  if (message.originMsg.user.id === onlineUser()?.userId) return
  const { Friends } = words()
  if (isFetching(talkId, message)) return Toast.show(Friends.WAIT_DOWNLOADING)
  if (!(await isHere(message))) {
    const { progress } = fileContent(message.originMsg)!.message
    // A progress of 100 without the file means that it had come once and is gone, hence the other
    // question. Either way a yes fetches it.
    const question = progress === 100 ? Friends.DATA_NOT_FOUND : Friends.RECEIVE_CONFIRM
    if (await asks(question)) await fetchFile(talkId, message)
    return
  }
  // Reads the entry again, since the one from the row may be older than what the conversation
  // holds now. If it has gone, nothing is imported.
  const latest = getFriend().getMsgByMsgId(talkId, message.msgId)
  if (latest) await importReceived(talkId, latest)
}
