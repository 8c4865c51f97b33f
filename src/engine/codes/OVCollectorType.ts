/**
 * Ways to collect: what is collected, and whether its positions come from the device or from a finger, one by
 * one or as a whole path. They serve as tool types too, so none of them is 0; −1 means none.
 */
export const OVCollectorType = {
  POINT_GPS: 1,
  POINT_HAND: 2,
  LINE_GPS_POINT: 3,
  LINE_GPS_PATH: 4,
  LINE_HAND_POINT: 5,
  LINE_HAND_PATH: 6,
  REGION_GPS_POINT: 7,
  REGION_GPS_PATH: 8,
  REGION_HAND_POINT: 9,
  REGION_HAND_PATH: 10,
} as const

export type CollectorMode = (typeof OVCollectorType)[keyof typeof OVCollectorType]
