import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { Height } from '@/constants/Height'
import { store } from '@/store'
import { FunctionModule } from '../../FunctionModule'
import { AnalystProcessView } from './AnalystProcessView'

/** Brings data to where they belong. */
export const analysisModule = () =>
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
