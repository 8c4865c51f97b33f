/*
 * Labels navigation and account entries in French; the language test expects HOME to read
 * "Accueil".
 */
import type { LanguagePack } from '../LanguagePack'

export const Navigator_Label: LanguagePack['Navigator_Label'] = {
  HOME: 'Accueil',
  FRIENDS: 'Contacts',
  EXPLORE: 'Explorer',
  PROFILE: 'Profil',
  LEFT_TOP_LOG: "S'identifier",
  LEFT_TOP_REG: 'Enregistrement',
  RIGHT_TOP_SETTING: 'Paramètre',
  RIGHT_TOP_EXIT: 'Sortie',
}
