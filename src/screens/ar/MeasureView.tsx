/*
 * Measures with an aim in the middle of the camera's picture and shows the readings as they
 * arrive. The native module holds the points; this component keeps the merged readings, the
 * current mode and whether a session is running. Each time a session appears, a dialog asks for
 * the datum, and confirming it fixes the last known position. The toolbar adds points, switches
 * between length and area, and saves into the dataset opened on mount.
 */
import { useEffect, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { picture } from '@/assets/picture'
import { type ArState, type MeasureReadings, OMeasureView, OVMeasureView } from '@/bridge/EngineBridge'
import type { DialogHandle } from '@/components'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Coordinate } from '../navigation/CoordinateInputView'
import { ArBar, type ArButton } from './ArBar'
import { ArPage } from './ArPage'
import { AskSouth } from './AskSouth'
import type { MeasureCollectData } from './afterDatum'
import { saveDrawing } from './saveDrawing'
import { setDatum } from './setDatum'
import { tellNotKept } from './tellNotKept'

/** Measures from point to point with what the middle of the picture points at, and keeps the line or the region. */
export function MeasureView({ datasourceAlias, datasetName, point }: MeasureCollectData) {
  const [isArea, setArea] = useState(false)
  // Starts empty, so the status text says that a surface is being looked for until an event sets
  // isFound.
  const [readings, setReadings] = useState<MeasureReadings>({})
  const [isThere, setThere] = useState(false)
  const dialog = useRef<DialogHandle>(null)
  /** Where the device is when a session begins. */
  const start = useRef(point)
  const { Application, Map_Main_Menu, Profile, Prompt } = words()

  useEffect(() => {
    // An event may bring only some of the values, so each is merged into the ones before. After {
    // isFound: true, current: 1.2 }, an event { total: 3 } leaves all three set.
    const subscription = OMeasureView.onReadings((next) => setReadings((before) => ({ ...before, ...next })))
    // Every visit begins with lines, which matches isArea being false at first. The collector is
    // opened after the mode is set, and a failure of either is told to the user.
    OMeasureView.setMeasureMode('MEASURE_LINE')
      .then(() => OMeasureView.initMeasureCollector(datasourceAlias, datasetName))
      .catch(tellNotKept)
    return () => {
      subscription.remove()
      void OMeasureView.dispose()
    }
  }, [datasourceAlias, datasetName])

  // Depends on the flag alone, so repeated states of a running session don't reopen the dialog.
  // When the session ends and another begins, the flag goes to false and back to true, and the
  // question comes again.
  useEffect(() => {
    if (isThere) dialog.current?.setDialogVisible(true)
  }, [isThere])

  // Stores the position before sending it, so that the next datum setting starts from the value
  // fixed last.
  const fix = (next: Coordinate) => {
    start.current = next
    void OMeasureView.fixedPosition(false, next.x, next.y, 0)
  }
  // A state without a kind means that there is no session. The place is taken over in either case,
  // whenever the state has one.
  const hear = ({ kind, place }: ArState) => {
    if (place) start.current = { x: place.lon, y: place.lat }
    setThere(kind !== undefined)
  }
  // The dialog closes even when no position is known; then nothing is fixed.
  function confirmDatum() {
    dialog.current?.setDialogVisible(false)
    if (start.current) fix(start.current)
  }
  // The label changes only after the module has accepted the mode. If the call fails, isArea still
  // describes the mode that was in use.
  async function changeMode() {
    await OMeasureView.setMeasureMode(isArea ? 'MEASURE_LINE' : 'MEASURE_AREA')
    setArea(!isArea)
  }

  const { toolbar } = getThemeAssets().ar
  const texts = Map_Main_Menu
  // The switch button names the mode it leads to, not the present one: while lines are measured it
  // offers the area.
  const buttons: ArButton[] = [
    { title: Prompt.DELETE, image: toolbar.icon_ar_toolbar_delete, press: OMeasureView.clearAll },
    { title: Prompt.UNDO, image: toolbar.icon_ar_toolbar_undo, press: OMeasureView.undoDraw },
    { title: Application.POINT, image: picture('plus-circle-outline'), press: OMeasureView.addNewRecord },
    {
      title: isArea ? texts.MAP_AR_AI_MEASURE_LENGTH : texts.MAP_AR_AI_MEASURE_AREA,
      image: isArea ? toolbar.line : toolbar.region,
      press: changeMode,
    },
    { title: Profile.SAVE, image: toolbar.icon_ar_toolbar_submit, press: () => saveDrawing(OMeasureView) },
    {
      title: Profile.MAP_AR_DATUM_SETTING,
      image: toolbar.ai_setting,
      // Reads the ref at the press, so positions that arrived since the last render count too.
      press: () => setDatum(start.current, fix),
    },
  ]
  // The first two rows are the same in both modes; the third is the total area in m² or the total
  // length in m.
  const lines: (readonly [title: string, size: number | undefined, unit: string])[] = [
    [texts.MAP_AR_AI_ASSISTANT_LAYOUT_COLLECT_VIEW_DISTANCE, readings.current, 'm'],
    [texts.MAP_AR_AI_ASSISTANT_SCENE_FORM_COLLECT_TOLASTLENGTH, readings.tolast, 'm'],
    isArea
      ? [texts.MAP_AR_AI_MEASURE_AREA, readings.totalArea, 'm²']
      : [texts.MAP_AR_AI_ASSISTANT_SCENE_FORM_COLLECT_TOTALLENGTH, readings.total, 'm'],
  ]
  // A value that hasn't arrived yet counts as 0 and reads "0.00 m"; 3.14159 reads "3.14 m". Number
  // and unit are wrapped together by isolated, apart from the translated title.
  const told = readings.isFound
    ? lines.map(([title, size = 0, unit]) => `${title} ${isolated(`${size.toFixed(2)} ${unit}`)}`)
    : [texts.MAP_AR_AI_ASSISTANT_LAYOUT_COLLECT_SEARCHING]
  return (
    <ArPage
      title={texts.MAP_AR_AI_ASSISTANT_LAYOUT_COLLECT}
      view={OVMeasureView}
      back={() => NavigationService.goBack('MeasureView')}
      onAr={hear}
      bottomBar={<ArBar buttons={buttons} />}
    >
      <View style={styles.middle}>
        <View style={styles.aim} />
      </View>
      <Text style={styles.readings}>{told.join('\n')}</Text>
      <AskSouth ref={dialog} onConfirm={confirmDatum} />
    </ArPage>
  )
}

const white = '#FFFFFF'
/**
 * The aim's container covers the whole picture, and the readings lie over it too. Both ignore
 * touches, which would otherwise never reach the camera view below them.
 */
const styles = StyleSheet.create({
  middle: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  aim: { width: 20, height: 20, borderRadius: 10, borderWidth: 3, borderColor: white },
  readings: {
    position: 'absolute',
    left: 12,
    bottom: 12,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: 14,
    fontSize: letters(16),
    lineHeight: letters(24),
    color: white,
    backgroundColor: 'rgba(24, 24, 24, 0.7)',
    pointerEvents: 'none',
  },
})
