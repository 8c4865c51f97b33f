import { CoworkSession, getFriend } from '@/conversation'
import { words } from '@/language'
import { endMap, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { askToSave, isMapChanged } from '../../map/saveOrLeave'
import { asks } from '../asks'

const isCoworking = () => Boolean(GLOBAL.coworkMode || CoworkSession.coworkId)

/**
 * Goes on with `next` once the user wants the map of the running cowork closed, with what the others did to it, and its own
 * changes are looked after. Without a cowork it goes on at once.
 */
export async function askToCloseCoworkMap(next: () => unknown): Promise<void> {
  if (!isCoworking()) return void (await next())
  const { Friends, Application } = words()
  const question = CoworkSession.hasNews ? Application.COWORK_NEWS_LEFT : Friends.ALERT_EXIT_COWORK
  if (await asks(question)) await askToSave(next)
}

/** Ends the work on a map beside this conversation, if the user means it. Whoever had changed that map goes on talking. */
export async function askToEndCowork(talkId: string): Promise<void> {
  const isChanged = await isMapChanged()
  await askToCloseCoworkMap(async () => {
    await endCowork()
    const isListed = getFriend().getTargetUser(talkId).title !== ''
    if (isChanged && isListed) NavigationService.navigate('Chat', { targetId: talkId })
  })
}

/** Begins another cowork in place of the running one, if the user means it: its members have nothing to do with the new map. */
export const askToChangeCowork = (begin: () => Promise<unknown>): Promise<void> =>
  askToCloseCoworkMap(async () => {
    if (isCoworking()) await endCowork()
    await begin()
  })

/** Leaves the cowork and closes its map, as it is, with its pages: the next cowork needs new ones. */
export async function endCowork(): Promise<void> {
  getFriend().setCurMod(undefined)
  getFriend().curChat?.setCoworkMode(false)
  GLOBAL.coworkMode = false
  await getFriend().leaveCowork()
  await store.dispatch(endMap())
  NavigationService.goBack('CoworkTabs')
}
