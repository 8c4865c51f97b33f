/*
 * Keeps the state of an analysis form: which datasets it reads, and the datasource and name for
 * the result. On opening it proposes datasets that lie on the map, unless a kept state is given.
 * The choose methods then change the state through a shared wheel, where picking a datasource may
 * also fill sections that are still empty. Before a run, `missing` has to give undefined; after
 * that `orders` can turn the state into what the engine takes.
 */
import { useEffect, useRef, useState } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import type { PopModalListHandle } from '@/components'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import {
  type DatasourceItem,
  getDataSets,
  getDataSources,
  type KindTest,
  type Source,
  shownDatasets,
} from './datasets'

export interface Datasets {
  /**
   * Runs parallel to the `wanted` list: a section without a choice holds {}, so the places don't
   * shift.
   */
  sources: readonly Source[]
  resultDataSource?: DatasourceItem
  resultDataSet: string
}

/** What an analysis reads, by the title of its section. */
export interface Wanted {
  title: string
  isWanted: KindTest
  /** What is proposed before all else that is wanted. */
  isSure?: KindTest
}

/**
 * Leaves out what other sections have taken, then looks for a sure fit before a possible one.
 * Without `isSure` both searches use the same test.
 */
function firstOf(all: readonly Required<Source>[], { isWanted, isSure = isWanted }: Wanted, taken: Source[]) {
  const free = all.filter((source) => !taken.some((other) => isSame(source, other)))
  return free.find(({ dataSet }) => isSure(dataSet)) ?? free.find(({ dataSet }) => isWanted(dataSet))
}

const isSame = (one: Source, other: Source) =>
  one.dataSource?.name === other.dataSource?.name && one.dataSet?.key === other.dataSet?.key

const freeName = async ({ value }: DatasourceItem, name: string) =>
  (await OMap.getAvailableDatasetName(value, name)) ?? ''

/** The choices that all analyses begin with: what lies on the map, and a free name beside it. */
async function proposed(wanted: readonly Wanted[], name: string): Promise<Datasets> {
  const shown = await shownDatasets()
  const sources: Source[] = []
  // One after the other, as a pick has to know the ones before it: two sections that want the same
  // kind get two different datasets.
  for (const each of wanted) sources.push(firstOf(shown, each, sources) ?? {})
  const resultDataSource = sources[0]?.dataSource
  return {
    sources,
    resultDataSource,
    resultDataSet: resultDataSource ? await freeName(resultDataSource, name) : '',
  }
}

/**
 * The datasets of a form: what it reads, and where its result called `name` goes. Its wheel serves the other choices of
 * the form as well.
 */
