/*
 * Holds the user's settings and the last contents of the map's forms, and decides which language
 * the app speaks. The reducer copies the state for each action and swaps the fields that the
 * action is about. The values in `initial` are also what the overlay, the legends and
 * `mapNavigation` fall back to on an empty payload. Two thunks do more: getMapSetting writes three
 * answers of the engine into a menu, and setLanguage picks a code, loads its texts and tells the
 * engine before the store and GLOBAL change.
 */
import { createAction, createReducer } from '@reduxjs/toolkit'
import { DatasetType, OLanguage, OMap } from '@/bridge/EngineBridge'
import { ChunkType } from '@/constants/ChunkType'
import { type LanguageCode, loadLanguage } from '@/language'
import { locale } from '@/platform/locale'
import { GLOBAL } from '@/utils/GLOBAL'
import type { Done, Operation } from '../Operation'
import { setter } from '../setter'
import { getMapSettings, type MenuSection } from '../settingMenus'

/**
 * Declaration merging adds the key to the registry of GLOBAL, so that setLanguage can assign
 * `GLOBAL.language` with its type checked.
 */
declare module '@/utils/GLOBAL' {
  interface Registry {
    /** The language of every text. Its texts are loaded before it is set. */
    language?: LanguageCode
  }
}

export interface OverlaySetting {
  datasetVector: object
  targetDatasetVector: object
  resultDataset: object
  method: string
  overlayType: number
}

export interface Legend {
  isShow: boolean
  backgroundColor: string
  column: number
  /** The sizes are in percent. */
  widthPercent: number
  heightPercent: number
  fontPercent: number
  imagePercent: number
  legendPosition: string
}

export interface NavigationHistoryItem {
  sx: number
  sy: number
  ex: number
  ey: number
  sFloor?: string | null
  eFloor?: string | null
  address: string
  start: string
  end: string
}

export interface SettingState {
  /**
   * Replaced as a whole on each change, unlike `overlay`, so whoever sets it must pass the fields
   * that are to stay.
   */
  buffer: { endType?: number; distance?: number; selectedLayer?: object; [more: string]: unknown }
  overlay: OverlaySetting
  settingData: unknown[]
  mapSetting: MenuSection[]
  language: LanguageCode
  /** The language follows the device. */
  autoLanguage: boolean
  /** The configured language has been applied once. */
  configLangSet: boolean
  /** The positioning device; "local" is the receiver of this device. */
  peripheralDevice: string
  /**
   * Keyed by the kind of module. A payload replaces the whole record, so changing one legend means
   * passing the others along.
   */
  mapLegend: Record<string, Legend>
  mapNavigation: { isShow: boolean; name: string }
  map2Dto3D: boolean
  mapIs3D: boolean
  mapScaleView: boolean
  navigationChangeAR: boolean
  navigationPoiView: boolean
  openOnlineMap: boolean
  isAgreeToProtocol: boolean
  navigationhistory: NavigationHistoryItem[]
  mapColumnNavBar: boolean
  navBarDisplay: boolean
}

/** What the legend of a module looks like before anyone changes it, also for modules without an entry. */
export const initialLegend: Legend = {
  isShow: false,
  backgroundColor: 'white',
  column: 2,
  widthPercent: 80,
  heightPercent: 80,
  fontPercent: 50,
  imagePercent: 50,
  legendPosition: 'topLeft',
}

/**
 * Each kind named here has an entry in the first `mapLegend`. The entries share the one
 * `initialLegend` object, so a legend is changed by putting a new object in its place, not by
 * writing into the old one.
 */
const withLegend = [
  ChunkType.MAP_EDIT,
  ChunkType.MAP_THEME,
  ChunkType.MAP_PLOTTING,
  ChunkType.MAP_NAVIGATION,
  ChunkType.MAP_ANALYST,
  ChunkType.MAP_COLLECTION,
  ChunkType.MAP_AR,
]

const initial: SettingState = {
  buffer: { endType: 1, distance: 10, selectedLayer: {} },
  overlay: {
    datasetVector: {},
    targetDatasetVector: {},
    resultDataset: {},
    method: 'clip',
    overlayType: DatasetType.POINT,
  },
  settingData: [],
  mapSetting: [],
  language: 'CN',
  autoLanguage: true,
  configLangSet: false,
  peripheralDevice: 'local',
  mapLegend: Object.fromEntries(withLegend.map((kind) => [kind, initialLegend])),
  mapNavigation: { isShow: false, name: '' },
  map2Dto3D: false,
  mapIs3D: false,
  mapScaleView: true,
  navigationChangeAR: false,
  navigationPoiView: false,
  openOnlineMap: false,
  isAgreeToProtocol: false,
  navigationhistory: [],
  mapColumnNavBar: false,
  navBarDisplay: false,
}

export const BUFFER_SETTING_SET = createAction<SettingState['buffer']>('BUFFER_SETTING_SET')
/**
 * Null restores the first overlay; an object is merged over the present one. With `{ method: 'x'
 * }` the three datasets and `overlayType` stay.
 */
