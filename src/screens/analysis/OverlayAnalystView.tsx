/*
 * Sets up an overlay of two datasets and runs it. The entry found in overlayMethods decides both
 * which datasets suit as the source and which engine call is made, so the view itself is the same
 * for all methods. The second dataset must always hold regions, and the order of the two slots is
 * the order in which run receives them.
 */
import { words } from '@/language'
import { AnalysisForm, ResultSection, SourceSection } from './AnalysisForm'
import { isRegions, mayHaveRegions } from './datasets'
import { overlayMethods } from './overlayMethods'
import { resultStyle } from './resultStyle'
import { runAnalysis } from './runAnalysis'
import { useDatasets } from './useDatasets'

interface OverlayAnalystViewProps {
  method: string
  /** Its name for the user, in place of `method`. */
  title: string
  cb?: () => void
}

/** Lays the regions of one dataset over another one. */
export function OverlayAnalystView({ method, title, cb }: OverlayAnalystViewProps) {
  const { Analyst_Labels, Analyst_Methods, Application } = words()
  // With a method given, the entry is found by its key; with an empty one, by its translated name,
  // which must then be in the current language. If neither fits, the first method is used.
  const { key, run, source } =
    overlayMethods.find((each) => (method ? each.key === method : Analyst_Methods[each.key] === title)) ??
    overlayMethods[0]!
  const form = useDatasets(
    [
      { title: Analyst_Labels.SOURCE_DATA, ...source },
      { title: Analyst_Labels.OVERLAY_DATASET, isWanted: mayHaveRegions, isSure: isRegions },
    ],
    'Overlay',
  )
  function analyse() {
    const { inputs, result } = form.orders()
    // The result takes the type of the first dataset: lines laid over regions are stored as lines.
    // The type is spread after result, so it wins over one that is already there.
    const { datasetType } = form.chosen.sources[0]!.dataSet!
    const option = { showResult: true, geoStyle: resultStyle([244, 50, 50]) }
    void runAnalysis({
      ...{ page: 'AnalystListEntry', done: cb, reasons: { BadValue: Application.NOTHING_OVERLAID } },
      start: (work) => run(inputs[0]!, inputs[1]!, { ...result, datasetType }, option, work),
    })
  }
  return (
    <AnalysisForm
      title={Analyst_Methods[key]}
      wheel={form.wheel}
      missing={form.missing()}
      onReset={() => void form.reset()}
      onAnalyse={analyse}
    >
      <SourceSection form={form} />
      <SourceSection form={form} place={1} />
      <ResultSection form={form} />
    </AnalysisForm>
  )
}
