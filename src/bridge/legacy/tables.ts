import { analysis } from './tables/analysis'
import { data } from './tables/data'
import { geometry } from './tables/geometry'
import { map } from './tables/map'
import { themes } from './tables/themes'
import { values } from './tables/values'

/** Every class of the older object interface: a base stands before what is derived from it. */
export const tables = { ...geometry, ...data, ...map, ...values, ...themes, ...analysis }
