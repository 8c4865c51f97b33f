/*
 * Holds the Arabic title and consent texts of the user agreement.
 */
import type { LanguagePack } from '../LanguagePack'

export const Protocol: LanguagePack['Protocol'] = {
  PROTOCOL: 'أتفاقيه خدمه مستخدم أورفان',
  AGREE: 'موافق',
  READ_AND_AGREE: 'لقد قرأت الشروط المذكورة أعلاه وأوافق عليها',
}
