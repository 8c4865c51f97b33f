import { type CoordSysItem, OProcess } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { mayLieThere } from './mayLieThere'

/** Lets the user say in which coordinate system a dataset is. `done` is told once it has it. */
export function setProjection(alias: string, dataset: string, done?: () => unknown): void {
  NavigationService.navigate('ProjectionTargetCoordsPage', {
    title: words().Analyst_Labels.PRJCOORDSYS,
    cb: async ({ value }: CoordSysItem) => {
      if (!(await mayLieThere(alias, dataset, value))) return false
      NavigationService.goBack('ProjectionTargetCoordsPage')
      GLOBAL.Loading?.setLoading(true, words().Profile.SET_PROJECTION)
      const isSet = await OProcess.setPrjCoordSys(alias, dataset, value).catch((error: unknown) => {
        console.warn(`${dataset} can't be told its coordinate system: ${error}`)
        return false
      })
      GLOBAL.Loading?.setLoading(false)
      Toast.show(isSet ? words().Prompt.SETTING_SUCCESS : words().Prompt.SETTING_FAILED)
      if (isSet) await done?.()
    },
  })
}
