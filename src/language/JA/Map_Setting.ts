/*
 * Labels the map and scene settings in Japanese. ANTI_ALIASING_MAP leaves out the word for map,
 * which the English key and other translations carry.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Setting: LanguagePack['Map_Setting'] = {
  BASIC_SETTING: '基本設定',
  ROTATION_GESTURE: '回転ジェスチャー',
  PITCH_GESTURE: '傾きジェスチャー',
  THEME_LEGEND: '主題図の凡例',
  EFFECT_SETTINGS: '効果設定',
  ANTI_ALIASING_MAP: 'アンチエイリアス',
  SHOW_OVERLAYS: '重複オブジェクトを表示',
  BOUNDS_SETTING: '範囲設定',
  FIX_SCALE: '縮尺を固定',
  SCENE_NAME: 'シーン名',
  FOV: '視野角',
  SCENE_OPERATION_STATUS: 'シーンの操作状態',
  VIEW_MODE: '表示モード',
  SPHERICAL: '球面',
  REAL_TIME_SYNC: 'リアルタイム同期',
}
