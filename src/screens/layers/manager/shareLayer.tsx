/*
 * Sends a layer into a conversation, with its dataset if the user wants that. `shareLayer` checks
 * the account and the type and finds the conversation, `askToSend` puts the question, and `send`
 * packs the archives and hands them to the outbox. Packing is done under the loading sign and must
 * succeed as a whole before the chat is opened. The choice about the dataset lives in a variable
 * of `askToSend`, which the dialog's content writes and its confirmation reads.
 */
import { useState } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { DatasetType, type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { ListSeparator } from '@/components'
import { iconOfLayer } from '@/components/layerIcon'
import { look } from '@/components/look'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { ConstPath } from '@/constants/ConstPath'
import { UserType } from '@/constants/UserType'
import { CoworkSession, getFriend, MsgConstant } from '@/conversation'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { safeName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { store } from '@/store'
import { size } from '@/styles'
import { accountFolder } from '@/utils/accountFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { showOutcome, tellFailure } from '@/utils/whyFailed'
import { Badge } from '../../friends/Badge'
import { sendArchive } from '../../friends/chat/outbox'
import { layerTitle } from '../../map/layerTitle'
import { packMedia } from '../../mine/sharing/packMedia'

/**
 * Other types, such as pictures and groups, are turned down with a message.
 */
const shared: unknown[] = [DatasetType.CAD, DatasetType.POINT, DatasetType.LINE, DatasetType.REGION]

/** Sends a layer to a friend, or to those with whom the map is open. Their conversation shows how it goes. */
export function shareLayer(layer: LayerRecord) {
  const { PLEASE_LOGIN_AND_SHARE, UNSUPPORTED_LAYER_TO_SHARE } = words().Prompt
  if (!UserType.isOnlineUser(store.getState().user.currentUser)) return Toast.show(PLEASE_LOGIN_AND_SHARE)
  if (!shared.includes(layer.type)) return Toast.show(UNSUPPORTED_LAYER_TO_SHARE)
  // False outside cowork mode, which leads to the choice of a friend. Within it the session's
  // conversation goes before the chat that is open.
  const talkId = GLOBAL.coworkMode && (CoworkSession.talkId || getFriend().curChat?.targetId)
  if (talkId) askToSend(layer, talkId)
  else NavigationService.navigate('SelectFriend', { callBack: (id: string) => askToSend(layer, id) })
}

function askToSend(layer: LayerRecord, talkId: string): void {
  const { title } = getFriend().getTargetUser(talkId)
  // Starts off, like the switch in `ShareQuestion`; the two must agree, as confirming untouched
  // sends this value.
  let withData = false
  const keep = (isOn: boolean) => {
    withData = isOn
  }
  GLOBAL.SimpleDialog?.set({
    dialogStyle: { height: 'auto' },
    renderCustomeView: () => <ShareQuestion layer={layer} title={title} onChange={keep} />,
    // Reads `withData` when pressed, so the last position of the switch counts.
    confirmAction: () => void send(layer, talkId, withData),
  })
  GLOBAL.SimpleDialog?.setVisible(true)
}

async function send(layer: LayerRecord, talkId: string, withData: boolean): Promise<void> {
  const { name, path, datasetName, datasourceAlias } = layer
  const title = layerTitle(layer)
  let archives: string[]
  GLOBAL.Loading?.setLoading(true, words().Prompt.SHARING)
  try {
    // An archive is added only once it is written, the layer's first; `send` later tells them
    // apart by this order.
    archives = [
      await packed('MyExportLayer', `${name}.xml`, async (file) =>
        files.write(file, await OMap.getLayerAsXML(path)),
      ),
    ]
    if (withData)
      archives.push(
        await packed('MyExportDataset', `${datasetName}.json`, async (file, folder) => {
          await OMap.getDatasetToGeoJson(datasourceAlias, datasetName, file)
          // Puts the media of the dataset into the same folder, from where `packed` takes them
          // into the archive.
          await packMedia({ alias: datasourceAlias, datasetName }, folder, (text) => showOutcome('', text))
        }),
      )
  } catch (error) {
    // Ends the sending here, so nothing is sent and no page changes; `finally` still takes the
    // loading sign away.
    return tellFailure(words().Prompt.SHARE_FAILED, error)
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
  // `ofData` is undefined when the dataset wasn't asked for.
  const [ofLayer = '', ofData] = archives
  // Whoever leaves the conversation is back on the map.
  NavigationService.goBack('SelectFriend')
  NavigationService.navigate('Chat', { targetId: talkId })
  // Started before the layer is sent but not awaited: its promise goes along with the layer's
  // message.
  const data =
    ofData && sendArchive(talkId, MsgConstant.MSG_DATASET, ofData, datasetName, { datasourceAlias })
  // Whoever has got the layer can then show what it shows here.
  await sendArchive(talkId, MsgConstant.MSG_LAYER, ofLayer, title, {}, data || undefined)
}

/** An archive of one file, which `write` makes in a folder, and of what it puts beside that. */
async function packed(
  archive: string,
  name: string,
  write: (file: string, folder: string) => Promise<unknown>,
): Promise<string> {
  const folder = accountFolder(store.getState().user.currentUser.userName) + ConstPath.RelativePath.Temp
  // Asks for a name that is still free, so an earlier archive isn't overwritten.
  const zip = folder + (await DataImportUtils.getAvailableFileName(folder.slice(0, -1), archive, 'zip'))
  // The random part keeps two shares that run at once out of each other's files.
  const side = `${unfinishedFolder}/share-${crypto.randomUUID()}`
  try {
    await write(`${side}/${safeName(name)}`, side)
    // Listed after `write` is done, so whatever it put beside the named file is packed too.
    const parts = (await files.list(side)).map(({ path }) => path)
    // A falsy result becomes an error, which `send` reports as a failed share.
    if (!(await FileTools.zipFiles(parts, zip))) throw new Error(`${zip} can't be written`)
  } finally {
    // Runs after failures as well; the archive lies outside this folder and stays.
    await files.remove(side)
  }
  return zip
}

interface ShareQuestionProps {
  layer: LayerRecord
  /** Of the conversation. */
  title: string
  /**
   * Told of each change, as the caller can't see the state in here.
   */
  onChange: (withData: boolean) => void
}

function ShareQuestion({ layer, title, onChange }: ShareQuestionProps) {
  const [withData, setWithData] = useState(false)
  // The state redraws the switch, while the callback keeps the value for the dialog's
  // confirmation.
  const change = (isOn: boolean) => {
    setWithData(isOn)
    onChange(isOn)
  }
  const text = [styles.text, { fontSize: size.fontSize.fontSizeLg }]
  return (
    <View style={styles.question}>
      <Text style={text}>{words().Application.SEND_TO}</Text>
      <View style={styles.line}>
        <Badge name={title} />
        <Text numberOfLines={1} style={text}>
          {title}
        </Text>
      </View>
      <ListSeparator />
      <View style={styles.line}>
        <Image source={iconOfLayer(layer)} style={styles.icon} />
        <Text numberOfLines={1} style={text}>
          {layerTitle(layer)}
        </Text>
      </View>
      <View style={styles.switch}>
        <SwitchRow title={words().Friends.SHARE_DATASET} value={withData} onChange={change} />
      </View>
    </View>
  )
}

/**
 * `text` may shrink, so that a long title is cut within its line instead of running out of the
 * row.
 */
const styles = StyleSheet.create({
  question: { alignSelf: 'stretch', padding: 16, gap: 12 },
  line: { gap: 12, flexDirection: 'row', alignItems: 'center' },
  // Such a row has margins of its own, and its line is that of the dialog's buttons.
  switch: { marginHorizontal: -16, marginBottom: -17 },
  icon: { width: 32, height: 32 },
  text: { flexShrink: 1, color: look.ink, textAlign: 'left' },
})
