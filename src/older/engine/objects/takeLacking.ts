import { DataError } from '@/engine/data/DataError'
import type { DataService, DatasetRef, Feature, FeatureChange } from '@/engine/data/types'
import { millimetre } from '@/engine/geometry/millimetre'
import type { CoordinateSystem } from '@/engine/geometry/types'
import type { Remote } from '@/platform/worker/channel'
import { laidIn } from '../laidIn'
import { takeIn } from './intoPrepared'
import { RecordWalk } from './RecordWalk'

type Data = Remote<DataService>

/** So many objects are in memory at a time. */
const atOnce = 1000

/**
 * Takes over the objects of a copy that a dataset lacks, and spoils the copy. What the dataset holds stays as it is:
 * somebody may have worked on it. An object is there already when one of the same shape has its number or its values.
 */
export async function takeLacking(data: Data, into: DatasetRef, copy: DatasetRef): Promise<void> {
  const [here, there] = [await data.dataset(into), await data.dataset(copy)]
  if (here.type !== there.type)
    throw new DataError('WrongKind', `${into.dataset} can't take what ${copy.dataset} holds`)
  const crs = here.count ? here.crs : there.crs
  const signsOf = signs(crs)
  const known = new Set<string>()
  for await (const feature of featuresOf(data, into)) for (const sign of signsOf(feature)) known.add(sign)

  const changes: FeatureChange[] = []
  for await (const before of featuresOf(data, copy)) {
    const geometry = before.geometry && laidIn(before.geometry, there.crs, crs)
    const after = { ...before, geometry }
    const isKnown = signsOf(after).some((sign) => known.has(sign))
    if (isKnown || geometry !== before.geometry)
      changes.push({ dataset: copy.dataset, id: before.id, before, after: isKnown ? null : after })
  }
  await data.apply(copy.path, changes)
  if (!here.count) await data.setSystem(into, crs)
  await takeIn(data, into, copy)
}

async function* featuresOf(data: Data, ref: DatasetRef): AsyncGenerator<Feature> {
  const ids = await new RecordWalk(data, ref).ids()
  for (let n = 0; n < ids.length; n += atOnce) yield* await data.features(ref, ids.slice(n, n + atOnce))
}

/**
 * Tells by what an object is known again: its shape together with its number or its values. Without a shape, its number
 * alone says too little. Positions count to the millimetre, as they may have come by way of another system.
 */
function signs(crs: CoordinateSystem): (feature: Feature) => string[] {
  const unit = millimetre(crs)
  const whole = (_: string, part: unknown) => (typeof part === 'number' ? Math.round(part / unit) : part)
  /** Each shape is long and kept once. */
  const shapes = new Map<string, number>()
  return ({ id, geometry, text, values }) => {
    const shape = JSON.stringify([geometry, text], whole)
    const place = shapes.get(shape) ?? shapes.size
    shapes.set(shape, place)
    const given = Object.entries(values).filter(([, value]) => value !== null)
    const named = given.map(([name, value]) => [name.toLowerCase(), String(value)]).sort()
    const sign = `${place} ${JSON.stringify(named)}`
    return geometry ? [sign, `${place} ${id}`] : [sign]
  }
}
