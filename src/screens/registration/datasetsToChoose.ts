import type { ChosenDatasets, DatasetEntry } from '@/bridge/EngineBridge'
import { datasetTitle } from '../map/datasetTitle'
import { datasourceTitle } from '../navigation/data/datasourceTitle'
import { workspaceDatasets } from '../projection/workspaceDatasets'

/** A dataset as the wizard's lists show it. */
export interface ChoiceEntry extends DatasetEntry {
  title: string
  parentTitle: string
  isSelect: boolean
  /** Its place in the whole list of its datasource. */
  index: number
  hasSelect?: boolean
}

export interface ChoiceGroup {
  title: string
  alias: string
  data: ChoiceEntry[]
}

/** The wanted datasets of the workspace; a datasource without any is left out. */
export async function datasetsToChoose(
  isWanted: (dataset: DatasetEntry) => boolean = () => true,
): Promise<ChoiceGroup[]> {
  const datasources = await workspaceDatasets()
  return datasources
    .map(({ alias, data }) => ({
      ...{ title: datasourceTitle(alias), alias },
      data: data
        .map((dataset, index) => ({
          ...dataset,
          ...{ title: datasetTitle(dataset.datasetName, alias), parentTitle: datasourceTitle(alias) },
          ...{ isSelect: false, index },
        }))
        .filter(isWanted),
    }))
    .filter(({ data }) => data.length > 0)
}

export const isChosen = (
  chosen: readonly ChosenDatasets[] = [],
  { datasourceName, index }: Pick<ChoiceEntry, 'datasourceName' | 'index'>,
): boolean => chosen.some((group) => group.datasourceName === datasourceName && group.data.includes(index))

export const countOf = (chosen: readonly ChosenDatasets[]): number =>
  chosen.reduce((sum, { data }) => sum + data.length, 0)
