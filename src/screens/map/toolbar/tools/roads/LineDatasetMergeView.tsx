import { useEffect, useState } from 'react'
import { OMap, type RoadDataset } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { DatasetPanel } from './DatasetPanel'
import { MergeSection, type MergeSource } from './MergeSection'
import { roadAction } from './roadAction'

interface Section {
  title: string
  visible?: boolean
  data: readonly MergeSource[]
}

/** Chooses the datasets whose roads another one takes in. */
export function LineDatasetMergeView({ into }: { into: RoadDataset }) {
  const [sections, setSections] = useState<readonly Section[]>([])
  const { Analyst_Prompt, Find, Map_Main_Menu, Prompt } = words()
  const { datasetName, datasourceName } = into

  useEffect(() => {
    const isOther = (row: RoadDataset) =>
      row.datasetName !== datasetName || row.datasourceName !== datasourceName
    OMap.getAllLineDatasets().then(
      (all) =>
        setSections(
          all
            .map((section) => ({ ...section, visible: true, data: section.data.filter(isOther) }))
            .filter(({ data }) => data.length > 0),
        ),
      (error: unknown) => console.error(`There is nothing to merge: ${error}`),
    )
  }, [datasetName, datasourceName])

  const change = (title: string, next: Partial<Section>) =>
    setSections((present) => present.map((each) => (each.title === title ? { ...each, ...next } : each)))

  async function merge(): Promise<void> {
    const chosen = sections.flatMap(({ data }) => data.filter(({ selected }) => selected))
    if (chosen.length === 0) return Toast.show(Analyst_Prompt.PLEASE_CHOOSE_DATASET)
    if (chosen.some(({ fieldInfo, selectedFieldInfo }) => fieldInfo?.length && !selectedFieldInfo))
      return Toast.show(Map_Main_Menu.SELECT_ROADNAME_FIELD)
    const { setContainerLoading } = ToolbarDispatcher.getParams()
    setContainerLoading?.(true, Prompt.MERGEING)
    const merged = await OMap.mergeDataset(into, chosen)
      .catch((error: unknown) => {
        console.error(`Datasets can't be merged: ${error}`)
        return false
      })
      .finally(() => setContainerLoading?.(false))
    if (Array.isArray(merged))
      return Toast.show(`${Prompt.NOT_SUPPORT_PRJCOORDSYS}:${merged.map(isolated).join('、')}`)
    Toast.show(merged ? Prompt.MERGE_SUCCESS : Prompt.MERGE_FAILD)
    if (merged) await roadAction.goOn()
  }

  return (
    <DatasetPanel
      title={Map_Main_Menu.ADD_DATASET}
      back={{ title: Find.BACK, action: roadAction.showDatasets }}
      confirm={{ title: Map_Main_Menu.MERGE_CONFIRM, action: merge }}
    >
      {sections.map(({ title, visible = false, data }) => (
        <MergeSection
          key={title}
          title={title}
          isOpen={visible}
          sources={data}
          toggle={() => change(title, { visible: !visible })}
          change={(source, next) =>
            change(title, { data: data.map((each) => (each === source ? { ...each, ...next } : each)) })
          }
        />
      ))}
    </DatasetPanel>
  )
}
