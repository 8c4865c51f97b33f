/**
 * Titles places in English; SUPERMARKET reads "Market" and MARKET reads "Mall", so go by key.
 */
export const Map_PoiTitle = {
  FOOD: 'Food',
  SCENE: 'Scenic',
  BANK: 'Bank',
  SUPERMARKET: 'Market',
  HOTEL: 'Hotel',
  TOILET: 'Toilet',
  BUS_STOP: 'Bus',
  PARKING_LOT: 'Park',
  HOSPITAL: 'Hospital',
  GAS_STATION: 'Gas station',
  MARKET: 'Mall',
  SUBWAY: 'Subway',
}
