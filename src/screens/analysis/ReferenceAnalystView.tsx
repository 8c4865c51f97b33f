/*
 * Sets up Thiessen polygons for a dataset of points, optionally limited to a region that is drawn
 * or picked on the map. Taking a region needs the map, so takeRegion stores the way back in the
 * analyst parameters, sets the map's action and closes the page; backAction later opens it again
 * with the earlier choices as defaultState. A picked region comes back through the selection in
 * the store, whereas for a drawn one the engine is merely told to use it. Leaving or finishing
 * clears the selection and returns the map to panning.
 */
import { useState } from 'react'
import { Action, GeometryType, OAnalyst, OMap } from '@/bridge/EngineBridge'
import { useBackKey } from '@/components/useBackKey'
import { CheckStatus } from '@/constants'
import { ConstToolType } from '@/constants/ConstToolType'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { setAnalystParams, setSelection, store, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageFocus } from '@/utils/navigation/page'
import { noData } from '@/utils/whyEmpty'
import { layerTitle } from '../map/layerTitle'
import { FormSection } from '../projection/FormFrame'
import { AnalysisForm, ResultSection, SourceSection } from './AnalysisForm'
import { AnalystItem } from './components/AnalystItem'
import { isPoints, mayHavePoints } from './datasets'
import { runAnalysis } from './runAnalysis'
import { type Datasets, useDatasets } from './useDatasets'

interface ReferenceAnalystViewProps {
  /** The analysis in the menu. It is always the same. */
  type?: string
  title: string
  cb?: () => void
  /** The choices that were made before the map was used to take a region. */
  defaultState?: Choices & { datasets: Datasets }
}

interface Choices {
  /** The polygons end at the border of a region. */
  isCustomLocale: boolean
  /** That region is drawn; otherwise it is one of a layer. */
  isDrawn: boolean
}

const page = 'ReferenceAnalystView'

