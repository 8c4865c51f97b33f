/*
 * Looks a name up in toolTable, loads its factory and makes a new tool, titled in the words of the
 * moment.
 */
import { words } from '@/language'
import type { FunctionModule } from './FunctionModule'
import { type ToolName, toolTable } from './toolTable'

/** A new tool of that name. */
export async function toolNamed(name: ToolName, kind?: string): Promise<FunctionModule> {
  const { load, title } = toolTable[name]
  const tool = (await load())(kind)
  // Lines without a title leave the tool's own untouched.
  if (title) tool.title = title(words(), kind)
  return tool
}
