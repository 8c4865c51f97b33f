import { isMeant } from '@/components/isMeant'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { isOnHomeScreen } from '@/platform/isOnHomeScreen'
import { platform } from '@/platform/platform'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { FileTools } from '@/utils/FileTools'

const records = browserKeyValueStore('state')
const told = 'told of the home screen'

/**
 * The browsers of iPhones and iPads delete what a page keeps once nobody has opened it for a week. On the home screen it is
 * safe, but begins with nothing, so the user hears of it before the first work. Answers whether to go on here.
 */
export async function staysInBrowser(): Promise<boolean> {
  if (platform.os !== 'ios' || isOnHomeScreen()) return true
  if (await records.get(told).catch(() => false)) return true
  const { ON_HOME_SCREEN, EXPORT_FIRST, CONTINUE_HERE } = words().Application
  const text = (await hasWork().catch(() => true)) ? `${ON_HOME_SCREEN}\n${EXPORT_FIRST}` : ON_HOME_SCREEN
  const answer = await isMeant(text, CONTINUE_HERE, words().Prompt.CANCEL)
  await records.set(told, true).catch((error) => console.warn(String(error)))
  return answer
}

/** All that anybody collects lies in such files. New accounts have some with their templates. */
async function hasWork(): Promise<boolean> {
  const data = await FileTools.getPathListByFilterDeep(ConstPath.UserPath, 'pqb')
  return data.some(({ path }) => !path.includes(ConstPath.RelativePath.Template))
}
