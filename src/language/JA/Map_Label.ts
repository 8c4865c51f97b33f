/*
 * Labels the parts of a map or scene in Japanese.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Label: LanguagePack['Map_Label'] = {
  MAP: 'マップ',
  LAYER: 'レイヤー',
  ATTRIBUTE: '属性',
  SETTING: '設定',
  SCENE: 'シーン',
  NAME: '名前',
  ARMAP: 'ARビュー',
}
