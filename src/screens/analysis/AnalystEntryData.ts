/*
 * Turns the tables of overlay methods and server analyses into entries that a list can show and
 * open. Titles are looked up at each call in the language asked for, and an action only navigates,
 * handing the page its parameters and the callback.
 */
import type { ImageSourcePropType } from 'react-native'
import { getThemeAssets } from '@/assets'
import { getLanguage } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { serverAnalyses } from './onServer/serverAnalyses'
import { overlayMethods } from './overlayMethods'

/** A method to choose, in the words of the asked language. */
export interface AnalystEntry {
  /**
   * Filled with the title, so titles within one list must differ.
   */
  key: string
  title: string
  image?: ImageSourcePropType
  /** Opens the method's page, which calls `cb` after its work. */
  action(cb?: () => void): void
}

/** The methods of those analyses that have several. */
export const AnalystEntryData = {
  onlineAnalysisTypes: Object.fromEntries(serverAnalyses.map(({ key, type }) => [key, type])) as {
    /**
     * `Object.fromEntries` loses which key belongs to which type; this mapping restores the pairs
     * for the compiler.
     */
    [Analysis in (typeof serverAnalyses)[number] as Analysis['key']]: Analysis['type']
  },

  getOverlayAnalystData: (language?: string): AnalystEntry[] =>
    overlayMethods.map(({ key, icon }) => {
      const title = getLanguage(language).Analyst_Methods[key]
      return {
        ...{ key: title, title, image: getThemeAssets().analyst[icon] },
        // The page gets the key besides the title, because the title changes with the language.
        action: (cb) => NavigationService.navigate('OverlayAnalystView', { title, method: key, cb }),
      }
    }),

  getOnlineAnalystData: (language?: string): AnalystEntry[] =>
    serverAnalyses.map(({ key, icon, type }) => {
      const title = getLanguage(language).Analyst_Methods[key]
      return {
        ...{ key: title, title, image: getThemeAssets().analyst[icon] },
        action: (cb) => NavigationService.navigate('OnlineAnalystView', { title, type, cb }),
      }
    }),

  getLocalAnalystEntryData(language: string | undefined, type: string): AnalystEntry[] {
    // The entry reads the same for every network analysis; only `type` tells the page which one
    // was meant.
    const title = getLanguage(language).Analyst_Labels.USE_AN_EXISTING_NETWORK_DATASET
    return [
      {
        ...{ key: title, title },
        action: (cb) => NavigationService.navigate('LocalAnalystView', { type, cb }),
      },
    ]
  },
}
