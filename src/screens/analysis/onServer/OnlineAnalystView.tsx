/*
 * Builds the form for one analysis on the connected server, from the lists of rows in its entry of
 * `serverAnalyses`. Two states feed it: `source` holds the datasets and the fields of the chosen
 * one, `parameters` what the user has set. Connecting loads the first, and the rows change the
 * second through `set`, by a wheel, a typed text, the field panel or another page. On analysing,
 * both are turned into an order by `serverOrder` and go to `runOnServer`.
 */
import { useEffect, useRef, useState } from 'react'
import type { PopModalHandle, PopModalListHandle } from '@/components'
import { words } from '@/language'
import { addressOf } from '@/platform/askGisServer'
import { useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FormSection } from '../../projection/FormFrame'
import { AnalysisForm } from '../AnalysisForm'
import { AnalystItem } from '../components/AnalystItem'
import { NumberItem } from '../components/NumberItem'
import { FieldPanel } from './FieldPanel'
import { runOnServer } from './runOnServer'
import {
  choices,
  isChoice,
  isNumber,
  numbers,
  optionOf,
  type RowName,
  type ServerParameters,
  serverAnalyses,
  serverOrder,
  usualParameters,
} from './serverAnalyses'
import { serverDatasets, serverFields } from './serverData'

interface Source {
  datasets: readonly string[]
  datasetName: string
  inputType?: string
  fields: readonly string[]
}
/**
 * Stands for a server of which nothing is loaded yet. The empty `datasetName` matters, as it lets
 * the effect below fill in the first dataset.
 */
const nothing: Source = { datasets: [], datasetName: '', fields: [] }

interface OnlineAnalystViewProps {
  type: number
  /** Its name for the user, which goes by `type`. */
  title?: string
  cb?: () => void
}

