import { DatasetType } from '@/bridge/EngineBridge'

/** Whether a kind of dataset holds values cell by cell: measured ones, or heights. */
export const isGrid = (type?: number | string): boolean =>
  type === DatasetType.GRID || type === DatasetType.DEM
