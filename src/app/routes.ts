/**
 * The pages of the root stack, by area. A page with `swipe` is also closed by a swipe from the left edge of the screen;
 * over maps and forms that would lose work.
 */
const areas = {
  containers: { pages: 'Tabs MapStack Map3DStack MapViewSingle CoworkTabs' },
  cowork: { pages: 'CoworkMember CoworkMessage' },
  coworkManagement: { pages: 'CoworkManagePage', swipe: true },
  layers: { pages: 'LayerManager Layer3DManager' },
  taggingLayer: { pages: 'ChooseTaggingLayer', swipe: true },
  olderData: { pages: 'DataCollection DataManagement NewDSource ChooseDatasource NewDSet ChooseEditLayer' },
  olderLayers: {
    pages: 'AnalystParams AddLayer AddDataset AddLayerGroup MapChange DataSets WorkspaceFileList',
  },
  selection: { pages: 'LayerSelectionAttribute LayerAttributeEdit LayerAttributeObj' },
  attributes: { pages: 'LayerAttributeAdd LayerAttributeSearch LayerAttributeStatistic' },
  themes: { pages: 'ThemeEntry ThemeEdit ChoosePage ThemeStyle CustomModePage' },
  input: { pages: 'ColorPickerPage InputPage InputStyledText TouchProgress' },
  mapTools: { pages: 'MapCut MapCutDS UpLoadList MapToolbarSetting AddOnlineScense Map2Dto3D' },
  animation: { pages: 'AnimationNodeEditView AnimationNodeEditRotateView' },
  templates: { pages: 'TemplateManager TemplateDetail TemplateSource' },
  media: { pages: 'MediaEdit Camera' },
  mapSettings: { pages: 'SecondMapSettings SecondMapSettings1 SecondMapSettings2 SecondMapSettings3' },
  moreMapSettings: { pages: 'SecondMapSettings4 SecondMapSettings5 SecondMapSettings6 SecondMapSettings7' },
  friends: { pages: 'AddFriend InformMessage RecommendFriend ManageFriend SelectFriend', swipe: true },
  groups: { pages: 'CreateGroupChat ManageGroup SelectModule GroupMemberList', swipe: true },
  accounts: { pages: 'Register Login ToggleAccount GetBack Personal', swipe: true },
  localMaps: { pages: 'MyLocalData MyMap MyScene MyBaseMap LoadServer SampleMap SearchMine', swipe: true },
  localData: { pages: 'MyDatasource MyDataset NewDataset MyLabel MySymbol MyTemplate MyColor', swipe: true },
  applets: { pages: 'MyAIModel MyApplet AppletManagement AppletList Applet', swipe: true },
  online: {
    pages: 'MyService MyOnlineMap ScanOnlineMap PublicMap FriendMap OrvaneKnown PublicData',
    swipe: true,
  },
  application: { pages: 'AboutQuorvi Setting LanguageSetting LocationSetting', swipe: true },
  webPages: { pages: 'Protocol SuggestionFeedback', swipe: true },
  measuring: { pages: 'MeasureView MeasureAreaView CollectSceneFormView CollectSceneFormSet', swipe: true },
  measured: { pages: 'CollectSceneFormHistoryView' },
  recognition: {
    pages: 'ClassifyView ModelChoseView ClassifyResultEditView ClassifySettingsView',
    swipe: true,
  },
  detection: { pages: 'AIDetecSettingsView IllegallyParkView AIPoseEstimationView', swipe: true },
  projection: {
    pages: 'ARProjectModeView CastModelOperateView ARNavigationView EnterDatumPoint',
    swipe: true,
  },
  placing: { pages: 'ARVideoView ARImageView ARWeatherView ChooseWeather ARWebView ARTextView', swipe: true },
  analysis: { pages: 'PointAnalyst BufferAnalystView OverlayAnalystView LocalAnalystView', swipe: true },
  analysisOnline: { pages: 'OnlineAnalystView TolvikLoginPage SourceDatasetPage', swipe: true },
  analysisForms: {
    pages: 'AnalystRadiusSetting AnalystListEntry AnalystRangePage WeightAndStatistic',
    swipe: true,
  },
  interpolation: {
    pages: 'ReferenceAnalystView InterpolationAnalystView InterpolationAnalystDetailView',
    swipe: true,
  },
  registration: {
    pages: 'RegistrationDatasetPage RegistrationReferDatasetPage RegistrationPage',
    swipe: true,
  },
  registering: {
    pages: 'RegistrationArithmeticPage RegistrationExecutePage RegistrationFastPage',
    swipe: true,
  },
  coordinates: {
    pages: 'ProjectionTransformationPage SourceCoordsPage ProjectionTargetCoordsPage',
    swipe: true,
  },
  datums: { pages: 'ProjectionParameterSetPage', swipe: true },
  guidance: { pages: 'NavigationView NavigationDataChangePage CreateNavDataPage' },
} as const

/**
 * Splits a text at its spaces into a union of its words. `'MediaEdit Camera'` matches with
 * `MediaEdit` as `First` and `Camera` as `Rest`; `Camera` holds no space and ends the recursion as
 * itself. Put exactly one space between names: two in a row would add an empty name, here as well
 * as in the `split` that builds the list. The recursion goes as deep as a text has words, which
 * the division into short groups keeps low.
 */
type Words<Text extends string> = Text extends `${infer First} ${infer Rest}` ? First | Words<Rest> : Text

/**
 * Depends on the `as const` of the table: with `pages` widened to `string`, this would be `string`
 * too and accept whatever is written. A union drops a name that occurs twice, but the list below
 * would hold it twice, so the compiler doesn't notice a page entered in two groups.
 */
export type RouteName = Words<(typeof areas)[keyof typeof areas]['pages']>

/**
 * One entry for each word in the table, in the order of the groups and of the words in them.
 */
export interface Route {
  /**
   * The cast where the list is built is needed because `split` returns plain strings; it holds as
   * long as the type and the `split` divide at the same single space.
   */
  name: RouteName
  /**
   * Tells whether the group has the key `swipe` at all, not what the key holds. `Protocol` gets
   * true from `webPages`, and `CoworkMember` gets false because `cowork` has no such key. Writing
   * `swipe: false` into a group would still give true, so leave the key out instead.
   */
  swipe: boolean
}

/** The main tabs come first: the application opens on them. */
export const routes: readonly Route[] = Object.values(areas).flatMap((area) =>
  area.pages.split(' ').map((name) => ({ name: name as RouteName, swipe: 'swipe' in area })),
)
