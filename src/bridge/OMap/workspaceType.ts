import { EngineType } from '@/engine/codes/EngineType'
import { WorkspaceType } from '@/engine/codes/WorkspaceType'

const types = new Map<string, number>([...Object.entries(WorkspaceType), ['PQB', EngineType.PQB]])

/** The kind of a workspace file by its extension, which is written in small or in capital letters. */
export function workspaceType(path: string): number {
  const extension = path.slice(path.lastIndexOf('.') + 1)
  const isMixed = extension !== extension.toLowerCase() && extension !== extension.toUpperCase()
  return (isMixed ? undefined : types.get(extension.toUpperCase())) ?? 1
}
