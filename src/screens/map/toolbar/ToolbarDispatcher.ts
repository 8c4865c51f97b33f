import { getPublicAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import type { ToolbarType } from '@/constants/ToolbarType'
import { screen } from '@/utils/screen'
import type { MapScreen } from '../MapScreen'
import { DefaultToolbarSize } from './boxSizes'
import { routeOf } from './dispatchTable'
import type {
  BoxSize,
  BoxSizeOptions,
  FunctionModule,
  ModuleRecord,
  ToolbarContent,
  ToolbarMenuItem,
  ToolCode,
  ToolHooks,
} from './FunctionModule'
import { functionModule } from './registry'
import type { ToolbarOperations } from './ToolBarShell'

/** What tools may ask of the toolbar and of the screen around it. Without an open map it is empty. */
export type ToolbarParams = ToolbarOperations & MapScreen

/** The current tool. */
export interface ToolbarModuleData {
  type?: ToolCode
  getData?: ModuleRecord['getData']
  actions?: ToolHooks
  getToolbarSize?: ModuleRecord['getToolbarSize']
}

let params: Partial<ToolbarParams> = {}
let moduleData: ToolbarModuleData = {}

/** Where the toolbar, the map and their tools meet: the current tool, and the way from a code to the tool behind it. */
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
  async getToolBarData(type: ToolCode, more?: unknown): Promise<ToolbarContent> {
    const module = await moduleFor(type)
    if (module?.getData) return (await module.getData(type, more)) ?? empty
    return type === ConstToolType.MAP_PLOTTING_ANIMATION_ITEM ? animationButtons() : empty
  },

  /** Makes the tool behind a code the current one. */
  async setToolBarData(type: ToolCode): Promise<void> {
    await (await moduleFor(type))?.setModuleData(type)
  },

  async getMenuDialogData(type: ToolCode, ...more: unknown[]): Promise<readonly ToolbarMenuItem[]> {
    return (await (await moduleFor(type))?.getMenuData?.(type, ...more)) ?? []
  },

  /** The current tool's own size, else the usual one for that content. */
  getToolbarSize(container: ToolbarType, options: BoxSizeOptions = {}): BoxSize {
    const orientation = screen.getOrientation()
    const own = moduleData.getToolbarSize?.(container, orientation, options)
    return own && Object.keys(own).length > 0 ? own : DefaultToolbarSize(container, orientation, options)
  },
}

const empty: ToolbarContent = { data: [], buttons: [] }

async function moduleFor(type: ToolCode): Promise<FunctionModule | undefined> {
  const route = routeOf(type)
  return route && functionModule(route.module, ...(route.withType ? [String(type)] : []))
}

function animationButtons(): ToolbarContent {
  const { COLLECTION_START, COLLECTION_PAUSE } = words().Map_Main_Menu
  const { icon_play, icon_pause } = getPublicAssets().common
  const start = { key: 'startFly', title: COLLECTION_START, image: icon_play, selectedImage: icon_play }
  const stop = { key: 'stop', title: COLLECTION_PAUSE, image: icon_pause, selectedImage: icon_pause }
  return {
    data: [
      { ...start, action: () => OMap.animationPlay() },
      { ...stop, action: () => OMap.animationPause() },
    ],
    buttons: [ToolbarBtnType.END_ANIMATION],
  }
}
