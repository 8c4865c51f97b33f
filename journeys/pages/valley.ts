import { DatasetType, OMap } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { wgs84 } from '../../src/engine/geometry/crs'
import { files } from '../../src/platform/files/files'
import { accountFolder } from '../../src/utils/accountFolder'

const path = (account: string) => `${accountFolder(account)}Data/Datasource/Valley.pqb`

export interface Friend {
  id: string
  name: string
}

const valley = {
  /** Whom the list of an account holds from now on. */
  async befriend(account: string, friends: readonly Friend[]): Promise<void> {
    const userInfo = friends.map(({ id, name }) => ({ id, name, markName: name, info: { isFriend: 1 } }))
    const list = { rev: 1, userInfo, groupInfo: [] }
    await files.write(`${accountFolder(account)}Data/Temp/friend.list`, new Blob([JSON.stringify(list)]))
  },
  /** The map "Survey" with the layer "Wells", one of which is there, as each crew has a copy of it. */
  async make(account: string): Promise<void> {
    const session = await engine()
    session.setAccount(accountFolder(account))
    await session.data.createDatasource(path(account))
    await session.openDatasource('Valley', path(account))
    const well = { geometry: { type: 'Point' as const, coordinates: [116.39, 39.9] }, values: {} }
    const spec = { name: 'Wells', type: DatasetType.POINT, crs: wgs84 }
    await session.data.createDataset(path(account), spec, [well])
    await OMap.addLayers(['Wells'], 'Valley')
    await OMap.saveMapName('Survey')
    await session.closeDatasource('Valley')
  },
  /** Where the wells of an account lie, and who has drawn them. */
  async wells(account: string): Promise<{ place: number[]; owner: unknown }[]> {
    const { data } = await engine()
    const ref = { path: path(account), dataset: 'Wells' }
    await data.openDatasource(ref.path)
    const { rows } = await data.records(ref, { page: 0, size: 100 })
    const ids = rows.map(([id]) => Number(id))
    return (await data.features(ref, ids)).map(({ geometry, values }) => ({
      place: geometry!.coordinates as number[],
      owner: values.userID,
    }))
  },
}
export type Valley = typeof valley
Object.assign(window, { valley })
