/*
 * Titles kinds of places in Japanese; SUPERMARKET and MARKET stay apart as supermarket and
 * shopping mall.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_PoiTitle: LanguagePack['Map_PoiTitle'] = {
  FOOD: '飲食店',
  SCENE: '観光地',
  BANK: '銀行',
  SUPERMARKET: 'スーパー',
  HOTEL: 'ホテル',
  TOILET: 'トイレ',
  BUS_STOP: 'バス停',
  PARKING_LOT: '駐車場',
  HOSPITAL: '病院',
  GAS_STATION: 'ガソリンスタンド',
  MARKET: 'ショッピングモール',
  SUBWAY: '地下鉄',
}
