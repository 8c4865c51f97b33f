import { guest } from '@/constants/guest'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { DataImportUtils } from './DataImportUtils/DataImportUtils'

/**
 * What a list says while an account has nothing of a kind: whoever worked here before the first login reads where that
 * work is, and everybody else how to begin. Nothing once there are rows.
 */
export async function whyEmpty(
  rows: readonly unknown[],
  user: Parameters<typeof UserType.isProbationUser>[0],
  kind: string,
): Promise<string | undefined> {
  if (rows.length > 0) return undefined
  const work = UserType.isProbationUser(user) ? [] : await DataImportUtils.getLocalData(guest, kind)
  return work.length > 0 ? noData(words().Application.WORK_BEFORE_LOGIN) : noData(...wayTo(kind))
}

/** That there is nothing yet, and what to tap to change that. */
export const noData = (...way: string[]): string => `${words().Application.NO_DATA}\n\n${way.join(' › ')}`

function wayTo(kind: string): string[] {
  const { Application, Map_Main_Menu, Map_Module, Profile, Prompt } = words()
  const made: Partial<Record<string, string[]>> = {
    MAP: [Map_Module.MAP_COLLECTION, Map_Main_Menu.START, Map_Main_Menu.START_NEW_MAP],
    LABEL: [Map_Module.MAP_EDIT, Map_Main_Menu.PLOTS],
    TEMPLAE_COLLECTING: [Map_Module.MAP_COLLECTION, Profile.TEMPLATE, Prompt.CREATE],
  }
  return made[kind] ?? [Profile.IMPORT, Application.ADD_FILES]
}
