/** Kinds of datasource. Stored files, servers and callers know them by these numbers. */
export const EngineType = {
  OGC: 23,
  PQB: 219,
  OrvaneCloud: 224,
  GoogleMaps: 223,
  Rest: 225,
  MapWorldMaps: 226,
  BaiDu: 227,
  BingMaps: 230,
  OpenStreetMaps: 228,
  OpenGLCache: 305,
} as const

export type EngineType = (typeof EngineType)[keyof typeof EngineType]
