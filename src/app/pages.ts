/*
 * Maps each page name to a record that says how to fetch the page's file and where the page opens,
 * then derives from that one table the types that name the pages and describe their parameters. At
 * run time only the records matter: a file is imported when its `load` is called. At compile time
 * the same `load` leads to the type of the file, then to the exported component and to that
 * component's first parameter. The result is merged into the `Pages` interface of the navigation
 * module, so a new page needs a record here and no second list of parameters.
 */
import type { PageFrame } from '@/utils/navigation/routes'

/**
 * Only `load` is required; a record that leaves out the rest is looked up under its own name,
 * opens in the root stack and isn't left by a swipe. `Mine` names `Tabs` alone, so it has no place
 * in the root stack, while `Layer3DManager` lists `root` first and falls back to it when neither
 * of its frames is in front. `frames` has to be a readonly array because the table is written with
 * `as const`, whose arrays are readonly and wouldn't fit a mutable type.
 */
export interface PageRecord {
  /** Fetches the file that holds it, when it is first opened. */
  load(): Promise<object>
  /** What the file calls it, where that isn't the page's own name. */
  shows?: string
  /**
   * The stacks or tabs that hold it, by default the root stack. It opens in the one that is in front, else together with the
   * first one.
   */
  frames?: readonly ('root' | PageFrame)[]
  /**
   * It is also left by a swipe from the left edge of the screen, as by the back key. Maps need that edge themselves.
   */
  swipe?: boolean
}

/** One screen under eight names, so that its pages can lie on each other. */
const mapSettings = {
  // The import stands inside a function, so building the table fetches nothing; the names that
  // share this record also share one module, which is evaluated once. The object needs its own `as
  // const`, since the one on the table reaches only literals written there and not what a variable
  // refers to. Without it `shows` would widen to `string`, and the lookup of the component would
  // match every string-named export of the file instead of this one.
  load: () => import('@/screens/map/settings/SecondMapSettings'),
  shows: 'SecondMapSettings',
} as const

