/*
 * Holds the Japanese title and consent texts of the service agreement.
 */
import type { LanguagePack } from '../LanguagePack'

export const Protocol: LanguagePack['Protocol'] = {
  PROTOCOL: 'オルヴァンユーザーサービス協議',
  AGREE: '同意',
  READ_AND_AGREE: '閲読済み、受け取ります。',
}
