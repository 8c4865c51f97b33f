import { data } from './tables/data'
import { geometry } from './tables/geometry'
import { map } from './tables/map'

/** Every class of the older object interface: a base stands before what is derived from it. */
export const tables = { ...geometry, ...data, ...map }
