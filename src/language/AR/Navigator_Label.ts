/*
 * Arabic labels for the main navigation and its corner entries; FRIENDS is worded as contacts.
 */
import type { LanguagePack } from '../LanguagePack'

export const Navigator_Label: LanguagePack['Navigator_Label'] = {
  HOME: 'الرئيسية',
  FRIENDS: 'جهات الإتصال',
  EXPLORE: 'يستكشف',
  PROFILE: 'ملف شخصى',
  LEFT_TOP_LOG: 'تسجيل الدخول',
  LEFT_TOP_REG: 'التسجيل',
  RIGHT_TOP_SETTING: 'إعدادات',
  RIGHT_TOP_EXIT: 'خروج',
}
