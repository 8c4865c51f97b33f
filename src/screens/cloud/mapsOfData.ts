import type { OnlineMapInfo } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { http } from '@/platform/http'

/** In the user's words: why there is no map to show. */
export class NoMaps extends Error {}

/** The maps that have been published of a data item, whose record lies at `address`. */
export async function mapsOfData(address: string): Promise<OnlineMapInfo[]> {
  const { Application } = words()
  const { dataItemServices } = (await read(address)) as {
    dataItemServices?: { serviceType: string; address?: string }[]
  }
  if (!dataItemServices) throw new NoMaps(Application.ITEM_UNSEEN)
  const service = dataItemServices.find(({ serviceType }) => serviceType === 'RESTMAP')?.address
  if (!service) throw new NoMaps(Application.NOT_PUBLISHED)
  const maps = (await read(`${service}/maps.json`)) as
    | { name: string; path: string }[]
    | { errorMsg?: string }
    | null
  if (!Array.isArray(maps)) throw new NoMaps(Application.SERVICE_UNSEEN)
  if (maps.length === 0) throw new NoMaps(Application.SERVICE_WITHOUT_MAP)
  return maps.map(({ name, path }) => ({
    ...{ mapTitle: name, mapUrl: path, mapThumbnail: `${path}/entireImage.png?` },
  }))
}

/** A refusal is told in the answer, too. */
const read = async (address: string): Promise<unknown> =>
  (await http.send(address, { withSession: true })).json()
