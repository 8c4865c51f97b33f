/*
 * Arabic names for kinds of places nearby; SCENE is a sight for tourists here, not a 3D scene.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_PoiTitle: LanguagePack['Map_PoiTitle'] = {
  FOOD: 'مطعم',
  SCENE: 'معلم سياحي',
  BANK: 'بنك',
  SUPERMARKET: 'سوبرماركت',
  HOTEL: 'فندق',
  TOILET: 'دورة مياه',
  BUS_STOP: 'محطة حافلات',
  PARKING_LOT: 'موقف سيارات',
  HOSPITAL: 'مستشفى',
  GAS_STATION: 'محطة وقود',
  MARKET: 'مركز تسوق',
  SUBWAY: 'مترو',
}