/** Every page by the name that opens it. What it can be opened with are the properties of its component. */
// biome-ignore format: one line for each page
export const pages = {
  // The application itself
  Setting: { load: () => import('./smallPages/Setting'), swipe: true },
  LanguageSetting: { load: () => import('./smallPages/LanguageSetting'), swipe: true },
  LocationSetting: { load: () => import('./smallPages/LocationSetting'), swipe: true },
  SuggestionFeedback: { load: () => import('./smallPages/SuggestionFeedback'), swipe: true },
  AboutQuorvi: { load: () => import('./smallPages/AboutQuorvi'), swipe: true },
  Protocol: { load: () => import('./webPages/Protocol'), swipe: true },

  // Asking for one value
  ColorPickerPage: { load: () => import('@/components/ColorPicker/ColorPickerPage') },
  InputPage: { load: () => import('@/components/InputPage/InputPage') },
  InputStyledText: { load: () => import('@/components/InputPage/InputStyledText') },
  TouchProgress: { load: () => import('@/older/screens/map/TouchProgressPage'), shows: 'TouchProgressPage' },

  // Who is at work
  Login: { load: () => import('@/screens/accounts/Login'), swipe: true },
  Register: { load: () => import('@/screens/accounts/Register'), swipe: true },
  GetBack: { load: () => import('./webPages/Protocol'), swipe: true },
  Personal: { load: () => import('@/screens/accounts/Personal'), swipe: true },
  ToggleAccount: { load: () => import('@/screens/accounts/ToggleAccount'), swipe: true },
  SampleMap: { load: () => import('./samples/SampleMap'), swipe: true },

  // What the account keeps on the device
  Mine: { load: () => import('@/screens/mine/Mine'), frames: ['Tabs'] },
  MyLocalData: { load: () => import('@/screens/mine/importCentre/MyLocalData'), swipe: true },
  SearchMine: { load: () => import('@/screens/mine/SearchMine'), swipe: true },
  MyDatasource: { load: () => import('@/screens/mine/lists/MyDatasource'), swipe: true },
  MyDataset: { load: () => import('@/screens/mine/lists/MyDataset'), swipe: true },
  NewDataset: { load: () => import('@/screens/mine/lists/NewDataset'), swipe: true },
  MyMap: { load: () => import('@/screens/mine/lists/fileLists'), swipe: true },
  MyScene: { load: () => import('@/screens/mine/lists/fileLists'), swipe: true },
  MySymbol: { load: () => import('@/screens/mine/lists/fileLists'), swipe: true },
  MyTemplate: { load: () => import('@/screens/mine/lists/fileLists'), swipe: true },
  MyColor: { load: () => import('@/screens/mine/lists/fileLists'), swipe: true },
  MyLabel: { load: () => import('@/screens/mine/lists/fileLists'), swipe: true },
  MyAIModel: { load: () => import('@/screens/mine/lists/fileLists'), swipe: true },
  MyBaseMap: { load: () => import('@/screens/mine/baseMaps/MyBaseMap'), swipe: true },
  LoadServer: { load: () => import('@/screens/mine/baseMaps/LoadServer'), swipe: true },

  // Map modules of the account's own choice
  AppletManagement: { load: () => import('./applets/AppletManagement'), swipe: true },
  AppletList: { load: () => import('./applets/AppletList'), swipe: true },
  MyApplet: { load: () => import('./applets/MyApplet'), swipe: true },
  Applet: { load: () => import('./applets/Applet'), swipe: true },

  // The people one works with
  Friend: { load: () => import('@/screens/friends/Friend'), frames: ['Tabs'] },
  Chat: { load: () => import('@/screens/friends/chat/Chat'), frames: ['CoworkTabs'] },
  AddFriend: { load: () => import('@/screens/friends/adding/AddFriend'), swipe: true },
  InformMessage: { load: () => import('@/screens/friends/adding/InformMessage'), swipe: true },
  RecommendFriend: { load: () => import('@/screens/friends/adding/RecommendFriend'), swipe: true },
  ManageFriend: { load: () => import('@/screens/friends/manage/ManageFriend'), swipe: true },
  ManageGroup: { load: () => import('@/screens/friends/manage/ManageGroup'), swipe: true },
  CreateGroupChat: { load: () => import('@/screens/friends/manage/CreateGroupChat'), swipe: true },
  GroupMemberList: { load: () => import('@/screens/friends/manage/GroupMemberList'), swipe: true },
  SelectFriend: { load: () => import('@/screens/friends/pickers/SelectFriend'), swipe: true },
  SelectModule: { load: () => import('@/screens/friends/pickers/SelectModule'), swipe: true },

  // What the account shows to others
  MyService: { load: () => import('@/screens/cloud/MyService'), swipe: true },
  MyOnlineMap: { load: () => import('@/screens/cloud/MyOnlineMap'), swipe: true },
  ScanOnlineMap: { load: () => import('@/screens/cloud/ScanOnlineMap'), swipe: true },

  // What others have published
  Find: { load: () => import('@/screens/explore/Find'), frames: ['Tabs'] },
  PublicData: { load: () => import('@/screens/explore/PublicData'), swipe: true },
  PublicMap: { load: () => import('@/screens/explore/PublicMap'), swipe: true },
  FriendMap: { load: () => import('@/screens/explore/PublicMap'), swipe: true },
  UpLoadList: { load: () => import('@/screens/explore/UpLoadList') },
  OrvaneKnown: { load: () => import('@/screens/explore/OrvaneKnown'), swipe: true },

  // Maps
  MapView: { load: () => import('@/screens/map/MapView'), frames: ['MapStack'] },
  MapViewSingle: { load: () => import('@/screens/map/MapView'), shows: 'MapView' },

  // Several people on one map
  CoworkManagePage: { load: () => import('@/screens/cowork/CoworkManagePage'), swipe: true },
  CoworkMember: { load: () => import('@/screens/cowork/CoworkMember') },
  CoworkMessage: { load: () => import('@/screens/cowork/CoworkMessage') },

  // Scenes
  Map3D: { load: () => import('@/screens/scene/Map3D'), frames: ['Map3DStack'] },
  Layer3DManager: { load: () => import('@/screens/scene/layers/Layer3DManager'), frames: ['root', 'Map3DStack'] },
  LayerAttribute3D: { load: () => import('@/screens/scene/LayerAttribute3D'), frames: ['Map3DStack'] },
  Map3DSetting: { load: () => import('@/screens/scene/Map3DSetting'), frames: ['Map3DStack'] },
  AddOnlineScense: { load: () => import('@/screens/scene/AddOnlineScense') },

  // In the camera's picture
  CollectSceneFormSet: { load: () => import('@/screens/ar/CollectSceneFormSet'), swipe: true },
  CollectSceneFormView: { load: () => import('@/screens/ar/CollectSceneFormView'), swipe: true },
  CollectSceneFormHistoryView: { load: () => import('@/screens/ar/CollectSceneFormHistoryView') },
  MeasureView: { load: () => import('@/screens/ar/MeasureView'), swipe: true },
  MeasureAreaView: { load: () => import('@/screens/ar/MeasureAreaView'), swipe: true },
  ChooseTaggingLayer: { load: () => import('@/screens/map/camera/ChooseTaggingLayer'), swipe: true },
  EnterDatumPoint: { load: () => import('@/screens/ar/EnterDatumPoint'), swipe: true },

  // Places
  PointAnalyst: { load: () => import('@/screens/places/PointAnalyst'), swipe: true },

  // Where routes are looked for
  NavigationDataChangePage: { load: () => import('@/screens/navigation/data/NavigationDataChangePage') },
  CreateNavDataPage: { load: () => import('@/screens/navigation/data/CreateNavDataPage') },
  NavigationView: { load: () => import('@/screens/navigation/NavigationView') },
  Map2Dto3D: { load: () => import('@/older/screens/navigation/Map2Dto3D') },

  // Layers and their tables
  LayerManager: { load: () => import('@/screens/layers/manager/LayerManager'), frames: ['root', 'MapStack'] },
  LayerAttribute: { load: () => import('@/screens/layers/attributes/LayerAttribute'), frames: ['MapStack'] },
  LayerAttributeAdd: { load: () => import('@/older/screens/layers/LayerAttributeAddPage'), shows: 'LayerAttributeAddPage' },
  LayerAttributeSearch: { load: () => import('@/screens/layers/attributes/LayerAttributeSearch') },
  LayerAttributeStatistic: { load: () => import('@/screens/layers/attributes/LayerAttributeStatistic') },
  LayerSelectionAttribute: { load: () => import('@/screens/layers/attributes/LayerSelectionAttribute') },

  // Thematic maps
  CustomModePage: { load: () => import('@/screens/map/toolbar/tools/theme/items/CustomModePage') },

  // Animated plot symbols
  AnimationNodeEditView: { load: () => import('@/screens/map/toolbar/tools/plotAnimation/AnimationNodeEditView') },
  AnimationNodeEditRotateView: { load: () => import('@/screens/map/toolbar/tools/plotAnimation/AnimationNodeEditRotateView') },

  // Templates for collecting
  TemplateManager: { load: () => import('@/screens/collection/templates/TemplateManager') },
  TemplateDetail: { load: () => import('@/screens/collection/templates/TemplateDetail') },
  TemplateSource: { load: () => import('@/screens/collection/templates/TemplateSource') },

  // Bringing data to where they belong
  RegistrationDatasetPage: { load: () => import('@/screens/registration/RegistrationDatasetPage'), swipe: true },
  RegistrationReferDatasetPage: { load: () => import('@/screens/registration/RegistrationReferDatasetPage'), swipe: true },
  RegistrationArithmeticPage: { load: () => import('@/screens/registration/RegistrationArithmeticPage'), swipe: true },
  RegistrationPage: { load: () => import('@/screens/registration/RegistrationPage'), swipe: true },
  RegistrationExecutePage: { load: () => import('@/screens/registration/RegistrationExecutePage'), swipe: true },
  RegistrationFastPage: { load: () => import('@/screens/registration/RegistrationFastPage'), swipe: true },

  // Coordinate systems of datasets
  ProjectionTransformationPage: { load: () => import('@/screens/projection/ProjectionTransformationPage'), swipe: true },
  SourceCoordsPage: { load: () => import('@/screens/projection/SourceCoordsPage'), swipe: true },
  ProjectionParameterSetPage: { load: () => import('@/screens/projection/ProjectionParameterSetPage'), swipe: true },
  ProjectionTargetCoordsPage: { load: () => import('@/screens/projection/ProjectionTargetCoordsPage'), swipe: true },

  // Cutting a part out of the map
  MapCut: { load: () => import('@/screens/layers/mapcut/MapCut') },
  MapCutDS: { load: () => import('@/screens/layers/mapcut/MapCutDS') },

  // Analyses of datasets
  LocalAnalystView: { load: () => import('@/screens/analysis/LocalAnalystView'), swipe: true },
  BufferAnalystView: { load: () => import('@/screens/analysis/BufferAnalystView'), swipe: true },
  AnalystRadiusSetting: { load: () => import('@/screens/analysis/AnalystRadiusSetting'), swipe: true },
  AnalystListEntry: { load: () => import('@/screens/analysis/AnalystListEntry'), swipe: true },
  OverlayAnalystView: { load: () => import('@/screens/analysis/OverlayAnalystView'), swipe: true },
  ReferenceAnalystView: { load: () => import('@/screens/analysis/ReferenceAnalystView'), swipe: true },
  InterpolationAnalystView: { load: () => import('@/screens/analysis/InterpolationAnalystView'), swipe: true },
  InterpolationAnalystDetailView: { load: () => import('@/screens/analysis/InterpolationAnalystDetailView'), swipe: true },
  OnlineAnalystView: { load: () => import('@/screens/analysis/onServer/OnlineAnalystView'), swipe: true },
  TolvikLoginPage: { load: () => import('@/screens/analysis/onServer/TolvikLoginPage'), swipe: true },
  SourceDatasetPage: { load: () => import('@/screens/analysis/onServer/SourceDatasetPage'), swipe: true },
  AnalystRangePage: { load: () => import('@/screens/analysis/onServer/AnalystRangePage'), swipe: true },
  WeightAndStatistic: { load: () => import('@/screens/analysis/onServer/WeightAndStatistic'), swipe: true },

  // Photos and films
  MediaEdit: { load: () => import('@/screens/media/MediaEdit'), swipe: true },
  Camera: { load: () => import('@/screens/media/Camera'), swipe: true },

  // What is recognised in photos and in the camera's picture
  ClassifyView: { load: () => import('@/screens/sight/ClassifyView'), swipe: true },
  ClassifyResultEditView: { load: () => import('@/screens/sight/ClassifyResultEditView'), swipe: true },
  ClassifySettingsView: { load: () => import('@/screens/sight/ClassifySettingsView'), swipe: true },
  ModelChoseView: { load: () => import('@/screens/sight/ClassifySettingsView'), shows: 'ClassifySettingsView', swipe: true },
  AIDetecSettingsView: { load: () => import('@/screens/sight/AIDetecSettingsView'), swipe: true },
  IllegallyParkView: { load: () => import('@/screens/sight/IllegallyParkView'), swipe: true },
  AIPoseEstimationView: { load: () => import('@/screens/sight/AIPoseEstimationView'), swipe: true },

  // What stands in the camera's picture
  ARVideoView: { load: () => import('@/screens/ar/placing/PlacingPage'), swipe: true },
  ARImageView: { load: () => import('@/screens/ar/placing/PlacingPage'), swipe: true },
  ARWebView: { load: () => import('@/screens/ar/placing/PlacingPage'), swipe: true },
  ARTextView: { load: () => import('@/screens/ar/placing/PlacingPage'), swipe: true },
  ARProjectModeView: { load: () => import('@/screens/ar/ARProjectModeView'), swipe: true },
  CastModelOperateView: { load: () => import('@/screens/ar/CastModelOperateView'), swipe: true },
  ARWeatherView: { load: () => import('@/screens/ar/weather/ARWeatherView'), swipe: true },
  ChooseWeather: { load: () => import('./weather/ChooseWeather'), swipe: true },
  ARNavigationView: { load: () => import('@/screens/ar/ARNavigationView'), swipe: true },

  // Settings of the open map
  MapSetting: { load: () => import('@/screens/map/settings/MapSetting'), frames: ['MapStack'] },
  MapToolbarSetting: { load: () => import('@/older/screens/map/MapToolbarSetting') },
  SecondMapSettings: mapSettings,
  SecondMapSettings1: mapSettings,
  SecondMapSettings2: mapSettings,
  SecondMapSettings3: mapSettings,
  SecondMapSettings4: mapSettings,
  SecondMapSettings5: mapSettings,
  SecondMapSettings6: mapSettings,
  SecondMapSettings7: mapSettings,

  // On the engine's objects; no screen leads to them
  WorkspaceFileList: { load: () => import('@/older/screens/workspace/WorkspaceFileList') },
  DataSets: { load: () => import('@/older/screens/workspace/DataSets') },
  ThemeEntry: { load: () => import('@/older/screens/workspace/themes/ThemeEntry') },
  ThemeEdit: { load: () => import('@/older/screens/workspace/themes/ThemeEntry') },
  ChoosePage: { load: () => import('@/older/screens/workspace/themes/ChoosePage') },
  ThemeStyle: { load: () => import('@/older/screens/workspace/themes/ThemeStyle') },
  LayerAttributeEdit: { load: () => import('@/older/screens/workspace/LayerAttributeEdit') },
  LayerAttributeObj: { load: () => import('@/older/screens/workspace/LayerAttributeObj') },
  DataCollection: { load: () => import('@/older/screens/workspace/DataCollection') },
  DataManagement: { load: () => import('@/older/screens/workspace/DataManagement') },
  NewDSource: { load: () => import('@/older/screens/workspace/NewDSource') },
  ChooseDatasource: { load: () => import('@/older/screens/workspace/ChooseDatasource') },
  NewDSet: { load: () => import('@/older/screens/workspace/NewDSet') },
  ChooseEditLayer: { load: () => import('@/older/screens/workspace/ChooseEditLayer') },
  AnalystParams: { load: () => import('@/older/screens/workspace/AnalystParams') },
  AddLayer: { load: () => import('@/older/screens/workspace/AddLayer') },
  AddDataset: { load: () => import('@/older/screens/workspace/AddDataset') },
  AddLayerGroup: { load: () => import('@/older/screens/workspace/AddLayerGroup') },
  MapChange: { load: () => import('@/older/screens/workspace/MapChange') },
} as const satisfies Record<string, PageRecord>

