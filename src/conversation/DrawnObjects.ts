import type { GeometryNews, News } from './GeometryNews'
import { keepNews, keepSettled } from './keptNews'
import { MsgConstant } from './MsgConstant'

/** When somebody did something, by the clock that all members share; of two in the same instant the greater id counts. */
interface Moment {
  edited: number
  by: string
}

const momentOf = ({ user, message }: News): Moment => ({ edited: message.edited ?? 0, by: user.id })
const isLater = (one: Moment, other?: Moment): boolean =>
  !other || one.edited > other.edited || (one.edited === other.edited && one.by > other.by)

/** Members number what they draw over all layers, whose paths may differ from map to map. */
const keyOf = ({ layerPath, id, geoUserID }: GeometryNews) =>
  JSON.stringify(geoUserID ? [id, geoUserID] : [id, layerPath])

/** How far the clock of the member whose clock is furthest ahead is before this device's, in milliseconds. */
let ahead = 0
let last = 0
const heard = new Set<string>()
const latest = new Map<string, News>()
const onMap = new Map<string, News>()

/**
 * The objects of the running cowork: the last thing that any member did to each, and what this device's map shows of it. Of
 * two changes the later one holds on every map, in whatever order they arrive.
 */
export const DrawnObjects = {
  forget(): void {
    ahead = 0
    last = 0
    heard.clear()
    latest.clear()
    onMap.clear()
  },
  /**
   * The moment of a change made here. The clocks of devices differ, so all go by the one that is furthest ahead: whoever
   * changes what somebody else has changed does so later.
   */
  moment(): number {
    last = Math.max(last + 1, Date.now() + ahead)
    return last
  },
  /** Letters say what time it is for their senders, and what was done is past for everybody. */
  setClock(time: number): void {
    ahead = Math.max(ahead, time - Date.now())
    last = Math.max(last, time)
  },
  /** Notes what a member did. False when that is known already: a letter can come twice, and in another one again. */
  hear(news: News): boolean {
    const key = keyOf(news.message)
    const moment = momentOf(news)
    const mark = JSON.stringify([key, moment])
    if (heard.has(mark)) return false
    heard.add(mark)
    DrawnObjects.setClock(moment.edited)
    const known = latest.get(key)
    if (!isLater(moment, known && momentOf(known))) return true
    latest.set(key, news)
    void keepNews(key, news)
    return true
  },
  /** This device's map shows what that member did. */
  show(news: News): void {
    onMap.set(keyOf(news.message), news)
  },
  /** Nobody has to decide about it any more, also when this page is gone. */
  settle(news: News): void {
    const key = keyOf(news.message)
    const known = latest.get(key)
    // Something later from the same cowork is decided by itself.
    const isLast = known?.user.groupID !== news.user.groupID || !isLater(momentOf(known), momentOf(news))
    if (isLast) void keepSettled(key, news)
  },
  /** Whether the map shows what somebody did to the object after that. */
  isOutdated(news: News): boolean {
    const shown = onMap.get(keyOf(news.message))
    return shown !== undefined && isLater(momentOf(shown), momentOf(news))
  },
  /** Whether the map lacks the object because somebody has deleted it. */
  isDeleted: ({ message }: News): boolean =>
    onMap.get(keyOf(message))?.message.type === MsgConstant.MSG_COWORK_DELETE,
  /** The last news of each object, in the order in which they happened. */
  all: (): News[] => [...latest.values()].sort((a, b) => (isLater(momentOf(a), momentOf(b)) ? 1 : -1)),
}
