/*
 * Supplies the Arabic texts for managing collection templates, their elements and their node
 * trees. The type takes its keys from the English section, so a missing or misspelt key doesn't
 * compile.
 */
import type { LanguagePack } from '../LanguagePack'

export const Template: LanguagePack['Template'] = {
  COLLECTION_TEMPLATE_MANAGEMENT: 'إدارة القوالب',
  COLLECTION_TEMPLATE_CREATE: 'إنشاء قالب',
  COLLECTION_TEMPLATE_NAME: 'اسم القالب',
  ELEMENT_SETTINGS: 'إعدادات العنصر',
  ELEMENT_STORAGE: 'تخزين العنصر',
  ATTRIBUTE_SETTINGS: 'إعدادات السمات',
  CURRENT_TEMPLATE: 'القالب الحالي',
  DEFAULT_TEMPLATE: 'القالب الافتراضي',
  ELEMENT_NAME: 'اسم العنصر',
  ELEMENT_CODE: 'كود العنصر',
  CREATE_ROOT_NODE: 'إنشاء عقدة جذرية',
  CREATE_CHILD_NODE: 'إنشاء عقدة فرعية',
  INSERT_NODE: 'إدراج عقدة',
  TEMPLATE_ERROR: 'لا يمكن استخدام القالب قبل حفظ الخريطة',
}
