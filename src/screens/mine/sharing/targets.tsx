import { StyleSheet, Text } from 'react-native'
import { isMeant } from '@/components/isMeant'
import { look } from '@/components/look'
import { ConstPath } from '@/constants/ConstPath'
import { UserType } from '@/constants/UserType'
import { type ChatAction, MsgConstant } from '@/conversation'
import { words } from '@/language'
import { saveToDevice, share } from '@/platform/files/doors'
import { parentFolder } from '@/platform/files/path'
import { shareToCloud, store, type UserRecord } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { showOutcome, tellFailure, whyNotExported } from '@/utils/whyFailed'
import { type MyDataType, type ShareFlag, types } from '../list/MyData'
import { fileForDevice } from './fileForDevice'
import type { Parcel } from './parcelOf'
import type { ShareAction } from './ShareModal'

export interface ShareTarget {
  kind: string
  action: ShareAction
  /** Whether what a list has may go there. */
  flag: ShareFlag
  /** Some accounts have no way there. */
  isFor?: (user: Partial<UserRecord>) => boolean
  /** Takes the parcel where it is to go, and says how that went. */
  send: (parcel: Parcel) => Promise<void>
}

/** Where what the account has can go. A further target is a line here. */
export const targets: readonly ShareTarget[] = [
  { kind: 'local', action: 'actionOfLocal', flag: 'shareToLocal', send: keep },
  {
    kind: 'online',
    action: 'actionOfOnline',
    flag: 'shareToOnline',
    isFor: UserType.isOnlineUser,
    send: upload,
  },
  {
    kind: 'zandor',
    action: 'actionOfZandor',
    flag: 'shareToZandor',
    isFor: UserType.isZandorUser,
    send: upload,
  },
  {
    kind: 'wechat',
    action: 'actionOfWechat',
    flag: 'shareToWechat',
    send: handOver,
  },
  {
    kind: 'friend',
    action: 'actionOfFriend',
    flag: 'shareToFriend',
    isFor: UserType.isOnlineUser,
    send: toFriend,
  },
]

/**
 * Has the file written while the user waits, who also hears what isn't in it. Nothing: it couldn't be written, and the user
 * has been told.
 */
export async function written<File>(
  write: (tell: (missing: string) => void) => Promise<File>,
  text = words().Prompt.SHARING,
  failure = words().Prompt.SHARE_FAILED,
  success = '',
): Promise<File | undefined> {
  const missing: string[] = []
  GLOBAL.Loading?.setLoading(true, text)
  try {
    const file = await write((each) => missing.push(each))
    if (success || missing.length > 0) showOutcome(success, missing.join('\n'))
    return file
  } catch (error) {
    tellFailure(failure, error, whyNotExported(error))
    return undefined
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
}

/** Into the account's folder for exports, and from there to wherever the user keeps files. */
async function keep({ write }: Parcel): Promise<void> {
  const { Prompt, Application } = words()
  const { userName } = store.getState().user.currentUser
  const { ExternalData } = ConstPath.RelativePath
  const folder = `${accountFolder(userName)}${ExternalData}${ConstPath.RelativeFilePath.ExportData}`
  const path = await written(
    (tell) => write(folder.slice(0, -1), tell),
    Prompt.EXPORTING,
    Prompt.EXPORT_FAILED,
    Prompt.EXPORT_SUCCESS,
  )
  if (!path) return
  GLOBAL.SimpleDialog?.set({
    text: Prompt.EXPORT_TO,
    renderExtra: () => <Text style={styles.path}>{path}</Text>,
    confirmText: Application.SAVE_TO_DEVICE,
    confirmAction: () => saveExport(path).catch((error) => tellFailure(Prompt.SAVE_FAILED, error)),
  })
  GLOBAL.SimpleDialog?.setVisible(true)
}

async function saveExport(path: string): Promise<void> {
  const { name, write, drop } = await fileForDevice(path)
  const writeInSight = async () => {
    GLOBAL.Loading?.setLoading(true, words().Prompt.EXPORTING)
    return write().finally(() => GLOBAL.Loading?.setLoading(false))
  }
  await saveToDevice({ name, write: writeInSight }, drop)
}

async function upload({ name, writeForCloud }: Parcel): Promise<void> {
  const { Prompt, Application } = words()
  if (!(await isMeant(Application.SHARE_IS_PUBLIC, Prompt.SHARE, Prompt.CANCEL))) return
  const file = await written(writeForCloud)
  if (!file) return
  await store.dispatch(shareToCloud({ module: 'Mine', name, ...file }))
  await FileTools.deleteFile(parentFolder(file.path))
}

/** To another application of the device. It opens only right after a tap, so the question comes last. */
async function handOver({ write }: Parcel): Promise<void> {
  const { Prompt } = words()
  const path = await written((tell) => write(undefined, tell))
  if (!path) return
  const drop = () => FileTools.deleteFile(parentFolder(path))
  if (!(await isMeant(Prompt.OPEN_THRID_PARTY))) return void drop()
  await share(path, drop).catch((error) => tellFailure(Prompt.SHARE_FAILED, error))
}

/** Waits where a restart leaves it: what couldn't be sent can be sent again. */
export const writtenForChat = ({ write }: Parcel): Promise<string | undefined> =>
  written((tell) => write(`${accountFolder(store.getState().user.currentUser.userName)}Data/Temp`, tell))

/** What the chat says of an archive, by what is in it. */
const contents: Partial<Record<MyDataType, Pick<ChatAction, 'type' | 'extraInfo'>>> = {
  [types.map]: { type: MsgConstant.MSG_MAP },
  [types.mark]: { extraInfo: { datasourceAlias: 'Label' } },
}

/** The conversation with the friend or group opens and shows how it goes. */
async function toFriend(parcel: Parcel): Promise<void> {
  NavigationService.navigate('SelectFriend', {
    showType: 'all',
    async callBack(targetId: string) {
      const archive = await writtenForChat(parcel)
      if (!archive) return
      NavigationService.goBack('SelectFriend')
      // The conversation opens this list, too: below it, that would close the conversation.
      NavigationService.goBack('MyMap')
      const action = [
        { name: 'onSendFile', ...contents[parcel.type], filePath: archive, fileName: parcel.name },
      ]
      NavigationService.navigate('Chat', { targetId, action })
    },
  })
}

const styles = StyleSheet.create({
  path: { color: look.quiet, textAlign: 'center', overflowWrap: 'anywhere' } as object,
})
