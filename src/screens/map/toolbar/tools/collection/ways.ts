import { DatasetType, OVCollectorType } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'

/** What is collected, and what follows from it. */
export const kinds = {
  point: {
    list: ConstToolType.MAP_COLLECTION_POINT,
    dataset: DatasetType.POINT,
    symbol: 'marker',
    style: 'MarkerStyle',
  },
  line: {
    list: ConstToolType.MAP_COLLECTION_LINE,
    dataset: DatasetType.LINE,
    symbol: 'line',
    style: 'LineStyle',
  },
  region: {
    list: ConstToolType.MAP_COLLECTION_REGION,
    dataset: DatasetType.REGION,
    symbol: 'fill',
    style: 'FillStyle',
  },
} as const

export type Kind = keyof typeof kinds

/** By the device's position, one after another or as a track, or by a finger, in taps or strokes. */
export type Method = 'gpsPoint' | 'gpsPath' | 'pointDraw' | 'freeDraw'

export interface Way {
  mode: number
  kind: Kind
  method: Method
}

/** The ten ways to collect, in the order in which they are offered. */
export const ways: readonly Way[] = [
  { mode: OVCollectorType.POINT_GPS, kind: 'point', method: 'gpsPoint' },
  { mode: OVCollectorType.POINT_HAND, kind: 'point', method: 'pointDraw' },
  { mode: OVCollectorType.LINE_GPS_POINT, kind: 'line', method: 'gpsPoint' },
  { mode: OVCollectorType.LINE_GPS_PATH, kind: 'line', method: 'gpsPath' },
  { mode: OVCollectorType.LINE_HAND_POINT, kind: 'line', method: 'pointDraw' },
  { mode: OVCollectorType.LINE_HAND_PATH, kind: 'line', method: 'freeDraw' },
  { mode: OVCollectorType.REGION_GPS_POINT, kind: 'region', method: 'gpsPoint' },
  { mode: OVCollectorType.REGION_GPS_PATH, kind: 'region', method: 'gpsPath' },
  { mode: OVCollectorType.REGION_HAND_POINT, kind: 'region', method: 'pointDraw' },
  { mode: OVCollectorType.REGION_HAND_PATH, kind: 'region', method: 'freeDraw' },
]

export const wayOf = (mode: unknown): Way | undefined => ways.find((way) => way.mode === mode)

export const isTrack = (mode: unknown): boolean => wayOf(mode)?.method === 'gpsPath'
