import type { MissingData } from '@/bridge/EngineBridge'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { isolated } from '@/utils/isolated'
import { datasetTitle } from './datasetTitle'

/** What people call what a map has to do without. Two that differ may be called the same. */
export const missingTitles = (missing: readonly MissingData[]): string[] => [
  ...new Set(missing.map(missingTitle)),
]

/** Also says what it is a part of. */
function missingTitle({ alias, dataset, field, caption }: MissingData): string {
  const datasource = datasourceTitle(alias)
  if (dataset === undefined) return datasource
  const title = datasetTitle(dataset, alias)
  return field === undefined
    ? `${isolated(title)} (${datasource})`
    : `${isolated(field)} (${isolated(caption ?? title)})`
}
