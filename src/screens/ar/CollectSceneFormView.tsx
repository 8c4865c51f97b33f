/*
 * Records a walk in the camera's picture and saves it as a line, a region or points in the given
 * datasource. Each AR state that carries a kind opens the datasets and starts recording, then a
 * dialog asks for the datum; confirming it discards what was recorded so far and fixes the start
 * position. The toolbar rows call the native service, which holds the recorded data, while React
 * state covers only the displayed length, the open row and the tap hint. Leaving closes the
 * datasource first, and unmounting then destroys the service.
 */
import { useEffect, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { type ArState, OCollectSceneFormView, OVCollectSceneFormView } from '@/bridge/EngineBridge'
import type { DialogHandle } from '@/components'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { whatLacks } from '../map/storedOrTold'
import type { Coordinate } from '../navigation/CoordinateInputView'
import { ArBar, type ArButton } from './ArBar'
import { ArPage } from './ArPage'
import { AskSouth } from './AskSouth'
import { setDatum } from './setDatum'
import { tellNotKept } from './tellNotKept'

interface CollectSceneFormViewProps {
  datasourceAlias: string
  /** Takes lines and regions. */
  datasetName: string
  datasetPointName: string
  point: Coordinate
}

const service = OCollectSceneFormView

/** Records where the device is carried, and keeps it as a line, a region or points. */
export function CollectSceneFormView({
  datasourceAlias,
  datasetName,
  datasetPointName,
  point,
}: CollectSceneFormViewProps) {
  const [totalLength, setLength] = useState(0)
  // Which labelled row stands above the bottom bar; undefined means that none is open. It stays
  // closed until the first session has begun.
  const [row, setRow] = useState<'collect' | 'mode'>()
  // True only in view mode 1, where the page shows the hint about tapping.
  const [takesTaps, setTakesTaps] = useState(false)
  const dialog = useRef<DialogHandle>(null)
  // A ref rather than state, because a second press must see the change at once, before any new
  // render.
  const isLeaving = useRef(false)
  /** Where the device is when a session begins. */
  const start = useRef(point)
  const { Application, Map_Main_Menu, Profile, Prompt } = words()

  // The empty dependency list ties the subscription and the native service to one mount. The
  // subscription goes first, so no length event reaches a component that is gone.
  useEffect(() => {
    const subscription = service.onTotalLength(setLength)
    return () => {
      subscription.remove()
      void service.onDestroy()
    }
  }, [])

  // The order matters: the datasets must be open before recording starts, and the row and the
  // dialog appear only when both have worked. A failure anywhere ends in a message and leaves the
  // row as it was.
  async function begin() {
    try {
      const own = accountFolder(store.getState().user.currentUser.userName)
      const folder = await FileTools.appendingHomeDirectory(own + ConstPath.RelativeFilePath.AR)
      // The tuple type lets the three names be spread into fixed parameters; a plain string array
      // would not type-check there.
      const source = [datasourceAlias, datasetName, datasetPointName] as const
      const count = await service.initSceneFormView(...source, GLOBAL.language ?? 'EN', folder)
      if (count > 0) Toast.show(Application.AR_STORED_LATER)
      await service.startRecording()
      setRow('collect')
      dialog.current?.setDialogVisible(true)
    } catch (error) {
      tellNotKept(error)
    }
  }
  // A state may carry a place, a kind, both or neither. The place is stored first, so the session
  // begun right after it already has the newest start position. x is the longitude and y the
  // latitude.
  const hear = ({ kind, place }: ArState) => {
    if (place) start.current = { x: place.lon, y: place.lat }
    if (kind) void begin()
  }
  const fix = ({ x, y }: Coordinate) => void service.fixedPosition(false, x, y, 0)
  // Data recorded before the datum was confirmed is cleared before the position is fixed. Waiting
  // for the clearing keeps the two native calls in that order. Without a known start position
  // nothing is fixed.
  async function confirmDatum() {
    dialog.current?.setDialogVisible(false)
    await service.clearData()
    if (start.current) fix(start.current)
  }
  // Offers the position that was fixed already, and falls back to the start position when the
  // service has none.
  const changeDatum = async () => setDatum((await service.getFixedPosition()) ?? start.current, fix)
  async function startAnew() {
    Toast.show(Map_Main_Menu.MAP_AR_AI_ASSISTANT_SCENE_FORM_COLLECT_START)
    await service.startRecording()
  }
  // The length on the screen is set back by hand once the data is cleared, without waiting for
  // another length event.
  async function clear() {
    await service.clearData()
    setLength(0)
  }
  // Builds a button handler around a save that answers true or false. True shows the success
  // message, false shows the text from lacking, which is worked out only then, and an exception
  // goes to tellNotKept. A failure inside lacking is caught the same way, because it is awaited
  // within the try block.
  const saving =
    (title: string, work: () => Promise<boolean>, lacking = async () => Prompt.SAVE_FAILED) =>
    async () => {
      GLOBAL.Loading?.setLoading(true, title)
      try {
        const isSaved = await work()
        Toast.show(isSaved ? Map_Main_Menu.MAP_AR_AI_SAVE_SUCCESS : await lacking())
      } catch (error) {
        tellNotKept(error)
      } finally {
        // Runs after success, refusal and failure alike; otherwise the loading cover would stay
        // over the page.
        GLOBAL.Loading?.setLoading(false)
      }
    }
  // Saves a walk as one figure. Points don't come through here: their button uses saving directly,
  // so it neither stops the recording nor calls routeAdd.
  const savingWalk = (title: string, kind: 'line' | 'region', save: () => Promise<boolean>) =>
    saving(
      title,
      async () => {
        // Recording stops before the save, so that the walk doesn't grow while it is written.
        // routeAdd runs after the save even when the answer is false, but not when the save
        // throws.
        await service.stopRecording()
        const isSaved = await save()
        await service.routeAdd()
        return isSaved
      },
      // Without a datum no walk has places, however long it is.
      async () =>
        (await service.getFixedPosition()) ? whatLacks(kind) : Profile.MAP_AR_DATUM_PLEASE_TOWARDS_SOUTH,
    )
  async function showHistory() {
    // When the history can't be read, the page still opens, with an empty list.
    const { history } = await service.getHistoryData().catch(() => ({ history: [] }))
    NavigationService.navigate('CollectSceneFormHistoryView', { history })
  }
  /** Whatever nobody has saved is kept as a line. */
  async function back() {
    // Closing takes time, and a second press meanwhile would close the datasource and go back
    // twice. The flag is never reset, since the page is left even when closing fails.
    if (isLeaving.current) return
    isLeaving.current = true
    // A true answer means that something was kept, and only then does the success message appear.
    // A failure is told by tellNotKept and does not hold the user on the page.
    if (await service.closeCurrentDatasource().catch(tellNotKept))
      Toast.show(Map_Main_Menu.MAP_AR_AI_SAVE_SUCCESS)
    NavigationService.goBack('CollectSceneFormView')
  }
  // Returns a press handler for one mode. The hint and the row change at once, without waiting for
  // the service, and a refusal by the service is ignored. Choosing a mode also swaps the mode row
  // for the collect row.
  const choose = (mode: 0 | 1) => () => {
    service.setViewMode(mode).catch(() => undefined)
    setTakesTaps(mode === 1)
    setRow('collect')
  }
  // Pressing the button of the open row closes it, and the other button switches rows. With
  // 'collect' open, pressing 'mode' shows 'mode', and pressing it again leaves undefined, so no
  // row is drawn.
  const toggle = (wanted: 'collect' | 'mode') => () => setRow(row === wanted ? undefined : wanted)

  const texts = Map_Main_Menu
  const icons = getThemeAssets().ar.toolbar
  const rows: Record<'collect' | 'mode', ArButton[]> = {
    collect: [
      { title: texts.MAP_AR_AI_ASSISTANT_NEWDATA, image: icons.icon_new, press: startAnew },
      { title: texts.MAP_AR_AI_CLEAR, image: icons.icon_ar_toolbar_close, press: clear },
      {
        title: texts.MAP_AR_AI_SAVE_LINE,
        image: icons.icon_save_line,
        press: savingWalk(texts.MAP_AR_AI_SAVE_LINE, 'line', () => service.saveData('line')),
      },
      {
        title: texts.MAP_AR_AI_SAVE_POINT,
        image: icons.icon_ar_toolbar_save_point,
        press: saving(texts.MAP_AR_AI_SAVE_POINT, () => service.saveGPSData('point')),
      },
      {
        title: texts.MAP_AR_AI_SAVE_REGION,
        image: icons.region,
        press: savingWalk(texts.MAP_AR_AI_SAVE_REGION, 'region', () => service.saveRegionData()),
      },
    ],
    mode: [
      { title: texts.MAP_AR_AI_SCENE_TRACK_COLLECT, image: icons.line, press: choose(0) },
      { title: texts.MAP_AR_AI_SCENE_POINT_COLLECT, image: icons.point, press: choose(1) },
    ],
  }
  const buttons: ArButton[] = [
    { title: Application.CLOSE, image: icons.icon_cancel, press: back },
    { title: Application.AR_HISTORY, image: icons.icon_ar_history, press: showHistory },
    { title: Application.AR_WAY_TO_COLLECT, image: icons.icon_ar_toolbar_switch, press: toggle('mode') },
    { title: Application.FOLD, image: icons.icon_flex, press: toggle('collect') },
    { title: Profile.MAP_AR_DATUM_SETTING, image: icons.ai_setting, press: changeDatum },
  ]
  return (
    <ArPage
      title={texts.MAP_AR_AI_ASSISTANT_SCENE_FORM_COLLECT}
      view={OVCollectSceneFormView}
      hint={takesTaps ? texts.MAP_AR_AI_SCENE_POINT_COLLECT_CLICK_HINT : undefined}
      back={() => void back()}
      onAr={hear}
      bottomBar={<ArBar buttons={buttons} />}
    >
      <View style={styles.foot}>
        <Text role="status" style={styles.length}>
          {`${texts.MAP_AR_AI_ASSISTANT_SCENE_FORM_COLLECT_TOTALLENGTH}${totalLength}m`}
        </Text>
        {row && <ArBar labelled buttons={rows[row]} />}
      </View>
      <AskSouth ref={dialog} onConfirm={() => void confirmDatum()} />
    </ArPage>
  )
}

/**
 * The foot lies over the camera view. With box-none its empty area lets touches through to the
 * picture, while the buttons inside it still react.
 */
const styles = StyleSheet.create({
  foot: { position: 'absolute', left: 0, right: 0, bottom: 0, pointerEvents: 'box-none' },
  length: {
    alignSelf: 'flex-start',
    margin: 12,
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderRadius: 18,
    fontSize: letters(18),
    fontWeight: '600',
    color: '#FFFFFF',
    backgroundColor: 'rgba(24, 24, 24, 0.7)',
  },
})