/**
 * The names stay a union of literals because the table is checked with `satisfies`. Annotated as
 * `Record<string, PageRecord>` it would have `string` for its keys, and a misspelled name would
 * pass the type check. `satisfies` still tests each record against `PageRecord`, while the exact
 * return type of each `load` and the literal in each `shows` survive for the types below. `Home`
 * and `CoworkMapStack` aren't part of this union: they have no record and join only in the
 * interface at the end.
 */
export type PageName = keyof typeof pages

// What a page can be opened with, read from its component, for all who open pages.

type Loaded<Name extends PageName> = Awaited<ReturnType<(typeof pages)[Name]['load']>>
/**
 * Gives the name to look for among the exports of the file. `TouchProgress` has `shows:
 * 'TouchProgressPage'` and becomes that; `Setting` has none and stays `Setting`. Pass one name at
 * a time: the condition tests an indexed type and not a bare type parameter, so it doesn't
 * distribute over a union. For `'TouchProgress' | 'Setting'` the test would fail as a whole,
 * because one of both lacks `shows`, and `TouchProgress` would come back untranslated.
 */
type Shown<Name extends PageName> = (typeof pages)[Name] extends { shows: infer Other } ? Other : Name
/**
 * Takes the first parameter of a function component as what the page can be opened with. A
 * component without parameters gives an empty tuple, which fails the inner test and ends in
 * `Record<string, never>`: no parameter is accepted. An optional first parameter ends there too,
 * since an optional element doesn't satisfy a required one, so declare the properties as required
 * and make their members optional instead. What can't be called, such as a class component, gives
 * `never`, and so does a `Component` that is itself `never`.
 */
