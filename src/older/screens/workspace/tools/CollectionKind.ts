import { DatasetType, OVCollectorType } from '@/bridge/EngineBridge'

/** What is collected, and how. `POINT` leaves both to the layer that is edited. */
export const CollectionKind = { POINT: 0, ...OVCollectorType } as const

const shapes = ['POINT', 'LINE', 'REGION'] as const
const shapeOf = (kind: number) => {
  const name = Object.entries(OVCollectorType).find(([, value]) => value === kind)?.[0] ?? ''
  return shapes.find((shape) => name.startsWith(shape)) ?? 'POINT'
}

/** How objects of a kind of dataset are collected where nobody has said it. */
export const usualKind = (type?: number): number => {
  if (type === DatasetType.LINE) return OVCollectorType.LINE_HAND_POINT
  return type === DatasetType.REGION ? OVCollectorType.REGION_HAND_POINT : OVCollectorType.POINT_HAND
}

/** The same kind of object, collected in another way. */
export function kindFor(kind: number, way: 'GPS_PATH' | 'HAND_PATH' | 'HAND_POINT'): number {
  const shape = shapeOf(kind)
  if (shape !== 'POINT') return OVCollectorType[`${shape}_${way}`]
  return way === 'GPS_PATH' ? OVCollectorType.POINT_GPS : OVCollectorType.POINT_HAND
}

/** Takes positions by itself, as somebody walks. */
export const isTrack = (kind: number): boolean =>
  kind === OVCollectorType.LINE_GPS_PATH || kind === OVCollectorType.REGION_GPS_PATH
