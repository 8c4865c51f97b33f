/*
 * Gives the analysis tools their Chinese titles, from buffers to projection change. Single and
 * multiple buffers keep distinct texts, as do both registrations.
 */
import type { LanguagePack } from '../LanguagePack'

export const Analyst_Modules: LanguagePack['Analyst_Modules'] = {
  BUFFER_ANALYST_SINGLE: '缓冲区分析',
  BUFFER_ANALYST_MULTIPLE: '多重缓冲区分析',
  OVERLAY_ANALYSIS: '叠加分析',
  THIESSEN_POLYGON: '泰森多边形',
  ONLINE_ANALYSIS: '在线分析',
  INTERPOLATION_ANALYSIS: '插值分析',
  OPTIMAL_PATH: '最佳路径',
  CONNECTIVITY_ANALYSIS: '连通性分析',
  FIND_TSP_PATH: '旅行商路径',
  REGISTRATION_CREATE: '新建配准',
  REGISTRATION_SPEEDINESS: '快速配准',
  PROJECTION_TRANSFORMATION: '投影转换',
}
