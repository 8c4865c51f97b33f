/*
 * Arabic titles of the map modules. MAP_COLLECTION is worded as land surveying, MAP_PLOTTING as
 * the plotting of points.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Module: LanguagePack['Map_Module'] = {
  MAP_EDIT: 'رسم الخرائط',
  MAP_3D: 'مشهد',
  MAP_AR: 'جمع AR',
  MAP_AR_ANALYSIS: 'تحليل AR',
  MAP_AR_MAPPING: 'رسم خرائط AR',
  MAP_NAVIGATION: 'ملاحى',
  MAP_THEME: 'خريطة موضوعية',
  MAP_COLLECTION: 'مسح الأراضى',
  MAP_PLOTTING: 'توقيع النقاط',
  MAP_ANALYST: 'تحليل البيانات',
  APPLET_ADD: 'إضافة تطبيق مصغر',
}
