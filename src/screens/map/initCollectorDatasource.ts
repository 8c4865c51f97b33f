import { EngineType, OMap } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { setCollectionInfo, store } from '@/store'
import { FileTools } from '@/utils/FileTools'
import { folders } from './toolbar/tools/start/account'

const mostTries = 3

/** Makes a new datasource in the account's folder. What is collected next goes there. */
export async function initCollectorDatasource(): Promise<void> {
  const folder = await FileTools.appendingHomeDirectory(folders.account + ConstPath.RelativePath.Datasource)
  for (let tries = 1; ; tries++) {
    const alias = `Collection-${Date.now()}`
    const [server, engineType] = [`${folder}${alias}.pqb`, EngineType.PQB]
    try {
      await OMap.createDatasource({ alias, server, engineType })
    } catch (error) {
      // Somebody else may have made one in the same moment.
      if ((error as Error).name === 'Exists' && tries < mostTries) continue
      throw error
    }
    const info = { datasourceName: alias, datasourceParentPath: folder, datasourceServer: server }
    await store.dispatch(setCollectionInfo({ ...info, datasourceType: engineType }))
    return
  }
}
