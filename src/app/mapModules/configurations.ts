/*
 * Turns short descriptions of modules into classes that extend Module. The class made by
 * `configure` hands its samples, ways and tools to Module when it is constructed, and puts its
 * chunk together anew at each `getChunk`, so title and image follow the language and theme of that
 * moment. Samples pass through `getExampleName`, and the first one names the default map, which
 * makes the order within an example list matter. `mapType` and `inCamera` decide which fields a
 * chunk gets. The code for the camera and for leaving a scene is imported only when a callback
 * asks for it.
 */
import { getThemeAssets } from '@/assets'
import { ChunkType } from '@/constants/ChunkType'
import { MapHeaderButton } from '@/constants/MapHeaderButton'
import { getLanguage } from '@/language'
import { platform } from '@/platform/platform'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import type { MapWays } from '@/screens/map/mapModule'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { factoriesOf, type Tool } from '../tools'
import type { Chunk } from './Chunk'
import { endGuidance } from './endGuidance'
import { MapType } from './MapType'
import { Module, type Sample, type SampleEntry, type Samples } from './Module'
import { town } from './town'

interface Configuration {
  key: ChunkType
  image: keyof ReturnType<typeof getThemeAssets>['nav']
  /**
   * Without it, as for the tile that adds modules, the chunk gets neither base map nor default
   * map, and the town isn't offered.
   */
  mapType?: MapType
  tools?: readonly Tool[]
  ways?: MapWays
  /**
   * Reaches the chunk only together with `MapType.MAP`; a scene would drop it.
   */
  baseMapIndex?: number
  /** Works in the camera picture, so it never begins with a default map. */
  inCamera?: boolean
  /**
   * By language, one entry or a list. The first entry of a list is the one that opens by default.
   */
  example?: Samples
}

/**
 * `sample('USA')` uses one name for both fields, while `sample('福建', 'TourLine')` shows 福建 and
 * opens TourLine.
 */
const sample = (name: string, mapName = name): SampleEntry => ({ name, mapName })

// Home stands sooner without what only the camera's and the scene's tiles need.
const lookForCamera = () => import('./checkCameraScene')
const leavingScenes = () => import('@/screens/scene/leaveScene')

/** A class for one kind of module, as the list of modules holds them. */
function configure({
  key,
  image,
  mapType,
  tools = [],
  ways,
  baseMapIndex,
  inCamera,
  example,
}: Configuration) {
  return class extends Module {
    /**
     * Static, so that `mapModuleKeys` can read it without constructing a module.
     */
    static readonly key = key

    constructor() {
      // `inCamera` comes after the spread and so wins over a field of that name in `ways`.
      super({ key, mapType, example, ways: { ...ways, inCamera }, functionModules: factoriesOf(tools) })
    }

    override getExampleName(language?: string): Sample[] {
      const own = super.getExampleName(language)
      const hasTown = own.some(({ name }) => name === town.name)
      // The town goes last, so a module's own first sample stays the default: 福建 becomes 福建,
      // Tovela. A list that already names the town is returned as it is, which avoids a second
      // entry.
      return mapType === MapType.MAP && !inCamera && !hasTown ? [...own, town] : own
    }

    override getChunk(language: string): Chunk {
      const isMap = mapType === MapType.MAP
      // Spreading `false` adds nothing, so a field whose condition fails is absent from the object
      // instead of being undefined. A scene thus carries no base map fields at all.
      return this.createChunk(language, {
        key,
        mapType,
        title: getLanguage(language).Map_Module[key],
        moduleImage: getThemeAssets().nav[image],
        ...(isMap && { baseMapSource: LayerUtils.getDefaultBaseMapData(language), baseMapIndex }),
        ...(isMap && !inCamera && { defaultMapName: this.getExampleName(language)[0]?.mapName }),
        ...(inCamera && {
          openDefaultMap: false,
          // Runs when the module is opened, not when the chunk is made. `checkCameraScene` notes
          // in GLOBAL whether there is a camera and answers true either way; only a failed import
          // or camera check rejects.
          preAction: async () => (await lookForCamera()).checkCameraScene(),
        }),
        ...(key === ChunkType.APPLET_ADD && { action: () => NavigationService.navigate('AppletManagement') }),
      })
    }
  }
}

