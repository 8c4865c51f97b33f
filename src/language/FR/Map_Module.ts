/*
 * Names the map modules in French, with "RA" where English has "AR". MAP_EDIT reads the same as
 * MAP in the French labels.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Module: LanguagePack['Map_Module'] = {
  MAP_EDIT: 'Carte',
  MAP_3D: 'Paysage',
  MAP_AR: 'Collection RA',
  MAP_AR_ANALYSIS: 'Analyse RA',
  MAP_AR_MAPPING: 'Levé RA',
  MAP_NAVIGATION: 'Navigation',
  MAP_THEME: 'Carte thématique',
  MAP_COLLECTION: 'Arpentage',
  MAP_PLOTTING: 'Traçage',
  MAP_ANALYST: 'Traitement de données',
  APPLET_ADD: 'Ajouter un applet',
}
