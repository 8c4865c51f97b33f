/*
 * Supplies French texts for taking, choosing and viewing photos and videos.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Tools: LanguagePack['Map_Tools'] = {
  VIDEO: 'Vidéo',
  PHOTO: 'Photo',
  TAKE_PHOTO: 'Prendre une photo',
  FROM_ALBUM: "Choisir dans l'album",
  VIEW: 'Voir',
}
