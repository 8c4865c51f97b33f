import { type CollectorMode, OVCollectorType } from '../codes/OVCollectorType'
import type { DrawnKind } from '../edit/drawing'

export interface Mode {
  kind: DrawnKind
  /** Where positions come from: the device, single taps, or the finger's path. */
  by: 'position' | 'tap' | 'stroke'
  /** Positions come by themselves while somebody walks; nobody asks for each. */
  isTrack?: true
}

export const modes: Readonly<Record<CollectorMode, Mode>> = {
  [OVCollectorType.POINT_GPS]: { kind: 'point', by: 'position' },
  [OVCollectorType.POINT_HAND]: { kind: 'point', by: 'tap' },
  [OVCollectorType.LINE_GPS_POINT]: { kind: 'line', by: 'position' },
  [OVCollectorType.LINE_GPS_PATH]: { kind: 'line', by: 'position', isTrack: true },
  [OVCollectorType.LINE_HAND_POINT]: { kind: 'line', by: 'tap' },
  [OVCollectorType.LINE_HAND_PATH]: { kind: 'line', by: 'stroke' },
  [OVCollectorType.REGION_GPS_POINT]: { kind: 'region', by: 'position' },
  [OVCollectorType.REGION_GPS_PATH]: { kind: 'region', by: 'position', isTrack: true },
  [OVCollectorType.REGION_HAND_POINT]: { kind: 'region', by: 'tap' },
  [OVCollectorType.REGION_HAND_PATH]: { kind: 'region', by: 'stroke' },
}
