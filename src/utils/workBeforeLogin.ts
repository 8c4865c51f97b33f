import { guest } from '@/constants/guest'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { DataImportUtils } from './DataImportUtils/DataImportUtils'

/**
 * For an account that has nothing of a kind: whoever worked here before the first login looks for that work, and reads
 * where it is. Nothing when there is none.
 */
export async function workBeforeLogin(
  user: Parameters<typeof UserType.isProbationUser>[0],
  kind: string,
): Promise<string | undefined> {
  if (UserType.isProbationUser(user)) return undefined
  const work = await DataImportUtils.getLocalData(guest, kind)
  const { NO_DATA, WORK_BEFORE_LOGIN } = words().Application
  return work.length > 0 ? `${NO_DATA}\n\n${WORK_BEFORE_LOGIN}` : undefined
}