export const MapEditConfig = configure({
  key: ChunkType.MAP_EDIT,
  image: 'icon_map_edit',
  mapType: MapType.MAP,
  tools: ['startModule', 'addModule', 'markModule', 'toolModule'],
  ways: { newMap: 'empty', layerMenu: [], hasFixedLayers: true, keepsCurrentLayer: true },
  baseMapIndex: 3,
  example: {
    EN: [sample('PrecipitationOfUSA', 'LosAngeles'), sample('USA'), sample('LosAngles')],
    JA: [sample('YamanashiMap', 'yamanashi')],
    DEFAULT: [sample('湖南'), sample('浙江省黑色风格', '浙江省')],
  },
})

/**
 * A pair gives a tool together with its variant, which lets `analysisModule` stand here twice.
 */
export const MapAnalystConfig = configure({
  key: ChunkType.MAP_ANALYST,
  image: 'icon_map_analysis',
  mapType: MapType.MAP,
  tools: [
    'startModule',
    'addModule',
    'markModule',
    ['analysisModule', 'MAP_ANALYSIS'],
    ['analysisModule', 'MAP_PROCESS'],
    'styleModule',
    'toolModule',
  ],
  ways: { newMap: 'empty', layerMenu: ['style'], hasFixedLayers: true, emptyMapGets: 'nothing' },
  baseMapIndex: 1,
  example: { DEFAULT: sample('数据分析数据', 'TracingAnalysis') },
})

/**
 * Being a scene, it gets no town: OlympicGreen is its only sample.
 */
export const Map3DConfig = configure({
  key: ChunkType.MAP_3D,
  image: 'icon_map_3d',
  mapType: MapType.SCENE,
  tools: ['start3DModule', 'mark3DModule', 'fly3DModule', 'tool3DModule'],
  ways: {
    save: async () => (await leavingScenes()).saveScene(),
    // Imported at the call, like `save`, so merely listing this module doesn't load the scene's
    // code.
    endWork: async () => (await leavingScenes()).closeScene(),
    headerButtons: [MapHeaderButton.Share, MapHeaderButton.Search],
  },
  example: { DEFAULT: sample('OlympicGreen') },
})

/**
 * The platform is looked at once, when this code is loaded; on iOS the list simply has one tool
 * fewer. Although its type is MAP, `inCamera` keeps the town and a default map away.
 */
export const MapARConfig = configure({
  key: ChunkType.MAP_AR,
  image: 'icon_map_vedio',
  mapType: MapType.MAP,
  tools: [
    'startModule',
    'addModule',
    'styleModule',
    ...(platform.os === 'ios' ? [] : (['arEffecModule'] as const)),
    'arToolModule',
  ],
  ways: { newMap: 'empty' },
  baseMapIndex: 1,
  inCamera: true,
})

/**
 * Where the empty list applies, `getExampleName` adds the town, which then also becomes the
 * default map.
 */
export const MapCollectionConfig = configure({
  key: ChunkType.MAP_COLLECTION,
  image: 'icon_map_collection',
  mapType: MapType.MAP,
  tools: ['startModule', 'addModule', 'collectionModule', 'editModule', 'templateModule', 'toolModule'],
  ways: { newMap: 'fromTemplate', emptyMapGets: 1 },
  baseMapIndex: 1,
  example: {
    JA: sample('KibanchizuKihonMinato', '基盤地図情報_基本項目'),
    CN: sample('地理国情普查', '国情普查_示范数据'),
    // The town alone, whose names everybody can read.
    DEFAULT: [],
  },
})

