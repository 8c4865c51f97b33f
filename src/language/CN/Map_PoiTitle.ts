/*
 * Titles kinds of places in Chinese; SUPERMARKET and MARKET stay apart as supermarket and shopping
 * mall.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_PoiTitle: LanguagePack['Map_PoiTitle'] = {
  FOOD: '美食',
  SCENE: '景点',
  BANK: '银行',
  SUPERMARKET: '超市',
  HOTEL: '酒店',
  TOILET: '厕所',
  BUS_STOP: '公交站',
  PARKING_LOT: '停车场',
  HOSPITAL: '医院',
  GAS_STATION: '加油站',
  MARKET: '商场',
  SUBWAY: '地铁',
}
