/*
 * Labels navigation and account entries in Chinese; the language test expects exactly this HOME.
 */
import type { LanguagePack } from '../LanguagePack'

export const Navigator_Label: LanguagePack['Navigator_Label'] = {
  HOME: '首页',
  FRIENDS: '通讯录',
  EXPLORE: '发现',
  PROFILE: '我的',
  LEFT_TOP_LOG: '登录',
  LEFT_TOP_REG: '注册',
  RIGHT_TOP_SETTING: '设置',
  RIGHT_TOP_EXIT: '退出系统',
}
