/*
 * Titles kinds of places in Turkish. MARKET reads "AVM", the usual Turkish abbreviation for a
 * shopping centre.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_PoiTitle: LanguagePack['Map_PoiTitle'] = {
  FOOD: 'Restoran',
  SCENE: 'Turistik Yer',
  BANK: 'Banka',
  SUPERMARKET: 'Süpermarket',
  HOTEL: 'Otel',
  TOILET: 'Tuvalet',
  BUS_STOP: 'Otobüs Durağı',
  PARKING_LOT: 'Otopark',
  HOSPITAL: 'Hastane',
  GAS_STATION: 'Benzinlik',
  MARKET: 'AVM',
  SUBWAY: 'Metro',
}
