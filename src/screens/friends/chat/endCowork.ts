import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { getFriend } from '@/conversation'
import { endMap, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { asks } from '../asks'

/** Ends the work on a map beside this conversation, once the user means it and the map's changes are looked after. */
export async function askToEndCowork(talkId: string): Promise<void> {
  if (!(await asks(words().Friends.ALERT_EXIT_COWORK))) return
  const isOpen = await OMap.isAnyMapOpened().catch(() => false)
  if (isOpen && (await OMap.mapIsModified()))
    return GLOBAL.SaveMapView?.setVisible(true, null, async () => {
      await endCowork()
      NavigationService.replace('CoworkTabs', { screen: 'Chat', params: { targetId: talkId } })
    })
  await endCowork()
  NavigationService.pop()
}

/** Leaves the cowork and closes its map, as it is. */
export async function endCowork(): Promise<void> {
  getFriend().setCurMod(undefined)
  getFriend().curChat?.setCoworkMode(false)
  GLOBAL.coworkMode = false
  await getFriend().leaveCowork()
  await store.dispatch(endMap())
}
