import type { MapFunction } from '@/screens/map/mapModule'

type Factory = (type?: string) => MapFunction

/**
 * Where each toolbar function comes from. They are fetched when a map opens, so that Home doesn't load them. A line
 * looks like this: `startModule: async () => (await import('@/screens/tools/startModule')).startModule`
 */
export const tools: Partial<Record<ToolName, () => Promise<Factory>>> = {}

export type ToolName =
  | 'startModule'
  | 'addModule'
  | 'styleModule'
  | 'toolModule'
  | 'navigationModule'
  | 'markModule'
  | 'editModule'
  | 'collectionModule'
  | 'plotModule'
  | 'themeModule'
  | 'analysisModule'
  | 'roadNetModule'
  | 'incrementModule'
  | 'start3DModule'
  | 'mark3DModule'
  | 'fly3DModule'
  | 'tool3DModule'
  | 'aiModule'
  | 'arMeasureModule'
  | 'arToolModule'
  | 'arEffecModule'
  | 'arMappingModule'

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
