import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef, ViewBlock, ViewQuery } from '../data/types'

/** Objects of a view, as far as they meet the condition too. Where its field has gone, all are shown. */
export async function askObjects(
  data: Remote<DataService>,
  ref: DatasetRef,
  query: ViewQuery,
  condition: string,
): Promise<ViewBlock> {
  if (!condition) return data.view(ref, query)
  const filter = query.filter ? `(${query.filter}) and (${condition})` : condition
  return data.view(ref, { ...query, filter }).catch(() => data.view(ref, query))
}
