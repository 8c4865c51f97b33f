/*
 * Names the map modules in Japanese. "AR" stays Latin, which the language test accepts beside
 * Japanese letters.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Module: LanguagePack['Map_Module'] = {
  MAP_EDIT: 'マップ表示',
  MAP_3D: 'シーン表示',
  MAP_AR: 'AR収集',
  MAP_AR_ANALYSIS: 'AR分析',
  MAP_AR_MAPPING: 'AR測図',
  MAP_NAVIGATION: 'ナビ',
  MAP_THEME: '主題図',
  MAP_COLLECTION: 'フィールド',
  MAP_PLOTTING: 'アニメシンボル',
  MAP_ANALYST: 'データ処理',
  APPLET_ADD: 'アプレットを追加',
}
