import { ConstPath } from '@/constants/ConstPath'
import { readMapSidecar } from '@/store/mapSidecar'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { type MyDataItem, type MyDataType, titleOf, types } from './MyData'

/** The saved maps that use datasources or symbol libraries. One whose notes are damaged can't be asked. */
export async function getRelatedMaps(
  userName: string | undefined,
  type: MyDataType,
  items: readonly MyDataItem[],
): Promise<string[]> {
  if ((type !== types.data && type !== types.symbol) || items.length === 0) return []
  const folder = await FileTools.appendingHomeDirectory(accountFolder(userName) + ConstPath.RelativePath.Map)
  const sidecars = await FileTools.getPathListByFilter(folder, { extension: 'exp', type: 'file' })
  const paths = items.map(({ path = '' }) =>
    type === types.symbol ? path.replace(/(?<=[^/])\.[^./]*$/, '') : path,
  )
  const isUsed = (relative: string) => paths.includes(ConstPath.UserPath + relative)
  const names: string[] = []
  for (const sidecar of sidecars) {
    const { Datasources = [], Resources } = await readMapSidecar(sidecar.path)
    const used = type === types.data ? Datasources.map(({ Server }) => Server) : [Resources ?? '']
    if (used.some(isUsed)) names.push(titleOf(sidecar))
  }
  return names
}
