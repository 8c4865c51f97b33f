/**
 * Code 1 stands for coordinates in longitude and latitude.
 */
export const PrjCoordSysType = { PCS_EARTH_LONGITUDE_LATITUDE: 1 } as const
