/*
 * Labels the map and scene settings in Turkish, from gestures to synchronisation. The type fixes
 * the keys but not the wording, so the compiler can't notice a text left in English; the language
 * test looks for that.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Setting: LanguagePack['Map_Setting'] = {
  BASIC_SETTING: 'Temel Ayarlar',
  ROTATION_GESTURE: 'Döndürme Hareketi',
  PITCH_GESTURE: 'Eğme Hareketi',
  THEME_LEGEND: 'Tematik Lejant',
  EFFECT_SETTINGS: 'Efekt Ayarları',
  ANTI_ALIASING_MAP: 'Harita Kenar Yumuşatma',
  SHOW_OVERLAYS: 'Çakışan Nesneleri Göster',
  BOUNDS_SETTING: 'Sınır Ayarları',
  FIX_SCALE: 'Sabit Ölçek',
  SCENE_NAME: 'Sahne Adı',
  FOV: 'Görüş Alanı',
  SCENE_OPERATION_STATUS: 'Sahne İşlem Durumu',
  VIEW_MODE: 'Görünüm Modu',
  SPHERICAL: 'Küresel',
  REAL_TIME_SYNC: 'Gerçek Zamanlı Eşitleme',
}
