/*
 * Names the analysis methods in Turkish. XOR is written out as symmetric difference, as in Chinese
 * and French.
 */
import type { LanguagePack } from '../LanguagePack'

export const Analyst_Methods: LanguagePack['Analyst_Methods'] = {
  CLIP: 'Kırpma',
  UNION: 'Birleştirme',
  ERASE: 'Çıkarma',
  INTERSECT: 'Kesişim',
  IDENTITY: 'Özdeşlik',
  XOR: 'Simetrik Fark',
  UPDATE: 'Güncelleme',
  DENSITY: 'Yoğunluk Analizi',
  AGGREGATE_POINTS_ANALYSIS: 'Nokta Toplulaştırma Analizi',
}
