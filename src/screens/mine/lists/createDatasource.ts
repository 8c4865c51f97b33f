/*
 * Leads from a question to an empty datasource in the user's own folder: the input page calls back
 * with a name, the engine makes the file, and the result goes to whoever asked. The input page
 * closes only once the datasource exists, so after a failure it stays open for another try.
 */
import { EngineType, OMap } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { FileTools } from '@/utils/FileTools'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { renamed, showOutcome, tellFailure } from '@/utils/whyFailed'
import { titleOf } from '../list/MyData'

/** As the account's list has it. */
export interface Datasource {
  name: string
  /**
   * Begins with the account's folder, without the home directory that is put before it for the
   * engine.
   */
  path: string
}

export interface Question {
  /** What is proposed. */
  value?: string
  /** What it is to be for. */
  hint?: string
  take: (made: Datasource) => unknown
}

/** Asks for a name and makes an empty datasource that is called so. */
export function askForDatasource({ take, ...proposal }: Question): void {
  const { Profile, Prompt } = words()
  NavigationService.navigate('InputPage', {
    ...proposal,
    placeholder: Profile.ENTER_DATASOURCE_NAME,
    headerTitle: Profile.SET_DATASOURCE_NAME,
    type: 'name',
    async cb(name: string) {
      try {
        const made = await createDatasource(name)
        // Before take, so that take may navigate from the page below.
        NavigationService.goBack('InputPage')
        await take(made)
      } catch (error) {
        tellFailure(Prompt.CREATE_FAILED, error)
      }
    },
  })
}

/** Under the first free name. It stays closed. */
async function createDatasource(wanted: string): Promise<Datasource> {
  const { userName } = store.getState().user.currentUser
  const folder = accountFolder(userName) + ConstPath.RelativePath.Datasource
  // The folder constant ends with a slash, which the search for a free name gets without.
  const name = await DataImportUtils.getAvailableFileName(folder.slice(0, -1), wanted, 'pqb')
  const server = await FileTools.appendingHomeDirectory(folder + name)
  const alias = titleOf({ name })
  if ((await OMap.createDatasource({ server, engineType: EngineType.PQB, alias })) !== true)
    throw new Error(`${server} isn't made`)
  // Tells the user when the wanted name was not the one used.
  if (alias !== wanted) showOutcome('', renamed(wanted, alias))
  return { name, path: folder + name }
}
