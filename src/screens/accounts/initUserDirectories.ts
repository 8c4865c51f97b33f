import { words } from '@/language'
import { FileTools } from '@/utils/FileTools'
import { makeAccountFolders } from '@/utils/makeAccountFolders'
import { Toast } from '@/utils/toast'

/** Gives an account its folders and the data that everybody begins with, where they are missing. Says what can't be had. */
export async function initUserDirectories(userName: string): Promise<void> {
  const missing = await prepare(userName)
  if (missing) Toast.show(`${words().Application.STARTED_WITHOUT}\n${missing}`)
}

async function prepare(userName: string): Promise<string | undefined> {
  const { FOLDERS, DEFAULT_DATA } = words().Application
  if (!(await makeAccountFolders(userName))) return FOLDERS
  if (!(await FileTools.initUserDefaultData(userName))) return DEFAULT_DATA
  // Only plotting needs them, and they are many.
  void FileTools.initPlotLibraries(userName)
  return undefined
}
