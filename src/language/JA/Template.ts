/*
 * Supplies Japanese texts for creating templates and editing their elements, attributes and nodes.
 * CREATE_CHILD_NODE and INSERT_NODE use different verbs, so adding below and inserting stay
 * distinct.
 */
import type { LanguagePack } from '../LanguagePack'

export const Template: LanguagePack['Template'] = {
  COLLECTION_TEMPLATE_MANAGEMENT: 'テンプレート管理',
  COLLECTION_TEMPLATE_CREATE: 'テンプレートを作成',
  COLLECTION_TEMPLATE_NAME: 'テンプレート名',
  ELEMENT_SETTINGS: '要素の設定',
  ELEMENT_STORAGE: '要素の保存先',
  ATTRIBUTE_SETTINGS: '属性の設定',
  CURRENT_TEMPLATE: '現在のテンプレート',
  DEFAULT_TEMPLATE: 'デフォルトテンプレート',
  ELEMENT_NAME: '要素名',
  ELEMENT_CODE: '要素コード',
  CREATE_ROOT_NODE: 'ルートノードを作成',
  CREATE_CHILD_NODE: '子ノードを作成',
  INSERT_NODE: 'ノードを挿入',
  TEMPLATE_ERROR: 'テンプレートを使用するには、先にマップを保存してください',
}