/** An analysis that a GIS server does with data of its own. */
export function OnlineAnalystView({ type, cb }: OnlineAnalystViewProps) {
  // A type that the table doesn't know gets the first analysis.
  const analysis = serverAnalyses.find((each) => each.type === type) ?? serverAnalyses[0]
  const server = useStore(({ online }) => online.tolvikData)
  const wheel = useRef<PopModalListHandle>(null)
  const fieldPanel = useRef<PopModalHandle>(null)
  const [source, setSource] = useState(nothing)
  const [parameters, setParameters] = useState(usualParameters)
  // Merges one level deep only. Whoever changes `chosen` or `typed` has to spread the old record
  // into the new one, or the other entries are lost.
  const set = (changes: Partial<ServerParameters>) => setParameters((last) => ({ ...last, ...changes }))
  const { Analyst_Labels: texts, Analyst_Methods, Analyst_Params, Analyst_Prompt, Application } = words()

  // Runs anew whenever the `server` object in the store is another one. `isWanted` belongs to a
  // single run, so a late answer from the server before can neither fill the form nor raise a
  // message.
  useEffect(() => {
    let isWanted = true
    const load = async () => {
      const datasets = await serverDatasets()
      const [datasetName = ''] = datasets
      const fields = datasetName ? await serverFields(datasetName) : []
      // What was chosen meanwhile stays.
      if (isWanted)
        setSource((last) => (last.datasetName ? { ...last, datasets } : { datasets, datasetName, fields }))
    }
    // Drops the datasets of the last server before asking the next. Without this the old
    // `datasetName` would count as a choice made meanwhile and stay. The parameters are left as
    // they are.
    setSource(nothing)
    if (server.isConnected)
      load().catch((error) => {
        console.warn(`The server's datasets can't be listed: ${error}`)
        if (isWanted) Toast.show(words().Application.SERVER_SILENT)
      })
    return () => {
      isWanted = false
    }
  }, [server])

  // The connection is asked about first, since without it no dataset could be chosen. Undefined
  // means that nothing is missing.
  const missing = server.isConnected
    ? source.datasetName
      ? undefined
      : Analyst_Prompt.PLEASE_CHOOSE_DATASET
    : Analyst_Prompt.PLEASE_CONNECT_TO_TOLVIK

  function chooseDataset() {
    if (!server.isConnected) return Toast.show(Analyst_Prompt.PLEASE_CONNECT_TO_TOLVIK)
    const { datasets, datasetName, inputType } = source
    NavigationService.navigate('SourceDatasetPage', {
      ...{ datasets, dataset: datasetName, inputType },
      async cb(choice) {
        NavigationService.goBack('SourceDatasetPage')
        // Fields of another dataset mean nothing in this one.
        if (choice.dataset !== datasetName) set({ weight: [], pairs: [] })
        // The fields are emptied at once, so that until the new ones arrive the rows for fields
        // show a message and don't open with those of the old dataset.
        setSource((last) => ({
          ...last,
          inputType: choice.inputType,
          datasetName: choice.dataset,
          fields: [],
        }))
        const fields = await serverFields(choice.dataset)
        // Another dataset may have been chosen during the wait. Then the answer belongs to the
        // earlier one and is thrown away.
        setSource((last) => (last.datasetName === choice.dataset ? { ...last, fields } : last))
      },
    })
  }
  const limit = () =>
    NavigationService.navigate('AnalystRangePage', {
      bounds: parameters.bounds,
      cb(bounds) {
        NavigationService.goBack('AnalystRangePage')
        set({ bounds })
      },
    })
  const weigh = () =>
    NavigationService.navigate('WeightAndStatistic', {
      ...{ data: parameters.pairs, fields: source.fields },
      cb: (pairs) => set({ pairs }),
    })

  // Makes the row for a parameter by its kind. Choices and numbers are described by their tables.
  // The names left over are the bounds and the two made from fields, which are handled one by one
  // at the end.
  function row(name: RowName) {
    if (isChoice(name)) {
      const [label] = optionOf(name, parameters)
      const items = choices[name].options.map(([each, code]) => ({ key: Analyst_Params[each], code }))
      // The wheel may answer with nothing, and then the choice stays as it was.
      const choose = () =>
        wheel.current?.ask(
          items,
          Analyst_Params[label],
          (item) => item && set({ chosen: { ...parameters.chosen, [name]: item.code } }),
        )
      return (
        <AnalystItem
          key={name}
          title={texts[choices[name].title]}
          value={Analyst_Params[label]}
          onPress={choose}
        />
      )
    }
    if (isNumber(name)) {
      // Only an untouched number shows `usual`. One that was emptied is kept as an empty text,
      // which `??` lets through, so the field can be cleared while typing.
      const { title, usual, range, isLength } = numbers[name]
      return (
        <NumberItem
          key={name}
          title={isLength ? `${texts[title]} (${Analyst_Params.METER})` : texts[title]}
          numberRange={range}
          value={parameters.typed[name] ?? usual}
          onChange={(text) => set({ typed: { ...parameters.typed, [name]: text } })}
        />
      )
    }
    const { bounds, weight, pairs } = parameters
    if (name === 'bounds')
      return (
        <AnalystItem key={name} title={texts.ANALYSIS_BOUNDS} value={bounds.join(', ')} onPress={limit} />
      )
    // Weights are picked in the panel of this form and pairs on a page of their own, so the latter
    // show only whether there are any.
    const [value, open] =
      name === 'pairs'
        ? [pairs.length ? texts.ALREADY_SET : texts.NOT_SET, weigh]
        : [weight.join(', '), () => fieldPanel.current?.setVisible(true)]
    // Without fields there is nothing to pick from, so a tap tells the reason: what `missing`
    // says, or that there is no data when a dataset is chosen but has no fields loaded.
    return (
      <AnalystItem
        key={name}
        title={texts.WEIGHT_FIELD}
        value={value}
        onPress={source.fields.length ? open : () => Toast.show(missing ?? Application.NO_DATA)}
      />
    )
  }
  return (
    <AnalysisForm
      title={Analyst_Methods[analysis.key]}
      wheel={wheel}
      missing={missing}
      onReset={() => setParameters(usualParameters)}
      onAnalyse={() =>
        void runOnServer(analysis.run, serverOrder(analysis, source.datasetName, parameters), cb)
      }
    >
      <AnalystItem
        title={texts.TOLVIK}
        value={server.isConnected ? addressOf(server) : ''}
        onPress={() => NavigationService.navigate('TolvikLoginPage')}
      />
      <AnalystItem title={texts.SOURCE_DATASET} value={source.datasetName} onPress={chooseDataset} />
      <FormSection title={texts.ANALYSIS_PARAMS}>{analysis.parameters.map(row)}</FormSection>
      <FormSection title={texts.THEMATIC_PARAMS}>{analysis.look.map(row)}</FormSection>
      <FieldPanel
        ref={fieldPanel}
        fields={source.fields}
        chosen={parameters.weight}
        onChange={(weight) => set({ weight })}
        onDone={() => fieldPanel.current?.setVisible(false)}
      />
    </AnalysisForm>
  )
}
