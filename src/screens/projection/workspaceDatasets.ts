import { OMap } from '@/bridge/EngineBridge'
import { getDataSources } from '../analysis/datasets'

/** The datasources of the workspace with their datasets: also what was just imported, and no map shows yet. */
export async function workspaceDatasets() {
  const open = (await OMap.getDatasources()).map(({ alias }) => alias)
  const closed = (await getDataSources()).filter(({ value }) => !open.includes(value))
  for (const { value: alias, path: server } of closed)
    await OMap.openDatasource2({ alias, server }).catch((error: unknown) =>
      console.warn(`"${alias}" can't be opened: ${error}`),
    )
  return OMap.getDatasetsByWorkspaceDatasource()
}
