/*
 * Labels the map and scene settings in French, from gestures to synchronisation. BOUNDS_SETTING
 * stands in double quotes because its text holds an apostrophe, which would end a single-quoted
 * string early.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Setting: LanguagePack['Map_Setting'] = {
  BASIC_SETTING: 'Paramètres de base',
  ROTATION_GESTURE: 'Rotation par geste',
  PITCH_GESTURE: 'Inclinaison par geste',
  THEME_LEGEND: 'Légende thématique',
  EFFECT_SETTINGS: 'Paramètres des effets',
  ANTI_ALIASING_MAP: 'Anticrénelage de la carte',
  SHOW_OVERLAYS: 'Afficher les objets superposés',
  BOUNDS_SETTING: "Paramètres de l'emprise",
  FIX_SCALE: 'Échelle fixe',
  SCENE_NAME: 'Nom de la scène',
  FOV: 'Angle de vue',
  SCENE_OPERATION_STATUS: 'Opération en cours',
  VIEW_MODE: 'Mode de vue',
  SPHERICAL: 'Sphérique',
  REAL_TIME_SYNC: 'Synchronisation en temps réel',
}
