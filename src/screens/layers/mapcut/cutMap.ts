import { EngineType, OMap } from '@/bridge/EngineBridge'
import type { ScreenPoint } from '@/components'
import { longWork } from '@/components/longWork'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { fileNameOf } from '@/platform/files/safeName'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { tellFailure, usualReasons } from '@/utils/whyFailed'
import { type CutLayer, clipLayer } from './cutLayers'

interface Cut {
  points: ScreenPoint[]
  /** Those that are in the list, selected or not. */
  layers: readonly CutLayer[]
  /** Empty: the results go into the targets of the layers. */
  saveAs: string
}

/** Cuts the open map. True: it is done; what failed or was stopped has left nothing. */
export async function cutMap({ points, layers, saveAs }: Cut): Promise<boolean> {
  const { CLIPPING, CLIP_FAILED } = words().Prompt
  const { user, map } = store.getState()
  const marks = `@Label_${user.currentUser.userName || 'Customer'}#`
  const { Template } = map.currentMap
  const addition = {
    ...(Template && { Template }),
    ...(saveAs && { filterLayers: layers.map(({ name }) => name).filter((name) => name.includes(marks)) }),
  }
  const orders = layers.filter(({ isSelected }) => isSelected).map(clipLayer)
  const made: string[] = []
  let isDone = false
  try {
    const answer = await longWork(CLIPPING, async (work) => {
      const targets = saveAs ? [] : new Set(orders.map(({ DatasourceTarget }) => DatasourceTarget))
      for (const target of targets) await openTarget(target, made)
      return OMap.clipMap(points, orders, saveAs, '', addition, true, work)
    })
    isDone = answer === true
  } catch (error) {
    const reasons: Record<string, string> = { ...usualReasons(), NotFound: words().Application.NO_DATA }
    tellFailure(CLIP_FAILED, error, reasons[(error as Error).name] ?? '')
  }
  if (!isDone) for (const path of made) await OMap.deleteDatasource(path)?.catch(() => undefined)
  return isDone
}

/** A datasource that isn't there yet is made, and noted in `made`. One that is there keeps what it holds. */
async function openTarget(alias: string, made: string[]): Promise<void> {
  const open = await OMap.getDatasources()
  if (!alias || open?.some((each) => each.alias === alias)) return
  const { userName } = store.getState().user.currentUser
  const server = `${accountFolder(userName)}${ConstPath.RelativePath.Datasource}${fileNameOf(alias)}.pqb`
  const connection = { alias, server, engineType: EngineType.PQB }
  if (!(await FileTools.fileIsExist(server))) {
    await OMap.createDatasource(connection)
    made.push(server)
  }
  await OMap.openDatasource2(connection)
}
