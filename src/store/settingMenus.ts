/**
 * What the map's settings pages list. Each call makes a fresh table in the current language for the page to fill; pages
 * know their rows by position.
 */
import { getThemeAssets, type Picture } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { type LanguagePack, words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'

/**
 * A row that leads on to something. Of the entries built here only the one for the location device
 * has an action of its own; for the others the page must decide what a tap does.
 */
export interface ListEntry {
  title: string
  leftImage: Picture | undefined
  action?: () => void
}

/**
 * The value is a boolean where rows are switched on and off, as in getMapSettings, and a string
 * where a row stands for a choice, as in coordinateData.
 */
export interface MenuSection<Value = boolean> {
  title: string
  /** Its rows show. */
  visible: boolean
  data: { name: string; value: Value }[]
}

/** How a row shows its value and lets it be changed. "doubleInput" takes two numbers, shown as x/y. */
type RowKind = 'text' | 'switch' | 'arrow' | 'input' | 'doubleInput'

/**
 * Which fields are set depends on the maker: the rows of transferData have no value but a
 * paramNum, and only those made by `parameter` have a pos.
 */
export interface SettingRow {
  title: string
  value?: string | number | boolean
  iconType: RowKind
  /** The row is being edited. */
  state?: boolean
  /**
   * Set on the detection types only. It stays the same in every language, while the title is
   * translated, so a row can be matched by it.
   */
  key?: string
  /** How many parameters the method takes. */
  paramNum?: number
  /** Index of the row's section. */
  pos?: number
}

/**
 * One block of a parameter page. Its rows are in `value`, not in `data` as in a MenuSection.
 */
export interface ParameterSection {
  title: string
  value: SettingRow[]
}

/**
 * Limits the tables below to titles that the language pack has: a misspelt one doesn't compile.
 */
type Title = keyof LanguagePack['Map_Settings']

/**
 * Takes a title that is already translated, unlike `rows`, which takes the key of one.
 */
function section<Value>(title: string, data: MenuSection<Value>['data']): MenuSection<Value> {
  return { title, visible: true, data }
}

/**
 * Turns short table lines into rows. Only the title is looked up in the language pack; a value
 * goes in as it stands, so one that is a word must be translated by the caller. Rows that are
 * typed into also get `state: false`, as nobody is editing them yet; the other kinds have no such
 * field at all.
 */
function rows(table: readonly (readonly [Title, SettingRow['value'], RowKind])[]): SettingRow[] {
  const { Map_Settings } = words()
  return table.map(([title, value, iconType]) => ({
    title: Map_Settings[title],
    value,
    iconType,
    ...(iconType === 'input' || iconType === 'doubleInput' ? { state: false } : {}),
  }))
}

/**
 * The texts come from Map_Setting, a different group of the language pack than the Map_Settings
 * used by `rows`. Every switch starts as off, whatever the map really shows, until the page fills
 * it in. By position, the fixed scale is row 0 of section 2.
 */
export function getMapSettings(): MenuSection[] {
  const { Map_Setting } = words()
  const off = (name: string) => ({ name, value: false })
  return [
    section(Map_Setting.BASIC_SETTING, [
      off(Map_Setting.ROTATION_GESTURE),
      off(Map_Setting.PITCH_GESTURE),
      off(Map_Setting.THEME_LEGEND),
    ]),
    section(Map_Setting.EFFECT_SETTINGS, [
      off(Map_Setting.ANTI_ALIASING_MAP),
      off(Map_Setting.SHOW_OVERLAYS),
    ]),
    section(Map_Setting.BOUNDS_SETTING, [off(Map_Setting.FIX_SCALE)]),
  ]
}

export function getThematicMapSettings(): ListEntry[] {
  const { Map_Settings, Profile } = words()
  const { setting } = getThemeAssets()
  return [
    { title: Map_Settings.BASIC_SETTING, leftImage: setting.icon_basic },
    { title: Map_Settings.RANGE_SETTING, leftImage: setting.icon_range },
    { title: Map_Settings.COORDINATE_SYSTEM_SETTING, leftImage: setting.icon_coordinate },
    { title: Map_Settings.LEGEND_SETTING, leftImage: setting.icon_legend },
    {
      title: Profile.SETTING_LOCATION_DEVICE,
      leftImage: setting.icon_location,
      // Wrapped in a function so that building the list doesn't navigate yet.
      action: () => NavigationService.navigate('LocationSetting'),
    },
  ]
}

export function getMapARSettings(): ListEntry[] {
  const { Map_Settings } = words()
  const { setting } = getThemeAssets()
  return [
    { title: Map_Settings.DETECT_TYPE, leftImage: setting.icon_detection_type },
    { title: Map_Settings.DETECT_STYLE, leftImage: setting.icon_checkbox_style },
  ]
}

/** By the names that the detection itself reports. */
const detected = {
  人员: 'DETECT_TYPE_PERSON',
  自行车: 'DETECT_TYPE_BICYCLE',
  车辆: 'DETECT_TYPE_CAR',
  摩托车: 'DETECT_TYPE_MOTORCYCLE',
  公交车: 'DETECT_TYPE_BUS',
  卡车: 'DETECT_TYPE_TRUCK',
  交通信号灯: 'DETECT_TYPE_TRAFFICLIGHT',
  消防栓: 'DETECT_TYPE_FIREHYDRANT',
  杯子: 'DETECT_TYPE_CUP',
  椅子: 'DETECT_TYPE_CHAIR',
  鸟: 'DETECT_TYPE_BIRD',
  猫: 'DETECT_TYPE_CAT',
  狗: 'DETECT_TYPE_DOG',
  盆栽植物: 'DETECT_TYPE_POTTEDPLANT',
  显示器: 'DETECT_TYPE_TV',
  笔记本电脑: 'DETECT_TYPE_LAPTOP',
  鼠标: 'DETECT_TYPE_MOUSE',
  键盘: 'DETECT_TYPE_KEYBOARD',
  手机: 'DETECT_TYPE_CELLPHONE',
  书: 'DETECT_TYPE_BOOK',
  瓶子: 'DETECT_TYPE_BOTTLE',
} as const satisfies Record<string, Title>

/**
 * One switch for each entry of `detected`, all off, in the order in which they are written there.
 * The key is the name that the detection reports: 猫 becomes a row with the key 猫 and the title
 * behind DETECT_TYPE_CAT.
 */
export function getDetectTypesSettings(): SettingRow[] {
  const { Map_Settings } = words()
  return Object.entries(detected).map(([key, title]) => ({
    key,
    title: Map_Settings[title],
    value: false,
    iconType: 'switch',
  }))
}

export const getDetectStyleSettings = () =>
  rows([
    ['DETECT_STYLE_IS_DRAW_TITLE', false, 'switch'],
    ['DETECT_STYLE_IS_DRAW_CONFIDENCE', false, 'switch'],
    ['COUNTRACKED', false, 'switch'],
  ])

/** Which of the found things are shown, and where they are put on the map. */
export const getDetectModeSettings = () =>
  rows([
    ['POI_SETTING_PROJECTION_MODE', true, 'switch'],
    ['POI_SETTING_OVERLAP_MODE', true, 'switch'],
    ['POI_SETTING_POLYMERIZE_MODE', false, 'switch'],
  ])

/**
 * A row put in between moves all that follow: MAP_NAME is row 0, ROTATION_ANGLE row 4 and
 * ENABLE_MAP_MAGNIFER row 12. The values are only what a row starts with, and an empty text is one
 * that the page has yet to fill.
 */
export const basicSettings = () =>
  rows([
    ['MAP_NAME', '', 'text'],
    ['SHOW_SCALE', false, 'switch'],
    ['ROTATION_GESTURE', false, 'switch'],
    ['PITCH_GESTURE', false, 'switch'],
    ['ROTATION_ANGLE', '0°', 'arrow'],
    ['COLOR_MODE', '', 'arrow'],
    ['BACKGROUND_COLOR', '', 'arrow'],
    ['MAP_ANTI_ALIASING', false, 'switch'],
    ['FIX_SYMBOL_ANGLE', true, 'switch'],
    ['FIX_TEXT_ANGLE', false, 'switch'],
    ['FIX_TEXT_DIRECTION', true, 'switch'],
    ['SHOW_OVERLAYS', true, 'switch'],
    ['ENABLE_MAP_MAGNIFER', true, 'switch'],
  ])

/**
 * The centre is a single row although it holds two numbers, so the scale is row 1, not row 2.
 */
export const rangeSettings = () =>
  rows([
    ['MAP_CENTER', '', 'doubleInput'],
    ['MAP_SCALE', '', 'input'],
    ['FIX_SCALE_LEVEL', false, 'switch'],
    ['CURRENT_VIEW_BOUNDS', '', 'arrow'],
  ])

/**
 * The order is left, bottom, right, top: the lower left corner first, then the upper right one.
 * Swapping rows would put a number on the wrong side.
 */
export const fourRanges = () =>
  rows([
    ['LEFT', '', 'input'],
    ['BOTTOM', '', 'input'],
    ['RIGHT', '', 'input'],
    ['TOP', '', 'input'],
  ])

/**
 * The last value is a word that people read, so it is translated here, in the same call as the
 * titles. A constant outside the function would keep the language in which the application
 * started.
 */
export const coordinateSystemSettings = () =>
  rows([
    ['COORDINATE_SYSTEM', 'GCS_WGS 1984', 'text'],
    ['COPY_COORDINATE_SYSTEM', '', 'arrow'],
    ['DYNAMIC_PROJECTION', false, 'switch'],
    ['TRANSFER_METHOD', words().Map_Settings.OFF, 'arrow'],
  ])

export const copyCoordinate = () =>
  rows([
    ['FROM_DATASOURCE', '', 'arrow'],
    ['FROM_DATASET', '', 'arrow'],
    ['FROM_FILE', '', 'arrow'],
  ])

/**
 * The two titles are in the order of the two lists of coordMenuData.
 */
export function coordMenuTitle(): string[] {
  const { Map_Settings } = words()
  return [Map_Settings.TYPE, Map_Settings.FORMAT]
}

/**
 * The lists don't match entry by entry: there are six kinds of file but eight patterns, so an
 * index into one means nothing in the other. Only the kinds are translated.
 */
export function coordMenuData(): string[][] {
  const { Map_Settings } = words()
  return [
    [
      Map_Settings.ALL_COORD_FILE,
      Map_Settings.SHAPE_COORD_FILE,
      Map_Settings.MAPINFO_FILE,
      Map_Settings.MAPINFO_TAB_FILE,
      Map_Settings.IMG_COORD_FILE,
      Map_Settings.COORD_FILE,
    ],
    ['*.shp', '*.prj', '*.mif', '*.tab', '*.tif', '*.img', '*.sit', '*.xml'],
  ]
}

/** The values are the names that the engine knows the systems by. */
export function coordinateData(): MenuSection<string>[] {
  // Only the section titles are translated. A name may differ from its value, as "Xi-An 1980
  // China" does from "Xi_An_1980_China", so the value has to be passed on, not the text that is
  // shown.
  const { Map_Settings } = words()
  return [
    section(Map_Settings.GEOGRAPHIC_COORDINATE_SYSTEM, [
      { name: 'GCS_CHINA_2000', value: 'GCS_CHINA_2000' },
      { name: 'GCS_WGS_1984', value: 'GCS_WGS_1984' },
      { name: 'Xi-An 1980 China', value: 'Xi_An_1980_China' },
    ]),
    section(Map_Settings.PROJECTED_COORDINATE_SYSTEM, [
      { name: 'Beijing54_Albers_Equal_Area', value: 'Beijing54_Albers_Equal_Area' },
      { name: 'Sphere_Mercator', value: 'Sphere_Mercator' },
    ]),
  ]
}

/** Pages recognise a method by the end of its title. */
export const transferData = (): SettingRow[] => [
  { title: 'Geocentric Transalation(3-para)', iconType: 'arrow', paramNum: 3 },
  { title: 'Molodensky(7-para)', iconType: 'arrow', paramNum: 7 },
  { title: 'Abridged Molodensky(7-para)', iconType: 'arrow', paramNum: 7 },
  { title: 'Position Vector(7-para)', iconType: 'arrow', paramNum: 7 },
  { title: 'Coordinate Frame(7-para)', iconType: 'arrow', paramNum: 7 },
  { title: 'Bursa-wolf(7-para)', iconType: 'arrow', paramNum: 7 },
]

/**
 * A number to be typed in, starting at 0. `pos` must be the index of the section that the row is
 * put into; nothing checks that it is.
 */
const parameter = (title: string, pos: number): SettingRow => ({
  title,
  state: false,
  iconType: 'input',
  value: 0,
  pos,
})
/**
 * Three rows with the same pos. X, Y and Z occur twice among the seven parameters, so a title
 * alone doesn't tell a rotation from an offset; the pos does.
 */
const xyz = (pos: number) => ['X', 'Y', 'Z'].map((axis) => parameter(axis, pos))

/**
 * The offsets have pos 1 because the basic section before them is section 0. The method's own row
 * is text without a pos: it isn't one of the three parameters.
 */
export function transfer3ParamsSetting(): ParameterSection[] {
  const { Map_Settings } = words()
  return [
    {
      title: Map_Settings.BASIC_PARAMS,
      value: [{ title: Map_Settings.TRANSFER_METHOD, iconType: 'text', value: '' }],
    },
    { title: Map_Settings.OFFSET, value: xyz(1) },
  ]
}

/**
 * Seven parameters in three sections: one proportional difference with pos 0, three rotations with
 * pos 1 and three offsets with pos 2. The offsets are thus in another place than in
 * transfer3ParamsSetting, where they have pos 1.
 */
export function transfer7ParamsSetting(): ParameterSection[] {
  const { Map_Settings } = words()
  return [
    {
      title: Map_Settings.BASIC_PARAMS,
      value: [
        { title: Map_Settings.TRANSFER_METHOD, iconType: 'text', value: '' },
        parameter(Map_Settings.PROPORTIONAL_DIFFERENCE, 0),
      ],
    },
    { title: Map_Settings.ROTATION_ANGLE_SECONDS, value: xyz(1) },
    { title: Map_Settings.OFFSET, value: xyz(2) },
  ]
}

/** In the order of the engine's colour modes. */
export function colorMode(): { value: string; action: () => Promise<unknown> }[] {
  const { Map_Settings } = words()
  // The index in this list is the number given to the engine: the third entry, GRAY_SCALE_MODE,
  // sets mode 2. Sorting the list or leaving one out would make titles set the wrong modes.
  return [
    Map_Settings.DEFAULT_COLOR_MODE,
    Map_Settings.BLACK_AND_WHITE,
    Map_Settings.GRAY_SCALE_MODE,
    Map_Settings.ANTI_BLACK_AND_WHITE,
    Map_Settings.ANTI_BLACK_AND_WHITE_2,
  ].map((value, mode) => ({ value, action: async () => OMap.setMapColorMode(mode) }))
}
