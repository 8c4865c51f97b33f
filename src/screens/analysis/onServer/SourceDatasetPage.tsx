import { useEffect, useRef, useState } from 'react'
import { PopModalList, type PopModalListHandle } from '@/components'
import { words } from '@/components/words'
import { usePageParams } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { FormFrame } from '../../projection/FormFrame'
import { AnalystItem } from '../components/AnalystItem'
import { serverDatasets } from './serverData'

const inputTypes = ['Tolvik Catalog', 'HDFS'] as const

export interface SourceDatasetParams {
  inputType?: string
  dataset?: string
  /** Those of the server; it is asked when there are none. */
  datasets: readonly string[]
  /** Leaves the page. */
  cb: (choice: { inputType: string; dataset: string }) => void
}

/** Which dataset of a GIS server is analysed. */
export function SourceDatasetPage() {
  const given = usePageParams<SourceDatasetParams>()
  const wheel = useRef<PopModalListHandle>(null)
  const [inputType, setInputType] = useState<string>(
    inputTypes.find((each) => each === given.inputType) ?? inputTypes[0],
  )
  const [datasets, setDatasets] = useState(given.datasets ?? [])
  const [dataset, setDataset] = useState(given.dataset)
  const { Analyst_Labels, Analyst_Prompt } = words()
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once, when the page opens
  useEffect(() => {
    if (datasets.length) return
    const take = (found: string[]) => {
      setDatasets(found)
      setDataset((chosen) => chosen || found[0])
    }
    void serverDatasets().then(take, () => {})
  }, [])

  const choose = (all: readonly string[], current: string | undefined, take: (name: string) => void) =>
    wheel.current?.ask(
      all.map((key) => ({ key })),
      current,
      (item) => item && take(item.key),
    )
  const done = () =>
    dataset ? given.cb?.({ inputType, dataset }) : Toast.show(Analyst_Prompt.PLEASE_CHOOSE_DATASET)
  return (
    <FormFrame title={Analyst_Labels.SOURCE_DATASET} onDone={done}>
      <AnalystItem
        title={Analyst_Labels.Input_Type}
        value={inputType}
        onPress={() => choose(inputTypes, inputType, setInputType)}
      />
      <AnalystItem
        title={Analyst_Labels.Dataset}
        value={dataset}
        onPress={() => choose(datasets, dataset, setDataset)}
      />
      <PopModalList ref={wheel} />
    </FormFrame>
  )
}
