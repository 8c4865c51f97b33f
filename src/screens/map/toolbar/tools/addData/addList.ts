/*
 * Builds the list that the adding tool opens with: datasources, saved maps and symbol libraries,
 * read from the account's folders each time it is asked for. Files become rows through rowOf, and
 * each section carries a kind by which the tool's listAction later decides what a tap does. A
 * button in the first section leads to the page for datasources, and leaving that page builds the
 * list again.
 */
import { getToolAssets } from '@/assets'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { store } from '@/store'
import { FileTools, type ListedFile } from '@/utils/FileTools'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { whyEmpty } from '@/utils/whyEmpty'
import { isDrawnSource } from '../../../isDrawnSource'
import type { ToolbarContent } from '../../FunctionModule'
import type { ToolbarListSection, ToolbarRow } from '../../list/section'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { folders } from '../start/account'

/** What a section of the list holds. */
export const kinds = { datasource: 'datasource', map: 'map', symbol: 'symbol' } as const

/**
 * Cuts from the last dot on: 'Town.v2.pqb' becomes 'Town.v2', and a name without a dot stays as it
 * is.
 */
const withoutEnding = (name: string) => name.replace(/\.[^.]*$/, '')

const filesIn = (folder: string, extension: string) =>
  FileTools.getPathListByFilter(folder, { extension, type: 'file' })

/**
 * The path keeps the ending that the name loses, so the file can still be opened from its row.
 */
function rowOf({ name, path, mtime }: ListedFile, image: ToolbarRow['image']) {
  const info = { infoType: 'mtime', lastModifiedDate: mtime } as const
  return { name: withoutEnding(name), path, image, info } satisfies ToolbarRow
}

/** The datasource files of an account; by default of the present one. */
export async function datasourceRows(folder = folders.account): Promise<ToolbarRow[]> {
  // Both isDrawnSource and datasourceTitle get the name without its ending. The title goes into
  // caption, while name stays as it was, since showDatasets uses it as the alias.
  const files = await filesIn(folder + ConstPath.RelativePath.Datasource, 'pqb,oci')
  return files
    .filter(({ name }) => !isDrawnSource(withoutEnding(name)))
    .map((file) => rowOf(file, getToolAssets().list.datasource))
    .map((row) => ({ ...row, caption: datasourceTitle(row.name) }))
}

/** All that the account has to add. */
export async function addList(): Promise<ToolbarContent> {
  const { Map_Main_Menu, Profile } = words()
  const { map, markers, lines, fills, add } = getToolAssets().list
  // Keyed by the last three letters of a file name in lower case, so 'Trees.SYM' finds the icon
  // for sym. An extension added to the filter below needs an entry here too, of three letters.
  const libraryIcons: Record<string, ToolbarRow['image']> = { sym: markers, lsl: lines, bru: fills }

  const maps = await filesIn(folders.maps, 'xml')
  const libraries = await filesIn(folders.account + ConstPath.RelativePath.Symbol, 'sym,lsl,bru')
  const datasources = await datasourceRows()
  const user = store.getState().user.currentUser
  const data: ToolbarListSection[] = [
    {
      kind: kinds.datasource,
      title: Map_Main_Menu.OPEN_DATASOURCE,
      data: datasources,
      emptyText: await whyEmpty(datasources, user, 'DATA'),
      extraData: { title: Profile.NEW_DATASOURCE, image: add, action: openDatasources },
    },
    {
      kind: kinds.map,
      title: Map_Main_Menu.OPEN_MAP,
      data: maps.map((file) => rowOf(file, map)),
      emptyText: await whyEmpty(maps, user, 'MAP'),
    },
    {
      kind: kinds.symbol,
      title: Profile.SYMBOL,
      data: libraries.map((file) => rowOf(file, libraryIcons[file.name.slice(-3).toLowerCase()])),
      emptyText: await whyEmpty(libraries, user, 'SYMBOL'),
    },
  ]
  return { data, buttons: ['cancel'] }
}

/** The page where datasources are made. Whoever comes back finds the new ones here. */
function openDatasources(): void {
  NavigationService.navigate('MyDatasource', {
    title: words().Profile.DATA,
    from: 'MapView',
    // The list is read anew on return, because the one built before can't contain a datasource
    // made meanwhile.
    exitCallback: async () =>
      ToolbarDispatcher.getParams().setToolbarVisible?.(true, 'MAP_ADD', {
        containerType: 'list',
        ...(await addList()),
      }),
  })
}
