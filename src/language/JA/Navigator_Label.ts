/*
 * Labels navigation and account entries in Japanese; the language test expects exactly this HOME.
 */
import type { LanguagePack } from '../LanguagePack'

export const Navigator_Label: LanguagePack['Navigator_Label'] = {
  HOME: 'ホーム',
  FRIENDS: 'アドレス帳',
  EXPLORE: '探索',
  PROFILE: 'プロフィール',
  LEFT_TOP_LOG: 'ログイン',
  LEFT_TOP_REG: 'レジスト',
  RIGHT_TOP_SETTING: '設定',
  RIGHT_TOP_EXIT: '閉じる',
}
