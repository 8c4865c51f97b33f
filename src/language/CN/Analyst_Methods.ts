/*
 * Names the overlay operations, density analysis and point aggregation in Chinese.
 */
import type { LanguagePack } from '../LanguagePack'

export const Analyst_Methods: LanguagePack['Analyst_Methods'] = {
  CLIP: '裁剪',
  UNION: '合并',
  ERASE: '擦除',
  INTERSECT: '求交',
  IDENTITY: '同一',
  XOR: '对称差',
  UPDATE: '更新',
  DENSITY: '密度分析',
  AGGREGATE_POINTS_ANALYSIS: '点聚合分析',
}
