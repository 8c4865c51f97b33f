/*
 * Names the map modules in Chinese. APPLET_ADD holds a line break, which the other names here
 * don't.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Module: LanguagePack['Map_Module'] = {
  MAP_EDIT: '地图浏览',
  MAP_3D: '三维浏览',
  MAP_AR: 'AR地图',
  MAP_AR_ANALYSIS: 'AR分析',
  MAP_AR_MAPPING: 'AR测图',
  MAP_NAVIGATION: '导航采集',
  MAP_THEME: '专题制图',
  MAP_COLLECTION: '外业采集',
  MAP_PLOTTING: '应急标绘',
  MAP_ANALYST: '数据处理',
  APPLET_ADD: '添加\n您的小程序',
}
