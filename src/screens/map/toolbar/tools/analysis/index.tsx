import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { Height } from '@/constants/Height'
import { store } from '@/store'
import { FunctionModule } from '../../FunctionModule'
import { AnalystProcessView } from './AnalystProcessView'
import { analysisItems } from './analysisItems'

/** Works out new data from those of the user, or as "MAP_PROCESS" brings data to where they belong. */
export const analysisModule = (kind?: string) => (kind === ConstToolType.MAP_PROCESS ? process() : analysis())

const analysis = () =>
  new FunctionModule({
    type: ConstToolType.MAP_ANALYSIS,
    image: getThemeAssets().functionBar.icon_tool_analysis,
    getData: () => ({ data: analysisItems(), buttons: [] }),
    action() {
      return this.open()
    },
  })

const process = () =>
  new FunctionModule({
    type: ConstToolType.MAP_PROCESS,
    image: getThemeAssets().functionBar.icon_tool_handle,
    getData() {
      const userName = store.getState().user.currentUser.userName || 'Customer'
      return { customView: () => <AnalystProcessView userName={userName} /> }
    },
    getToolbarSize: (_, orientation) => ({
      height: Height.TABLE_ROW_HEIGHT_2 * (orientation.startsWith('LANDSCAPE') ? 6 : 5),
    }),
    action() {
      return this.open(undefined, { containerType: 'table', isFullScreen: true })
    },
  })
