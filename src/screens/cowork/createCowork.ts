/*
 * Leads through three pages, friend, module and map, and then opens the chosen map for a cowork.
 * Each page's callback opens the next one and hands on what was chosen so far, so nothing is
 * stored until `createCowork` sets the talk's id.
 */
import { CoworkSession } from '@/conversation'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { askToChangeCowork } from '../friends/chat/endCowork'
import { coworkCopy } from '../friends/coworkCopy'
import { type Launcher, type OwnMap, openCoworkMap } from '../friends/openCoworkMap'
import { type MyDataRow, titleOf } from '../mine/list/MyData'

/** Lets the user choose with whom, how and on which map, and begins there. */
export function chooseCowork(): void {
  const chooseMap = (talkId: string, launcher: Launcher, index: number) =>
    NavigationService.navigate('MyMap', {
      title: words().Friends.SELECT_MAP,
      purpose: coworkCopy(),
      getItemCallback({ item }: MyDataRow) {
        // Takes away the three selection pages before the map opens, so the count has to follow
        // any change in the number of steps.
        NavigationService.pop(3)
        void createCowork(talkId, launcher, index, { name: titleOf(item), path: item.path ?? '' })
      },
    })
  const chooseModule = (talkId: string) =>
    NavigationService.navigate('SelectModule', {
      callBack: (launcher: Launcher, index: number) => chooseMap(talkId, launcher, index),
    })
  NavigationService.navigate('SelectFriend', { showType: 'all', callBack: chooseModule })
}

async function createCowork(talkId: string, launcher: Launcher, index: number, map: OwnMap): Promise<void> {
  // Passed on as a function, so that nothing begins before `askToChangeCowork` calls it.
  const begin = async () => {
    GLOBAL.Loading?.setLoading(true, words().Prompt.PREPARING)
    try {
      // The map invites them as soon as it is open.
      CoworkSession.setTalkId(talkId)
      await openCoworkMap(launcher, index, map)
    } catch (error) {
      console.warn(`No cowork begins: ${error}`)
      // The id was set before opening; clearing it keeps a failed start from leaving a talk behind
      // for the next map.
      CoworkSession.setTalkId('')
    } finally {
      GLOBAL.Loading?.setLoading(false)
    }
  }
  await askToChangeCowork(begin)
}
