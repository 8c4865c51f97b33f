import type { ToolBarShell, ToolbarState } from './ToolBarShell'

export function TouchProgress(_: { shell: ToolBarShell; state: ToolbarState }) {
  return null
}
