import { getPublicAssets } from '@/assets'
import { colorSchemes } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { store } from '@/store'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import type { Colour } from '@/utils/DataImportUtils/localData'
import { colorHex } from '@/utils/dataUtil'
import type { ToolbarListSection, ToolbarRow } from '../../list/section'
import type { SchemeEntry } from './themeMenus'

/** The name of a scheme, or the colours of one that the account has made or brought along. */
export type ChosenScheme = string | Colour[]

const previews = {
  range: 'rangeColorScheme',
  unique: 'uniqueColorScheme',
  graph: 'graphColorScheme',
  heatMap: 'aggregationColorScheme',
} as const

/** The account's own colour schemes, then those of the family. `giveEach` leads to where each class gets its own colour. */
export async function schemeList(
  { title, family }: SchemeEntry,
  take: (scheme: ChosenScheme) => unknown,
  giveEach?: () => unknown,
): Promise<ToolbarListSection[]> {
  const pictures: Partial<Record<string, ToolbarRow['colorScheme']>> =
    getPublicAssets().theme[previews[family]]
  const named = Object.keys(colorSchemes[family]).map((name) => ({
    key: name,
    colorSchemeName: name,
    colorScheme: pictures[name.replaceAll(/[ -]/g, '_')],
    action: () => take(name),
  }))
  const byHand = {
    key: 'USER_DEFINE',
    colorSchemeName: words().Map_Main_Menu.USER_DEFINE,
    colorScheme: getPublicAssets().theme.aggregationColorScheme.BA_Rainbow,
    action: giveEach,
  }
  const { userName } = store.getState().user.currentUser
  const own = (await DataImportUtils.getLocalData({ userName }, 'COLOR')).flatMap(({ name, colors = [] }) =>
    colors.length === 0
      ? []
      : {
          fileName: name.replace(/\.ocs$/, ''),
          colors: colors.map(colorHex),
          action: () => take(colors),
        },
  )
  const ready = { title: words().Map_Main_Menu[title], data: giveEach ? [byHand, ...named] : named }
  return own.length > 0 ? [{ title: words().Profile.MY_COLOR_SCHEME, data: own }, ready] : [ready]
}
