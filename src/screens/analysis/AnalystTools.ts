import { OTransportationAnalyst } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { getLanguage, type LanguagePack } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'

type Text = keyof LanguagePack['Analyst_Prompt']

interface NetworkTool {
  find: 'findPath' | 'findTSPPath'
  /** None: the result on the map speaks for itself. */
  succeeded?: Text
  failed: Text
}

const tools = new Map<string | number, NetworkTool>([
  [ConstToolType.MAP_ANALYSIS_OPTIMAL_PATH, { find: 'findPath', failed: 'NOT_FIND_SUITABLE_PATH' }],
  [
    ConstToolType.MAP_ANALYSIS_CONNECTIVITY_ANALYSIS,
    { find: 'findPath', succeeded: 'TWO_NODES_ARE_CONNECTED', failed: 'TWO_NODES_ARE_NOT_CONNECTED' },
  ],
  [ConstToolType.MAP_ANALYSIS_FIND_TSP_PATH, { find: 'findTSPPath', failed: 'NOT_FIND_SUITABLE_PATH' }],
])

/** The name under which the network's lengths were loaded. */
const weightName = 'length'

/** The pane over the map that says how an analysis went. The map's page keeps it in the registry. */
interface Bubbles {
  addBubble(bubble: { title: string; type: 'success' | 'error' }): void
}

/** Analyses of road networks, by the type of their tool. */
export const AnalystTools = {
  analyst: async (type: string | number) => {
    const tool = tools.get(type)
    return tool && OTransportationAnalyst[tool.find]({ weightName })
  },
  clear: async (type: string | number) => (tools.has(type) ? OTransportationAnalyst.clear() : undefined),
  clearRoutes: async (type: string | number) =>
    tools.has(type) ? OTransportationAnalyst.clearRoutes() : undefined,

  showMsg(type: string | number, succeeded: boolean, language = 'CN'): void {
    const tool = tools.get(type) ?? { succeeded: 'ANALYZING_FAILED', failed: 'ANALYZING_FAILED' }
    const text = succeeded ? tool.succeeded : tool.failed
    const { bubblePane } = GLOBAL as { bubblePane?: Bubbles | null }
    if (text)
      bubblePane?.addBubble({
        title: getLanguage(language).Analyst_Prompt[text],
        type: succeeded ? 'success' : 'error',
      })
  },
}
