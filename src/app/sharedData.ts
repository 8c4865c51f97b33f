import { ConstPath } from '@/constants/ConstPath'
import { FileTools } from '@/utils/FileTools'
import { importWorkspace } from './importWorkspace'

/** Takes what another application has shared into the current account. False when nothing of it could be used. */
export async function importSharedData(): Promise<boolean> {
  const folder = await FileTools.appendingHomeDirectory(ConstPath.Import)
  const archive = `${folder}/import.zip`
  if (await FileTools.fileIsExist(archive)) await FileTools.unZipFile(archive, folder)
  let isImported = false
  for (const { filePath } of await FileTools.getFilterFiles(folder)) {
    const { scenes, maps } = await importWorkspace(filePath).catch((error) => {
      console.warn(`${filePath} can't be imported: ${error}`)
      return { scenes: false, maps: [] }
    })
    isImported ||= scenes || maps.length > 0
  }
  await dropSharedData()
  return isImported
}

export async function dropSharedData(): Promise<void> {
  await FileTools.deleteFile(await FileTools.appendingHomeDirectory(ConstPath.Import))
}
