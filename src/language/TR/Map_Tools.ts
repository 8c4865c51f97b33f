/*
 * Supplies Turkish texts for taking, choosing and viewing photos and videos.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Tools: LanguagePack['Map_Tools'] = {
  VIDEO: 'Video',
  PHOTO: 'Fotoğraf',
  TAKE_PHOTO: 'Fotoğraf Çek',
  FROM_ALBUM: 'Albümden Seç',
  VIEW: 'Görüntüle',
}
