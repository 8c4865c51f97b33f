/*
 * Labels navigation and account entries in Turkish; the language test expects HOME to read
 * "Anasayfa".
 */
import type { LanguagePack } from '../LanguagePack'

export const Navigator_Label: LanguagePack['Navigator_Label'] = {
  HOME: 'Anasayfa',
  FRIENDS: 'Rehber',
  EXPLORE: 'Keşfet',
  PROFILE: 'Profil',
  LEFT_TOP_LOG: 'Giriş yap',
  LEFT_TOP_REG: 'Kayıt',
  RIGHT_TOP_SETTING: 'Ayarlar',
  RIGHT_TOP_EXIT: 'Çıkış',
}
