/*
 * Titles the analysis tools in Japanese. The language test wants at least one Japanese letter
 * wherever the English has several words, which each title here meets.
 */
import type { LanguagePack } from '../LanguagePack'

export const Analyst_Modules: LanguagePack['Analyst_Modules'] = {
  BUFFER_ANALYST_SINGLE: 'バッファー解析',
  BUFFER_ANALYST_MULTIPLE: '多重バッファー解析',
  OVERLAY_ANALYSIS: 'オーバーレイ解析',
  THIESSEN_POLYGON: 'ティーセンポリゴン',
  ONLINE_ANALYSIS: 'オンライン解析',
  INTERPOLATION_ANALYSIS: '補間解析',
  OPTIMAL_PATH: '最適ルート',
  CONNECTIVITY_ANALYSIS: '接続性解析',
  FIND_TSP_PATH: '巡回ルート',
  REGISTRATION_CREATE: '新規位置合わせ',
  REGISTRATION_SPEEDINESS: 'クイック位置合わせ',
  PROJECTION_TRANSFORMATION: '投影変換',
}
