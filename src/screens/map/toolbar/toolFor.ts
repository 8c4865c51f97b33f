import type { FunctionModule, ToolCode } from './FunctionModule'
import { toolNamed } from './toolNamed'
import { type ToolName, toolTable } from './toolTable'

/** How much of a code such a pattern says; 0 when it isn't meant. A whole code says more than any beginning. */
function match(pattern: string, code: string): number {
  if (!pattern.endsWith('*')) return pattern === code ? Number.POSITIVE_INFINITY : 0
  return code.startsWith(pattern.slice(0, -1)) ? pattern.length : 0
}

/** Which tool serves a code: the one that names it most exactly. The collector's numbers belong to no tool. */
export function nameFor(code: ToolCode): ToolName | undefined {
  let best = 0
  let found: ToolName | undefined
  for (const name of Object.keys(toolTable) as ToolName[])
    for (const pattern of toolTable[name].codes ?? []) {
      const exactness = match(pattern, String(code))
      if (exactness > best) [best, found] = [exactness, name]
    }
  return found
}

/** A new one of the tool behind a code. Nothing when there is none. */
export async function toolFor(code: ToolCode): Promise<FunctionModule | undefined> {
  const name = nameFor(code)
  return name && toolNamed(name, toolTable[name].isMadeForCode ? String(code) : undefined)
}
