import type { MissingData } from '@/bridge/EngineBridge'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { isolated } from '@/utils/isolated'
import { datasetTitle } from './datasetTitle'

/** What people call something that a map has to do without, and what that is a part of. */
export function missingTitle({ alias, dataset, field, caption }: MissingData): string {
  const datasource = datasourceTitle(alias)
  if (dataset === undefined) return datasource
  const title = datasetTitle(dataset, alias)
  return field === undefined
    ? `${isolated(title)} (${datasource})`
    : `${isolated(field)} (${isolated(caption ?? title)})`
}
