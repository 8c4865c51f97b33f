/*
 * Takes the second half of an interpolation's settings and runs it. The method, source, result and
 * grid arrive as props from the page before, and this page adds the search mode, the semivariogram
 * for kriging and the numbers of the rows that belong to the mode and the method. Those rows come
 * from tables in the interpolation module, so both the inputs on screen and the parameters for the
 * engine follow from the same lists. What was typed stays text until analyse turns it into
 * numbers.
 */
import { useRef, useState } from 'react'
import {
  type AnalysisDataset,
  type AnalysisResult,
  type InterpolationParams,
  OAnalyst,
} from '@/bridge/EngineBridge'
import type { PopModalListHandle } from '@/components'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { words } from '@/language'
import { FormSection } from '../projection/FormFrame'
import { AnalysisForm } from './AnalysisForm'
import { AnalystItem } from './components/AnalystItem'
import {
  asItems,
  endedNumber,
  type Method,
  methodRows,
  methods,
  type NumberRow,
  numbersOf,
  searchModes,
  searchRows,
  semivariograms,
  type Typed,
} from './interpolation'
import { runAnalysis } from './runAnalysis'

/** What the page before has asked for. */
interface InterpolationAnalystDetailViewProps {
  method: Method
  source: AnalysisDataset
  result: AnalysisResult
  field: string
  scale: number
  pixelFormat: number
  resolution: number
  bounds: InterpolationParams['bounds']
}

/** Which points speak for a cell and how much each one counts, and the run. */
export function InterpolationAnalystDetailView({ method, ...given }: InterpolationAnalystDetailViewProps) {
  const { Analyst_Labels: texts, Analyst_Params } = words()
  const wheel = useRef<PopModalListHandle>(null)
  // Which modes there are depends on the method, so the first one of this method's list is the
  // start.
  const [searchMode, setSearchMode] = useState<ReturnType<typeof searchModes>[number]>(
    searchModes(method)[0]!,
  )
  const [semivariogram, setSemivariogram] = useState<(typeof semivariograms)[number]>(semivariograms[0])
  // One record for the search rows and the method rows alike, keyed by the row's name. A name that
  // is absent shows the row's usual value, so an empty record means that nothing was changed.
  const [typed, setTyped] = useState<Typed>({})
  // Goes by the ending of the method's label, so a new kriging method must keep that ending to get
  // its semivariogram.
  const isKriging = method.endsWith('KRIGING')

  // Emptying the record brings the usual values back in all rows. The search mode stays as it was
  // chosen.
  function reset() {
    setTyped({})
    setSemivariogram(semivariograms[0])
  }
  const chooseSearchMode = () =>
    wheel.current?.ask(asItems(searchModes(method)), Analyst_Params[searchMode.label], (item) => {
      // Without an item the typed numbers must survive, so the check comes before the reset. With
      // one, they are dropped along with the semivariogram, because another mode brings other rows
      // and the record is shared.
      if (!item) return
      reset()
      setSearchMode(item)
    })
  const chooseSemivariogram = () =>
    wheel.current?.ask(
      asItems(semivariograms),
      Analyst_Params[semivariogram.label],
      (item) => item && setSemivariogram(item),
    )

  function analyse() {
    const { source, result, field, scale, pixelFormat, resolution, bounds } = given
    // Stops silently when something from the page before is absent; a resolution of 0 counts as
    // absent too. The scale and the pixel format are not checked.
    if (!source || !result || !field || !resolution || !bounds) return
    // Only the rows of the current mode and method are handed to numbersOf, and variogramMode is
    // added for kriging alone. The method's rows are spread last, so they would win over a search
    // row of the same name.
    const params: InterpolationParams = {
      ...{ type: methods.find(({ label }) => label === method)!.value, resolution, bounds },
      searchMode: searchMode.value,
      ...numbersOf(searchRows[searchMode.label], typed),
      ...(isKriging && { variogramMode: semivariogram.value }),
      ...numbersOf(methodRows[method], typed),
    }
    void runAnalysis({
      page: 'InterpolationAnalystView',
      start: (work) => OAnalyst.interpolate(source, result, params, field, scale, pixelFormat, work),
    })
  }
  function number(row: NumberRow) {
    const { name, title, range, usual, isCounted } = row
    // The counter and the text field both end up here, and String makes their values alike. Text
    // is kept as typed, so a half-finished number isn't altered under the user's fingers; leaving
    // the field passes it through endedNumber with the row's rules.
    const keep = (next: string | number) => setTyped((last) => ({ ...last, [name]: String(next) }))
    return (
      <AnalystItem
        key={name}
        title={texts[title]}
        rightType={isCounted ? 'number_counter' : 'input'}
        rightProps={{ minValue: 1, maxValue: 2 }}
        numberRange={range}
        keyboardType={numberKeyboard}
        value={typed[name] ?? usual}
        onChange={keep}
        autoCheckNumber
        onChangeText={keep}
        onBlur={() => keep(endedNumber(typed[name] ?? String(usual), row))}
      />
    )
  }
  return (
    <AnalysisForm title={Analyst_Params[method]} wheel={wheel} onReset={reset} onAnalyse={analyse}>
      <FormSection title={texts.SAMPLE_POINT_SETTINGS}>
        <AnalystItem
          title={texts.SEARCH_MODE}
          value={Analyst_Params[searchMode.label]}
          onPress={chooseSearchMode}
        />
        {searchRows[searchMode.label].map(number)}
      </FormSection>
      <FormSection title={texts.OTHER_PARAMETERS}>
        {isKriging && (
          <AnalystItem
            title={texts.SEMIVARIOGRAM}
            value={Analyst_Params[semivariogram.label]}
            onPress={chooseSemivariogram}
          />
        )}
        {methodRows[method].map(number)}
      </FormSection>
    </AnalysisForm>
  )
}
