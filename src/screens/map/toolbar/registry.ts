import type { FunctionModule } from './FunctionModule'

/** Makes a tool anew at each call. Some tools come in several kinds; `type` says which one is wanted. */
export type ModuleFactory = (type?: string, title?: string) => FunctionModule

/**
 * Every tool that is built, and where it is. It is fetched when it is first wanted. A tool that isn't here is offered
 * nowhere.
 */
export const tools: Partial<Record<ToolName, () => Promise<ModuleFactory>>> = {
  startModule: async () => (await import('./tools/start')).startModule,
  addModule: async () => (await import('./tools/addData')).addModule,
  editModule: async () => (await import('./tools/edit')).editModule,
  markModule: async () => (await import('./tools/mark')).markModule,
  styleModule: async () => (await import('./tools/style')).styleModule,
  toolModule: async () => (await import('./tools/tools')).toolModule,
  legendModule: async () => (await import('./tools/legend')).legendModule,
  mapSettingModule: async () => (await import('./tools/background')).mapSettingModule,
  layerVisibleScaleModule: async () => (await import('./tools/visibleScale')).layerVisibleScaleModule,
  layerSettingImageModule: async () => (await import('./tools/imageDisplay')).layerSettingImageModule,
  collectionModule: async () => (await import('./tools/collection')).collectionModule,
  functionExample: async () => (await import('./tools/functionExample')).functionExample,
  relateModule: async () => (await import('@/screens/layers/attributes/relateModule')).relateModule,
}

/** A new tool of that name; nothing when it isn't built yet. */
export async function functionModule(
  name: ToolName,
  type?: string,
  title?: string,
): Promise<FunctionModule | undefined> {
  return (await tools[name]?.())?.(type, title)
}

export type ToolName =
  | 'startModule'
  | 'addModule'
  | 'styleModule'
  | 'toolModule'
  | 'relateModule'
  | 'shareModule'
  | 'navigationModule'
  | 'markModule'
  | 'editModule'
  | 'collectionModule'
  | 'templateModule'
  | 'plotModule'
  | 'themeModule'
  | 'themeColorPickerModule'
  | 'analysisModule'
  | 'legendModule'
  | 'mapSettingModule'
  | 'layerVisibleScaleModule'
  | 'layerSettingImageModule'
  | 'roadNetModule'
  | 'incrementModule'
  | 'topoEditModule'
  | 'start3DModule'
  | 'mark3DModule'
  | 'fly3DModule'
  | 'tool3DModule'
  | 'share3DModule'
  | 'aiModule'
  | 'arMeasureModule'
  | 'arToolModule'
  | 'arEffecModule'
  | 'arMappingModule'
  | 'functionExample'
