/**
 * Adjustments of a whole map's colours: the middle letter names lines (L), fills (F), borders (B) or texts and
 * marks (T), the last one brightness (B), hue (H) or saturation (S).
 */
export const FixColorMode = {
  FCM_LB: 1,
  FCM_LH: 2,
  FCM_LS: 3,
  FCM_FB: 4,
  FCM_FH: 5,
  FCM_FS: 6,
  FCM_BB: 7,
  FCM_BH: 8,
  FCM_BS: 9,
  FCM_TB: 10,
  FCM_TH: 11,
  FCM_TS: 12,
} as const
