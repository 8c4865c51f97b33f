/*
 * Lists the map's tools by name, each with a loader, and for some a title and the codes that
 * belong to it. toolNamed takes a line, awaits load, calls the factory it gets with the kind, and
 * then sets the title from the same kind. Nothing of a tool is imported until its load runs, so
 * reading names, titles or codes from the table stays cheap. Codes are plain data here: the table
 * does not decide between two patterns that fit the same code.
 */
import type { LanguagePack } from '@/language'
import type { FunctionModule } from './FunctionModule'

/**
 * The optional parts are independent of each other: plotModule has a title and no codes,
 * mapSettingModule has codes and no title.
 */
interface Line {
  /** Fetches the tool when it is first wanted, and makes it anew at each call. Some tools come in several kinds. */
  load: () => Promise<(kind?: string) => FunctionModule>
  /** The text on its button. */
  title?: (texts: LanguagePack, kind?: string) => string
  /** What the toolbar opens with this tool: whole codes, and with a star the beginnings of codes. */
  codes?: readonly string[]
  /** Its kind is the code that it was asked for. */
  isMadeForCode?: boolean
}

/**
 * Checked with satisfies rather than given a type, so that the compiler tests each line against
 * Line and still knows the exact keys, from which ToolName is made.
 */
const lines = {
  startModule: {
    // Answers the factory, not a tool. The module system keeps an imported module, so a second
    // load doesn't evaluate the file again, yet each call of the factory can make another tool.
    load: async () => (await import('./tools/start')).startModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.START,
    codes: ['MAP_START'],
  },
  addModule: {
    load: async () => (await import('./tools/addData')).addModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.OPEN,
    codes: ['ADD_SYMBOL_PATH', 'ADD_SYMBOL_SYMBOLS'],
  },
  collectionModule: {
    load: async () => (await import('./tools/collection')).collectionModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.COLLECTION,
    codes: ['MAP_SYMBOL', 'MAP_COLLECTION_POINT', 'MAP_COLLECTION_LINE', 'MAP_COLLECTION_REGION'],
  },
  templateModule: {
    // Comes from the same file as collectionModule, so loading either one brings in both. It has
    // no codes and is reached by its name, as in toolNamed('templateModule').
    load: async () => (await import('./tools/collection')).templateModule,
    title: ({ Profile }) => Profile.TEMPLATE,
  },
  editModule: {
    load: async () => (await import('./tools/edit')).editModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.EDIT,
    codes: ['MAP_EDIT_*'],
  },
  markModule: {
    load: async () => (await import('./tools/mark')).markModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.PLOTS,
    codes: ['MAP_MARKS*'],
  },
  styleModule: {
    load: async () => (await import('./tools/style')).styleModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.STYLE,
    codes: [
      'MAP_STYLE',
      'GRID_STYLE',
      'LINECOLOR_SET',
      'POINTCOLOR_SET',
      'TEXTCOLOR_SET',
      'REGIONBEFORECOLOR_SET',
      'REGIONBORDERCOLOR_SET',
      'REGIONAFTERCOLOR_SET',
      'TEXTFONT',
    ],
  },
  toolModule: {
    // The star pattern below also fits codes that begin with MAP_TOOL_ATTRIBUTE_, which
    // relateModule lists. For such a code the first match in table order is this line, and the
    // longest match is relateModule.
    load: async () => (await import('./tools/tools')).toolModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.TOOLS,
    codes: ['MAP_TOOL*'],
  },
  legendModule: {
    load: async () => (await import('./tools/legend')).legendModule,
    title: ({ Map_Settings }) => Map_Settings.LEGEND_SETTING,
    codes: ['LEGEND*'],
  },
  mapSettingModule: {
    load: async () => (await import('./tools/background')).mapSettingModule,
    codes: ['MAP_BACKGROUND_COLOR', 'MAP_COLOR_MODE'],
  },
  layerVisibleScaleModule: {
    load: async () => (await import('./tools/visibleScale')).layerVisibleScaleModule,
    codes: ['MAP_LAYER_VISIBLE_SCALE', 'MAP_LAYER_VISIBLE_USER_DEFINE'],
  },
  layerSettingImageModule: {
    load: async () => (await import('./tools/imageDisplay')).layerSettingImageModule,
    codes: ['LAYER_SETTING_IMAGE_*'],
  },
  relateModule: {
    // Lives with the attribute screens and not under tools, so a change there reaches the toolbar
    // too.
    load: async () => (await import('@/screens/layers/attributes/relateModule')).relateModule,
    codes: ['MAP_TOOL_ATTRIBUTE_*'],
  },
  themeModule: {
    load: async () => (await import('./tools/theme')).themeModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.THEME,
    codes: ['MAP_THEME*'],
  },
  themeColorPickerModule: {
    // Has a file inside the theme tool's folder but needs its own line, because MAP_COLOR_PICKER
    // does not begin with MAP_THEME.
    load: async () => (await import('./tools/theme/items/themeColorPicker')).themeColorPickerModule,
    codes: ['MAP_COLOR_PICKER'],
  },
  functionExample: {
    load: async () => (await import('./tools/functionExample')).functionExample,
    title: ({ Application }) => Application.EXAMPLE,
    codes: ['FunctionExample'],
  },

  analysisModule: {
    load: async () => (await import('./tools/analysis')).analysisModule,
    // The kind is compared whole: 'MAP_PROCESS' gives the title PROCESS, while 'MAP_ANALYSIS', or
    // no kind at all, gives ANALYSIS. The factory receives the same kind from toolNamed, so tool
    // and title are made from one value.
    title: ({ Map_Main_Menu }, kind) =>
      kind === 'MAP_PROCESS' ? Map_Main_Menu.PROCESS : Map_Main_Menu.ANALYSIS,
    codes: ['MAP_ANALYSIS*', 'MAP_PROCESS*'],
    isMadeForCode: true,
  },
  topoEditModule: {
    load: async () => (await import('./tools/roadCleaning')).topoEditModule,
    codes: ['MAP_TOPO_*'],
  },
  plotModule: {
    load: async () => (await import('./tools/plot')).plotModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.PLOT,
  },
  plotAnimationModule: {
    load: async () => (await import('./tools/plotAnimation')).plotAnimationModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.PLOTTING_ANIMATION,
    codes: ['plot_animation_*'],
  },
  navigationModule: {
    load: async () => (await import('./tools/navigation')).navigationModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.NAVIGATION_START,
  },
  roadNetModule: {
    load: async () => (await import('./tools/roadNetwork')).roadNetModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.NETWORK_MODULE,
  },
  incrementModule: {
    load: async () => (await import('./tools/roads')).incrementModule,
    // Shows the same text as collectionModule, so the two can be told apart by name or code but
    // not by title.
    title: ({ Map_Main_Menu }) => Map_Main_Menu.COLLECTION,
    codes: ['MAP_INCREMENT_*'],
  },
  shareModule: {
    // MAP_SHARE stands without a star and therefore doesn't cover MAP_SHARE_MAP3D, which belongs
    // to share3DModule. Both factories come from one file.
    load: async () => (await import('./tools/share')).shareModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.SHARE,
    codes: ['MAP_SHARE'],
  },
  start3DModule: {
    load: async () => (await import('./tools/sceneStart')).start3DModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.START,
    codes: ['MAP_3D_START', 'MAP3D_WORKSPACE_LIST'],
  },
  mark3DModule: {
    load: async () => (await import('./tools/sceneMark')).mark3DModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.PLOTS,
    codes: [
      'MAP3D_MARK',
      'MAP3D_SYMBOL_POINT',
      'MAP3D_SYMBOL_TEXT',
      'MAP3D_SYMBOL_POINTLINE',
      'MAP3D_SYMBOL_POINTSURFACE',
    ],
  },
  fly3DModule: {
    load: async () => (await import('./tools/sceneFlight')).fly3DModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.FLY,
    codes: ['MAP3D_TOOL_FLYLIST', 'MAP3D_TOOL_FLY', 'MAP3D_TOOL_NEWFLY'],
  },
  tool3DModule: {
    // The star below covers everything that begins with MAP3D_, including codes which
    // start3DModule, mark3DModule and fly3DModule list whole, such as MAP3D_MARK or
    // MAP3D_TOOL_FLY. Those three stand earlier in the table, and their whole codes are also the
    // closer match.
    load: async () => (await import('./tools/scene')).tool3DModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.TOOLS,
    codes: ['MAP3D_*'],
  },
  share3DModule: {
    load: async () => (await import('./tools/share')).share3DModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.SHARE,
    codes: ['MAP_SHARE_MAP3D'],
  },
  aiModule: {
    load: async () => (await import('./tools/camera/aiModule')).aiModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.MAP_AR_ANALYZE,
    codes: ['MAP_AR_AI_ASSISTANT', 'AIDETECT'],
  },
  arMeasureModule: {
    load: async () => (await import('./tools/camera/arMeasureModule')).arMeasureModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.MAP_AR_MEASURE,
  },
  arToolModule: {
    load: async () => (await import('./tools/camera/arToolModule')).arToolModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.MAP_AR_TOOL,
  },
  arEffecModule: {
    // The key is spelled like the export and the file it loads, and it is part of ToolName, so
    // renaming it means changing whoever asks for it by name.
    load: async () => (await import('./tools/camera/arEffecModule')).arEffecModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.MAP_AR_EFFECT,
  },
  arMappingModule: {
    load: async () => (await import('./tools/camera/arMappingModule')).arMappingModule,
    title: ({ Map_Main_Menu }) => Map_Main_Menu.MAP_AR_MAPPING,
  },
} satisfies Record<string, Line>

/**
 * Made from the keys above, so a new line widens it by itself, and a misspelt name in a call of
 * toolNamed doesn't compile.
 */
export type ToolName = keyof typeof lines

/** Every tool of the map. A new one is a folder under `tools`, and its line here. */
export const toolTable: Readonly<Record<ToolName, Line>> = lines
