import { ConstPath } from '@/constants/ConstPath'
import { lastName } from '@/platform/files/path'
import { type MapSidecar, mapSidecars } from '@/utils/mapSidecar'
import { type MyDataItem, type MyDataType, titleOf, types } from './MyData'

/** Which files a map uses of a kind, below the folder of all accounts. */
const used: Partial<Record<MyDataType, (map: Partial<MapSidecar>) => (string | undefined)[]>> = {
  [types.data]: ({ Datasources = [] }) => Datasources.map(({ Server }) => Server),
  [types.symbol]: ({ Resources }) => [Resources],
  [types.template]: ({ Template }) => [Template],
}

/** The saved maps that use datasources, symbol libraries or templates. One whose notes are damaged can't be asked. */
export async function getRelatedMaps(
  userName: string | undefined,
  type: MyDataType,
  items: readonly MyDataItem[],
): Promise<string[]> {
  const usedBy = used[type]
  if (!usedBy || items.length === 0) return []
  const paths = items.map(({ path = '' }) =>
    type === types.symbol ? path.replace(/(?<=[^/])\.[^./]*$/, '') : path,
  )
  const maps = [...(await mapSidecars(userName))]
  return maps
    .filter(([, map]) => usedBy(map).some((each) => each && paths.includes(ConstPath.UserPath + each)))
    .map(([path]) => titleOf({ name: lastName(path) }))
}
