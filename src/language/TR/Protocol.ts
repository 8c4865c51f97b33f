/*
 * Holds the Turkish title and consent texts of the service agreement.
 */
import type { LanguagePack } from '../LanguagePack'

export const Protocol: LanguagePack['Protocol'] = {
  PROTOCOL: 'Orvane Kullanıcı Hizmet Sözleşmesi',
  AGREE: 'Kabul Ediyorum',
  READ_AND_AGREE: 'Yukarıdaki şartları okudum ve kabul ediyorum',
}
