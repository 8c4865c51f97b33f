import { isInside, parentFolder } from '@/platform/files/path'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { FileTools } from '@/utils/FileTools'

/**
 * Deletes what an item consists of. Only files below the listed folder are its own: a workspace may name others. False
 * when something could not be deleted.
 */
export async function deleteItem(item: ExternalDataItem, root: string): Promise<boolean> {
  const { directory, filePath, fileType, relatedFiles = [] } = item
  const paths = fileType === 'plotting' ? [directory] : [filePath, ...relatedFiles]
  for (const path of paths.filter((each) => isInside(each, root)))
    if ((await FileTools.fileIsExist(path)) && !(await FileTools.deleteFile(path))) return false
  const folder = fileType === 'plotting' ? parentFolder(directory) : directory
  const isLeft = folder !== root && (await FileTools.fileIsExist(folder))
  if (isLeft && (await FileTools.getPathList(folder)).length === 0) await FileTools.deleteFile(folder)
  return true
}
