import { words } from '@/language'
import { openWorkspace, store } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

/** Lets the user choose a workspace file. `cb` gets its path; without one, it is opened, and its maps are at hand. */
export function chooseWorkspace(cb: (path: string) => void = (path) => void open(path)): void {
  NavigationService.navigate('WorkspaceFileList', {
    type: 'WORKSPACE',
    title: words().Workspace_Pages.CHOOSE_WORKSPACE,
    cb,
  })
}

/** The open map stays. When the file can't be read, so does the workspace of before, and another file can be chosen. */
async function open(server: string): Promise<void> {
  const { Workspace_Pages, Prompt } = words()
  const { setContainerLoading } = ToolbarDispatcher.getParams()
  const { workspace } = store.getState().map
  setContainerLoading?.(true, Prompt.LOADING)
  const isOpen = await store.dispatch(openWorkspace({ server }))
  if (!isOpen && workspace.server)
    await store.dispatch(openWorkspace({ ...workspace, server: workspace.server }))
  setContainerLoading?.(false)
  Toast.show(isOpen ? Workspace_Pages.WORKSPACE_OPENED : Workspace_Pages.WORKSPACE_NOT_OPENED)
  if (isOpen) NavigationService.goBack('WorkspaceFileList')
}
