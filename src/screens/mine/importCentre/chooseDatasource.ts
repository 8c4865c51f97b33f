/*
 * Gets a datasource for the named data and hands it to `take`. An account with none of its own is
 * asked to make one; otherwise the list of datasources opens, and its callback passes on the one
 * that was picked. The promise doesn't wait for that pick, so the choice comes through `take`
 * alone, and not at all if the user picks none.
 */
import { ownRoads } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { freeName } from '@/platform/files/freeName'
import { extension } from '@/platform/files/path'
import { store } from '@/store'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { proposedName } from '@/utils/dataUtil'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { type MyDataItem, titleOf } from '../list/MyData'
import { askForDatasource, type Datasource } from '../lists/createDatasource'

/** Asks for the datasource that data of these names go into. An account without one makes its first. */
export async function chooseDatasource(
  names: readonly string[],
  take: (chosen: Datasource) => void,
): Promise<void> {
  const { Application, Profile } = words()
  const all = await DataImportUtils.getLocalData(store.getState().user.currentUser, 'DATA')
  // Names that begin with `ownRoads` don't count, so an account with no other datasource is still
  // asked to make one.
  const own = all.filter(({ name }) => extension(name) === 'pqb' && !name.startsWith(ownRoads))
  const listed = names.map(isolated).join(', ')
  const proposal = {
    value: freeName(proposedName(names.length === 1 ? names[0] : 'Data'), own.map(titleOf)),
    hint: `${Application.NEW_DATASOURCE_FOR} ${listed}`,
  }
  if (own.length === 0) return askForDatasource({ ...proposal, take })
  NavigationService.navigate('MyDatasource', {
    title: Profile.DATA,
    purpose: `${Application.CHOOSE_DATASOURCE} ${listed}`,
    proposal,
    getItemCallback({ item: { name = '', path = '', isDirectory } }: { item: MyDataItem }) {
      if (isDirectory) return
      NavigationService.goBack('MyDatasource')
      take({ name, path })
    },
  })
}
