import { DatasetType } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { presentWork } from '../../../strip/presentWork'
import type { ToolCode } from '../../FunctionModule'
import { targetTitle } from '../roads/roadTarget'
import { titleOf } from './operations'

/** Says, for as long as this bar shows, that the road which is touched opens for editing. */
export function askForRoad(bar: ToolCode = ConstToolType.MAP_TOPO_EDIT): void {
  presentWork.say({
    bar,
    kind: DatasetType.LINE,
    subject: titleOf(ConstToolType.MAP_TOPO_OBJECT_EDIT),
    layer: targetTitle(),
    way: words().Application.TAP_ROAD,
  })
}
