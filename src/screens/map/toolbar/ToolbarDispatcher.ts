import type { ToolbarType } from '@/constants/ToolbarType'
import { screen } from '@/utils/screen'
import type { SceneScreen } from '../../scene/SceneScreen'
import type { MapScreen } from '../MapScreen'
import { DefaultToolbarSize } from './boxSizes'
import type {
  BoxSize,
  BoxSizeOptions,
  ModuleRecord,
  ToolbarContent,
  ToolbarMenuItem,
  ToolCode,
  ToolHooks,
} from './FunctionModule'
import type { ToolbarOperations } from './ToolBarShell'

/** What tools may ask of the toolbar and of the screen around it. Without an open map it is empty. */
export type ToolbarParams = ToolbarOperations & MapScreen & SceneScreen

/** The current tool. */
export interface ToolbarModuleData {
  type?: ToolCode
  getData?: ModuleRecord['getData']
  actions?: ToolHooks
  getToolbarSize?: ModuleRecord['getToolbarSize']
}

let params: Partial<ToolbarParams> = {}
let moduleData: ToolbarModuleData = {}

/** Where the toolbar, the map and the current tool meet. */
export const ToolbarDispatcher = {
  getParams: () => params,
  setParams(next: Partial<ToolbarParams> = {}) {
    params = next
  },
  addParams(more: Partial<ToolbarParams>) {
    Object.assign(params, more)
  },

  /** The current tool with whatever it has noted; `Notes` says what that is. */
  getData: <Notes extends object>() => moduleData as ToolbarModuleData & Partial<Notes>,
  setData<Notes extends object>(next: ToolbarModuleData & Notes = {} as Notes) {
    moduleData = next
  },
  /** Notes something for as long as this tool is the current one. */
  addData<Notes extends object>(notes: Notes) {
    Object.assign(moduleData, notes)
  },

  /** What the toolbar shows for a code. A code that no tool serves shows nothing. */
  async getToolBarData(type: ToolCode): Promise<ToolbarContent> {
    return { data: [], buttons: [], ...(await params.contentFor?.(type)) }
  },
  /** Makes the tool behind a code the current one. */
  async setToolBarData(type: ToolCode): Promise<void> {
    ;(await params.toolFor?.(type))?.setModuleData(type)
  },
  /** The parameters that can be changed while the toolbar is open for a code. */
  async getMenuDialogData(type: ToolCode, ...more: unknown[]): Promise<readonly ToolbarMenuItem[]> {
    const tool = await params.toolFor?.(type)
    return (await tool?.getMenuData?.(type, ...more)) ?? []
  },

  /** The current tool's own size, else the usual one for that content. */
  getToolbarSize(container: ToolbarType, options: BoxSizeOptions = {}): BoxSize {
    const orientation = screen.getOrientation()
    const own = moduleData.getToolbarSize?.(container, orientation, options)
    return own && Object.keys(own).length > 0 ? own : DefaultToolbarSize(container, orientation, options)
  },
}
