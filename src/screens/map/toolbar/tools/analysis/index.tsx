/*
 * Picks the toolbar module that fits the kind asked for: the list of analyses, a full-screen table
 * for processing, or the tools of one network analysis. The first two open themselves through
 * `this.open`, which is why `action` is a method there and not an arrow function.
 */
import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { Height } from '@/constants/Height'
import { isNetworkAnalysis } from '@/screens/analysis/networkModes'
import { FunctionModule } from '../../FunctionModule'
import { userName } from '../start/account'
import { AnalystProcessView } from './AnalystProcessView'
import { analysisItems } from './analysisItems'
import { networkAnalysis } from './network'

/** Works out new data from those of the user, or as "MAP_PROCESS" brings data to where they belong. */
export function analysisModule(kind?: string) {
  if (kind === ConstToolType.MAP_PROCESS) return process()
  // No kind at all, or one that isNetworkAnalysis turns down, ends in the general list.
  return kind && isNetworkAnalysis(kind) ? networkAnalysis(kind) : analysis()
}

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
      const name = userName()
      return { customView: () => <AnalystProcessView userName={name} /> }
    },
    // Six rows in any orientation whose name begins with LANDSCAPE, five in the others.
    getToolbarSize: (_, orientation) => ({
      height: Height.TABLE_ROW_HEIGHT_2 * (orientation.startsWith('LANDSCAPE') ? 6 : 5),
    }),
    action() {
      return this.open(undefined, { containerType: 'table', isFullScreen: true })
    },
  })