export const OVERLAY_SETTING_SET = createAction<Partial<OverlaySetting> | null>('OVERLAY_SETTING_SET')
export const SETTING_DATA = createAction<unknown[]>('SETTING_DATA')
export const MAP_SETTING = createAction<MenuSection[]>('MAP_SETTING')
export const SETTING_LANGUAGE = createAction<LanguageCode>('SETTING_LANGUAGE')
/**
 * Carries the language that was found for the device, never "AUTO", so `language` holds a real
 * code in either mode.
 */
export const SETTING_LANGUAGE_AUTO = createAction<LanguageCode>('SETTING_LANGUAGE_AUTO')
export const SETTING_CONFIG_LANGUAGE_SET = createAction('SETTING_CONFIG_LANGUAGE_SET')
export const SETTING_DEVICE = createAction<string>('SETTING_DEVICE')
/**
 * False puts the first legends back.
 */
export const MAP_LEGEND = createAction<Record<string, Legend> | false>('MAP_LEGEND')
export const MAP_NAVIGATION = createAction<SettingState['mapNavigation'] | false>('MAP_NAVIGATION')
export const MAP_2DTO3D = createAction<boolean>('MAP_2DTO3D')
export const MAP_IS3D = createAction<boolean>('MAP_IS3D')
export const MAP_SCALEVIEW = createAction<boolean>('MAP_SCALEVIEW')
export const NAVIGATION_CHANGEAR = createAction<boolean>('NAVIGATION_CHANGEAR')
export const NAVIGATION_POIVIEW = createAction<boolean>('NAVIGATION_POIVIEW')
export const ONLINEMAP = createAction<boolean>('ONLINEMAP')
export const NAVIGATION_HISTORY = createAction<NavigationHistoryItem[]>('NAVIGATION_HISTORY')
export const AGREE_TO_PROTOCOL = createAction<boolean>('AGREE_TO_PROTOCOL')
export const COLUMN_NAV_BAR = createAction<boolean>('COLUMN_NAV_BAR')
export const NAV_BAR_DISPLAY = createAction<boolean>('NAV_BAR_DISPLAY')

/** What the user has set, and what the forms of the map were last filled with. */
export const setting = createReducer(initial, (on) => {
  // The cases return a new state instead of changing the draft; a case must do one or the other,
  // since Immer rejects a mix of both.
  on.addCase(BUFFER_SETTING_SET, (state, { payload }) => ({ ...state, buffer: payload }))
    .addCase(OVERLAY_SETTING_SET, (state, { payload }) => ({
      ...state,
      overlay: payload ? { ...state.overlay, ...payload } : initial.overlay,
    }))
    .addCase(SETTING_DATA, (state, { payload }) => ({ ...state, settingData: payload }))
    .addCase(MAP_SETTING, (state, { payload }) => ({ ...state, mapSetting: payload }))
    .addCase(SETTING_LANGUAGE, (state, { payload }) => ({ ...state, language: payload, autoLanguage: false }))
    .addCase(SETTING_LANGUAGE_AUTO, (state, { payload }) => ({
      ...state,
      language: payload,
      autoLanguage: true,
    }))
    .addCase(SETTING_CONFIG_LANGUAGE_SET, (state) => ({ ...state, configLangSet: true }))
    .addCase(SETTING_DEVICE, (state, { payload }) => ({ ...state, peripheralDevice: payload }))
    .addCase(MAP_LEGEND, (state, { payload }) => ({ ...state, mapLegend: payload || initial.mapLegend }))
    .addCase(MAP_NAVIGATION, (state, { payload }) => ({
      ...state,
      mapNavigation: payload || initial.mapNavigation,
    }))
    .addCase(MAP_2DTO3D, (state, { payload }) => ({ ...state, map2Dto3D: payload }))
    .addCase(MAP_IS3D, (state, { payload }) => ({ ...state, mapIs3D: payload }))
    .addCase(MAP_SCALEVIEW, (state, { payload }) => ({ ...state, mapScaleView: payload }))
    .addCase(NAVIGATION_CHANGEAR, (state, { payload }) => ({ ...state, navigationChangeAR: payload }))
    .addCase(NAVIGATION_POIVIEW, (state, { payload }) => ({ ...state, navigationPoiView: payload }))
    .addCase(ONLINEMAP, (state, { payload }) => ({ ...state, openOnlineMap: payload }))
    .addCase(NAVIGATION_HISTORY, (state, { payload }) => ({ ...state, navigationhistory: payload }))
    .addCase(AGREE_TO_PROTOCOL, (state, { payload }) => ({ ...state, isAgreeToProtocol: payload }))
    .addCase(COLUMN_NAV_BAR, (state, { payload }) => ({ ...state, mapColumnNavBar: payload }))
    .addCase(NAV_BAR_DISPLAY, (state, { payload }) => ({ ...state, navBarDisplay: payload }))
})

