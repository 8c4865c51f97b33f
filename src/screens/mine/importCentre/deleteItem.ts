import { belongsTo } from '@/platform/files/belongsTo'
import { isInside, lastName, parentFolder } from '@/platform/files/path'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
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
  if (fileType !== 'plotting') {
    await deleteNotes(item)
    await deleteParts(directory)
  }
  const folder = fileType === 'plotting' ? parentFolder(directory) : directory
  const isLeft = folder !== root && (await FileTools.fileIsExist(folder))
  if (isLeft && (await FileTools.getPathList(folder)).length === 0) await FileTools.deleteFile(folder)
  return true
}

/** What packages have beside their data, such as photos, goes with the last of them: no list shows it either. */
async function deleteParts(directory: string): Promise<void> {
  const parts = (await FileTools.getPathListByFilter(directory, { type: 'Directory' })).filter(({ name }) =>
    name.startsWith('~['),
  )
  if (parts.length === 0) return
  const left = await DataImportUtils.getExternalData(directory)
  if (left.some((other) => other.directory === directory)) return
  for (const { path } of parts) await FileTools.deleteFile(path)
}

/** What only says more about the deleted file: no list shows it, so nobody else could delete it. */
async function deleteNotes({ directory, fileName }: ExternalDataItem): Promise<void> {
  const notes = (await FileTools.getPathListByFilter(directory, { type: 'file' })).filter(({ name }) =>
    belongsTo(name, fileName),
  )
  if (notes.length === 0) return
  const others = (await DataImportUtils.getExternalData(directory)).flatMap(
    ({ filePath, relatedFiles = [] }) => [filePath, ...relatedFiles],
  )
  for (const { name, path } of notes)
    if (!others.some((other) => belongsTo(name, lastName(other)))) await FileTools.deleteFile(path)
}
