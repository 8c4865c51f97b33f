import type { MapFunction } from '@/screens/map/mapModule'
import { toolNamed } from '@/screens/map/toolbar/toolNamed'
import type { ToolName } from '@/screens/map/toolbar/toolTable'

/** A function of the toolbar; a text in the second place is the kind of the tool. */
export type Tool = ToolName | readonly [ToolName, kind: string]

/** What the toolbar calls to get its functions. */
export const factoriesOf = (wanted: readonly Tool[]): (() => Promise<MapFunction>)[] =>
  wanted.map((tool) => () => (typeof tool === 'string' ? toolNamed(tool) : toolNamed(...tool)))
