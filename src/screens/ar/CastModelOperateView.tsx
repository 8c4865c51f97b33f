import { OVCastModelOperateView } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { ArPage } from './ArPage'

/** The model of the town's middle, only to be looked at. */
export const CastModelOperateView = () => (
  <ArPage
    title={words().Map_Main_Menu.MAP_AR_AI_ASSISTANT_CAST_MODEL_OPERATE}
    view={OVCastModelOperateView}
    back={() => NavigationService.goBack('CastModelOperateView')}
  />
)
