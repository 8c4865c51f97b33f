import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { mapWays } from '../../../mapModule'
import type { ToolHooks } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import type { ToolName } from '../../toolTable'

/** Tools that restyle what is no plain layer. */
interface OtherStyles extends ToolHooks {
  showSetting?(): unknown
  layerListAction?(layer: Partial<LayerRecord>): unknown
}

/** Pictures and thematic layers have tools of their own for their looks. False when this layer has none. */
export async function openOther(layer: Partial<LayerRecord>): Promise<boolean> {
  const { type, themeType = 0, isHeatmap } = layer
  if ((themeType > 0 || isHeatmap) && mapWays().layerMenu?.includes('modifyTheme'))
    return call('themeModule', ({ layerListAction }) => layerListAction?.(layer))
  if (type === DatasetType.IMAGE || type === DatasetType.MBImage)
    return call('layerSettingImageModule', ({ showSetting }) => showSetting?.())
  return false
}

async function call(name: ToolName, open: (actions: OtherStyles) => unknown): Promise<boolean> {
  const tool = await ToolbarDispatcher.getParams().toolNamed?.(name)
  if (tool) await open(tool.actions)
  return tool !== undefined
}
