/*
 * Arabic names for the overlay operations, and for the density and point aggregation analyses.
 */
import type { LanguagePack } from '../LanguagePack'

export const Analyst_Methods: LanguagePack['Analyst_Methods'] = {
  CLIP: 'قص',
  UNION: 'اتحاد',
  ERASE: 'محو',
  INTERSECT: 'تقاطع',
  IDENTITY: 'تطابق',
  XOR: 'فرق متماثل',
  UPDATE: 'تحديث',
  DENSITY: 'تحليل الكثافة',
  AGGREGATE_POINTS_ANALYSIS: 'تحليل تجميع النقاط',
}
