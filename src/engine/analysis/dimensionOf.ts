import { DatasetType } from '../codes/DatasetType'
import type { Table } from '../data/Table'

/** Points, lines and regions, by what the data file calls them. */
const kinds = [/POINT$/, /LINESTRING$|CURVE$/, /POLYGON$|SURFACE$/]

/** Of a dataset's shapes: 0 points, 1 lines, 2 regions, −1 anything else. */
export const dimensionOf = ({ kind, shape }: Table): number =>
  kind === DatasetType.TEXT ? -1 : kinds.findIndex((name) => name.test(shape))

/** Whether there can be shapes of this dimension: drawings hold every kind. */
export const canHold = (table: Table, dimension: number): boolean =>
  table.kind === DatasetType.CAD || dimensionOf(table) === dimension
