/*
 * Runs one of six measuring or drawing modes on the native AR view, chosen by measureType. The
 * table of kinds decides the title, the native mode, which buttons appear and whether a dataset is
 * needed. On mount the mode is set and, for drawing kinds, the dataset is opened; the figures
 * themselves live in the native module, so undoing, clearing and saving are calls to it. Drawing
 * also needs a fixed position, which comes from the props, from AR states or from the datum
 * dialog. Leaving asks first whether an existing drawing should be saved.
 */
import { useEffect, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { type ArState, OMeasureAreaView, OVMeasureAreaView } from '@/bridge/EngineBridge'
import { PopMenu, type PopMenuHandle } from '@/components'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import type { Coordinate } from '../navigation/CoordinateInputView'
import { ArBar, type ArButton } from './ArBar'
import { ArPage } from './ArPage'
import type { MeasureCollectData } from './afterDatum'
import { saveDrawing } from './saveDrawing'
import { setDatum } from './setDatum'
import { showDrawn } from './showDrawn'
import { tellNotKept } from './tellNotKept'

/**
 * goesOn adds the button for starting the next figure. isDrawing adds saving and the datum
 * setting, opens the dataset and lets the position be fixed. A kind with neither, such as the
 * height, has only delete and undo.
 */
const kinds = {
  measureLength: { title: 'MAP_AR_AI_ASSISTANT_MEASURE_LENGTH', mode: 'MEASURE_LINE', goesOn: true },
  measureArea: { title: 'MAP_AR_AI_ASSISTANT_MEASURE_AREA', mode: 'MEASURE_AREA', goesOn: true },
  arMeasureHeight: { title: 'MAP_AR_AI_ASSISTANT_MEASURE_MEASURE_HEIGHT', mode: 'MEASURE_HEIGHT' },
  drawLine: { title: 'MAP_AR_AI_ASSISTANT_MEASURE_DRAW_LINE', mode: 'DRAW_LINE', isDrawing: true },
  arDrawArea: { title: 'MAP_AR_AI_ASSISTANT_MEASURE_DRAW_AREA', mode: 'DRAW_AREA', isDrawing: true },
  arDrawPoint: { title: 'MAP_AR_AI_ASSISTANT_MEASURE_DRAW_POINT', mode: 'DRAW_POINT', isDrawing: true },
} as const

export type MeasureType = keyof typeof kinds

/**
 * The entries of the table have different keys, so goesOn and isDrawing could not be destructured
 * from their union. This wider shape makes both optional, and a missing flag counts as false.
 */
interface Kind {
  /**
   * Stays a union of the exact keys, because the title is used to index Map_Main_Menu.
   */
  title: (typeof kinds)[keyof typeof kinds]['title']
  mode: string
  goesOn?: boolean
  isDrawing?: boolean
}

/**
 * The dataset and the point are optional, since pure measuring stores nothing.
 */
interface MeasureAreaViewProps extends Partial<MeasureCollectData> {
  measureType: MeasureType
}

/** Measures a length, an area or a height in the camera's picture, or draws objects for a dataset into it. */
export function MeasureAreaView(params: MeasureAreaViewProps) {
  const { datasourceAlias = '', datasetName = '', measureType } = params
  const { title, mode, goesOn, isDrawing }: Kind = kinds[measureType]
  const isHeight = mode === 'MEASURE_HEIGHT'
  const [currentHeight, setHeight] = useState('0m')
  // A ref, because a new position must reach the handlers at once and changes nothing on the
  // screen.
  const point = useRef(params.point)
  const question = useRef<PopMenuHandle>(null)
  const { Application, Map_Main_Menu, Profile, Prompt } = words()

  useEffect(() => {
    // Subscribed before the mode is set, so that no early event is missed. The texts are looked up
    // inside the callbacks and thus are no dependency of the effect; if they were, a change of
    // them would dispose of the running measurement.
    const subscriptions = [
      OMeasureAreaView.onHeight((event) => setHeight(event.currentHeight)),
      OMeasureAreaView.onMiss(() => Toast.show(words().Application.AR_NO_SURFACE)),
    ]
    const begin = async () => {
      // The mode is set before the collector is opened. Measuring kinds stop after this step
      // because they have no dataset.
      await OMeasureAreaView.setMeasureMode(mode)
      if (!isDrawing) return
      const count = await OMeasureAreaView.initMeasureCollector(datasourceAlias, datasetName)
      if (count > 0) Toast.show(words().Application.AR_STORED_LATER)
    }
    begin().catch(tellNotKept)
    return () => {
      for (const subscription of subscriptions) subscription.remove()
      void OMeasureAreaView.dispose()
    }
  }, [mode, isDrawing, datasourceAlias, datasetName])

  // Remembers the position as well as sending it, so that the datum dialog and a later save start
  // from the latest one.
  const fix = (next: Coordinate) => {
    point.current = next
    void OMeasureAreaView.fixedPosition(false, next.x, next.y, 0)
  }
  // Does nothing while no position is known.
  const fixStart = () => point.current && fix(point.current)
  // The place is stored before fixStart reads it. With a compass the position is fixed as soon as
  // a session is there; without one that is left to onSouth, which is given to the page for
  // drawing kinds only.
  const hear = ({ kind, place, hasCompass }: ArState) => {
    if (place) point.current = { x: place.lon, y: place.lat }
    if (kind && hasCompass && isDrawing) fixStart()
  }
  // The answer tells the question on leaving whether the page may close. With neither a datasource
  // nor a dataset named, nothing is tried and the answer is false.
  async function save(): Promise<boolean> {
    if (!datasourceAlias && !datasetName) return false
    const isSaved = await saveDrawing(OMeasureAreaView)
    // The drawing is shown only after a successful save and with a known position. It isn't
    // awaited, so the answer doesn't depend on it.
    if (isSaved && point.current) void showDrawn(point.current)
    return isSaved
  }
  // The native module is emptied first, then the height on the screen goes back to its starting
  // text.
  async function clear() {
    await OMeasureAreaView.clearAll()
    setHeight('0m')
  }
  const close = () => NavigationService.goBack('MeasureAreaView')
  // If the module can't say whether there is a drawing, that counts as none and the page closes
  // without a question. When the question appears, "yes" closes the page only if the save worked,
  // and "no" closes it after clearing.
  async function back() {
    if (await OMeasureAreaView.hasDrawing().catch(() => false)) question.current?.setVisible(true)
    else close()
  }

  const { toolbar } = getThemeAssets().ar
  const buttons: ArButton[] = [
    { title: Prompt.DELETE, image: toolbar.icon_ar_toolbar_delete, press: clear },
    { title: Prompt.UNDO, image: toolbar.icon_ar_toolbar_undo, press: OMeasureAreaView.undoDraw },
  ]
  if (goesOn)
    buttons.push({
      title: Application.AR_NEXT_FIGURE,
      image: toolbar.icon_ar_toolbar_submit,
      press: OMeasureAreaView.continuousDraw,
    })
  if (isDrawing)
    buttons.push(
      { title: Profile.SAVE, image: toolbar.icon_ar_toolbar_submit, press: save },
      {
        title: Profile.MAP_AR_DATUM_SETTING,
        image: toolbar.ai_setting,
        // Wrapped in a function so that the position is read when the button is pressed, not when
        // the buttons are built.
        press: () => setDatum(point.current, fix),
      },
    )
  return (
    <>
      <ArPage
        title={Map_Main_Menu[title]}
        view={OVMeasureAreaView}
        hint={isHeight ? Application.AR_TAP_FOOT : Application.AR_TAP_POINTS}
        back={() => void back()}
        onAr={hear}
        onSouth={isDrawing ? fixStart : undefined}
        bottomBar={<ArBar buttons={buttons} />}
      >
        {isHeight && (
          <View style={styles.band}>
            <Text role="status" style={styles.height}>
              {currentHeight}
            </Text>
          </View>
        )}
      </ArPage>
      <PopMenu
        ref={question}
        title={Prompt.SAVE_TITLE}
        getData={() => [
          { title: Prompt.SAVE_YES, action: () => void save().then((isSaved) => isSaved && close()) },
          { title: Prompt.SAVE_NO, action: () => void OMeasureAreaView.clearAll().then(close) },
        ]}
      />
    </>
  )
}

const styles = StyleSheet.create({
  band: {
    position: 'absolute',
    top: 112,
    left: 0,
    right: 0,
    minHeight: 72,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  height: { fontSize: letters(42), fontWeight: '700', color: '#FFFFFF', textShadow: '0 0 6px #000000' },
})
