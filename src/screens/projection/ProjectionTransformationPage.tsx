/*
 * Collects all that a conversion needs in one record, `choices`, and carries it out on confirming.
 * Rows fill the record from the wheel, or from other pages that answer through a `cb`; that `cb`
 * closes the page it was given to and stores the answer here. `confirm` stops at the first gap
 * with a message. Otherwise it builds the order, has the target checked against the dataset,
 * converts, and leaves the page only if both went well.
 */
import { useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { type CoordSysItem, type DatumTransformParams, OProcess } from '@/bridge/EngineBridge'
import { Button, PopModalList, type PopModalListHandle } from '@/components'
import { look } from '@/components/look'
import { SettingRow } from '@/components/Row/SettingRow'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { words } from '@/language'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { askToSelect } from './askToSelect'
import { convert } from './convert'
import { FormFrame, FormSection } from './FormFrame'
import { mayLieThere } from './mayLieThere'
import { setProjection } from './setProjection'
import {
  getCoordSysTransMethodData,
  getDefaultParameter,
  type TransformationMethod,
} from './transformationMethods'
import { useOnce } from './useOnce'
import { type DatasetChoice, type DatasourceChoice, vectorDatasets } from './vectorDatasets'

/**
 * Everything is optional, since the page starts empty; `confirm` is where gaps are found. The
 * result needs no more than an alias and a name, as its dataset need not exist yet.
 */
interface Choices {
  dataSource?: DatasourceChoice
  dataSet?: DatasetChoice
  transMothodData?: TransformationMethod
  transMothodParameter?: DatumTransformParams
  isSaveAs?: boolean
  resultDataSource?: { alias: string }
  resultDataSet?: { datasetName: string }
  targetCoords?: CoordSysItem
}

/**
 * Wraps the engine's proposal in the shape of `resultDataSet`, so that it can go straight into the
 * choices.
 */
const freeName = async (alias: string, name: string) => ({
  datasetName: await OProcess.getAvailableDatasetNameByDatasource(alias, name),
})

/** Takes a dataset to another coordinate system, itself or as a new dataset. */
export function ProjectionTransformationPage() {
  const [choices, setChoices] = useState<Choices>({})
  const wheel = useRef<PopModalListHandle>(null)
  const once = useOnce()
  // Merges into the newest state, not into that of the render that made the function. The
  // callbacks given to other pages and the steps after an `await` run later, and would otherwise
  // undo choices made meanwhile. A key passed as undefined clears its choice.
  const set = (changes: Choices) => setChoices((now) => ({ ...now, ...changes }))
  const { dataSource, dataSet, transMothodData, transMothodParameter } = choices
  const { isSaveAs = false, resultDataSource, resultDataSet, targetCoords } = choices
  const { Analyst_Labels, Analyst_Modules, Analyst_Prompt, Application, Profile } = words()
  const texts = Analyst_Labels

  async function chooseDatasource() {
    // The dataset is cleared in the same step, so that a source is never paired with a dataset of
    // another one.
    wheel.current?.ask(await vectorDatasets(), dataSource?.key, (chosen) =>
      set({ dataSource: chosen, dataSet: undefined }),
    )
  }
  function chooseDataset() {
    if (!dataSource) return Toast.show(Analyst_Prompt.SELECT_DATA_SOURCE_FIRST)
    wheel.current?.ask(dataSource.data, dataSet?.key, (chosen) => set({ dataSet: chosen }))
  }
  /** The dataset was told its system: what this page knows of it is old. */
  async function readAgain() {
    // Source and dataset are found again by alias and key, which puts fresh objects in place of
    // the old ones. Once the dataset has a type, the hint about its missing system disappears.
    // What is no longer found becomes undefined, and has to be chosen anew.
    const found = (await vectorDatasets()).find(({ alias }) => alias === dataSource?.alias)
    set({ dataSource: found, dataSet: found?.data.find(({ key }) => key === dataSet?.key) })
  }
  function showSource() {
    if (!dataSet) return Toast.show(Analyst_Prompt.SELECT_DATA_SET_FIRST)
    NavigationService.navigate('SourceCoordsPage', { paramsData: dataSet.coordParams })
  }
  function chooseMethod() {
    wheel.current?.ask(getCoordSysTransMethodData(), transMothodData?.key, (chosen) => {
      if (!chosen) return
      // Method and numbers change together: numbers edited for the previous method may be of
      // another count. This also discards edits if the same method is chosen again.
      set({ transMothodData: chosen, transMothodParameter: getDefaultParameter(chosen.paraNumber) })
    })
  }
  function setParameters() {
    if (!transMothodData) return askToSelect(texts.PROJECTION_CONVERT_MOTHED)
    NavigationService.navigate('ProjectionParameterSetPage', {
      transMothodParameter: transMothodParameter ?? getDefaultParameter(transMothodData.paraNumber),
      // The parameter page only calls this and doesn't close itself, so `goBack` has to stand
      // here. Leaving that page without confirming keeps the former numbers.
      cb(parameters: DatumTransformParams) {
        NavigationService.goBack('ProjectionParameterSetPage')
        set({ transMothodParameter: parameters })
      },
    })
  }
  const chooseTarget = () =>
    NavigationService.navigate('ProjectionTargetCoordsPage', {
      title: texts.TARGET_COORDS,
      // Gives nothing back on purpose: to the page that calls it, false would mean that the system
      // was refused.
      cb(system: CoordSysItem) {
        NavigationService.goBack('ProjectionTargetCoordsPage')
        set({ targetCoords: system })
      },
    })
  async function changeSaveAs(next: boolean) {
    // Switching off keeps the result's source and name, but `confirm` leaves them out. Without a
    // dataset there is no name to start from, so only the switch changes.
    if (!next || !dataSource || !dataSet) return set({ isSaveAs: next })
    const proposed = await freeName(dataSource.alias, dataSet.datasetName)
    // The switch and the proposal are set at once, so the result rows appear already filled.
    // Switching on again replaces an earlier result with a new proposal in the source's own data
    // source.
    set({ isSaveAs: true, resultDataSource: dataSource, resultDataSet: proposed })
  }
  async function chooseResultDatasource() {
    wheel.current?.ask(await vectorDatasets(), resultDataSource?.alias, async (chosen) => {
      if (!chosen || !dataSet) return set({ resultDataSource: chosen })
      // A name that is free in one data source may be taken in another, so a new one is asked for
      // with each change. It replaces a name typed by hand, too.
      const proposed = await freeName(chosen.alias, dataSet.datasetName)
      set({ resultDataSource: chosen, resultDataSet: proposed })
    })
  }
  const nameResult = () =>
    NavigationService.navigate('InputPage', {
      headerTitle: texts.DATA_SET,
      placeholder: texts.DATA_SET,
      value: resultDataSet?.datasetName ?? '',
      type: 'name',
      cb(datasetName: string) {
        NavigationService.goBack('InputPage')
        set({ resultDataSet: { datasetName } })
      },
    })

  function confirm() {
    if (!dataSource) return askToSelect(texts.DATA_SOURCE)
    if (!dataSet) return askToSelect(texts.DATA_SET)
    if (!transMothodData) return askToSelect(texts.PROJECTION_CONVERT_MOTHED)
    // The result counts only when saving as new. Its messages name the section first, because the
    // page has a data source and a dataset twice.
    if (isSaveAs && !resultDataSource) return askToSelect(texts.RESULT_SETTINGS, texts.DATA_SOURCE)
    if (isSaveAs && !resultDataSet?.datasetName) return askToSelect(texts.RESULT_SETTINGS, texts.DATA_SET)
    if (!targetCoords) return askToSelect(texts.TARGET_COORDS)
    const [alias, name] = [dataSource.alias, dataSet.datasetName]
    // With `isSaveAs` false the spread adds nothing: the order has `saveAs: 0` and no output keys.
    // With it true, an alias "A" and a name "Roads_1" give `saveAs: 1`, `outputDatasourceName:
    // "A"` and `outputDatasetName: "Roads_1"`.
    const order = {
      ...{ datasourceName: alias, datasetName: name, transMothodId: transMothodData.id },
      transMothodParameter: transMothodParameter ?? getDefaultParameter(transMothodData.paraNumber),
      saveAs: isSaveAs ? 1 : 0,
      ...(isSaveAs && {
        outputDatasourceName: resultDataSource?.alias,
        outputDatasetName: resultDataSet?.datasetName,
      }),
      coordSysType: targetCoords.value,
    }
    void once(async () => {
      // `&&` keeps the order: `convert` starts only after `mayLieThere` has agreed. If either says
      // no, the page stays open with all its choices, so that one can be changed and confirmed
      // again.
      const isDone = (await mayLieThere(alias, name, order.coordSysType, true)) && (await convert(order))
      if (!isDone) return false
      NavigationService.goBack('ProjectionTransformationPage')
      Toast.show(texts.CONVERT_SUCCESS)
    })
  }

  return (
    <FormFrame title={Analyst_Modules.PROJECTION_TRANSFORMATION} onDone={confirm}>
      <FormSection title={texts.SOURCE_DATA}>
        <SettingRow
          title={texts.DATA_SOURCE}
          value={dataSource?.key ?? ''}
          withArrow
          onPress={() => void chooseDatasource()}
        />
        <SettingRow title={texts.DATA_SET} value={dataSet?.title ?? ''} withArrow onPress={chooseDataset} />
        <SettingRow
          title={texts.PROJECTION_SOURCE_COORDS}
          value={dataSet?.coordParams.coordName ?? ''}
          withArrow
          onPress={showSource}
        />
        {dataSource && dataSet?.coordParams.priCoordSysType === '' && (
          <View role="note" style={styles.hint}>
            <Text style={[styles.reason, { fontSize: size.fontSize.fontSizeMd }]}>
              {Application.UNPLACED}
            </Text>
            <Button
              title={Profile.SET_PROJECTION}
              onPress={() => setProjection(dataSource.alias, dataSet.datasetName, readAgain)}
            />
          </View>
        )}
      </FormSection>
      <FormSection title={texts.PROJECTION_CONVERT_SETTING}>
        <SettingRow
          title={texts.PROJECTION_CONVERT_MOTHED}
          value={transMothodData?.name ?? ''}
          withArrow
          onPress={chooseMethod}
        />
        <SettingRow
          title={texts.PROJECTION_PARAMETER_SETTING}
          value={texts.GO_TO_SET}
          withArrow
          onPress={setParameters}
        />
      </FormSection>
      <FormSection title={texts.RESULT_SETTINGS}>
        <SettingRow
          title={texts.TARGET_COORDS}
          value={targetCoords?.title ?? ''}
          withArrow
          onPress={chooseTarget}
        />
        <SwitchRow title={texts.REGISTRATION_SAVE_AS} value={isSaveAs} onChange={changeSaveAs} />
        {isSaveAs && (
          <>
            <SettingRow
              title={texts.DATA_SOURCE}
              value={resultDataSource ? datasourceTitle(resultDataSource.alias) : ''}
              withArrow
              onPress={() => void chooseResultDatasource()}
            />
            <SettingRow
              title={texts.DATA_SET}
              value={resultDataSet?.datasetName ?? ''}
              withArrow
              onPress={nameResult}
            />
          </>
        )}
      </FormSection>
      <PopModalList ref={wheel} />
    </FormFrame>
  )
}

/**
 * `reason` has no font size here, as the page adds it while rendering; the values in this sheet
 * are read once, when the module loads.
 */
const styles = StyleSheet.create({
  hint: { gap: 12, padding: 16, alignItems: 'center', borderBottomWidth: 1, borderBottomColor: look.line },
  reason: { color: look.ink, textAlign: 'center' },
})
