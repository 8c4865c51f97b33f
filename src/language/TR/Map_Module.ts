/*
 * Names the map modules in Turkish. MAP_AR and MAP_AR_MAPPING differ only by an ending, "Harita"
 * against "Haritalama".
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Module: LanguagePack['Map_Module'] = {
  MAP_EDIT: 'Kartografi',
  MAP_3D: 'Sahne',
  MAP_AR: 'AR Harita',
  MAP_AR_ANALYSIS: 'AR Analiz',
  MAP_AR_MAPPING: 'AR Haritalama',
  MAP_NAVIGATION: 'Navigasyon',
  MAP_THEME: 'Tematik Harita',
  MAP_COLLECTION: 'Ölçme',
  MAP_PLOTTING: 'Çizim',
  MAP_ANALYST: 'Veri Analizi',
  APPLET_ADD: 'Uygulamacık Ekle',
}