/**
 * Naming the town here puts it first, so Tovela is the default map. Left to `getExampleName` it
 * would come last, and beijing would open instead.
 */
export const MapNavigationConfig = configure({
  key: ChunkType.MAP_NAVIGATION,
  image: 'icon_map_navigation',
  mapType: MapType.MAP,
  tools: [
    'startModule',
    'addModule',
    'markModule',
    'navigationModule',
    'roadNetModule',
    'incrementModule',
    'toolModule',
  ],
  ways: {
    newMap: 'empty',
    layerMenu: [],
    hasFixedLayers: true,
    overMap: ['traffic', 'routes'],
    endWork: endGuidance,
  },
  baseMapIndex: 1,
  // The town has roads to go along, and a building to go into.
  example: { DEFAULT: [town, sample('Navigation', 'beijing')] },
})

export const MapPlottingConfig = configure({
  key: ChunkType.MAP_PLOTTING,
  image: 'icon_map_plot',
  mapType: MapType.MAP,
  tools: [
    'startModule',
    'addModule',
    'markModule',
    ['plotModule', 'PLOTTING'],
    'editModule',
    'plotAnimationModule',
    'toolModule',
  ],
  ways: { newMap: 'empty', layerMenu: [], hasPlots: true },
  baseMapIndex: 1,
  example: { DEFAULT: sample('福建', 'TourLine') },
})

export const MapThemeConfig = configure({
  key: ChunkType.MAP_THEME,
  image: 'icon_map_theme',
  mapType: MapType.MAP,
  tools: ['startModule', 'addModule', 'markModule', 'themeModule', 'styleModule', 'toolModule'],
  ways: {
    newMap: 'empty',
    layerMenu: ['createTheme', 'style', 'modifyTheme'],
    hasFixedLayers: true,
    overMap: ['themePreview'],
  },
  baseMapIndex: 3,
  example: {
    EN: [sample('PrecipitationOfUSA'), sample('SanFrancisco')],
    JA: [sample('YamanashiMap', '土地利用・植生図')],
    DEFAULT: [
      sample('湖北', 'LandBuild'),
      sample('长江三角洲区域图'),
      sample('中国省级区划图', 'China1'),
      sample('北京统计专题地图', '北京统计专题'),
      sample('江苏', '江苏省级黑色风格'),
      sample('江苏餐馆分布格网图', '餐馆密度网格图'),
    ],
  },
})

/** The tile that adds further modules. */
export const AppletAdd = configure({ key: ChunkType.APPLET_ADD, image: 'icon_map_add' })

export const MapARAnalysis = configure({
  key: ChunkType.MAP_AR_ANALYSIS,
  image: 'icon_map_ar_analysis',
  mapType: MapType.MAP,
  tools: ['startModule', 'addModule', 'aiModule'],
  ways: { newMap: 'empty' },
  baseMapIndex: 1,
  inCamera: true,
})

export const MapARMapping = configure({
  key: ChunkType.MAP_AR_MAPPING,
  image: 'icon_map_ar_mapping',
  mapType: MapType.MAP,
  tools: ['startModule', 'addModule', 'arMeasureModule', 'arMappingModule'],
  ways: { newMap: 'empty' },
  baseMapIndex: 1,
  inCamera: true,
})

/** The modules that every account begins with, in the order of Home. */
export const mapModules = [
  MapARConfig,
  MapARMapping,
  MapARAnalysis,
  MapEditConfig,
  Map3DConfig,
  MapCollectionConfig,
  MapNavigationConfig,
  MapThemeConfig,
  MapPlottingConfig,
  MapAnalystConfig,
]
/**
 * Follows the order of `mapModules`. The key of `AppletAdd` isn't among them, since that class
 * stands outside the list.
 */
export const mapModuleKeys: readonly ChunkType[] = mapModules.map(({ key }) => key)
