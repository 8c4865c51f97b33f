/*
 * Titles the analysis tools in Turkish. FIND_TSP_PATH names the travelling salesman in full, where
 * English has the abbreviation. New and rapid registration differ by their first word alone.
 */
import type { LanguagePack } from '../LanguagePack'

export const Analyst_Modules: LanguagePack['Analyst_Modules'] = {
  BUFFER_ANALYST_SINGLE: 'Tampon Analizi',
  BUFFER_ANALYST_MULTIPLE: 'Çoklu Tampon Analizi',
  OVERLAY_ANALYSIS: 'Çakıştırma Analizi',
  THIESSEN_POLYGON: 'Thiessen Poligonu',
  ONLINE_ANALYSIS: 'Çevrimiçi Analiz',
  INTERPOLATION_ANALYSIS: 'Enterpolasyon Analizi',
  OPTIMAL_PATH: 'En Uygun Rota',
  CONNECTIVITY_ANALYSIS: 'Bağlantı Analizi',
  FIND_TSP_PATH: 'Gezgin Satıcı Rotası',
  REGISTRATION_CREATE: 'Yeni Koordinatlandırma',
  REGISTRATION_SPEEDINESS: 'Hızlı Koordinatlandırma',
  PROJECTION_TRANSFORMATION: 'Projeksiyon Dönüşümü',
}
