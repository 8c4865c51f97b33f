/*
 * Holds the French title and consent texts of the service agreement.
 */
import type { LanguagePack } from '../LanguagePack'

export const Protocol: LanguagePack['Protocol'] = {
  PROTOCOL: 'Contrat de service utilisateur Orvane',
  AGREE: "D'accord",
  READ_AND_AGREE: "J'ai lu et j'accepte les conditions ci-dessus",
}
