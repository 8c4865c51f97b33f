/*
 * Supplies Turkish texts for creating templates and editing their elements, attributes and nodes.
 * CREATE_CHILD_NODE speaks of a node below and INSERT_NODE of one put in between, so the two
 * actions stay distinct.
 */
import type { LanguagePack } from '../LanguagePack'

export const Template: LanguagePack['Template'] = {
  COLLECTION_TEMPLATE_MANAGEMENT: 'Şablon Yönetimi',
  COLLECTION_TEMPLATE_CREATE: 'Şablon Oluştur',
  COLLECTION_TEMPLATE_NAME: 'Şablon Adı',
  ELEMENT_SETTINGS: 'Öğe Ayarları',
  ELEMENT_STORAGE: 'Öğe Depolama',
  ATTRIBUTE_SETTINGS: 'Öznitelik Ayarları',
  CURRENT_TEMPLATE: 'Geçerli Şablon',
  DEFAULT_TEMPLATE: 'Varsayılan Şablon',
  ELEMENT_NAME: 'Öğe Adı',
  ELEMENT_CODE: 'Öğe Kodu',
  CREATE_ROOT_NODE: 'Kök Düğüm Oluştur',
  CREATE_CHILD_NODE: 'Alt Düğüm Oluştur',
  INSERT_NODE: 'Araya Düğüm Ekle',
  TEMPLATE_ERROR: 'Harita kaydedilmeden şablon kullanılamaz',
}
