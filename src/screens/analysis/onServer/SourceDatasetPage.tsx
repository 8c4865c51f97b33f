/*
 * Lets the user pick an input type and a dataset for an analysis on a GIS server, and hands both
 * to `cb` when done. The dataset names come from the props or, failing that, from the server
 * through useRead. Both rows share one wheel, which `choose` fills with the names for the row that
 * was pressed. Until something is picked, the first dataset of the list stands as chosen.
 */
import { useRef, useState } from 'react'
import { PopModalList, type PopModalListHandle } from '@/components'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { FormFrame } from '../../projection/FormFrame'
import { AnalystItem } from '../components/AnalystItem'
import { serverDatasets } from './serverData'

const inputTypes = ['Tolvik Catalog', 'HDFS'] as const

interface SourceDatasetPageProps {
  inputType?: string
  dataset?: string
  /** Those of the server; it is asked when there are none. */
  datasets: readonly string[]
  /** Leaves the page. */
  cb: (choice: { inputType: string; dataset: string }) => void
}

/** Which dataset of a GIS server is analysed. */
export function SourceDatasetPage(given: SourceDatasetPageProps) {
  const wheel = useRef<PopModalListHandle>(null)
  // A given type that isn't in the list falls back to the first, so the wheel is asked with a
  // current entry that it has.
  const [inputType, setInputType] = useState<string>(
    inputTypes.find((each) => each === given.inputType) ?? inputTypes[0],
  )
  const [chosen, setDataset] = useState(given.dataset)
  const { Analyst_Labels, Analyst_Prompt, Application, Prompt } = words()
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once, when the page opens
  const [datasets = [], askAgain] = useRead(
    async () => (given.datasets?.length ? given.datasets : serverDatasets()),
    [],
    (error) => tellFailure(words().Application.SERVER_SILENT, error),
  )
  // `||` lets an empty name count as none too. With ['Roads', 'Trees'] and nothing chosen this is
  // 'Roads'. It is undefined while the list is empty, and `done` then asks for a dataset.
  const dataset = chosen || datasets[0]

  const choose = (all: readonly string[], current: string | undefined, take: (name: string) => void) =>
    wheel.current?.ask(
      all.map((key) => ({ key })),
      current,
      (item) => item && take(item.key),
    )
  /** Whoever is quicker than the server waits for its list. */
  async function chooseDataset() {
    if (!datasets.length) GLOBAL.Loading?.setLoading(true, Prompt.LOADING)
    const all = datasets.length ? datasets : await askAgain()
    GLOBAL.Loading?.setLoading(false)
    // An empty list is told as missing data; when there is no list at all, nothing is shown here.
    if (all?.length) choose(all, dataset || all[0], setDataset)
    else if (all) Toast.show(Application.NO_DATA)
  }
  const done = () =>
    dataset ? given.cb({ inputType, dataset }) : Toast.show(Analyst_Prompt.PLEASE_CHOOSE_DATASET)
  return (
    <FormFrame title={Analyst_Labels.SOURCE_DATASET} onDone={done}>
      <AnalystItem
        title={Analyst_Labels.Input_Type}
        value={inputType}
        onPress={() => choose(inputTypes, inputType, setInputType)}
      />
      <AnalystItem title={Analyst_Labels.Dataset} value={dataset} onPress={chooseDataset} />
      <PopModalList ref={wheel} />
    </FormFrame>
  )
}
