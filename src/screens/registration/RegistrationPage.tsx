/*
 * Shows two maps on which pairs of control points are placed, and leads from there to checking,
 * exporting and running the registration. The engine owns the pairs; rows is a working copy,
 * loaded when the detail list opens and written back when it is confirmed. The datasets come from
 * GLOBAL, and the mode is kept both there and in the engine. A pair can also be picked anew on the
 * maps, which hides the list until the pick is confirmed or given up. Leaving asks first if there
 * are pairs that would be lost.
 */
import { useEffect, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { ORectifyView, OVRectifyView, TransformationMode } from '@/bridge/EngineBridge'
import { Button, Container, type ContainerHandle, MTBtn, TextBtn } from '@/components'
import { useBackKey } from '@/components/useBackKey'
import { quietly, useRead } from '@/components/useRead'
import { words } from '@/language'
import { platform } from '@/platform/platform'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { succeeds } from '@/utils/whyFailed'
import { type ArithmeticMode, arithmeticModes, whyNotSoMany } from './arithmeticModes'
import { ControlPointList } from './ControlPointList'
import { type ControlPointRow, placeOf, rowsOfPoints } from './controlPointRows'
import { leaveWizard } from './leaveWizard'
import { whyNotRegistered } from './whyNotRegistered'

/** The maps come up first. */
const setUpAfter = 500
/**
 * Milliseconds between switching on the closing notice and the closing itself.
 */
const closeAfter = 200

/** Hands the datasets and the mode to the engine. What fails is seen: its half stays empty. */
async function setUp(): Promise<void> {
  // GLOBAL is read when the timer fires, not when the page opens, so a mode chosen within the
  // first half second is the one handed over.
  const { RectifyDatasetInfo: chosen, RectifyReferDatasetInfo: refer, RegistrationArithmeticMode } = GLOBAL
  // Catches each step by itself: if the datasets to be moved can't be set, the reference data and
  // the mode are still tried.
  const tried = async (step: Promise<unknown>) =>
    step.catch((error: unknown) => console.warn(`A registration begins incomplete: ${error}`))
  if (chosen) await tried(ORectifyView.setRectifyDataset(chosen))
  if (refer) await tried(ORectifyView.setReferDataset(refer))
  if (RegistrationArithmeticMode) await tried(ORectifyView.setTransformationMode(RegistrationArithmeticMode))
  if (platform.os === 'android') await tried(ORectifyView.setSplit(0.49))
}

/** A row with all that is typed in it becomes a pair of the engine. */
function writeRow(index: number, { originalPoint, targetPoint }: ControlPointRow): void {
  // A side without a point is skipped, so a half-filled row sends just the half it has.
  if (originalPoint) void ORectifyView.setOriginalControlPoint(index, ...placeOf(originalPoint))
  if (targetPoint) void ORectifyView.setTargetControlPoint(index, ...placeOf(targetPoint))
}

/** The third step of a registration: pairs of points say where the data belong. */
export function RegistrationPage() {
  const frame = useRef<ContainerHandle>(null)
  // Runs once, when the page opens, and puts GLOBAL back to OFFSET, so a mode left from an earlier
  // registration isn't carried over. The find can't come back empty, since arithmeticModes lists
  // OFFSET whatever the datasets are.
  const [arithmetic, setArithmetic] = useState<ArithmeticMode>(() => {
    GLOBAL.RegistrationArithmeticMode = TransformationMode.OFFSET
    return arithmeticModes().find(({ arithmeticMode }) => arithmeticMode === TransformationMode.OFFSET)!
  })
  const [isAssociat, setAssociat] = useState(false)
  const [isShowDetail, setShowDetail] = useState(false)
  const [rows, setRows] = useState<ControlPointRow[]>([])
  /** The pair that is picked anew, as it was before. */
  const [repicked, setRepicked] = useState<{ index: number; row: ControlPointRow }>()
  /** All pairs as they were last kept in a file. */
  const exported = useRef('')

  // Clearing the timer matters when the page is left within the first half second: otherwise setUp
  // would hand datasets to an engine view that has just been disposed.
  useEffect(() => {
    const timer = setTimeout(() => void setUp(), setUpAfter)
    return () => {
      clearTimeout(timer)
      void ORectifyView.dispose()
    }
  }, [])

  // Errors follow what is typed, before the engine has it.
  const [errors = []] = useRead(
    async () => {
      // With the list hidden, the engine isn't asked at all.
      if (!isShowDetail) return undefined
      // An absent point stays null instead of dropping out, so the pairs keep the same positions
      // as the rows.
      const pairs = rows.map(({ originalPoint, targetPoint }) => ({
        original: originalPoint && placeOf(originalPoint),
        target: targetPoint && placeOf(targetPoint),
      }))
      return ORectifyView.getControlPointErrors(pairs)
    },
    [rows, isShowDetail],
    quietly("The pairs' errors aren't known"),
  )

  // Replaces the rows with what the engine holds, so typing that was left unconfirmed is gone at
  // the next opening. The list is shown only after the points have arrived.
  async function showDetail() {
    setRows(rowsOfPoints(await ORectifyView.getControlPoints()))
    setShowDetail(true)
  }
  // Rows are written by their position, so the list must have the same order as the engine's
  // pairs.
  function confirmDetail() {
    rows.forEach((row, index) => {
      writeRow(index, row)
    })
    setShowDetail(false)
  }
  // Goes to the engine at once, unlike typed changes, which wait for confirmDetail. Later rows
  // move up: of three rows, deleting index 1 leaves the former row 2 at index 1.
  function deleteRow(index: number) {
    void ORectifyView.removeControlPoint(index)
    setRows((last) => last.filter((_, place) => place !== index))
  }
  // Makes a new array, which is what causes the errors to be worked out again.
  const replaceRow = (index: number, row: ControlPointRow) =>
    setRows((last) => last.map((each, place) => (place === index ? row : each)))

  // Keeps the row as the list has it now, typed changes included, so that endRepick can put it
  // back. Hiding the list uncovers the maps, and the rows stay in state meanwhile.
  function repick(index: number) {
    void ORectifyView.setCurrentIndex(index)
    setRepicked({ index, row: rows[index]! })
    setShowDetail(false)
  }
  /** The new place waits in the list until that is confirmed. */
  async function endRepick(isConfirmed: boolean) {
    // Without a pair being picked there is nothing to put back.
    if (!repicked) return
    const { index, row } = repicked
    if (isConfirmed) {
      // Must be read before writeRow below puts the former points back, or the new pick would be
      // lost. Say x was 10 and is picked as 12: the list then shows 12, while the engine is given
      // 10 again until confirmDetail writes 12.
      const picked = rowsOfPoints(await ORectifyView.getControlPoints())[index]
      if (picked) replaceRow(index, picked)
    }
    writeRow(index, row)
    // Ends the selection that repick began; the list then opens with the rows in state, without
    // loading them from the engine.
    void ORectifyView.setCurrentIndex(-1)
    setRepicked(undefined)
    setShowDetail(true)
  }

  /** Says what is missing. */
  async function arePairsReady(): Promise<boolean> {
    // The checks run from cheap to thorough: first that the pairs are whole, then that their
    // number suits the mode, and last the engine's own check of the points.
    const mode = GLOBAL.RegistrationArithmeticMode ?? TransformationMode.OFFSET
    const isWhole = await ORectifyView.isAllPointEffect()
    const { originalPoints, targetPoints } = await ORectifyView.getControlPoints()
    const count = originalPoints.length
    const { REGISTRATION_POINTS_NUMBER_ERROR } = words().Analyst_Prompt
    // Two original points and one target point give the general number error. Two full pairs pass
    // this line for RECTANGLE but not for OFFSET, which takes exactly one.
    const fault =
      isWhole && count === targetPoints.length ? whyNotSoMany(mode, count) : REGISTRATION_POINTS_NUMBER_ERROR
    if (fault) {
      Toast.show(fault)
      return false
    }
    try {
      return await ORectifyView.checkControlPoints()
    } catch (error) {
      Toast.show(whyNotRegistered(error), { duration: Toast.DURATION.TOAST_LONG })
      return false
    }
  }
  async function run() {
    if (await arePairsReady()) NavigationService.navigate('RegistrationExecutePage')
  }
  // Pairs that couldn't be registered can't be exported either: the same check comes before the
  // name is asked for.
  async function askExportName() {
    if (!(await arePairsReady())) return
    const title = words().Analyst_Labels.REGISTRATION_EXPORT_FILE_NAME
    NavigationService.navigate('InputPage', {
      ...{ headerTitle: title, placeholder: title, type: 'name' },
      value: GLOBAL.RectifyDatasetInfo?.[0]?.datasourceName ?? '',
      // The input page is closed first, because the loading notice of exportAs belongs to this
      // page.
      cb(name: string) {
        NavigationService.goBack('InputPage')
        void exportAs(name)
      },
    })
  }
  async function exportAs(name: string) {
    const { REGISTRATION_EXPORT, REGISTRATION_EXPORT_SUCCESS, REGISTRATION_EXPORT_FAILED } =
      words().Analyst_Labels
    frame.current?.setLoading(true, REGISTRATION_EXPORT)
    const isDone = await succeeds(ORectifyView.rectifyInfoSaveAs(name), REGISTRATION_EXPORT_FAILED)
    frame.current?.setLoading(false)
    if (!isDone) return
    // Remembered only after a successful export, so after a failed one leaving still asks. leave
    // compares this text with the pairs of that moment.
    exported.current = JSON.stringify(await ORectifyView.getControlPoints())
    Toast.show(REGISTRATION_EXPORT_SUCCESS)
  }
  const chooseMode = () =>
    NavigationService.navigate('RegistrationArithmeticPage', {
      // The mode goes to three places: GLOBAL for the pair check and the execute page, the engine
      // for the export, and state for the hint on the maps. The arithmetic page doesn't close
      // itself, so that is done here.
      cb(mode: ArithmeticMode) {
        GLOBAL.RegistrationArithmeticMode = mode.arithmeticMode
        // What is saved must say how it is meant.
        void ORectifyView.setTransformationMode(mode.arithmeticMode)
        setArithmetic(mode)
        NavigationService.goBack('RegistrationArithmeticPage')
      },
    })
  function associate() {
    void ORectifyView.setIsAssociatedView(!isAssociat)
    setAssociat(!isAssociat)
  }
  /** Leaving ends the registration, which the closing page does itself. Nobody places many pairs twice for a slip. */
  async function leave(close: () => void) {
    // The engine is asked, not rows, since points placed on the maps reach rows only when the list
    // is opened.
    const pairs = await ORectifyView.getControlPoints()
    const closePage = () => {
      frame.current?.setLoading(true, words().Prompt.CLOSING)
      setTimeout(close, closeAfter)
    }
    // One pair or none is given up without a question. Three pairs exported and untouched since
    // also close at once, but moving one of them changes the text and brings up the dialog. Before
    // any export the remembered text is empty and matches nothing.
    if (pairs.originalPoints.length < 2 || JSON.stringify(pairs) === exported.current) return closePage()
    GLOBAL.SimpleDialog?.set({
      text: words().Application.POINTS_UNSAVED,
      confirmText: words().Profile.LICENSE_EXIT,
      cancelText: words().Prompt.CANCEL,
      confirmAction: closePage,
    })
    GLOBAL.SimpleDialog?.setVisible(true)
  }
  // Goes back one layer at a time: the list closes first, then a pick is given up, which returns
  // to the list, and only then is the page left. The header's back button and the back key share
  // this.
  function goBack() {
    if (isShowDetail) setShowDetail(false)
    else if (repicked) void endRepick(false)
    else void leave(() => NavigationService.goBack('RegistrationPage'))
  }
  useBackKey(true, goBack)

  const { Analyst_Labels, Profile } = words()
  const { analyst } = getThemeAssets()
  const { mapTools } = getPublicAssets()
  // Hidden while a pair is picked anew, so the list can't be reloaded and no run can start halfway
  // through a pick.
  const tools = [
    {
      title: Analyst_Labels.REGISTRATION_POINTS_DETAIL,
      image: analyst.analysis_connectivity,
      onPress: showDetail,
    },
    { title: Analyst_Labels.REGISTRATION_EXECUTE, image: analyst.analysis_traveling, onPress: run },
    {
      title: Analyst_Labels.REGISTRATION_EXPORT,
      image: mapTools.tools_new_thematic_map,
      onPress: askExportName,
    },
    { title: Analyst_Labels.ARITHMETIC, image: mapTools.tools_modify_thematic_map, onPress: chooseMode },
  ]
  return (
    <View style={styles.page}>
      <Container
        ref={frame}
        showFullInMap
        headerProps={{
          title: Analyst_Labels.REGISTRATION,
          backAction: goBack,
          headerRight: repicked ? (
            <TextBtn btnText={Analyst_Labels.CONFIRM} btnClick={() => void endRepick(true)} />
          ) : (
            <TextBtn btnText={Profile.LICENSE_EXIT} btnClick={() => void leave(leaveWizard)} />
          ),
        }}
      >
        <View style={styles.maps}>
          <OVRectifyView
            language={GLOBAL.language}
            titles={{
              original: Analyst_Labels.REGISTRATION_ORIGINAL,
              target: Analyst_Labels.REGISTRATION_TAREGT,
            }}
          />
          <View style={styles.top}>
            <Button
              title={
                isAssociat
                  ? Analyst_Labels.REGISTRATION_ASSOCIATION_CLOCE
                  : Analyst_Labels.REGISTRATION_ASSOCIATION
              }
              onPress={associate}
            />
            <Text style={[styles.hint, { fontSize: size.fontSize.fontSizeSm }]}>{arithmetic.title}</Text>
          </View>
          {!repicked && (
            <View role="toolbar" aria-label={Analyst_Labels.REGISTRATION} style={styles.tools}>
              {tools.map(({ title, image, onPress }) => (
                <MTBtn
                  key={title}
                  title={title}
                  image={image}
                  onPress={() => void onPress()}
                  imageStyle={styles.icon}
                  style={styles.tool}
                  textStyle={{ fontSize: size.fontSize.fontSizeXs }}
                />
              ))}
            </View>
          )}
        </View>
      </Container>
      {isShowDetail && (
        <ControlPointList
          rows={rows}
          errors={errors}
          onChange={replaceRow}
          onDelete={deleteRow}
          onReselect={repick}
          onBack={() => setShowDetail(false)}
          onConfirm={confirmDetail}
        />
      )}
    </View>
  )
}

/**
 * The top bar lies over the maps. With box-none it lets touches through except on its button, and
 * the hint takes none at all.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  maps: { flex: 1 },
  top: {
    position: 'absolute',
    top: 8,
    left: 8,
    right: 8,
    gap: 8,
    flexDirection: 'row',
    alignItems: 'flex-start',
    justifyContent: 'space-between',
    pointerEvents: 'box-none',
  },
  hint: {
    flexShrink: 1,
    paddingHorizontal: 8,
    paddingVertical: 4,
    borderRadius: 6,
    color: '#1B242B',
    backgroundColor: 'rgba(255, 255, 255, 0.92)',
    textAlign: 'right',
    pointerEvents: 'none',
  },
  tools: {
    position: 'absolute',
    top: '10%',
    right: 4,
    marginTop: 8,
    paddingVertical: 4,
    gap: 4,
    borderRadius: 10,
    backgroundColor: 'rgba(255, 255, 255, 0.94)',
  },
  tool: { width: 80, minHeight: 52 },
  icon: { width: 28, height: 28 },
})
