/*
 * Holds the Chinese title and consent texts of the service agreement.
 */
import type { LanguagePack } from '../LanguagePack'

export const Protocol: LanguagePack['Protocol'] = {
  PROTOCOL: '岱迩用户服务协议',
  AGREE: '同意',
  READ_AND_AGREE: '我已阅读并同意上述条款',
}
