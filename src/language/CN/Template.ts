/*
 * Supplies Chinese texts for creating templates and editing their elements, attributes and nodes.
 * TEMPLATE_ERROR says that a map must be saved before templates work.
 */
import type { LanguagePack } from '../LanguagePack'

export const Template: LanguagePack['Template'] = {
  COLLECTION_TEMPLATE_MANAGEMENT: '模板管理',
  COLLECTION_TEMPLATE_CREATE: '新建模板',
  COLLECTION_TEMPLATE_NAME: '模板名称',
  ELEMENT_SETTINGS: '要素设置',
  ELEMENT_STORAGE: '要素存储',
  ATTRIBUTE_SETTINGS: '属性设置',
  CURRENT_TEMPLATE: '当前模板',
  DEFAULT_TEMPLATE: '默认模板',
  ELEMENT_NAME: '要素名称',
  ELEMENT_CODE: '要素编码',
  CREATE_ROOT_NODE: '新建根节点',
  CREATE_CHILD_NODE: '新建子节点',
  INSERT_NODE: '插入节点',
  TEMPLATE_ERROR: '地图尚未保存，无法使用模板',
}
