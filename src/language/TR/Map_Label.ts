/*
 * Labels the parts of a map or scene in Turkish, SETTING in the plural.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Label: LanguagePack['Map_Label'] = {
  MAP: 'Harita',
  LAYER: 'Katman',
  ATTRIBUTE: 'Öznitelik',
  SETTING: 'Ayarlar',
  SCENE: 'Sahne',
  NAME: 'Ad',
  ARMAP: 'Canlı Görünüm',
}
