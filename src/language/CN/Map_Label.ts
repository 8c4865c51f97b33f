/*
 * Labels the parts of a map or scene in Chinese.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Label: LanguagePack['Map_Label'] = {
  MAP: '地图',
  LAYER: '图层',
  ATTRIBUTE: '属性',
  SETTING: '设置',
  SCENE: '场景',
  NAME: '名称',
  ARMAP: '实景',
}
