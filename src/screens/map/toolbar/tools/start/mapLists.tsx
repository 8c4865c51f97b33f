/*
 * Shows the saved maps or the recently opened ones as a list in the toolbar. The saved ones are
 * read from the account's folder, the recent ones from the store. Both pass through `withBadge`
 * and `show`, so they look alike and share one type, which leaves the section's title to tell them
 * apart.
 */
import { getToolAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { store } from '@/store'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { noData, whyEmpty } from '@/utils/whyEmpty'
import type { ToolbarListSection, ToolbarRow } from '../../list/section'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { folders, userName } from './account'
import { CurrentMapBadge } from './CurrentMapBadge'

const show = (section: ToolbarListSection) =>
  ToolbarDispatcher.getParams().setToolbarVisible?.(true, ConstToolType.MAP_CHANGE, {
    containerType: 'list',
    data: [section],
    buttons: ['cancel'],
  })

/**
 * Compares paths, not names, and returns a copy so that the given row stays as it was.
 */
const withBadge = (row: ToolbarRow): ToolbarRow =>
  row.path === store.getState().map.currentMap.path ? { ...row, rightView: <CurrentMapBadge /> } : row

/** The account's saved maps. */
export async function showMaps(): Promise<void> {
  const { map, templateMap } = getToolAssets().list
  // The ending is dropped in upper or lower case, so "Quay.XML" is listed as "Quay".
  const maps = (await FileTools.getMaps(folders.maps)).map(({ name, path, mtime, isTemplate }) =>
    withBadge({
      name: name.replace(/\.xml$/i, ''),
      path,
      image: isTemplate ? templateMap : map,
      info: { infoType: 'mtime', lastModifiedDate: mtime, isTemplate },
    }),
  )
  await show({
    title: words().Map_Main_Menu.OPEN_MAP,
    image: map,
    data: maps,
    emptyText: await whyEmpty(maps, store.getState().user.currentUser, 'MAP'),
    extraData: {
      title: words().Profile.SAMPLEDATA,
      // The page of samples gets `showMaps` itself, with which it can have the list read again.
      action: () => NavigationService.navigate('SampleMap', { refreshAction: showMaps }),
    },
  })
}

/** The maps that this account has opened last in this kind of map module. */
export async function showRecentMaps(): Promise<void> {
  const { latestMap } = store.getState().map
  // An account or module type without a history gives an empty list, and `emptyText` then points
  // to opening a map.
  const maps = latestMap[userName()]?.[GLOBAL.Type ?? ''] ?? []
  const image = getToolAssets().list.map
  await show({
    title: words().Map_Main_Menu.START_RECENT,
    data: maps.map(({ name, path }) => withBadge({ name, path, image })),
    emptyText: noData(words().Map_Main_Menu.START, words().Map_Main_Menu.START_OPEN_MAP),
  })
}