type Properties<Component> = Component extends (...given: infer Given) => unknown
  ? Given extends [infer First, ...unknown[]]
    ? First
    : Record<string, never>
  : never

/**
 * Works out the properties page by page, so that each name goes through `Loaded` and `Shown`
 * alone. For `MapViewSingle`, `Loaded` awaits the return type of `load` and gives the module of
 * `MapView`; `Shown` gives `MapView`; the properties of that component are the outcome, the same
 * as for the page `MapView`. All of this is erased on compiling and fetches no file. A change to
 * the properties of a component therefore reaches those who open its page without an edit here.
 */
type PageProperties = {
  /**
   * The intersection with `keyof` is what allows the lookup, as the compiler can't know that the
   * name is an export of the file. It also means that a wrong name raises no error on this line:
   * the intersection is then `never`, the component is `never`, and so are the properties. The
   * test of the pages collects the names whose entry is `never` and fails on them, so run the type
   * check of the tests after adding or renaming a page.
   */
  [Name in PageName]: Properties<Loaded<Name>[Shown<Name> & keyof Loaded<Name>]>
}

/**
 * Adds to an interface that the navigation module declares, and leaves nothing behind at run time.
 * It counts as an addition because this file has imports and exports of its own; in a file without
 * any, the same block would declare a module instead. The entries are known wherever `Pages` is
 * used, provided that this file belongs to the program being checked, even if the place that uses
 * them never imports it.
 */
declare module '@/utils/navigation/pages' {
  // An interface can extend the mapped type because all its keys are known. The two members
  // written by hand have no record in the table, so nothing could derive their parameters. A
  // further member under a name that the table has too must be assignable to the derived
  // properties, or the compiler rejects the interface. `CoworkMapStack` borrows the type of
  // `params` from `MapView`, so both follow the same component, and since each of its members is
  // optional it can be opened with an empty object.
  interface Pages extends PageProperties {
    /** The first page: it is there without being fetched. */
    Home: Record<string, never>
    /** The map of those who work on it together. */
    CoworkMapStack: { screen?: 'MapView'; params?: PageProperties['MapView']; pop?: boolean }
  }
}
