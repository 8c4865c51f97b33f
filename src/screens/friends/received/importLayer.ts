import { OMap } from '@/bridge/EngineBridge'
import { getFriend, type HistoryEntry, MsgConstant } from '@/conversation'
import { files } from '@/platform/files/files'
import { extension } from '@/platform/files/path'
import { fileContent } from '../chat/fileContent'
import type { ImportedData } from './importDataset'
import { unpacked } from './unpacked'

export interface SharedLayer {
  text: string
  /** The message that has brought the layer's own data, if they were shared. */
  data?: HistoryEntry
}

/** The layers that a message has brought, each with its data: the receiver's own may bear the same name. */
export async function sharedLayers(talkId: string, message: HistoryEntry): Promise<SharedLayer[]> {
  const texts = await unpacked(fileContent(message.originMsg)!.message.filePath, async (folder) => {
    const found = (await files.listDeep(folder)).filter(({ path }) => extension(path) === 'xml')
    return Promise.all(found.map(({ path }) => files.readText(path)))
  })
  return Promise.all(
    texts.map(async (text) => {
      const shown = await OMap.getXMLLayerData(text)
      return { text, data: shown && dataBeside(talkId, message, shown) }
    }),
  )
}

type DataName = Pick<ImportedData, 'alias' | 'dataset'>

/** Of the same sender and, where data were shared several times, those that came at about the same time. */
function dataBeside(talkId: string, { originMsg }: HistoryEntry, { alias, dataset }: DataName) {
  const isWanted = (entry: HistoryEntry) => {
    const { type, message } = fileContent(entry.originMsg) ?? {}
    return (
      type === MsgConstant.MSG_DATASET &&
      entry.originMsg.user.id === originMsg.user.id &&
      message?.datasourceAlias === alias &&
      message.fileName === `${dataset}.zip`
    )
  }
  const distance = (entry: HistoryEntry) => Math.abs(entry.originMsg.time - originMsg.time)
  const found = getFriend().getTargetUser(talkId).message.filter(isWanted)
  return found.sort((one, other) => distance(one) - distance(other))[0]
}
