import { isOffered } from '@/constants/comingAreas'
import type { MapFunction } from '@/screens/map/mapModule'
import { toolNamed } from '@/screens/map/toolbar/toolNamed'
import { type ToolName, toolTable } from '@/screens/map/toolbar/toolTable'

/** A function of the toolbar; a text in the second place is the kind of the tool. */
export type Tool = ToolName | readonly [ToolName, kind: string]

/** What the toolbar calls to get its functions. Those that aren't built yet are left out. */
export function factoriesOf(wanted: readonly Tool[]): (() => Promise<MapFunction>)[] {
  return wanted
    .map((tool) => (typeof tool === 'string' ? ([tool] as const) : tool))
    .filter(([name, kind]) => toolTable[name].load && isOffered(kind ?? name))
    .map(
      ([name, kind]) =>
        async () =>
          (await toolNamed(name, kind))!,
    )
}
