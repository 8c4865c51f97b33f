/*
 * Arabic titles of the analysis tools, from buffers and overlays to routes and projections. Both
 * `REGISTRATION_` texts speak of georeferencing, one new and one quick, not of signing up.
 */
import type { LanguagePack } from '../LanguagePack'

export const Analyst_Modules: LanguagePack['Analyst_Modules'] = {
  BUFFER_ANALYST_SINGLE: 'تحليل النطاق العازل',
  BUFFER_ANALYST_MULTIPLE: 'نطاقات عازلة متعددة',
  OVERLAY_ANALYSIS: 'تحليل التراكب',
  THIESSEN_POLYGON: 'مضلعات ثيسن',
  ONLINE_ANALYSIS: 'التحليل عبر الإنترنت',
  INTERPOLATION_ANALYSIS: 'تحليل الاستيفاء',
  OPTIMAL_PATH: 'المسار الأمثل',
  CONNECTIVITY_ANALYSIS: 'تحليل الاتصالية',
  FIND_TSP_PATH: 'مسار البائع المتجول',
  REGISTRATION_CREATE: 'إرجاع جغرافي جديد',
  REGISTRATION_SPEEDINESS: 'إرجاع جغرافي سريع',
  PROJECTION_TRANSFORMATION: 'تحويل الإسقاط',
}
