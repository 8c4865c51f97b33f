/*
 * Labels the map and scene settings in Chinese. Its type demands a text for each key of the
 * English section and refuses others.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Setting: LanguagePack['Map_Setting'] = {
  BASIC_SETTING: '基本设置',
  ROTATION_GESTURE: '旋转手势',
  PITCH_GESTURE: '俯仰手势',
  THEME_LEGEND: '专题图图例',
  EFFECT_SETTINGS: '效果设置',
  ANTI_ALIASING_MAP: '地图反走样',
  SHOW_OVERLAYS: '显示压盖对象',
  BOUNDS_SETTING: '范围设置',
  FIX_SCALE: '固定比例尺',
  SCENE_NAME: '场景名称',
  FOV: '视场角',
  SCENE_OPERATION_STATUS: '场景操作状态',
  VIEW_MODE: '视图模式',
  SPHERICAL: '球面',
  REAL_TIME_SYNC: '实时同步',
}
