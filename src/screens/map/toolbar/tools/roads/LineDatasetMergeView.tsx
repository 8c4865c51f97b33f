/*
 * Merges the roads of the ticked datasets into the dataset `into`. `useLineSources` holds the
 * choice, `LineSections` draws it, and the confirm button runs `merge`. That checks the choice,
 * covers the toolbar's container with a loading sign while the engine works, and tells the
 * outcome. Only a successful merge leads back to collecting, through `roadAction.goOn`.
 */
import { OMap, type RoadDataset } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { LineSections } from '@/screens/navigation/data/LineSections'
import { useLineSources } from '@/screens/navigation/data/useLineSources'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { DatasetPanel } from './DatasetPanel'
import { roadAction } from './roadAction'

/** Chooses the datasets whose roads another one takes in. */
export function LineDatasetMergeView({ into }: { into: RoadDataset }) {
  const { Analyst_Prompt, Find, Map_Main_Menu, Prompt } = words()
  const lines = useLineSources('checkbox', into)
  const { chosen, lacksNames } = lines

  async function merge(): Promise<void> {
    if (chosen.length === 0) return Toast.show(Analyst_Prompt.PLEASE_CHOOSE_DATASET)
    if (lacksNames) return Toast.show(Map_Main_Menu.SELECT_ROADNAME_FIELD)
    const { setContainerLoading } = ToolbarDispatcher.getParams()
    setContainerLoading?.(true, Prompt.MERGEING)
    try {
      const merged = await OMap.mergeDataset(into, chosen)
      // The result has three forms: an array names the datasets whose coordinate system doesn't
      // fit, otherwise a truthy value is success and a falsy one failure. The array must be tested
      // first, since it is truthy too and would be told as success.
      if (Array.isArray(merged))
        return Toast.show(
          `${Prompt.NOT_SUPPORT_PRJCOORDSYS}:${merged.map(isolated).join(words().Application.COMMA)}`,
        )
      Toast.show(merged ? Prompt.MERGE_SUCCESS : Prompt.MERGE_FAILD)
      if (merged) await roadAction.goOn()
    } catch (error) {
      tellFailure(Prompt.MERGE_FAILD, error)
    } finally {
      // This also runs after the return for the array, so the loading sign goes away on each path.
      setContainerLoading?.(false)
    }
  }

  return (
    <DatasetPanel
      title={Map_Main_Menu.ADD_DATASET}
      back={{ title: Find.BACK, action: roadAction.showDatasets }}
      confirm={{ title: Map_Main_Menu.MERGE_CONFIRM, action: merge }}
    >
      <LineSections lines={lines} />
    </DatasetPanel>
  )
}
