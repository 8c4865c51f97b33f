/*
 * Arabic labels for the settings of maps and scenes: gestures, legend, extent, scale and view.
 * BOUNDS_SETTING is worded as the extent, FOV is written out as field of view.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Setting: LanguagePack['Map_Setting'] = {
  BASIC_SETTING: 'الإعدادات الأساسية',
  ROTATION_GESTURE: 'إيماءة التدوير',
  PITCH_GESTURE: 'إيماءة الإمالة',
  THEME_LEGEND: 'مفتاح الخريطة الموضوعية',
  EFFECT_SETTINGS: 'إعدادات التأثيرات',
  ANTI_ALIASING_MAP: 'تنعيم حواف الخريطة',
  SHOW_OVERLAYS: 'إظهار الكائنات المتداخلة',
  BOUNDS_SETTING: 'إعدادات الامتداد',
  FIX_SCALE: 'مقياس ثابت',
  SCENE_NAME: 'اسم المشهد',
  FOV: 'مجال الرؤية',
  SCENE_OPERATION_STATUS: 'حالة التشغيل في المشهد',
  VIEW_MODE: 'وضع العرض',
  SPHERICAL: 'كروي',
  REAL_TIME_SYNC: 'المزامنة الفورية',
}
