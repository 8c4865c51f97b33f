/*
 * Names the analysis methods in Japanese, mostly in katakana; XOR keeps its Latin letters in
 * brackets.
 */
import type { LanguagePack } from '../LanguagePack'

export const Analyst_Methods: LanguagePack['Analyst_Methods'] = {
  CLIP: 'クリップ',
  UNION: 'ユニオン',
  ERASE: 'イレース',
  INTERSECT: 'インターセクト',
  IDENTITY: 'アイデンティティ',
  XOR: '対称差（XOR）',
  UPDATE: 'アップデート',
  DENSITY: '密度解析',
  AGGREGATE_POINTS_ANALYSIS: 'ポイント集約解析',
}
