import { DatasetType, type PlacedDatasetEntry } from '@/bridge/EngineBridge'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { asChoice } from './asChoice'
import { workspaceDatasets } from './workspaceDatasets'

/** A dataset as a wheel shows it. */
export interface DatasetChoice extends PlacedDatasetEntry {
  key: string
  value: string
  title: string
}

export interface DatasourceChoice {
  alias: string
  key: string
  value: string
  data: DatasetChoice[]
}

const { POINT, LINE, Network, REGION, CAD, POINT3D, LINE3D, REGION3D, PointZ, LineZ, RegionZ } = DatasetType
const withHeights = [POINT3D, LINE3D, REGION3D, PointZ, LineZ, RegionZ]
const kinds: readonly number[] = [POINT, LINE, Network, REGION, CAD, ...withHeights]

/** The datasources of the workspace with their datasets of shapes; those without any are left out. */
export async function vectorDatasets(): Promise<DatasourceChoice[]> {
  const datasources = await workspaceDatasets()
  return datasources
    .map(({ alias, data }) => ({
      ...{ alias, key: datasourceTitle(alias), value: alias },
      data: data.filter(({ datasetType }) => kinds.includes(datasetType)).map(asChoice),
    }))
    .filter(({ data }) => data.length > 0)
}
