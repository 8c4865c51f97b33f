/** Kinds of dataset. Callers and stored files compare these as plain numbers. */
export const DatasetType = {
  TABULAR: 0,
  POINT: 1,
  LINE: 3,
  Network: 4,
  REGION: 5,
  TEXT: 7,
  Text: 7,
  IMAGE: 81,
  GRID: 83,
  DEM: 84,
  WMS: 86,
  WCS: 87,
  MBImage: 88,
  POINT3D: 101,
  PointZ: 102,
  LINE3D: 103,
  LineZ: 104,
  REGION3D: 105,
  RegionZ: 106,
  CAD: 149,
  WFS: 151,
  NETWORK3D: 205,
  NdfVector: 500,
} as const

export type DatasetKind = (typeof DatasetType)[keyof typeof DatasetType]
