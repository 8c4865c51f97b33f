import { DatasetType } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { getLayers, store } from '@/store'
import { layerTitle } from '../layerTitle'
import type { ToolCode } from '../toolbar/FunctionModule'
import { presentWork } from './presentWork'

/** For a tool that draws plot symbols, or has them move: which layer of the map they are in, if it has one by now. */
export async function sayPlots(bar: ToolCode, path?: string): Promise<void> {
  const plots = (await store.dispatch(getLayers())).find((layer) => layer.path === path)
  const title = plots ? layerTitle(plots) : words().Map_Layer.PLOT_SYMBOLS
  presentWork.say({ bar, kind: DatasetType.CAD, subject: title, layer: title, path })
}
