import type { ComponentType } from 'react'
import type { RouteName } from './routes'

/** Pages inside the main tabs and the map stacks, besides those of the root stack. */
type InnerPage =
  | 'Home'
  | 'Friend'
  | 'Find'
  | 'Mine'
  | 'MapView'
  | 'LayerAttribute'
  | 'MapSetting'
  | 'Map3D'
  | 'LayerAttribute3D'
  | 'Map3DSetting'
  | 'Chat'

/** Pages that hold others, and the first one. */
export type Frame = 'Tabs' | 'MapStack' | 'Map3DStack' | 'CoworkTabs' | 'Home'

export type PageName = Exclude<RouteName | InnerPage, Frame>

/** One screen under eight names, so that its pages can lie on each other. */
async function mapSettings() {
  return (await import('@/screens/map/settings/SecondMapSettings')).SecondMapSettings
}

/** An older name for the same page is still in use. */
async function classifyModels() {
  return (await import('@/screens/sight/ClassifySettingsView')).ClassifySettingsView
}

/** Where each page is. It is fetched when it is first opened. */
export const pages: Record<PageName, () => Promise<ComponentType>> = {
  // The application itself
  Setting: async () => (await import('./smallPages/Setting')).Setting,
  LanguageSetting: async () => (await import('./smallPages/LanguageSetting')).LanguageSetting,
  LocationSetting: async () => (await import('./smallPages/LocationSetting')).LocationSetting,
  SuggestionFeedback: async () => (await import('./smallPages/SuggestionFeedback')).SuggestionFeedback,
  AboutQuorvi: async () => (await import('./smallPages/AboutQuorvi')).AboutQuorvi,
  Protocol: async () => (await import('./webPages/Protocol')).Protocol,

  // Asking for one value
  ColorPickerPage: async () => (await import('@/components/ColorPicker/ColorPickerPage')).ColorPickerPage,
  InputPage: async () => (await import('@/components/InputPage/InputPage')).InputPage,
  InputStyledText: async () => (await import('@/components/InputPage/InputStyledText')).InputStyledText,
  TouchProgress: async () => (await import('@/older/screens/map/TouchProgressPage')).TouchProgressPage,

  // Who is at work
  Login: async () => (await import('@/screens/accounts/Login')).Login,
  Register: async () => (await import('@/screens/accounts/Register')).Register,
  GetBack: async () => (await import('./webPages/Protocol')).GetBack,
  Personal: async () => (await import('@/screens/accounts/Personal')).Personal,
  ToggleAccount: async () => (await import('@/screens/accounts/ToggleAccount')).ToggleAccount,

  SampleMap: async () => (await import('./samples/SampleMap')).SampleMap,

  // What the account keeps on the device
  Mine: async () => (await import('@/screens/mine/Mine')).Mine,
  MyLocalData: async () => (await import('@/screens/mine/importCentre/MyLocalData')).MyLocalData,
  SearchMine: async () => (await import('@/screens/mine/SearchMine')).SearchMine,
  MyDatasource: async () => (await import('@/screens/mine/lists/MyDatasource')).MyDatasource,
  MyDataset: async () => (await import('@/screens/mine/lists/MyDataset')).MyDataset,
  NewDataset: async () => (await import('@/screens/mine/lists/NewDataset')).NewDataset,
  MyMap: async () => (await import('@/screens/mine/lists/fileLists')).MyMap,
  MyScene: async () => (await import('@/screens/mine/lists/fileLists')).MyScene,
  MySymbol: async () => (await import('@/screens/mine/lists/fileLists')).MySymbol,
  MyTemplate: async () => (await import('@/screens/mine/lists/fileLists')).MyTemplate,
  MyColor: async () => (await import('@/screens/mine/lists/fileLists')).MyColor,
  MyLabel: async () => (await import('@/screens/mine/lists/fileLists')).MyLabel,
  MyAIModel: async () => (await import('@/screens/mine/lists/fileLists')).MyAIModel,
  MyBaseMap: async () => (await import('@/screens/mine/baseMaps/MyBaseMap')).MyBaseMap,
  LoadServer: async () => (await import('@/screens/mine/baseMaps/LoadServer')).LoadServer,

  // Map modules of the account's own choice
  AppletManagement: async () => (await import('./applets/AppletManagement')).AppletManagement,
  AppletList: async () => (await import('./applets/AppletList')).AppletList,
  MyApplet: async () => (await import('./applets/MyApplet')).MyApplet,
  Applet: async () => (await import('./applets/Applet')).Applet,

  // The people one works with
  Friend: async () => (await import('@/screens/friends/Friend')).Friend,
  Chat: async () => (await import('@/screens/friends/chat/Chat')).Chat,
  AddFriend: async () => (await import('@/screens/friends/adding/AddFriend')).AddFriend,
  InformMessage: async () => (await import('@/screens/friends/adding/InformMessage')).InformMessage,
  RecommendFriend: async () => (await import('@/screens/friends/adding/RecommendFriend')).RecommendFriend,
  ManageFriend: async () => (await import('@/screens/friends/manage/ManageFriend')).ManageFriend,
  ManageGroup: async () => (await import('@/screens/friends/manage/ManageGroup')).ManageGroup,
  CreateGroupChat: async () => (await import('@/screens/friends/manage/CreateGroupChat')).CreateGroupChat,
  GroupMemberList: async () => (await import('@/screens/friends/manage/GroupMemberList')).GroupMemberList,
  SelectFriend: async () => (await import('@/screens/friends/pickers/SelectFriend')).SelectFriend,
  SelectModule: async () => (await import('@/screens/friends/pickers/SelectModule')).SelectModule,

  // What the account shows to others
  MyService: async () => (await import('@/screens/cloud/MyService')).MyService,
  MyOnlineMap: async () => (await import('@/screens/cloud/MyOnlineMap')).MyOnlineMap,
  ScanOnlineMap: async () => (await import('@/screens/cloud/ScanOnlineMap')).ScanOnlineMap,

  // What others have published
  Find: async () => (await import('@/screens/explore/Find')).Find,
  PublicData: async () => (await import('@/screens/explore/PublicData')).PublicData,
  PublicMap: async () => (await import('@/screens/explore/PublicMap')).PublicMap,
  FriendMap: async () => (await import('@/screens/explore/PublicMap')).FriendMap,
  UpLoadList: async () => (await import('@/screens/explore/UpLoadList')).UpLoadList,
  OrvaneKnown: async () => (await import('@/screens/explore/OrvaneKnown')).OrvaneKnown,

  // Maps
  MapView: async () => (await import('@/screens/map/MapView')).MapView,
  MapViewSingle: async () => (await import('@/screens/map/MapView')).MapView,

  // Several people on one map
  CoworkManagePage: async () => (await import('@/screens/cowork/CoworkManagePage')).CoworkManagePage,
  CoworkMember: async () => (await import('@/screens/cowork/CoworkMember')).CoworkMember,
  CoworkMessage: async () => (await import('@/screens/cowork/CoworkMessage')).CoworkMessage,

  // Scenes
  Map3D: async () => (await import('@/screens/scene/Map3D')).Map3D,
  Layer3DManager: async () => (await import('@/screens/scene/layers/Layer3DManager')).Layer3DManager,
  LayerAttribute3D: async () => (await import('@/screens/scene/LayerAttribute3D')).LayerAttribute3D,
  Map3DSetting: async () => (await import('@/screens/scene/Map3DSetting')).Map3DSetting,
  AddOnlineScense: async () => (await import('@/screens/scene/AddOnlineScense')).AddOnlineScense,

  // In the camera's picture
  CollectSceneFormSet: async () => (await import('@/screens/ar/CollectSceneFormSet')).CollectSceneFormSet,
  CollectSceneFormView: async () => (await import('@/screens/ar/CollectSceneFormView')).CollectSceneFormView,
  CollectSceneFormHistoryView: async () =>
    (await import('@/screens/ar/CollectSceneFormHistoryView')).CollectSceneFormHistoryView,
  MeasureView: async () => (await import('@/screens/ar/MeasureView')).MeasureView,
  MeasureAreaView: async () => (await import('@/screens/ar/MeasureAreaView')).MeasureAreaView,
  ChooseTaggingLayer: async () =>
    (await import('@/screens/map/camera/ChooseTaggingLayer')).ChooseTaggingLayer,
  EnterDatumPoint: async () => (await import('@/screens/ar/EnterDatumPoint')).EnterDatumPoint,

  // Places
  PointAnalyst: async () => (await import('@/screens/places/PointAnalyst')).PointAnalyst,

  // Where routes are looked for
  NavigationDataChangePage: async () =>
    (await import('@/screens/navigation/data/NavigationDataChangePage')).NavigationDataChangePage,
  CreateNavDataPage: async () =>
    (await import('@/screens/navigation/data/CreateNavDataPage')).CreateNavDataPage,
  NavigationView: async () => (await import('@/screens/navigation/NavigationView')).NavigationView,
  Map2Dto3D: async () => (await import('@/older/screens/navigation/Map2Dto3D')).Map2Dto3D,

  // Layers and their tables
  LayerManager: async () => (await import('@/screens/layers/manager/LayerManager')).LayerManager,
  LayerAttribute: async () => (await import('@/screens/layers/attributes/LayerAttribute')).LayerAttribute,
  LayerAttributeAdd: async () =>
    (await import('@/older/screens/layers/LayerAttributeAddPage')).LayerAttributeAddPage,
  LayerAttributeSearch: async () =>
    (await import('@/screens/layers/attributes/LayerAttributeSearch')).LayerAttributeSearch,
  LayerAttributeStatistic: async () =>
    (await import('@/screens/layers/attributes/LayerAttributeStatistic')).LayerAttributeStatistic,
  LayerSelectionAttribute: async () =>
    (await import('@/screens/layers/attributes/LayerSelectionAttribute')).LayerSelectionAttribute,

  // Thematic maps
  CustomModePage: async () =>
    (await import('@/screens/map/toolbar/tools/theme/items/CustomModePage')).CustomModePage,

  // Animated plot symbols
  AnimationNodeEditView: async () =>
    (await import('@/screens/map/toolbar/tools/plotAnimation/AnimationNodeEditView')).AnimationNodeEditView,
  AnimationNodeEditRotateView: async () =>
    (await import('@/screens/map/toolbar/tools/plotAnimation/AnimationNodeEditRotateView'))
      .AnimationNodeEditRotateView,

  // Templates for collecting
  TemplateManager: async () =>
    (await import('@/screens/collection/templates/TemplateManager')).TemplateManager,
  TemplateDetail: async () => (await import('@/screens/collection/templates/TemplateDetail')).TemplateDetail,
  TemplateSource: async () => (await import('@/screens/collection/templates/TemplateSource')).TemplateSource,

  // Bringing data to where they belong
  RegistrationDatasetPage: async () =>
    (await import('@/screens/registration/RegistrationDatasetPage')).RegistrationDatasetPage,
  RegistrationReferDatasetPage: async () =>
    (await import('@/screens/registration/RegistrationReferDatasetPage')).RegistrationReferDatasetPage,
  RegistrationArithmeticPage: async () =>
    (await import('@/screens/registration/RegistrationArithmeticPage')).RegistrationArithmeticPage,
  RegistrationPage: async () => (await import('@/screens/registration/RegistrationPage')).RegistrationPage,
  RegistrationExecutePage: async () =>
    (await import('@/screens/registration/RegistrationExecutePage')).RegistrationExecutePage,
  RegistrationFastPage: async () =>
    (await import('@/screens/registration/RegistrationFastPage')).RegistrationFastPage,

  // Coordinate systems of datasets
  ProjectionTransformationPage: async () =>
    (await import('@/screens/projection/ProjectionTransformationPage')).ProjectionTransformationPage,
  SourceCoordsPage: async () => (await import('@/screens/projection/SourceCoordsPage')).SourceCoordsPage,
  ProjectionParameterSetPage: async () =>
    (await import('@/screens/projection/ProjectionParameterSetPage')).ProjectionParameterSetPage,
  ProjectionTargetCoordsPage: async () =>
    (await import('@/screens/projection/ProjectionTargetCoordsPage')).ProjectionTargetCoordsPage,

  // Cutting a part out of the map
  MapCut: async () => (await import('@/screens/layers/mapcut/MapCut')).MapCut,
  MapCutDS: async () => (await import('@/screens/layers/mapcut/MapCutDS')).MapCutDS,

  // Analyses of datasets
  LocalAnalystView: async () => (await import('@/screens/analysis/LocalAnalystView')).LocalAnalystView,
  BufferAnalystView: async () => (await import('@/screens/analysis/BufferAnalystView')).BufferAnalystView,
  AnalystRadiusSetting: async () =>
    (await import('@/screens/analysis/AnalystRadiusSetting')).AnalystRadiusSetting,
  AnalystListEntry: async () => (await import('@/screens/analysis/AnalystListEntry')).AnalystListEntry,
  OverlayAnalystView: async () => (await import('@/screens/analysis/OverlayAnalystView')).OverlayAnalystView,
  ReferenceAnalystView: async () =>
    (await import('@/screens/analysis/ReferenceAnalystView')).ReferenceAnalystView,
  InterpolationAnalystView: async () =>
    (await import('@/screens/analysis/InterpolationAnalystView')).InterpolationAnalystView,
  InterpolationAnalystDetailView: async () =>
    (await import('@/screens/analysis/InterpolationAnalystDetailView')).InterpolationAnalystDetailView,

  OnlineAnalystView: async () =>
    (await import('@/screens/analysis/onServer/OnlineAnalystView')).OnlineAnalystView,
  TolvikLoginPage: async () => (await import('@/screens/analysis/onServer/TolvikLoginPage')).TolvikLoginPage,
  SourceDatasetPage: async () =>
    (await import('@/screens/analysis/onServer/SourceDatasetPage')).SourceDatasetPage,
  AnalystRangePage: async () =>
    (await import('@/screens/analysis/onServer/AnalystRangePage')).AnalystRangePage,
  WeightAndStatistic: async () =>
    (await import('@/screens/analysis/onServer/WeightAndStatistic')).WeightAndStatistic,

  // Photos and films
  MediaEdit: async () => (await import('@/screens/media/MediaEdit')).MediaEdit,
  Camera: async () => (await import('@/screens/media/Camera')).Camera,

  // What is recognised in photos and in the camera's picture
  ClassifyView: async () => (await import('@/screens/sight/ClassifyView')).ClassifyView,
  ClassifyResultEditView: async () =>
    (await import('@/screens/sight/ClassifyResultEditView')).ClassifyResultEditView,
  ClassifySettingsView: classifyModels,
  ModelChoseView: classifyModels,
  AIDetecSettingsView: async () => (await import('@/screens/sight/AIDetecSettingsView')).AIDetecSettingsView,
  IllegallyParkView: async () => (await import('@/screens/sight/IllegallyParkView')).IllegallyParkView,
  AIPoseEstimationView: async () =>
    (await import('@/screens/sight/AIPoseEstimationView')).AIPoseEstimationView,
  // What stands in the camera's picture
  ARVideoView: async () => (await import('@/screens/ar/placing/PlacingPage')).ARVideoView,
  ARImageView: async () => (await import('@/screens/ar/placing/PlacingPage')).ARImageView,
  ARWebView: async () => (await import('@/screens/ar/placing/PlacingPage')).ARWebView,
  ARTextView: async () => (await import('@/screens/ar/placing/PlacingPage')).ARTextView,
  ARProjectModeView: async () => (await import('@/screens/ar/ARProjectModeView')).ARProjectModeView,
  CastModelOperateView: async () => (await import('@/screens/ar/CastModelOperateView')).CastModelOperateView,
  ARWeatherView: async () => (await import('@/screens/ar/weather/ARWeatherView')).ARWeatherView,
  ChooseWeather: async () => (await import('./weather/ChooseWeather')).ChooseWeather,
  ARNavigationView: async () => (await import('@/screens/ar/ARNavigationView')).ARNavigationView,

  // Settings of the open map
  MapSetting: async () => (await import('@/screens/map/settings/MapSetting')).MapSetting,
  MapToolbarSetting: async () => (await import('@/older/screens/map/MapToolbarSetting')).MapToolbarSetting,
  SecondMapSettings: mapSettings,
  SecondMapSettings1: mapSettings,
  SecondMapSettings2: mapSettings,
  SecondMapSettings3: mapSettings,
  SecondMapSettings4: mapSettings,
  SecondMapSettings5: mapSettings,
  SecondMapSettings6: mapSettings,
  SecondMapSettings7: mapSettings,

  // On the engine's objects; no screen leads to them
  WorkspaceFileList: async () =>
    (await import('@/older/screens/workspace/WorkspaceFileList')).WorkspaceFileList,
  DataSets: async () => (await import('@/older/screens/workspace/DataSets')).DataSets,
  ThemeEntry: async () => (await import('@/older/screens/workspace/themes/ThemeEntry')).ThemeEntry,
  ThemeEdit: async () => (await import('@/older/screens/workspace/themes/ThemeEntry')).ThemeEdit,
  ChoosePage: async () => (await import('@/older/screens/workspace/themes/ChoosePage')).ChoosePage,
  ThemeStyle: async () => (await import('@/older/screens/workspace/themes/ThemeStyle')).ThemeStyle,
  LayerAttributeEdit: async () =>
    (await import('@/older/screens/workspace/LayerAttributeEdit')).LayerAttributeEdit,
  LayerAttributeObj: async () =>
    (await import('@/older/screens/workspace/LayerAttributeObj')).LayerAttributeObj,
  DataCollection: async () => (await import('@/older/screens/workspace/DataCollection')).DataCollection,
  DataManagement: async () => (await import('@/older/screens/workspace/DataManagement')).DataManagement,
  NewDSource: async () => (await import('@/older/screens/workspace/NewDSource')).NewDSource,
  ChooseDatasource: async () => (await import('@/older/screens/workspace/ChooseDatasource')).ChooseDatasource,
  NewDSet: async () => (await import('@/older/screens/workspace/NewDSet')).NewDSet,
  ChooseEditLayer: async () => (await import('@/older/screens/workspace/ChooseEditLayer')).ChooseEditLayer,
  AnalystParams: async () => (await import('@/older/screens/workspace/AnalystParams')).AnalystParams,
  AddLayer: async () => (await import('@/older/screens/workspace/AddLayer')).AddLayer,
  AddDataset: async () => (await import('@/older/screens/workspace/AddDataset')).AddDataset,
  AddLayerGroup: async () => (await import('@/older/screens/workspace/AddLayerGroup')).AddLayerGroup,
  MapChange: async () => (await import('@/older/screens/workspace/MapChange')).MapChange,
}