/** Divides the land between points, so that each place belongs to the nearest one. */
export function ReferenceAnalystView(params: ReferenceAnalystViewProps) {
  const { title, cb, defaultState } = params
  const { Analyst_Labels: texts, Analyst_Prompt, Map_Label, Map_Main_Menu } = words()
  const form = useDatasets(
    [{ title: texts.SOURCE_DATA, isWanted: mayHavePoints, isSure: isPoints }],
    'Thiessen',
    defaultState?.datasets,
  )
  // After a trip to the map these are the choices made before it; on a first opening no region is
  // asked for.
  const [choices, setChoices] = useState<Choices>(defaultState ?? { isCustomLocale: false, isDrawn: false })
  const { isCustomLocale, isDrawn } = choices
  const [selected] = useStore(({ layers }) => layers.selection)
  const hasLayers = useStore(({ layers }) => layers.layers.length > 0)
  // A selection counts only if it is of regions and has at least one object. A selected point or
  // an empty selection leaves region undefined, and the form then asks for one.
  const region =
    selected?.geometryType === GeometryType.GEOREGION && selected.ids.length > 0 ? selected : undefined

  /** Gives the map to the finger. The page comes back as it was. */
  async function takeRegion(draws: boolean) {
    // Going to the map implies a custom region, so both choices are set here and not read from the
    // state. The datasets are recorded too, because the page is closed and opens again from this
    // record.
    const defaultState = { isCustomLocale: true, isDrawn: draws, datasets: form.chosen }
    await GLOBAL.ToolBar?.setVisible(false, '', { touchType: TouchType.NULL })
    await store.dispatch(
      setAnalystParams({
        type: ConstToolType.MAP_ANALYSIS_THIESSEN_POLYGON,
        actionType: draws ? 'draw' : 'select',
        title: draws ? texts.DRAW_REGION : texts.SELECT_REGION,
        // Clears the parameters and brings the analysis toolbar back before it opens the page. The
        // original params are spread first, so that title and cb survive while defaultState is
        // replaced.
        async backAction() {
          await store.dispatch(setAnalystParams())
          await GLOBAL.ToolBar?.setVisible(true, ConstToolType.MAP_ANALYSIS)
          NavigationService.navigate(page, { ...params, defaultState })
        },
      }),
    )
    // The action is set before the page closes, so the map is ready to draw or select when it
    // comes into view.
    await OMap.setAction(draws ? Action.CREATEPOLYGON : Action.SELECT, 'region')
    NavigationService.goBack(page)
  }
  // The selection is held both in the store and in the engine, so both are cleared. Otherwise a
  // region from this run would still be chosen the next time.
  async function giveMapBack() {
    await store.dispatch(setSelection())
    await OMap.clearSelection()
    await OMap.setAction(Action.PAN)
  }
  function leave() {
    void giveMapBack()
    NavigationService.goBack(page)
  }
  // Follows the page's focus so that the back key is handled here only while the page is in front.
  // Another page on top keeps the key for itself.
  const [isInFront, setInFront] = useState(true)
  usePageFocus(
    () => setInFront(true),
    () => setInFront(false),
  )
  useBackKey(isInFront, leave)

  function analyse() {
    const { inputs, result } = form.orders()
    // Only the first selected object is used: ids [7, 9] give geoId 7. The fallbacks merely fill
    // the record when no region is needed, as it is sent only for a region of a layer.
    const selectRegion = { layerPath: region?.layerInfo.path ?? '', geoId: region?.ids[0] ?? -1 }
    // There are three cases: no limit gives an empty option, a drawn region only the flag
    // drawRegion, and a region of a layer its path and id.
    const option = !isCustomLocale ? {} : isDrawn ? { drawRegion: true } : { selectRegion }
    void runAnalysis({
      page,
      reasons: isDrawn ? { NotFound: Analyst_Prompt.PLEASE_SELECT_A_REGION } : {},
      // The map is given back before the caller's cb runs, though its promise isn't waited for.
      done() {
        void giveMapBack()
        cb?.()
      },
      start: (work) => OAnalyst.thiessenAnalyst(inputs[0]!, result, option, work),
    })
  }
  // Only a region of a layer can be checked beforehand. Whether one was drawn shows in the run,
  // where NotFound is answered with the same request to select a region.
  const needsRegion = isCustomLocale && !isDrawn && !region
  const status = (isChosen: boolean) => (isChosen ? CheckStatus.CHECKED : CheckStatus.UN_CHECK)
  return (
    <AnalysisForm
      title={title}
      wheel={form.wheel}
      missing={form.missing() ?? (needsRegion ? Analyst_Prompt.PLEASE_SELECT_A_REGION : undefined)}
      onReset={() => {
        // Returns to the plain defaults, not to defaultState, so choices brought back from the map
        // are dropped as well.
        setChoices({ isCustomLocale: false, isDrawn: false })
        void form.reset()
      }}
      onAnalyse={analyse}
      onBack={leave}
    >
      <SourceSection form={form} />
      <FormSection title={texts.DISPLAY_REGION_SETTINGS}>
        <AnalystItem
          title={texts.CUSTOM_LOCALE}
          value={isCustomLocale}
          whyNot={hasLayers || isCustomLocale ? undefined : noData(Map_Label.MAP, Map_Main_Menu.OPEN)}
          onChange={(next: boolean) => setChoices({ ...choices, isCustomLocale: next })}
        />
        {isCustomLocale && (
          <>
            <AnalystItem
              title={texts.SELECT_REGION}
              value={region && layerTitle(region.layerInfo)}
              radioStatus={status(!isDrawn)}
              onRadioPress={() => setChoices({ ...choices, isDrawn: false })}
              onPress={() => void takeRegion(false)}
            />
            <AnalystItem
              title={texts.DRAW_REGION}
              radioStatus={status(isDrawn)}
              onRadioPress={() => setChoices({ ...choices, isDrawn: true })}
              onPress={() => void takeRegion(true)}
            />
          </>
        )}
      </FormSection>
      <ResultSection form={form} />
    </AnalysisForm>
  )
}
