import { analysis } from './tables/analysis'
import { charts } from './tables/charts'
import { collecting } from './tables/collecting'
import { data } from './tables/data'
import { features } from './tables/features'
import { geometry } from './tables/geometry'
import { map } from './tables/map'
import { scene } from './tables/scene'
import { services } from './tables/services'
import { supplies } from './tables/supplies'
import { symbols } from './tables/symbols'
import { texts } from './tables/texts'
import { themes } from './tables/themes'
import { values } from './tables/values'

/** Every class of the older object interface: a base stands before what is derived from it. */
export const tables = {
  ...geometry,
  ...data,
  ...map,
  ...values,
  ...themes,
  ...features,
  ...symbols,
  ...texts,
  ...services,
  ...collecting,
  ...supplies,
  ...scene,
  ...analysis,
  ...charts,
}
