import { DatasetType } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { presentWork } from '../../../strip/presentWork'
import type { ToolCode } from '../../FunctionModule'
import { titleOf } from './operations'

/** Says, for as long as this bar shows, that the road which is touched opens for editing. */
export function askForRoad(bar: ToolCode = ConstToolType.MAP_TOPO_EDIT): void {
  presentWork.say({
    bar,
    kind: DatasetType.LINE,
    subject: titleOf(ConstToolType.MAP_TOPO_OBJECT_EDIT),
    layer: GLOBAL.INCREMENT_DATA?.datasetName ?? '',
    way: words().Application.TAP_ROAD,
  })
}
