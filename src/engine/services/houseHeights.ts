import { FieldType } from '../codes/FieldType'
import type { Field } from '../data/types'

/** How high the houses of a dataset stand: metres, or a field of them. */
export interface HouseHeight {
  height: string | number
  /** The field counts floors, each as high as this. */
  floorHeight?: number
}

const { BYTE, INT16, INT32, INT64, SINGLE, DOUBLE } = FieldType
const numbers: readonly number[] = [BYTE, INT16, INT32, INT64, SINGLE, DOUBLE]

const tellsHeight = /height|höhe|hoehe|hauteur|yükseklik|yukseklik|高|ارتفاع/i
const tellsFloors = /floor|storey|stories|level|étage|etage|geschoss|^kat|层|階|طابق|طوابق/i
const [usualFloor, usualHouse] = [3, 10]

/** All that the fields offer, and a usual height. The likeliest comes first. */
export function houseHeights(fields: readonly Field[]): HouseHeight[] {
  const own = fields.filter(({ type, system }) => !system && numbers.includes(type))
  const isCalled = (name: RegExp) => (field: Field) => name.test(field.name) || name.test(field.caption)
  const heights = own.filter(isCalled(tellsHeight))
  const floors = own.filter((field) => !heights.includes(field) && isCalled(tellsFloors)(field))
  const others = own.filter((field) => !heights.includes(field) && !floors.includes(field))
  return [
    ...heights.map(({ name }) => ({ height: name })),
    ...floors.map(({ name }) => ({ height: name, floorHeight: usualFloor })),
    { height: usualHouse },
    ...others.map(({ name }) => ({ height: name })),
  ]
}