export function useDatasets(wanted: readonly Wanted[], name: string, kept?: Datasets) {
  const nothing: Datasets = { sources: wanted.map(() => ({})), resultDataSet: '' }
  const [chosen, setChosen] = useState(kept ?? nothing)
  const wheel = useRef<PopModalListHandle>(null)
  const { sources, resultDataSource, resultDataSet } = chosen

  async function reset() {
    // `nothing` is compared by identity below. A choice made during the wait puts another object
    // in its place, and what was found is then dropped.
    setChosen(nothing)
    const found = await proposed(wanted, name)
    // Whoever has chosen something meanwhile keeps that.
    setChosen((last) => (last === nothing ? found : last))
  }
  // Settled in the first render. With a `kept` state there is nothing to begin, so choices brought
  // back to the form aren't replaced by proposals.
  const begin = useRef(kept ? undefined : reset)
  useEffect(() => {
    begin.current?.().catch((error: unknown) => console.warn(`No datasets can be proposed: ${error}`))
  }, [])

  /** The other sections that are still empty take further datasets of the same datasource. */
  async function takeDatasource(place: number, dataSource: DatasourceItem) {
    const next = [...sources]
    if (next[place]?.dataSource?.name === dataSource.name) return
    // Emptied first, so that the old dataset of this section doesn't count as taken.
    next[place] = {}
    for (const [index, each] of wanted.entries()) {
      if (index !== place && next[index]?.dataSource) continue
      const datasets = await getDataSets(dataSource, each.isWanted)
      const all = datasets.map((dataSet) => ({ dataSource, dataSet }))
      // With datasets A and B in the datasource and two empty sections that accept both, the first
      // gets A and, as `next` already holds that, the second gets B. Where nothing fits, the
      // datasource alone is set and `missing` asks for the dataset.
      next[index] = firstOf(all, each, next) ?? { dataSource }
    }
    const isFirst = !resultDataSource
    // While the result has no datasource it gets this one, with a free name in it. Otherwise
    // `result` is false, and spreading that adds nothing.
    const result = isFirst && {
      resultDataSource: dataSource,
      resultDataSet: await freeName(dataSource, name),
    }
    setChosen((last) => ({ ...last, ...result, sources: next }))
  }

  return {
    ...{ wanted, chosen, wheel, reset },
    async chooseDatasource(place: number) {
      const items = await getDataSources()
      if (items.length === 0) return Toast.show(words().Application.NO_DATA)
      wheel.current?.ask(
        items,
        sources[place]?.dataSource?.key,
        (item) => item && takeDatasource(place, item),
      )
    },
    async chooseDataset(place: number) {
      const { dataSource, dataSet } = sources[place] ?? {}
      if (!dataSource) return Toast.show(words().Analyst_Prompt.SELECT_DATA_SOURCE_FIRST)
      // What another section reads isn't offered here, so the same dataset can't be picked twice.
      const others = sources.filter((_, index) => index !== place)
      const all = await getDataSets(dataSource, wanted[place]!.isWanted)
      const items = all.filter(
        (item) => !others.some((other) => isSame({ dataSource, dataSet: item }, other)),
      )
      if (items.length === 0) return Toast.show(words().Application.NO_DATA)
      wheel.current?.ask(items, dataSet?.key, (item) =>
        setChosen((last) => ({ ...last, sources: last.sources.with(place, { dataSource, dataSet: item }) })),
      )
    },
    async chooseResultDatasource() {
      const items = await getDataSources()
      if (items.length === 0) return Toast.show(words().Application.NO_DATA)
      wheel.current?.ask(items, resultDataSource?.key, (item) =>
        setChosen((last) => ({ ...last, resultDataSource: item })),
      )
    },
    nameResult() {
      if (!resultDataSource) return Toast.show(words().Analyst_Prompt.SELECT_DATA_SOURCE_FIRST)
      NavigationService.navigate('InputPage', {
        ...{ value: resultDataSet, headerTitle: words().Analyst_Labels.RESULT_DATASET_NAME, type: 'name' },
        cb(resultDataSet: string) {
          NavigationService.goBack('InputPage')
          setChosen((last) => ({ ...last, resultDataSet }))
        },
      })
    },
    /** What has to be chosen before the run, in the user's words. */
    missing(): string | undefined {
      const { Analyst_Labels, Analyst_Prompt, Prompt } = words()
      for (const [place, { dataSource, dataSet }] of sources.entries()) {
        const reason = dataSource
          ? Analyst_Prompt.SELECT_DATA_SET_FIRST
          : Analyst_Prompt.SELECT_DATA_SOURCE_FIRST
        if (!dataSet) return `${wanted[place]!.title}: ${reason}`
      }
      if (!resultDataSource)
        return `${Analyst_Labels.RESULT_DATA}: ${Analyst_Prompt.SELECT_DATA_SOURCE_FIRST}`
      return resultDataSet ? undefined : `${Analyst_Labels.RESULT_DATA}: ${Prompt.ERROR_INFO_EMPTY}`
    },
    /** The same for the engine. Only once nothing is missing. */
    orders() {
      // The assertions rely on `missing` having given undefined; with an empty section this
      // throws.
      const { value: datasource, path: server } = resultDataSource!
      return {
        inputs: sources.map(({ dataSource, dataSet }) => ({
          datasource: dataSource!.value,
          dataset: dataSet!.datasetName,
        })),
        result: { datasource, server, dataset: resultDataSet },
      }
    },
  }
}

export type DatasetForm = ReturnType<typeof useDatasets>
