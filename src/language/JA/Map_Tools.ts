/*
 * Supplies Japanese texts for taking, choosing and viewing photos and videos.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Tools: LanguagePack['Map_Tools'] = {
  VIDEO: '動画',
  PHOTO: '写真',
  TAKE_PHOTO: '写真を撮る',
  FROM_ALBUM: 'アルバムから選択',
  VIEW: '表示',
}
