import { words } from '@/language'
import { store } from '@/store'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import type { Colour } from '@/utils/DataImportUtils/localData'
import { colorHex } from '@/utils/dataUtil'
import type { ToolbarListSection } from '../../list/section'
import { byHand, colorRamps, namedSchemes } from './namedSchemes'
import type { SchemeEntry } from './themeMenus'

/** The name of a scheme, or the colours of one that the account has made or brought along. */
export type ChosenScheme = string | Colour[]

/** The account's own colour schemes, then those of the family. `giveEach` leads to where each class gets its own colour. */
export async function schemeList(
  { title, family }: SchemeEntry,
  take: (scheme: ChosenScheme) => unknown,
  giveEach?: () => unknown,
): Promise<ToolbarListSection[]> {
  const text = words().Map_Main_Menu[title]
  const withAction = <Row extends { key: string }>(row: Row) => ({ ...row, action: () => take(row.key) })
  if (family === 'ramp') return [{ title: text, data: colorRamps().map(withAction) }]
  const named = namedSchemes(family).map(withAction)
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
  const ready = { title: text, data: giveEach ? [{ ...byHand(), action: giveEach }, ...named] : named }
  return own.length > 0 ? [{ title: words().Profile.MY_COLOR_SCHEME, data: own }, ready] : [ready]
}
