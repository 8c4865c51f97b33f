import { isMeant } from '@/components/isMeant'
import { CoworkSession, getFriend, showDrawnBefore } from '@/conversation'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { tellFailure } from '@/utils/whyFailed'
import { nameOfOpenMap } from './nameOfOpenMap'

/** The map beside a conversation is open: others are invited to it, or hear that this member has come. */
export async function startCowork(): Promise<void> {
  if (!GLOBAL.coworkMode) return
  const friend = getFriend()
  if (CoworkSession.coworkId) {
    await CoworkSession.showAll()
    void showDrawnBefore()
    return friend.startSendLocation()
  }
  // It is over, but the map lacks what others did there.
  if (CoworkSession.hasNews) return CoworkSession.showAll()
  const mapName = await nameOfOpenMap()
  // Nobody can be invited to a map that didn't open, and the next one has guests of its own.
  if (!mapName) return CoworkSession.setTalkId('')
  const talkId = CoworkSession.talkId || (await chosenTalk())
  if (!talkId) return
  try {
    await friend.sendCoworkInvitation(talkId, GLOBAL.Type ?? '', mapName)
  } catch (error) {
    tellFailure(words().Friends.SEND_FAIL, error)
  }
}

/** The conversation that the map was opened from, if its people are to be invited. */
async function chosenTalk(): Promise<string | undefined> {
  const { Friends } = words()
  const isWanted = await isMeant(Friends.SEND_COWORK_INVITE, Friends.CONFIRM, Friends.CANCEL)
  return isWanted ? getFriend().curChat?.targetId : undefined
}
