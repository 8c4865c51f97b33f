import { ConstPath } from '@/constants/ConstPath'
import { accountFolder } from './accountFolder'
import { FileTools } from './FileTools'
import { GLOBAL } from './GLOBAL'

/** The workspace that an account begins with; the guest's as long as it has none of its own. */
export async function defaultWorkspace(userName?: string): Promise<string> {
  const { CN, EN } = ConstPath.RelativeFilePath.Workspace
  const file = GLOBAL.language === 'CN' ? CN : EN
  const own = accountFolder(userName) + file
  const isThere = await FileTools.fileIsExistInHomeDirectory(own)
  return FileTools.appendingHomeDirectory(isThere ? own : accountFolder() + file)
}
