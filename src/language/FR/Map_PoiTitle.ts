/*
 * Titles kinds of places in French. FOOD reads "Restaurant", the kind of place rather than a word
 * for food.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_PoiTitle: LanguagePack['Map_PoiTitle'] = {
  FOOD: 'Restaurant',
  SCENE: 'Site touristique',
  BANK: 'Banque',
  SUPERMARKET: 'Supermarché',
  HOTEL: 'Hôtel',
  TOILET: 'Toilettes',
  BUS_STOP: 'Arrêt de bus',
  PARKING_LOT: 'Parking',
  HOSPITAL: 'Hôpital',
  GAS_STATION: 'Station-service',
  MARKET: 'Centre commercial',
  SUBWAY: 'Métro',
}
