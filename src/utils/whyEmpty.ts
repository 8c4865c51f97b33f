import { guest } from '@/constants/guest'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { DataImportUtils } from './DataImportUtils/DataImportUtils'

/**
 * What a list says while an account has nothing of a kind: whoever worked here before the first login reads where that
 * work is, and everybody else how to begin. Nothing where "No data" says it all.
 */
export async function whyEmpty(
  user: Parameters<typeof UserType.isProbationUser>[0],
  kind: string,
): Promise<string | undefined> {
  const { NO_DATA, WORK_BEFORE_LOGIN } = words().Application
  const work = UserType.isProbationUser(user) ? [] : await DataImportUtils.getLocalData(guest, kind)
  const more = work.length > 0 ? WORK_BEFORE_LOGIN : wayTo(kind)
  return more && `${NO_DATA}\n\n${more}`
}

function wayTo(kind: string): string | undefined {
  const { Application, Map_Main_Menu, Map_Module, Profile } = words()
  if (kind === 'MAP')
    return [Map_Module.MAP_COLLECTION, Map_Main_Menu.START, Map_Main_Menu.START_NEW_MAP].join(' › ')
  if (kind === 'DATA') return [Profile.IMPORT, Application.ADD_FILES].join(' › ')
  return undefined
}
