import type { MapFunction } from '@/screens/map/mapModule'
import { type ToolName, tools } from '@/screens/map/toolbar/registry'

/** A function of the toolbar; a text in the second place is the kind of tool that its factory is asked for. */
export type Tool = ToolName | readonly [ToolName, type: string]

/** What the toolbar calls to get its functions. Those that aren't built yet are left out. */
export function factoriesOf(wanted: readonly Tool[]): (() => Promise<MapFunction>)[] {
  return wanted.flatMap((tool) => {
    const [name, type] = typeof tool === 'string' ? [tool] : tool
    const load = tools[name]
    return load ? [async () => (await load())(type)] : []
  })
}
