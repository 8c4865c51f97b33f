import { words } from '@/components/words'
import type { FunctionModule } from './FunctionModule'
import { type ToolName, toolTable } from './toolTable'

/** A new tool of that name; nothing when it isn't built yet. */
export async function toolNamed(name: ToolName, kind?: string): Promise<FunctionModule | undefined> {
  const { load, title } = toolTable[name]
  const tool = (await load?.())?.(kind)
  if (tool) tool.title = title?.(words(), kind) ?? ''
  return tool
}
