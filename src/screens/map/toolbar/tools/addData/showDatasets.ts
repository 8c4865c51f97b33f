/*
 * Shows the datasets of one datasource as a list to tick. datasetList reads them from the file and
 * marks those already in notes, so that going back and opening the datasource again keeps the
 * choice; showDatasets puts the list into the toolbar.
 */
import { getToolAssets } from '@/assets'
import { DatasetType, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { datasetTitle } from '../../../datasetTitle'
import type { ToolbarContent } from '../../FunctionModule'
import type { ToolbarRow } from '../../list/section'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { notes } from './notes'

/** The datasets of a datasource that can lie on a map. Those chosen before are ticked. */
export async function datasetList({
  name: alias = '',
  path = '',
  caption,
}: ToolbarRow): Promise<ToolbarContent> {
  const datasets = await OMap.getPQBName(path)
  // Found by alias, the same key under which addDatasets later reads the choice. A datasource not
  // visited before has no entry, so nothing is ticked.
  const chosen = notes.chosen[alias] ?? []
  const rows = datasets
    .filter(({ datasetType }) => datasetType !== DatasetType.TABULAR)
    .map(({ datasetName, datasetType, ...system }) => ({
      title: datasetTitle(datasetName, alias),
      datasetName,
      datasetType,
      info: { infoType: 'dataset' as const, ...system },
      isSelected: chosen.includes(datasetName),
    }))
  return {
    data: [
      { title: alias, caption, image: getToolAssets().list.datasource, allSelectType: true, data: rows },
    ],
    buttons: ['toolbar_back', 'toolbar_commit'],
  }
}

/**
 * The type has to be this one, because the tool's listAction recognises it and merges the ticks
 * into notes.
 */
export const showDatasets = async (datasource: ToolbarRow) =>
  ToolbarDispatcher.getParams().setToolbarVisible?.(true, ConstToolType.MAP_THEME_ADD_DATASET, {
    containerType: 'selectableList',
    ...(await datasetList(datasource)),
  })
