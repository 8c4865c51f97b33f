/** Names under which the services in the camera's picture raise their events. Two services share one of them. */
export const ArEvent = {
  HEIGHT: 'onCurrentHeightChanged',
  DISTANCE: 'onCurrentLengthChanged',
  TOTAL_LENGTH: 'onTotalLengthChanged',
  TOTAL_AREA: 'onTotalAreaChanged',
  TO_LAST: 'onCurrentToLastPntDstChanged',
  SEARCHING: 'onSearchingSurfaces',
  FOUND: 'onSearchingSurfacesSucceed',
} as const
