/*
 * Opens the page of coordinate systems and hands it a callback that does the rest: ask about a
 * distant area, go back, store the system, report.
 */
import { type CoordSysItem, OProcess } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { succeeds } from '@/utils/whyFailed'
import { mayLieThere } from './mayLieThere'

/** Lets the user say in which coordinate system a dataset is. `done` is told once it has it. */
export function setProjection(alias: string, dataset: string, done?: () => unknown): void {
  NavigationService.navigate('ProjectionTargetCoordsPage', {
    title: words().Analyst_Labels.PRJCOORDSYS,
    cb: async ({ value }: CoordSysItem) => {
      // Must come before `goBack`: a refused system leaves the list open for another choice.
      if (!(await mayLieThere(alias, dataset, value))) return false
      NavigationService.goBack('ProjectionTargetCoordsPage')
      GLOBAL.Loading?.setLoading(true, words().Profile.SET_PROJECTION)
      const { SETTING_SUCCESS, SETTING_FAILED } = words().Prompt
      const isSet = await succeeds(OProcess.setPrjCoordSys(alias, dataset, value), SETTING_FAILED)
      GLOBAL.Loading?.setLoading(false)
      // `succeeds` was given the failure text, so nothing more is said here, and `done` isn't
      // called.
      if (!isSet) return
      Toast.show(SETTING_SUCCESS)
      await done?.()
    },
  })
}