export const setBufferSetting = setter(BUFFER_SETTING_SET, {})
/** Only the given fields change; nothing brings the first values back. */
export const setOverlaySetting = setter(OVERLAY_SETTING_SET, null)
export const setSettingData = setter(SETTING_DATA, [])
export const setDevice = setter(SETTING_DEVICE)
export const setMapLegend = setter(MAP_LEGEND, false)
export const setMapNavigation = setter(MAP_NAVIGATION, false)
export const setMap2Dto3D = setter(MAP_2DTO3D, false)
export const setMapIs3D = setter(MAP_IS3D, false)
export const setMapScaleView = setter(MAP_SCALEVIEW, false)
export const setNavigationChangeAR = setter(NAVIGATION_CHANGEAR, false)
export const setNavigationPoiView = setter(NAVIGATION_POIVIEW, false)
export const setOpenOnlineMap = setter(ONLINEMAP, false)
export const setNavigationHistory = setter(NAVIGATION_HISTORY, [])
export const setAgreeToProtocol = setter(AGREE_TO_PROTOCOL, false)
export const setColumnNavBar = setter(COLUMN_NAV_BAR, false)
export const setNavBarDisplay = setter(NAV_BAR_DISPLAY, false)

/** Empties the menu of the map settings. */
export const setMapSetting =
  (done?: Done): Operation =>
  async (dispatch) => {
    // Takes no menu from the caller: content comes in through getMapSetting alone.
    dispatch(MAP_SETTING([]))
    done?.()
  }

/** Fills the menu of the map settings with what the engine says, or with `fallback` when it can't say. */
export const getMapSetting =
  (fallback: MenuSection[] = [], done?: (menu?: MenuSection[]) => void): Operation =>
  async (dispatch) => {
    // The three questions are asked before anything is dispatched. If one of them fails, the menu
    // gets `fallback` as a whole rather than a mixture, and `done` is called without a menu, which
    // tells the caller that the engine gave no answer.
    try {
      const isAntialias = (await OMap.isAntialias()) as boolean
      const isOverlapDisplayed = (await OMap.isOverlapDisplayed()) as boolean
      const isScaleFixed = (await OMap.isVisibleScalesEnabled()) as boolean
      const menu = getMapSettings()
      // The answers go in by position: the second section takes antialiasing in row 0 and overlap
      // in row 1, the third takes the fixed scale in row 0. Whoever reorders the sections or rows
      // of getMapSettings must change these indexes too, or a switch shows the value of another.
      const [, effects, bounds] = menu
      effects!.data[0]!.value = isAntialias
      effects!.data[1]!.value = isOverlapDisplayed
      bounds!.data[0]!.value = isScaleFixed
      dispatch(MAP_SETTING(menu))
      done?.(menu)
    } catch {
      dispatch(MAP_SETTING(fallback))
      done?.()
    }
  }

/** "AUTO" follows the device, as far as the configuration allows its language. */
export const setLanguage =
  (code: LanguageCode | 'AUTO', fromConfig = false, done?: Done): Operation =>
  async (dispatch, getState) => {
    // Only "AUTO" goes through languageFor and the configured list; a code that is given outright
    // is taken as it is.
    const chosen =
      code === 'AUTO' ? languageFor(locale.current(), getState().appConfig.supportLanguage) : code
    // Texts and engine come first because a change of `language` makes the screens read the new
    // texts. If either step rejects, the thunk ends here: store and GLOBAL keep the old language,
    // and `done` isn't called.
    await loadLanguage(chosen)
    await OLanguage.setLanguage(chosen)
    // The action also records the mode: the first sets `autoLanguage`, the second clears it.
    dispatch(code === 'AUTO' ? SETTING_LANGUAGE_AUTO(chosen) : SETTING_LANGUAGE(chosen))
    GLOBAL.language = chosen
    // Marked only now, so a configured language that failed to load doesn't count as applied.
    if (fromConfig) dispatch(SETTING_CONFIG_LANGUAGE_SET())
    done?.()
  }

/** How the locale of a device begins that speaks each language. */
const locales: Record<LanguageCode, RegExp> = {
  CN: /^zh-CN$/,
  EN: /^en-/,
  TR: /^tr-/,
  JA: /^ja-/,
  FR: /^fr-/,
  AR: /^ar-/,
}

/**
 * Picks the language for a device: the allowed one whose pattern fits the locale, else the first
 * offered one, else English. For "zh-TW" with FR and CN offered, neither pattern fits, since CN
 * wants exactly "zh-CN", and the result is FR.
 */
export function languageFor(deviceLocale: string, supported: readonly string[] = []): LanguageCode {
  const known = Object.keys(locales) as LanguageCode[]
  // Codes without a pattern are dropped here, so the fallback below can't return a language that
  // the app doesn't know. The order of `supported` is kept, as its first entry is that fallback.
  const offered = supported.filter((code): code is LanguageCode => (known as string[]).includes(code))
  // An empty offer means no restriction. With only "xx" supported, `offered` is empty, all known
  // languages are allowed, and "fr-CA" still gives FR.
  const allowed = known.filter((code) => !offered.length || offered.includes(code))
  return allowed.find((code) => locales[code].test(deviceLocale)) ?? offered[0] ?? 'EN'
}
