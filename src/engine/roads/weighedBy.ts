import type { Remote } from '@/platform/worker/channel'
import { DataError } from '../data/DataError'
import type { DataService, DatasetRef } from '../data/types'
import type { RoadNetwork } from './RoadNetwork'
import { weightField } from './weightField'

/** What callers call the weight that a network is opened with. */
const usual = 'length'

/** The same network with the weights of another field of its dataset. */
export async function weighedBy(
  network: RoadNetwork,
  data: Remote<DataService>,
  ref: DatasetRef,
  name: string = usual,
): Promise<RoadNetwork> {
  if ([usual, weightField.toLowerCase()].includes(name.toLowerCase())) return network
  const [keys, values] = await Promise.all([data.column(ref, 'OvID'), data.column(ref, name)])
  if (values.texts || values.numbers.every(Number.isNaN))
    throw new DataError('WrongKind', `"${name}" holds no weights`)
  const weights = new Map(Array.from(keys.numbers, (key, place) => [key, values.numbers[place]!]))
  return network.weighed((object) => weights.get(object))
}
