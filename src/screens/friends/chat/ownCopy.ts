import { getFriend, isCoworkOpen, MsgConstant } from '@/conversation'
import { words } from '@/language'
import { readableName } from '@/platform/files/safeName'
import { store } from '@/store'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { showOutcome } from '@/utils/whyFailed'
import { coworkCopy } from '../coworkCopy'
import { importSentMap } from '../received/importReceived'
import { fileContent } from './fileContent'

interface Invitation {
  coworkId: string
  mapName: string
  talkId: string
}

/**
 * Where one's own copy of a map lies. One that was sent before the invitation, and never taken in, is taken in now, unless
 * the cowork is over.
 */
export async function ownCopy({ mapName, coworkId, talkId }: Invitation): Promise<string | undefined> {
  const path = await pathOf(mapName)
  if (path) return path
  if (!(await isCoworkOpen(coworkId, talkId))) return undefined
  const sent = getFriend()
    .getTargetUser(talkId)
    .message.findLast(({ originMsg }) => {
      const content = fileContent(originMsg)
      return (
        content?.type === MsgConstant.MSG_MAP &&
        readableName(content.message.fileName) === readableName(`${mapName}.zip`)
      )
    })
  if (!sent) {
    showOutcome(words().Friends.NO_SUCH_MAP, coworkCopy())
    return undefined
  }
  return (await importSentMap(talkId, sent)) ? pathOf(mapName) : undefined
}

/** A name that nobody could read was changed on its way here. */
async function pathOf(mapName: string): Promise<string | undefined> {
  const maps = await DataImportUtils.getLocalData(store.getState().user.currentUser, 'MAP')
  const file = `${mapName}.xml`
  const found = maps.find(({ name }) => name === file) ?? maps.find(({ name }) => name === readableName(file))
  return found?.path
}
