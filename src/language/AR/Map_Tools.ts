/*
 * Arabic labels for media tools; PHOTO names the thing, TAKE_PHOTO the action.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Tools: LanguagePack['Map_Tools'] = {
  VIDEO: 'فيديو',
  PHOTO: 'صورة',
  TAKE_PHOTO: 'التقاط صورة',
  FROM_ALBUM: 'اختيار من الألبوم',
  VIEW: 'عرض',
}
