/*
 * Arabic labels for the parts of an open map; LAYER is worded in the plural.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Label: LanguagePack['Map_Label'] = {
  MAP: 'الخريطة',
  LAYER: 'الطبقات',
  ATTRIBUTE: 'السمات',
  SETTING: 'الإعدادات',
  SCENE: 'المشهد',
  NAME: 'الاسم',
  ARMAP: 'المشهد الحي',
}
