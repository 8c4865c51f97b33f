/*
 * Labels the parts of a map in French, LAYER in the plural.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Label: LanguagePack['Map_Label'] = {
  MAP: 'Carte',
  LAYER: 'Couches',
  ATTRIBUTE: 'Attributs',
  SETTING: 'Paramètres',
  SCENE: 'Scène',
  NAME: 'Nom',
  ARMAP: 'Vue réelle',
}
